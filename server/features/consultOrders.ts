/*
 * Lists consultation orders for patients, doctors and assistants, and lets either side cancel one.
 * The list handlers differ only in which orders they start from; pageOfOrders then ends overdue
 * orders, filters, sorts and pages for all of them. Cancelling first finds the order for the
 * caller, then checks the reason, and only then calls the engine.
 */
import { queryOrderSvcDiagDrugByOrderId } from '@/features/advice/api'
import * as api from '@/features/consultations/api'
import { openReasons } from '@/features/consultations/records'
import { queryAssistantIhospOrderList } from '@/store/imApi'
import { drugAdviceOf } from '../engines/advice/sheets'
import { actsFor, consultOrders, listed, orderFor, ordersOf, treats, type StoredOrder } from '../engines/consultations/orders'
import { cancelOrder, endOverdue } from '../engines/consultations/steps'
import { personOf } from '../tables/people'
import { answer, pageOf, refuse } from '../wiring/answer'
import { filled, paging, text } from '../wiring/fields'
import { labelOf } from './dictionaries'

// Consultation orders as both sides find them again, and end them before they begin.

interface Wanted {
  /** Joined by commas; empty for all. */
  states: string
  /**
   * A missing keyword is read as an empty one, which leaves out no order.
   */
  keyword?: string
  pageNo?: number
  pageSize?: number
}

function pageOfOrders(orders: StoredOrder[], { states, keyword = '', ...query }: Wanted) {
  // This has to run before the filter, or an overdue order would still be listed under the state
  // it is about to lose.
  endOverdue()
  // States are compared whole: 'A,B' lets through exactly A and B. The keyword has to occur in one
  // of the three texts, in the same case.
  const found = orders.filter(({ id, orderStatus, userName, svcName }) => (!states || states.split(',').includes(orderStatus)) && [id, userName, svcName].some(words => words?.includes(keyword)))
  // Newest first. The dates are compared as text, which is right as long as all are written in one
  // format with the year first.
  return pageOf(found.map(listed).sort((one, other) => other.createDate!.localeCompare(one.createDate!)), query)
}

// The doctorId only chooses between the caller's orders by ordersOf and those the caller bought;
// its value goes no further.
answer(api.queryPatientIhospOrderList, { orderStatusStr: text, doctorId: text, ...paging }, ({ orderStatusStr: states, doctorId, ...query }, caller) =>
  pageOfOrders(doctorId ? ordersOf(caller) : consultOrders.filter(({ buyerUserId }) => buyerUserId === caller.id), { states, ...query }),
)
answer(api.queryDoctorIhospOrderList, { doctorId: filled, buyerUserId: text, orderStatus: text, keyword: text, ...paging }, ({ doctorId, buyerUserId, orderStatus: states, ...query }, caller) => {
  // Both have to hold: the caller may act for the doctor, and that doctor is a known person.
  const doctor = actsFor(caller, doctorId) && personOf(doctorId)
  // The orders are the doctor's, not the caller's, so an assistant gets the same list as the
  // doctor.
  const orders = doctor ? ordersOf(doctor) : refuse('您无权查看该医生的订单')
  return pageOfOrders(orders.filter(order => !buyerUserId || order.buyerUserId === buyerUserId), { states, ...query })
})
answer(queryAssistantIhospOrderList, { orderStatus: text, keyword: text, ...paging }, ({ orderStatus: states, ...query }, caller) => pageOfOrders(ordersOf(caller), { states, ...query }))

answer(queryOrderSvcDiagDrugByOrderId, { id: text, ...paging }, ({ id, ...query }, caller) => pageOf(drugAdviceOf(caller, id), query))

answer(api.cancelOrder, { orderMstId: text, cancelReason: text, cancelReasonRemark: text }, ({ orderMstId, cancelReason, cancelReasonRemark }, caller) => {
  const order = orderFor(caller, orderMstId)
  // Each side has its own dictionary of reasons, so the same code may be known to one and not to
  // the other.
  const label = labelOf(treats(caller, order) ? 'DOCTOR_CANCEL_REASON' : 'BUYER_CANCEL_REASON', cancelReason)
  // A label equal to its code is taken as a code that the dictionary doesn't know. An empty reason
  // passes.
  if (cancelReason && label === cancelReason) refuse('请选择取消原因')
  if (openReasons.includes(cancelReason) && !cancelReasonRemark.trim()) refuse('请填写其他原因')
  // The last argument is the reason in words: the caller's own remark where the reason is an open
  // one, otherwise the label.
  cancelOrder(caller, order, { cancelReason, cancelReasonRemark }, openReasons.includes(cancelReason) ? cancelReasonRemark : label)
})
