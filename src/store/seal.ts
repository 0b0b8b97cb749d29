import { post } from '@/common/api'
import { on } from '@/common/bus'
import * as base from '@/common/endpoints/base'
import * as mvrx from '@/common/endpoints/mvrx'
import { serviceCity, serviceProvince } from '@/common/settings'
import { $storage } from '@/common/storage'
import { ShieldModule } from '@/platform/seal'
import { USUAL_PLACES, type SealPlace } from '@/platform/seal/records'
import { UserError } from '@/platform/userError'
import { getArgConfig } from './api'
import { useDiagnoseDoctor, type SealStatus } from './diagnoseDoctor'
import type { UserInfo, Who } from './records'
import { isStillHere, useUser } from './user'

// The electronic seal of the signed-in doctor or pharmacist: its certificate is brought into a usable state once they
// have signed in, and then seals their prescriptions.

export const getDoctorSealInfo = post<{ id: string }, { signatureImgUrlBase64?: string; serial?: string }>(base.getDoctorSealInfo)
export const saveDoctorSealPin = post<{ pin: string; serial: string }, null>(base.saveDoctorSealPin)
export const doctorCertificateInfoEdit = post<{ doctorId: string; certificateExpireDate: string; certificateType: 'MOBILE' }, null>(mvrx.doctorCertificateInfoEdit)

/** The serial of a certificate that the server has not confirmed yet. */
const UNCONFIRMED = 'sealInfoKey'

let running: Promise<void> = Promise.resolve()
let sealPicture = ''

/** Makes the seal ready. Runs follow each other, so that no two apply for a certificate at once; a usable seal needs none. */
export const init = () => (running = running.then(prepareSeal))

async function prepareSeal() {
  const { userInfo, who } = useUser()
  const desk = useDiagnoseDoctor()
  if (!userInfo.id || desk.sealStatus.canUse) return
  const report = (status: SealStatus) => {
    if (useUser().userInfo.id === userInfo.id) desk.sealStatus = status
  }
  if (!desk.sealStatus.isUnsure) report({ canUse: false, isLoading: true, reason: '' })
  try {
    const reason = await prepareCertificate(userInfo as UserInfo)
    report({ canUse: !reason, isLoading: false, reason: reason || '初始化已成功' })
  } catch {
    report({ canUse: false, isLoading: false, isUnsure: true, reason: '未能获取电子签章信息' })
    tryAgain(who)
  }
}

/** Without an answer nothing was learnt: it is asked for again soon, or as soon as the connection is back. */
const SOON = 5000

function tryAgain(who: Who) {
  const again = () => {
    clearTimeout(timer)
    off()
    // Whoever has the phone by then may have no seal.
    if (isStillHere(who)) void init()
  }
  const timer = setTimeout(again, SOON)
  const off = on('pushRestored', again)
}

/** Answers why the seal can't be used; nothing when it can. */
async function prepareCertificate(user: UserInfo) {
  const pin = await getArgConfig({ id: 'CERTIFICATE_PIN' })
  const { resultMsg: state } = await ShieldModule.ZEDI_Initialize({ account: user.idCard ?? '' })
  await confirmSerial(pin)
  const { signatureImgUrlBase64, serial } = await getDoctorSealInfo({ id: user.id })
  // Whoever has the phone now would get this one's certificate on the server.
  if (useUser().userInfo.id !== user.id) return ''
  if (!signatureImgUrlBase64) return '您还没有电子签章，请先向管理员申请'
  sealPicture = signatureImgUrlBase64

  const renewed = await renewCertificate(state, pin, user, serial)
  if (renewed.resultCode !== 0) return `无法申请签章证书，请联系管理员,CODE=${renewed.resultCode}`
  const { resultCode, certInfo } = await ShieldModule.ZEDI_GetCertItemInfo()
  if (!certInfo) return `获取签章信息失败，无法进行视频问诊,CODE=${resultCode}`

  if (certInfo.serial !== serial) {
    $storage.set(UNCONFIRMED, certInfo.serial)
    await confirmSerial(pin)
  }
  doctorCertificateInfoEdit({ doctorId: user.id, certificateExpireDate: certInfo.endDate, certificateType: 'MOBILE' }).catch(() => {})
  return ''
}

function renewCertificate(state: string, pin: string, user: UserInfo, serial?: string) {
  const application = {
    userName: user.userName,
    cardNo: user.idCard ?? '',
    gender: user.sex || '1',
    province: serviceProvince,
    city: serviceCity,
    unit: user.id,
    org: '',
    country: '中国',
    pin,
    cardType: 1 as const,
  }
  if (state === '证书已过期') return ShieldModule.ZEDI_DeferCert({ pin })
  if (state === '证书不存在' && serial) return ShieldModule.ZEDI_ReissueCert({ ...application, sn: serial })
  if (state === '证书不存在' || state === '证书已吊销') return ShieldModule.ZEDI_ApplyCert(application)
  return { resultCode: 0 }
}

/** Tells the server of a new certificate. What fails is repeated by the next run. */
async function confirmSerial(pin: string) {
  const serial = $storage.get(UNCONFIRMED)
  if (!serial) return
  const confirmed = await saveDoctorSealPin({ pin, serial: String(serial) }).then(
    () => true,
    () => false,
  )
  if (confirmed) $storage.clear(UNCONFIRMED)
}

/** Seals a PDF, given and answered as base64 text. Throws, in words for the user, when it can't be sealed. */
export async function sealPdf(pdfFile: string, place?: SealPlace) {
  await running
  const { canUse, reason } = useDiagnoseDoctor().sealStatus
  if (!canUse) throw new UserError(`签章失败，${reason}`)
  const at = place?.x && place.y ? place : USUAL_PLACES.doctor
  const seal = () => ShieldModule.ZEDI_SignSeal({ pdfFile, image: sealPicture, site: [{ pageNum: 1, ...at }] })
  let { signedPDF, resultMsg } = await seal()
  if (!signedPDF) {
    // The certificate may have run out since it was made ready.
    await prepareCertificate(useUser().userInfo as UserInfo).catch(() => {})
    ;({ signedPDF, resultMsg } = await seal())
  }
  if (!signedPDF) throw new UserError(`签章失败，${resultMsg}`)
  return signedPDF
}
