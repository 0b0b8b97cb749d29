/*
 * Lets a doctor read the picture and serial of their own electronic seal, and keep or limit the
 * certificate behind it.
 */
import { readFileSync } from 'node:fs'
import { doctorCertificateInfoEdit, getDoctorSealInfo, saveDoctorSealPin } from '@/store/seal'
import { certificateOf, keepCertificate, limitCertificate } from '../engines/certificates'
import { answer, refuse } from '../wiring/answer'
import { filled, text } from '../wiring/fields'

answer(getDoctorSealInfo, { id: text }, ({ id }, caller) => {
  if (id !== caller.id) refuse('只能读取自己的电子签章')
  // Without a picture no file is read and the empty value goes out as it is. The picture is bare
  // base64 with no data prefix, and serial is undefined while there is no certificate.
  return { signatureImgUrlBase64: caller.sealImgUrl && readFileSync(`public${caller.sealImgUrl}`).toString('base64'), serial: certificateOf(caller)?.serial }
})
answer(saveDoctorSealPin, { pin: text, serial: filled }, ({ pin, serial }, caller) => keepCertificate(caller, pin, serial))
answer(doctorCertificateInfoEdit, { certificateExpireDate: text }, ({ certificateExpireDate }, caller) => limitCertificate(caller, certificateExpireDate))
