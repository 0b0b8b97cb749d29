import { randomInt } from 'node:crypto'
import { readFileSync } from 'node:fs'
import { doctorCertificateInfoEdit, getDoctorSealInfo, saveDoctorSealPin } from '@/store/seal'
import { personOf, type Person } from '../tables/people'
import { answer, gone, refuse } from '../wiring/answer'
import { devSection } from '../wiring/dev'
import { filled, text } from '../wiring/fields'

/** One PIN for all certificates, as the chain has agreed it with the authority. */
const certificatePin = process.env.CERTIFICATE_PIN ?? String(randomInt(100_000, 1_000_000))

export const certificatePinFor = (caller?: Person) => (caller?.roles.some(({ id }) => id === 'DOCTOR' || id === 'PHARMACIST') ? certificatePin : refuse('您没有电子签章'))

const certificates = new Map<string, { serial: string; endDate?: string }>()

answer(getDoctorSealInfo, { id: text }, ({ id }, { id: ownId, sealImgUrl }) => {
  if (id !== ownId) refuse('只能读取自己的电子签章')
  return { signatureImgUrlBase64: sealImgUrl && readFileSync(`public${sealImgUrl}`).toString('base64'), serial: certificates.get(ownId)?.serial }
})
answer(saveDoctorSealPin, { pin: text, serial: filled }, ({ pin, serial }, caller) => {
  if (pin !== certificatePinFor(caller)) refuse('证书口令错误')
  certificates.set(caller.id, { serial })
})
answer(doctorCertificateInfoEdit, { certificateExpireDate: text }, ({ certificateExpireDate: endDate }, { id }) => {
  const certificate = certificates.get(id) ?? gone('证书不存在')
  certificate.endDate = endDate
})

devSection('签章证书', () => [...certificates].map(([id, { serial, endDate = '' }]) => ({ text: `${personOf(id)?.userName}　${serial}　有效期至 ${endDate}` })))
