/*
 * Answers the patients' calls about drugs a doctor advised: reading the order, choosing a shop and
 * a way of delivery, cancelling, confirming receipt and correcting the patient's details. Single
 * orders are fetched through adviceOrderFor with the caller, and boughtBy narrows this to the
 * buyer for some of the changes. Changes are then left to the order engine, except for the
 * patient's details, which are written onto the order here.
 */
import * as api from '@/features/reservations/api'
import { payMethods, type DrugAdviceOrder } from '@/features/reservations/records'
import { adviceLine, adviceOrderFor, adviceOrders, bookAdvice, cancelAdvice, changeShop, pickupOf, receive } from '../engines/adviceOrders'
import { actsFor } from '../engines/consultOrders'
import { positionOf, seen, shopSeenFrom, shopsNear } from '../engines/shops'
import { answer, pageOf, refuse } from '../wiring/answer'
import { amount, flag, oneOf, optional, paging, text } from '../wiring/fields'
import type { Person } from '../wiring/people'

// The patients' side of advised drugs; doctors issue them in advice.ts.

answer(api.getDiagDrugOrderDetail, { id: text, ...seen }, ({ id, ...place }, caller) => {
  const order = adviceOrderFor(caller, id)
  // An order without a chosen shop keeps its empty value. Otherwise the shop is built anew from
  // its id, as seen from the place the caller sent.
  return { ...order, wantShopBeanResp: order.wantShopBeanResp && shopSeenFrom(order.wantShopBeanResp.id, positionOf(place)) }
})
answer(api.getDiagDrugOrderDetailByDiagId, { id: text }, ({ id }, caller) => adviceOrderFor(caller, id))
answer(api.getDiagDrugOrderNewestDrugInfo, { id: text }, ({ id }, caller) => {
  const order = adviceOrderFor(caller, id)
  // The lines are worked out at each call and go into a copy, so the order keeps the list it had.
  return { ...order, dtList: order.dtList.map(adviceLine) }
})

/**
 * Finds the order by its prescription and then fetches it again through adviceOrderFor, so that a
 * lookup by prescription passes the same gate as one by id.
 */
const byPresc = (caller: Person, prescId: string) => {
  const order = adviceOrders.find(order => order.prescId === prescId)
  return order ? adviceOrderFor(caller, order.id) : refuse('处方不存在')
}
answer(api.getPrescById, { id: text }, ({ id }, caller) => pickupOf(byPresc(caller, id)))
// A missing pageSize becomes 0, which asks for the whole list. The client gets the bare rows,
// without the page around them.
answer(api.queryShopListByPresc, { prescId: text, keyword: text, shopDistance: text, ...seen, ...paging }, ({ prescId, keyword, shopDistance, pageNo, pageSize = 0, ...place }, caller) => {
  // Called only so that it can refuse; the order itself is not needed.
  byPresc(caller, prescId)
  return pageOf(shopsNear(positionOf(place), keyword, shopDistance), { pageNo, pageSize }).dataList
})

answer(
  api.queryDiagDrugOrderList,
  { buyerUserId: text, doctorId: text, ihospUserPatientId: text, orderStatusStr: text, keyword: text, ...paging },
  ({ buyerUserId, doctorId, ihospUserPatientId, orderStatusStr, keyword, ...query }, caller) => {
    // The first condition decides who may see an order: its buyer, or someone who acts for its
    // doctor. The others only narrow that, and an empty filter lets everything through.
    // orderStatusStr may hold several states parted by commas, any of which will do. An empty
    // keyword is contained in every name, so it matches too.
    const wanted = ({ orderStatus, ...order }: DrugAdviceOrder) =>
      (order.buyerUserId === caller.id || actsFor(caller, order.doctorId)) &&
      (!buyerUserId || order.buyerUserId === buyerUserId) &&
      (!doctorId || order.doctorId === doctorId) &&
      (!ihospUserPatientId || order.ihospUserPatientId === ihospUserPatientId) &&
      (!orderStatusStr || orderStatusStr.split(',').includes(orderStatus)) &&
      [order.id, order.diagnosisName, order.userName, order.doctorName, ...order.dtList.map(({ drugName }) => drugName)].some(name => name?.includes(keyword))
    return pageOf(adviceOrders.filter(wanted), query)
  },
)

const booking = { deliveryType: oneOf('DELIVERY_MAIL', 'SELF_RAISE'), payMethod: oneOf(payMethods.online, payMethods.atShop), addressId: text, assignShopId: text }
// Booking goes through adviceOrderFor and hands the caller on to the engine, as cancelling does.
// Receipt, a change of shop and the patient's details go through boughtBy.
answer(api.saveDiagDrugOrderAddress, { diagDrugOrderId: text, ...booking }, ({ diagDrugOrderId, ...choice }, caller) => bookAdvice(caller, adviceOrderFor(caller, diagDrugOrderId), choice))

answer(api.applyCancelDiagDrugOrder, { id: text, cancelReason: optional(text), cancelReasonRemark: optional(text) }, ({ id, ...reason }, caller) =>
  cancelAdvice(caller, adviceOrderFor(caller, id), reason),
)

/** An order that only its buyer may change. */
function boughtBy(caller: Person, id: string) {
  const order = adviceOrderFor(caller, id)
  // Stricter than the list above, where those who act for the doctor see the order as well.
  return order.buyerUserId === caller.id ? order : refuse('只有患者本人可以操作')
}
answer(api.confirmDiagDrugOrderReceive, { id: text }, ({ id }, caller) => receive(boughtBy(caller, id)))
answer(api.updateDiagDrugOrderWantShop, { id: text, addressId: text }, ({ id, addressId }, caller) => changeShop(boughtBy(caller, id), addressId))

const absent = optional(text)
answer(
  api.updateDiagDrugOrderPatient,
  {
    diagDrugOrderId: text, userName: absent, idCard: absent, sex: optional(oneOf('1', '2')), age: absent, contactPhone: absent, patientRelation: absent, tall: optional(amount), weight: optional(amount),
    patientAllergy: absent, medicalHistory: absent, medicalFamily: absent, liverFun: flag, kidneyFun: flag, attachId: absent,
  },
  ({ diagDrugOrderId, ...person }, caller) => {
    // These fields are wiped before the new ones are written, so a detail that was not sent does
    // not survive from before. If weight comes as 60 and tall is left out, the order ends up with
    // weight 60 and no tall.
    const empty = { idCard: undefined, patientRelation: undefined, tall: undefined, weight: undefined, patientAllergy: undefined, medicalHistory: undefined, medicalFamily: undefined }
    // boughtBy runs before anything is assigned, so a refusal leaves the order untouched.
    Object.assign(boughtBy(caller, diagDrugOrderId), empty, person)
  },
)
