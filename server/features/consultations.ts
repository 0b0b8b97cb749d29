import { toDate } from '@/common/dates'
import * as api from '@/features/consultations/api'
import { getOrderPayResult, payOrder } from '@/features/payments/api'
import { lastComplaintOf, markRead, recordFor, recordsOf, reports, summariesOf } from '../engines/consultations/healthRecords'
import { orderFor, orderOfDoctor } from '../engines/consultations/orders'
import { endOverdue, handInRecord, placeOrder, writeCaseRecord } from '../engines/consultations/steps'
import { isPaid, payParams } from '../engines/payments'
import { answer, pageOf } from '../wiring/answer'
import { filled, paging, text } from '../wiring/fields'

answer(api.getOrderInfo, { id: text }, ({ id }, caller) => {
  endOverdue()
  const order = orderFor(caller, id)
  const payCountdown = order.orderStatus === 'ORDER_SUBMIT' && order.orderSvcExpTime ? toDate(order.orderSvcExpTime).getTime() - Date.now() : undefined
  return { ...order, payCountdown }
})
answer(api.addIhospSvcOrder, { doctorSrvId: filled, userPatientId: filled, patientSaid: text, recordList: reports }, (application, caller) => placeOrder(caller, application))

answer(payOrder, { id: text }, ({ id }, caller) => payParams(caller, id))
answer(getOrderPayResult, { id: text }, ({ id }, caller) => ({ payStatus: isPaid(caller, id) ? 'PAY_SUCCESS' : 'PAY_WAIT' }))

// --- what both sides write down ---------------------------------------------------------------------

const notes = { diagnosisName: text, medicalHistory: text, diagnosisDesc: text, note: text }
answer(api.saveOrderSvcDiagnosis, { orderMstId: text, ...notes }, ({ orderMstId, ...record }, caller) => writeCaseRecord(caller, orderOfDoctor(caller, orderMstId), record))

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
