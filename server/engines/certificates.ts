import { randomInt } from 'node:crypto'
import { personOf, type Person } from '../tables/people'
import { devSection } from '../wiring/dev'
import { gone, refuse } from '../wiring/refusal'

// The certificates with which doctors and pharmacists seal.

/** One PIN for all of them, as the chain has agreed it with the authority. */
const certificatePin = process.env.CERTIFICATE_PIN ?? String(randomInt(100_000, 1_000_000))

export const certificatePinFor = (caller?: Person) => (caller?.roles.some(({ id }) => id === 'DOCTOR' || id === 'PHARMACIST') ? certificatePin : refuse('您没有电子签章'))

const certificates = new Map<string, { serial: string; endDate?: string }>()
export const certificateOf = ({ id }: Person) => certificates.get(id)

export function keepCertificate(caller: Person, pin: string, serial: string) {
  if (pin !== certificatePinFor(caller)) refuse('证书口令错误')
  certificates.set(caller.id, { serial })
}

export function limitCertificate(caller: Person, endDate: string) {
  const certificate = certificateOf(caller) ?? gone('证书不存在')
  certificate.endDate = endDate
}

devSection('签章证书', () => [...certificates].map(([id, { serial, endDate = '' }]) => ({ text: `${personOf(id)?.userName}　${serial}　有效期至 ${endDate}` })))
