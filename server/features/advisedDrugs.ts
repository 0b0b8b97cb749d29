/*
 * Serves patients' requests about orders for advised drugs: finding them, choosing a shop,
 * booking, cancelling and confirming receipt. Nearly every request first looks its order up on
 * behalf of the caller, by order id or by prescription, and only then hands it to the engine that
 * reads or changes it. Packages are the exception: they start from an offered template, and
 * booking one goes through bookPackage. Shops are searched from the place that the request tells,
 * and kept only if they have all the drugs.
 */
import { IdentityCodeValid } from '@/common/identity'
import { finds } from '@/common/search'
import { isStopped } from '@/features/advice/records'
import * as api from '@/features/advisedDrugs/api'
import { payMethods, type DrugAdviceOrder } from '@/features/advisedDrugs/records'
import { orderOfSheet } from '../engines/advice/sheets'
import { offeredTemplate } from '../engines/advice/templates'
import { adviceLine, adviceOrderFor, advisedDrugs, bookAdvice, bookPackage, cancelAdvice, changeShop, completeUser, pickupOf, receive, soldOf } from '../engines/advisedDrugs'
import { hasAll } from '../engines/catalogue'
import { positionOf, seen, shopSeenFrom, shopsNear } from '../engines/shops'
import type { Person } from '../tables/people'
import { answer, gone, pageOf } from '../wiring/answer'
import { filled, flag, height, idNumber, mobile, oneOf, optional, paging, suited, text, weight } from '../wiring/fields'

// The patients' side of advised drugs; doctors issue them in advice.ts.

answer(api.getDiagDrugOrderDetail, { id: text, ...seen }, ({ id, ...place }, caller) => {
  const order = adviceOrderFor(caller, id)
  // Answers a copy in which the chosen shop is described as seen from the caller's place; the
  // order itself isn't changed. Without a chosen shop the field keeps its empty value.
  return { ...order, wantShopBeanResp: order.wantShopBeanResp && shopSeenFrom(order.wantShopBeanResp.id, positionOf(place)) }
})
answer(api.getDiagDrugOrderDetailByDiagId, { id: text }, ({ id }, caller) => orderOfSheet(caller, id))
answer(api.getDiagDrugOrderNewestDrugInfo, { id: text }, ({ id }, caller) => {
  const order = adviceOrderFor(caller, id)
  // Each line goes through adviceLine for this answer only; the order's own dtList stays as it is.
  return { ...order, dtList: order.dtList.map(adviceLine) }
})

/**
 * Searches only among the caller's orders. An empty id finds nothing, even where an order has an
 * empty prescId too; without that test it would match the first such order.
 */
const byPresc = (caller: Person, prescId: string) => advisedDrugs.of(caller).find(order => prescId && order.prescId === prescId) ?? gone('处方不存在')
answer(api.getPrescById, { id: text }, ({ id }, caller) => pickupOf(byPresc(caller, id)))
answer(
  api.queryShopListByPresc,
  { prescId: text, keyword: text, shopDistance: text, ...seen, ...paging },
  ({ prescId, keyword, shopDistance, pageNo, pageSize = 0, ...place }, caller) => {
    const drugs = soldOf(byPresc(caller, prescId))
    // The filter comes before paging, so shops that lack a drug take up no room on a page. The app
    // gets the bare list here, without the rest of what pageOf returns.
    return pageOf(
      shopsNear(positionOf(place), keyword, shopDistance).filter(shop => hasAll(shop, drugs)),
      { pageNo, pageSize },
    ).dataList
  },
)

answer(
  api.queryDiagDrugOrderList,
  { buyerUserId: text, doctorId: text, ihospUserPatientId: text, orderStatusStr: text, keyword: text, validateDrugFlag: optional(oneOf(1)), ...paging },
  ({ buyerUserId, doctorId, ihospUserPatientId, orderStatusStr, keyword, validateDrugFlag, ...query }, caller) => {
    // Conditions left empty let every order pass, and the others must all hold. States come as one
    // text with commas: 'A,B' keeps orders in A or B. With validateDrugFlag, an order drops out
    // only if all its lines are stopped, so one with two of three stopped stays; an order without
    // lines drops out too, as every is true for an empty list.
    const wanted = ({ orderStatus, ...order }: DrugAdviceOrder) =>
      (!buyerUserId || order.buyerUserId === buyerUserId) &&
      (!doctorId || order.doctorId === doctorId) &&
      (!ihospUserPatientId || order.ihospUserPatientId === ihospUserPatientId) &&
      (!orderStatusStr || orderStatusStr.split(',').includes(orderStatus)) &&
      (!validateDrugFlag || !order.dtList.map(adviceLine).every(isStopped)) &&
      finds(keyword, order.id, order.diagnosisName, order.userName, order.doctorName, ...order.dtList.map(({ drugName }) => drugName))
    // Starts from the caller's own orders, so naming another buyer or doctor can narrow the list
    // but not widen it.
    return pageOf(advisedDrugs.of(caller).filter(wanted), query)
  },
)

/**
 * The choices common to both ways of booking, for an existing order and for a package.
 */
const booking = {
  deliveryType: oneOf('DELIVERY_MAIL', 'SELF_RAISE'),
  payMethod: oneOf(payMethods.online, payMethods.atShop),
  addressId: text,
  readVersion: text,
  assignShopId: text,
  readBill: text,
}
// The last argument of adviceOrderFor names the step to be taken, as it does for cancelling,
// receiving and the other changes; requests that only read leave it out.
answer(api.saveDiagDrugOrderAddress, { diagDrugOrderId: text, ...booking }, ({ diagDrugOrderId, ...choice }, caller) =>
  bookAdvice(caller, adviceOrderFor(caller, diagDrugOrderId, 'book'), choice),
)

answer(api.queryShopListByNormalSvcDiagDrug, { id: text, ...seen }, ({ id, ...place }) => shopsNear(positionOf(place)).filter(shop => hasAll(shop, offeredTemplate(id).lines)))
answer(api.saveDiagDrugOrderByPatient, { normalSvcDiagDrugId: text, ...booking }, ({ normalSvcDiagDrugId, ...choice }, caller) => {
  // Doctor, diagnosis, fee and lines come from the offered template and not from the request, so
  // the app can't set a price or swap drugs. A template without a fee counts as 0.
  const { doctorId, diagnosisName, svcFee = 0, lines } = offeredTemplate(normalSvcDiagDrugId)
  return bookPackage(caller, { doctorId, diagnosisName, svcFee, normalSvcDiagDrugId, lines }, choice)
})

answer(api.applyCancelDiagDrugOrder, { id: text, cancelReason: optional(text), cancelReasonRemark: optional(text) }, ({ id, ...reason }, caller) =>
  cancelAdvice(caller, adviceOrderFor(caller, id, 'cancel'), reason),
)

answer(api.confirmDiagDrugOrderReceive, { id: text }, ({ id }, caller) => receive(adviceOrderFor(caller, id, 'receive')))
answer(api.updateDiagDrugOrderWantShop, { id: text, addressId: text }, ({ id, addressId }, caller) => changeShop(adviceOrderFor(caller, id, 'changeShop'), addressId))

/** A missing text is an empty one: what was taken out of the form goes from the order. */
const drugUser = {
  userName: filled,
  idCard: suited(idNumber, IdentityCodeValid, '身份证不合法'),
  contactPhone: mobile,
  patientRelation: text,
  tall: height,
  weight,
  patientAllergy: text,
  medicalHistory: text,
  medicalFamily: text,
  liverFun: optional(flag),
  kidneyFun: optional(flag),
  attachId: text,
}
// The readVersion goes separately, so it isn't taken for one of the user's details.
answer(api.updateDiagDrugOrderPatient, { diagDrugOrderId: text, readVersion: text, ...drugUser }, ({ diagDrugOrderId, readVersion, ...user }, caller) =>
  completeUser(adviceOrderFor(caller, diagDrugOrderId, 'tellUser'), user, readVersion),
)
