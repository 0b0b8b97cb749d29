import { toDate } from '@/common/dates'
import * as api from '@/features/consultations/api'
import { getOrderPayResult, payOrder } from '@/features/payments/api'
import { endOverdue, placeOrder } from '../engines/consultations'
import { consultOrders, orderFor } from '../engines/consultOrders'
import { reports } from '../engines/healthRecords'
import { isPaid, payParams } from '../engines/payments'
import { ownPerson } from '../engines/persons'
import { answer } from '../wiring/answer'
import { filled, text } from '../wiring/fields'

answer(api.getOrderInfo, { id: text }, ({ id }, caller) => {
  endOverdue()
  const order = orderFor(caller, id)
  const payCountdown = order.orderStatus === 'ORDER_SUBMIT' && order.orderSvcExpTime ? toDate(order.orderSvcExpTime).getTime() - Date.now() : undefined
  return { ...order, payCountdown }
})
answer(api.addIhospSvcOrder, { doctorSrvId: filled, userPatientId: filled, patientSaid: text, recordList: reports }, (application, caller) => placeOrder(caller, application))

answer(api.getLastUserPatientSaid, { id: text }, ({ id: personId }, caller) => {
  const { id } = ownPerson(caller, personId)
  return consultOrders.find(({ orderSvcDetail }) => orderSvcDetail.ihospUserPatientId === id && orderSvcDetail.patientSaid)?.orderSvcDetail.patientSaid ?? null
})

answer(payOrder, { id: text }, ({ id }, caller) => payParams(caller, id))
answer(getOrderPayResult, { id: text }, ({ id }, caller) => ({ payStatus: isPaid(caller, id) ? 'PAY_SUCCESS' : 'PAY_WAIT' }))
