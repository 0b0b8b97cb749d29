/*
 * Answers for consultation orders from placing to finishing, and for the health records, checks
 * and tests written along the way. Most handlers first find the order for the caller, with a word
 * for the intended step, and then pass it to the engine that changes it. Orders go out through
 * readBy, which shapes them for the one who reads. Lists share pageOfOrders, while the catalogues
 * of checks are used both to offer choices and to verify what comes back.
 */
import { toDate } from '@/common/dates'
import { finds } from '@/common/search'
import * as api from '@/features/consultations/api'
import { isUnpaid, openReasons } from '@/features/consultations/records'
import { chatOf, openOrdersIn, readBy } from '../engines/chats'
import { orderChecks, sheetFor, sheetsOf } from '../engines/consultations/checks'
import { lastComplaintOf, markRead, recordAsRead, recordFor, recordsOf, reports, summariesOf } from '../engines/consultations/healthRecords'
import { actsFor, consultations, keeperOf, listed, openOrders, readableBy, treats, type StoredOrder } from '../engines/consultations/orders'
import { acceptOrder, cancelOrder, finishOrder, handInRecord, placeOrder, writeCaseRecord } from '../engines/consultations/steps'
import { bodyParts, checkItems, checkMethods } from '../tables/checks'
import { labelOf } from '../tables/dictionaries'
import { personOf, type Person } from '../tables/people'
import { answer, countedPageOf, forbid, pageOf, refuse } from '../wiring/answer'
import { filled, listOf, oneOf, paging, record, text } from '../wiring/fields'

// --- orders -----------------------------------------------------------------------------------------

answer(api.getOrderInfo, { id: text }, ({ id }, caller) => {
  const order = consultations.find(caller, id)
  // In milliseconds, and only for an unpaid order with an expiry: ten minutes ahead gives about
  // 600000. Once the expiry has passed, the number is negative.
  const payCountdown = isUnpaid(order) && order.orderSvcExpTime ? toDate(order.orderSvcExpTime).getTime() - Date.now() : undefined
  return { ...readBy(caller.id, readableBy(caller, order)), keeperName: keeperOf(caller, order), payCountdown }
})
answer(api.addIhospSvcOrder, { doctorSrvId: filled, userPatientId: filled, patientSaid: text, recordList: reports, readBill: text }, (application, caller) =>
  placeOrder(caller, application),
)

interface Wanted {
  /** Joined by commas; empty for all. */
  states: string
  /**
   * Left out, it is read as empty.
   */
  keyword?: string
  pageNo?: number
  pageSize?: number
}

function pageOfOrders(caller: Person, orders: StoredOrder[], { states, keyword = '', ...query }: Wanted) {
  // Without states every state passes; otherwise the order's state has to equal one of the parts
  // between the commas.
  const found = orders.filter(({ id, orderStatus, userName, svcName }) => (!states || states.split(',').includes(orderStatus)) && finds(keyword, id, userName, svcName))
  // Sorting comes before paging, so that page one holds the newest orders. It works on the array
  // that filter has just made, so the caller's array keeps its order.
  return countedPageOf(
    found.sort((one, other) => other.createDate!.localeCompare(one.createDate!)),
    query,
    order => ({ ...listed(readBy(caller.id, order)), keeperName: keeperOf(caller, order) }),
  )
}

answer(api.queryPatientIhospOrderList, { orderStatusStr: text, doctorId: text, ...paging }, ({ orderStatusStr: states, doctorId, ...query }, caller) => {
  // A doctor reads there also what she ordered herself.
  const { totalResults: totalCount, ...page } = pageOfOrders(caller, doctorId ? consultations.of(caller) : consultations.of(caller, 'patient'), { states, ...query })
  // This endpoint gives the total as totalCount, where the lists for staff keep totalResults.
  return { ...page, totalCount }
})
answer(
  api.queryDoctorIhospOrderList,
  { doctorId: filled, buyerUserId: text, orderStatus: text, keyword: text, ...paging },
  ({ doctorId, buyerUserId, orderStatus: states, ...query }, caller) => {
    // False if the caller may not act for the doctor, and undefined if there is no such person;
    // both end in forbid.
    const doctor = actsFor(caller, doctorId) && personOf(doctorId)
    const orders = doctor ? consultations.of(doctor, 'staff') : forbid('您无权查看该医生的订单')
    return pageOfOrders(
      caller,
      orders.filter(order => !buyerUserId || order.buyerUserId === buyerUserId),
      { states, ...query },
    )
  },
)
answer(api.queryAssistantIhospOrderList, { orderStatus: text, keyword: text, ...paging }, ({ orderStatus: states, ...query }, caller) =>
  pageOfOrders(caller, consultations.of(caller, 'staff'), { states, ...query }),
)

answer(api.queryPatientIhospOrderNotFinish, { buyerUserId: text, doctorId: text, groupId: text, ...paging }, ({ buyerUserId, doctorId, groupId, ...query }, caller) => {
  // Without a group, only the patient or somebody acting for the doctor may go on. With one, the
  // chat is looked up under the caller's own id, and buyerUserId and doctorId play no part.
  if (!groupId && caller.id !== buyerUserId && !actsFor(caller, doctorId)) forbid('您无权查看该订单')
  const found = groupId ? openOrdersIn(chatOf(caller.id, groupId)) : openOrders(buyerUserId, doctorId)
  // The client gets the bare list here, as only dataList is taken from the page.
  return pageOf(
    found.map(order => readBy(caller.id, order)),
    query,
  ).dataList
})

// The last word given to find names the step; accepting, finishing, cancelling and writing each
// pass their own.
answer(api.beginOrderSvc, { orderId: text }, ({ orderId }, caller) => acceptOrder(caller, consultations.find(caller, orderId, 'accept')))
answer(api.finishOrder, { orderMstId: text }, ({ orderMstId }, caller) => finishOrder(consultations.find(caller, orderMstId, 'finish')))

answer(api.getDoctorOrderNum, (_, caller) => {
  const own = consultations.of(caller, 'staff')
  // The set leaves each state once, in the order of first appearance.
  const states = [...new Set(own.map(({ orderStatus }) => orderStatus))]
  // Orders in states A, A and B give 2 for A and 1 for B. A state without orders is missing, not
  // 0.
  return { orderNumResp: states.map(orderStatus => ({ orderStatus, orderNum: own.filter(order => order.orderStatus === orderStatus).length })) }
})

answer(api.cancelOrder, { orderMstId: text, cancelReason: text, cancelReasonRemark: text }, ({ orderMstId, cancelReason, cancelReasonRemark }, caller) => {
  const order = consultations.find(caller, orderMstId, 'cancel')
  // Who treats the patient in this order reads the doctor's reasons, anybody else the buyer's, so
  // the order has to be found before the reason can be checked.
  const label = labelOf(treats(caller, order) ? 'DOCTOR_CANCEL_REASON' : 'BUYER_CANCEL_REASON', cancelReason)
  if (cancelReason && label === cancelReason) refuse('请选择取消原因')
  // An open reason says nothing by itself, so it needs a remark; one of spaces alone doesn't
  // count.
  if (openReasons.includes(cancelReason) && !cancelReasonRemark.trim()) refuse('请填写其他原因')
  cancelOrder(caller, order, { cancelReason, cancelReasonRemark }, openReasons.includes(cancelReason) ? cancelReasonRemark : label)
})

// --- what both sides write down ---------------------------------------------------------------------

const notes = { diagnosisName: text, medicalHistory: text, diagnosisDesc: text, note: text }
// After the two ids are taken out, words holds just the four texts of notes, so a field added
// there reaches writeCaseRecord without a change here.
answer(api.saveOrderSvcDiagnosis, { orderMstId: text, readVersion: text, ...notes }, ({ orderMstId, readVersion, ...words }, caller) =>
  writeCaseRecord(caller, consultations.find(caller, orderMstId, 'write'), words, readVersion),
)

const healthRecord = { id: text, orderId: text, ihospUserPatientId: text, patientSaid: filled, recordList: reports, readVersion: text }
answer(api.addOrEditUserPatientHr, healthRecord, (form, caller) => handInRecord(caller, form).id)
answer(api.getUserPatientHrById, { id: text }, ({ id }, caller) => {
  const record = recordFor(caller, id)
  // Marked before the answer is shaped, so that a mark which recordAsRead shows is already in it.
  markRead(caller, [record])
  return recordAsRead(caller)(record)
})
answer(api.queryUserPatientHrList, { id: text, ...paging }, ({ id, ...query }, caller) => {
  // The page is cut first because only what is on it gets marked; records on other pages stay as
  // they were.
  const page = pageOf(recordsOf(caller, id), query, recordAsRead(caller))
  markRead(caller, page.dataList)
  return page
})
answer(api.queryAllUserPatientHrListByDoc, { cloudUserId: text, ...paging }, ({ cloudUserId, ...query }, caller) => pageOf(summariesOf(caller, cloudUserId), query))
answer(api.getLastUserPatientSaid, { id: text }, ({ id }, caller) => lastComplaintOf(caller, id))

// --- checks and tests -------------------------------------------------------------------------------

answer(api.queryCheckItemSelList, { checkType: oneOf('1', '2') }, ({ checkType }) => checkItems[checkType])
answer(api.queryCheckBodyPartSelList, () => bodyParts)
answer(api.queryCheckMethodList, () => checkMethods)

/** An entry of a catalogue; nothing where none is named. */
function entryOf<T extends { id: string }>(catalogue: T[], id: string) {
  // An empty id finds nothing and gives undefined, which suits optional parts. An id that is named
  // but unknown is refused, so it can't vanish silently.
  const found = catalogue.find(entry => entry.id === id)
  return found || !id ? found : refuse('所选项目不存在，请重新选择')
}
/**
 * Makes the entry compulsory: an unknown id is already refused by entryOf, an empty one here.
 */
const itemOf = (type: keyof typeof checkItems, id: string) => entryOf(checkItems[type], id) ?? refuse('请选择项目')

const checks = listOf(record({ checkItemId: text, subCheckItemId: text, checkMethodId: text, remarks: text }))
answer(api.saveOrderSvcDiagCheck, { orderId: text, itemList: checks }, ({ orderId, itemList }, caller) => {
  // The lines take the names from the catalogues instead of the client's ids. All of them are
  // built before orderChecks runs, so one bad entry stops the whole request before anything is
  // ordered.
  const lines = itemList.map(({ checkItemId, subCheckItemId, checkMethodId, remarks }) => ({
    checkItemName: itemOf('2', checkItemId).checkName,
    subCheckItemName: entryOf(bodyParts, subCheckItemId)?.partName,
    checkMethodName: entryOf(checkMethods, checkMethodId)?.methodName,
    remarks,
  }))
  orderChecks(caller, orderId, 'check', lines)
})

const tests = listOf(record({ checkItemId: text, subCheckItemIds: text }))
answer(api.saveOrderSvcDiagExam, { orderId: text, itemList: tests }, ({ orderId, itemList }, caller) => {
  const lines = itemList.map(({ checkItemId, subCheckItemIds }) => {
    // An item without children gets an empty list, so naming any part of it is refused.
    const { checkName, children = [] } = itemOf('1', checkItemId)
    // Splitting an empty text gives one empty id, for which entryOf returns undefined.
    const parts = subCheckItemIds.split(',').map(id => entryOf(children, id)?.checkName)
    // The filter drops those undefined names: two parts X and Y become 'X、Y', and none gives an
    // empty text.
    return { checkItemName: checkName, subCheckItemName: parts.filter(Boolean).join('、') }
  })
  orderChecks(caller, orderId, 'test', lines)
})

// The endpoints say exam where the engine says 'test'; the word has to be the same one under which
// the sheet was ordered.
answer(api.queryOrderCheckList, { id: text }, ({ id }, caller) => sheetsOf(caller, id, 'check'))
answer(api.queryOrderExamList, { id: text }, ({ id }, caller) => sheetsOf(caller, id, 'test'))
answer(api.getOrderSvcDiagCheckById, { id: text }, ({ id }, caller) => sheetFor(caller, id, 'check'))
answer(api.getOrderSvcDiagExamById, { id: text }, ({ id }, caller) => sheetFor(caller, id, 'test'))
