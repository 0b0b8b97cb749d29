/*
 * Answers the calls about the services doctors offer: what patients can find, and what the doctor
 * or someone acting for them can look through and switch on or off. Patients need not be signed
 * in; for those who are, the answer also tells whether the first-order price is still open to
 * them. Both sides read the same doctorServices.
 */
import { toDataURL } from 'qrcode'
import { weixinQrPrefix } from '@/common/settings'
import * as api from '@/features/consultations/api'
import type { DoctorService } from '@/features/consultations/records'
import { actsFor, isFirstOrder, serviceOf } from '../engines/consultations/orders'
import { doctorServices } from '../seeds/consultations'
import { consultDoctors } from '../seeds/doctors'
import type { Person } from '../tables/people'
import { answer, answerAnyone, pageOf, refuse } from '../wiring/answer'
import { flag, paging, text } from '../wiring/fields'

// What doctors offer, as patients find it and as the doctors look after it.

/** Whoever signed in learns whether the price of a first order is theirs. */
const offeredTo = (caller: Person | undefined, service: DoctorService): DoctorService =>
  caller ? { ...service, isUseFirstPreferential: isFirstOrder(service, caller.id) ? '1' : '0' } : service

// Services switched off are left out, and an empty serviceType gives all kinds.
answerAnyone(api.getDoctorServiceList, { doctorId: text, serviceType: text }, ({ doctorId, serviceType }, caller) =>
  doctorServices
    .filter(service => service.doctorId === doctorId && service.showFlag === '1' && (!serviceType || service.serviceType === serviceType))
    .map(service => offeredTo(caller, service)),
)
answerAnyone(api.getDoctorServiceById, { id: text }, ({ id }, caller) => offeredTo(caller, serviceOf(id)))

// The id is the doctor's own, while services go by cloudUserId, so the doctor is looked up first.
// An unknown doctor gives undefined there, matches no service and ends in the same refusal as one
// who lacks this service.
answerAnyone(api.getDoctorRelQuickPreDiagnosisSvc, { id: text }, ({ id }) => {
  const doctor = consultDoctors.find(doctor => doctor.id === id)
  return doctorServices.find(({ doctorId, serviceType, showFlag }) => doctorId === doctor?.cloudUserId && serviceType === 'PRE_DIAGNOSIS' && showFlag === '1') ?? refuse('该医生暂未开通诊前咨询')
})
// Turned round compared with isUseFirstPreferential: true here means that the first order has
// already been made. A visitor who is not signed in has no id to pass on.
answerAnyone(api.queryUseFirstPreferentialStatus, { doctorSvcId: text }, ({ doctorSvcId }, caller) => !isFirstOrder(serviceOf(doctorSvcId), caller?.id))

// --- the doctor's own -------------------------------------------------------------------------------

/** With the code that patients scan; see `getSceneByQrCodeUrl`. */
const withCode = async (service: DoctorService): Promise<DoctorService> => ({
  ...service,
  sceneCodeQueryResp: { sceneQrcodeImgUrl: await toDataURL(`${weixinQrPrefix}q/service/${service.id}`, { width: 480, margin: 2 }) },
})

answer(api.queryDoctorSvcList, { doctorId: text, ...paging }, async ({ doctorId, ...query }, caller) => {
  if (!actsFor(caller, doctorId)) refuse('您无权查看该医生的服务')
  // Cut to a page before the codes are drawn, so only the services on it cost the work.
  // Promise.all keeps their order.
  const page = pageOf(doctorServices.filter(service => service.doctorId === doctorId), query)
  return { ...page, dataList: await Promise.all(page.dataList.map(withCode)) }
})
answer(api.updateIhospDoctorSvcShowFlag, { id: text, showFlag: flag }, ({ id, showFlag }, caller) => {
  // The service has to be fetched before the check, as the right to change it hangs on the doctor
  // stored with it and not on anything the client sent.
  const service = serviceOf(id)
  if (!actsFor(caller, service.doctorId)) refuse('您无权修改该服务')
  // Written straight onto the service; there is no separate step that saves it.
  service.showFlag = showFlag
})
