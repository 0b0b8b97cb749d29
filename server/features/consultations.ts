import { toDataURL } from 'qrcode'
import { toDate } from '@/common/dates'
import { weixinQrPrefix } from '@/common/settings'
import * as api from '@/features/consultations/api'
import { openReasons } from '@/features/consultations/records'
import * as doctorsApi from '@/features/doctors/api'
import type { DoctorService } from '@/features/doctors/records'
import { queryAssistantIhospOrderList } from '@/features/consultations/api'
import { readBy } from '../engines/chats'
import { lastComplaintOf, markRead, recordFor, recordsOf, reports, summariesOf } from '../engines/consultations/healthRecords'
import { actsFor, consultations, isFirstOrder, listed, readableBy, serviceOf, treats, type StoredOrder } from '../engines/consultations/orders'
import { cancelOrder, handInRecord, placeOrder, writeCaseRecord } from '../engines/consultations/steps'
import { consultDoctors } from '../tables/doctors'
import { personOf, type Person } from '../tables/people'
import { doctorServices } from '../tables/services'
import { answer, answerAnyone, countedPageOf, pageOf, refuse } from '../wiring/answer'
import { filled, flag, paging, text } from '../wiring/fields'
import { labelOf } from './dictionaries'

// --- what doctors offer -----------------------------------------------------------------------------

/** Whoever signed in learns whether the price of a first order is theirs. */
const offeredTo = (caller: Person | undefined, service: DoctorService): DoctorService =>
  caller ? { ...service, isUseFirstPreferential: isFirstOrder(service, caller.id) ? '1' : '0' } : service

answerAnyone(doctorsApi.getDoctorServiceList, { doctorId: text, serviceType: text }, ({ doctorId, serviceType }, caller) =>
  doctorServices
    .filter(service => service.doctorId === doctorId && service.showFlag === '1' && (!serviceType || service.serviceType === serviceType))
    .map(service => offeredTo(caller, service)),
)
answerAnyone(doctorsApi.getDoctorServiceById, { id: text }, ({ id }, caller) => offeredTo(caller, serviceOf(id)))

answerAnyone(doctorsApi.getDoctorRelQuickPreDiagnosisSvc, { id: text }, ({ id }) => {
  const doctor = consultDoctors().find(doctor => doctor.id === id)
  return doctorServices.find(({ doctorId, serviceType, showFlag }) => doctorId === doctor?.cloudUserId && serviceType === 'PRE_DIAGNOSIS' && showFlag === '1') ?? refuse('该医生暂未开通诊前咨询')
})
answerAnyone(doctorsApi.queryUseFirstPreferentialStatus, { doctorSvcId: text }, ({ doctorSvcId }, caller) => !isFirstOrder(serviceOf(doctorSvcId), caller?.id))

/** With the code that patients scan; see `getSceneByQrCodeUrl`. */
const withCode = async (service: DoctorService): Promise<DoctorService> => ({
  ...service,
  sceneCodeQueryResp: { sceneQrcodeImgUrl: await toDataURL(`${weixinQrPrefix}q/service/${service.id}`, { width: 480, margin: 2 }) },
})

answer(doctorsApi.queryDoctorSvcList, { doctorId: text, ...paging }, async ({ doctorId, ...query }, caller) => {
  if (!actsFor(caller, doctorId)) refuse('您无权查看该医生的服务')
  const { dataList, ...page } = pageOf(doctorServices.filter(service => service.doctorId === doctorId), query, withCode)
  return { ...page, dataList: await Promise.all(dataList) }
})
answer(doctorsApi.updateIhospDoctorSvcShowFlag, { id: text, showFlag: flag }, ({ id, showFlag }, caller) => {
  const service = serviceOf(id)
  if (!actsFor(caller, service.doctorId)) refuse('您无权修改该服务')
  service.showFlag = showFlag
})

// --- orders -----------------------------------------------------------------------------------------

answer(api.getOrderInfo, { id: text }, ({ id }, caller) => {
  const order = consultations.find(caller, id)
  const payCountdown = order.orderStatus === 'ORDER_SUBMIT' && order.orderSvcExpTime ? toDate(order.orderSvcExpTime).getTime() - Date.now() : undefined
  return { ...readBy(caller.id, readableBy(caller, order)), payCountdown }
})
answer(api.addIhospSvcOrder, { doctorSrvId: filled, userPatientId: filled, patientSaid: text, recordList: reports }, (application, caller) => placeOrder(caller, application))

interface Wanted {
  /** Joined by commas; empty for all. */
  states: string
  keyword?: string
  pageNo?: number
  pageSize?: number
}

function pageOfOrders(caller: Person, orders: StoredOrder[], { states, keyword = '', ...query }: Wanted) {
  const found = orders.filter(({ id, orderStatus, userName, svcName }) => (!states || states.split(',').includes(orderStatus)) && [id, userName, svcName].some(words => words?.includes(keyword)))
  return countedPageOf(found.sort((one, other) => other.createDate!.localeCompare(one.createDate!)), query, order => listed(readBy(caller.id, order)))
}

answer(api.queryPatientIhospOrderList, { orderStatusStr: text, doctorId: text, ...paging }, ({ orderStatusStr: states, doctorId, ...query }, caller) =>
  pageOfOrders(caller, doctorId ? consultations.of(caller, 'staff') : consultations.of(caller, 'patient'), { states, ...query }),
)
answer(api.queryDoctorIhospOrderList, { doctorId: filled, buyerUserId: text, orderStatus: text, keyword: text, ...paging }, ({ doctorId, buyerUserId, orderStatus: states, ...query }, caller) => {
  const doctor = actsFor(caller, doctorId) && personOf(doctorId)
  const orders = doctor ? consultations.of(doctor, 'staff') : refuse('您无权查看该医生的订单')
  return pageOfOrders(caller, orders.filter(order => !buyerUserId || order.buyerUserId === buyerUserId), { states, ...query })
})
answer(queryAssistantIhospOrderList, { orderStatus: text, keyword: text, ...paging }, ({ orderStatus: states, ...query }, caller) => pageOfOrders(caller, consultations.of(caller, 'staff'), { states, ...query }))

answer(api.cancelOrder, { orderMstId: text, cancelReason: text, cancelReasonRemark: text }, ({ orderMstId, cancelReason, cancelReasonRemark }, caller) => {
  const order = consultations.find(caller, orderMstId, 'cancel')
  const label = labelOf(treats(caller, order) ? 'DOCTOR_CANCEL_REASON' : 'BUYER_CANCEL_REASON', cancelReason)
  if (cancelReason && label === cancelReason) refuse('请选择取消原因')
  if (openReasons.includes(cancelReason) && !cancelReasonRemark.trim()) refuse('请填写其他原因')
  cancelOrder(caller, order, { cancelReason, cancelReasonRemark }, openReasons.includes(cancelReason) ? cancelReasonRemark : label)
})

// --- what both sides write down ---------------------------------------------------------------------

const notes = { diagnosisName: text, medicalHistory: text, diagnosisDesc: text, note: text }
answer(api.saveOrderSvcDiagnosis, { orderMstId: text, ...notes }, ({ orderMstId, ...record }, caller) => writeCaseRecord(caller, consultations.find(caller, orderMstId, 'write'), record))

const healthRecord = { id: text, orderId: text, ihospUserPatientId: text, patientSaid: filled, recordList: reports }
answer(api.addOrEditUserPatientHr, healthRecord, (form, caller) => handInRecord(caller, form).id)
answer(api.getUserPatientHrById, { id: text }, ({ id }, caller) => {
  const record = recordFor(caller, id)
  markRead(caller, [record])
  return record
})
answer(api.queryUserPatientHrList, { id: text, ...paging }, ({ id, ...query }, caller) => {
  const page = pageOf(recordsOf(caller, id), query)
  markRead(caller, page.dataList)
  return page
})
answer(api.queryAllUserPatientHrListByDoc, { cloudUserId: text, ...paging }, ({ cloudUserId, ...query }, caller) => pageOf(summariesOf(caller, cloudUserId), query))
answer(api.getLastUserPatientSaid, { id: text }, ({ id }, caller) => lastComplaintOf(caller, id))
