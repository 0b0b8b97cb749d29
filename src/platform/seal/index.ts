import { load, NOT_OPENED } from '../load'
import { getStored, setStored } from '../storage'
import type { Certificate, SealPlace } from './records'

// Certificates and seals. The phone itself stands in for the certificate authority: what it seals names the signer, the
// certificate and the time, but is no legal signature.

export interface CertificateApplication {
  userName: string
  /** The identity card's number. */
  cardNo: string
  /** "1" male, "2" female. */
  gender: string
  province: string
  city: string
  /** The user's id. */
  unit: string
  org: string
  country: string
  pin: string
  /** 1 for an identity card. */
  cardType: 1
}

export interface ShieldResult {
  /** 0 when the operation was done. */
  resultCode: number
  resultMsg: string
}

const CERTIFICATE = 'doctor-shield-module-cert'
const YEAR = 365 * 86_400_000

const done: ShieldResult = { resultCode: 0, resultMsg: '' }
const failed = (resultCode: number, resultMsg: string): ShieldResult => ({ resultCode, resultMsg })

let account = ''

function ownCertificate() {
  const certificate = getStored(CERTIFICATE) as Certificate | ''
  return certificate && certificate.account === account ? certificate : undefined
}

const VALID = '证书有效'

function stateOf(certificate?: Certificate) {
  if (!certificate) return '证书不存在'
  if (certificate.revoked) return '证书已吊销'
  return Date.parse(certificate.endDate) < Date.now() ? '证书已过期' : VALID
}

function issue(pin: string, certificate: Pick<Certificate, 'serial' | 'userName'>) {
  if (!/^\d{6}$/.test(pin)) return failed(1001, '证书口令无效')
  setStored(CERTIFICATE, { ...certificate, account, endDate: new Date(Date.now() + YEAR).toISOString().slice(0, 10) })
  return done
}

const newSerial = () =>
  [...crypto.getRandomValues(new Uint8Array(8))]
    .map(byte => byte.toString(16).padStart(2, '0'))
    .join('')
    .toUpperCase()

export const ShieldModule = {
  /** Prepares for a person. The message tells the state of the certificate on this phone. */
  async ZEDI_Initialize(user: { account: string }) {
    account = user.account
    return { ...done, resultMsg: stateOf(ownCertificate()) }
  },

  ZEDI_ApplyCert: async ({ pin, userName }: CertificateApplication) => issue(pin, { serial: newSerial(), userName }),

  /** Brings the certificate that this person has elsewhere onto this phone. */
  ZEDI_ReissueCert: async ({ pin, userName, sn }: CertificateApplication & { sn: string }) => issue(pin, { serial: sn, userName }),

  async ZEDI_DeferCert({ pin }: { pin: string }) {
    const certificate = ownCertificate()
    return certificate ? issue(pin, certificate) : failed(1002, stateOf())
  },

  async ZEDI_GetCertItemInfo(): Promise<ShieldResult & { certInfo?: Certificate }> {
    const certInfo = ownCertificate()
    return certInfo ? { ...done, certInfo } : failed(1002, stateOf())
  },

  /** Stamps a PNG picture onto a PDF; the file travels as base64 text. */
  async ZEDI_SignSeal({ pdfFile, image, site }: { pdfFile: string; image: string; site: (SealPlace & { pageNum: number })[] }): Promise<ShieldResult & { signedPDF?: string }> {
    const certificate = ownCertificate()
    const state = stateOf(certificate)
    if (!certificate || state !== VALID) return failed(1002, state)
    const stamps = await load(() => import('./stamp'))
    if (!stamps) return failed(1004, NOT_OPENED)
    try {
      return { ...done, signedPDF: await stamps.stampSeal(pdfFile, image, site, certificate) }
    } catch (error) {
      console.warn('seal', error)
      return failed(1003, '文件无法签章')
    }
  },
}
