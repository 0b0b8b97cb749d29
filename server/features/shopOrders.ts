/*
 * Binds the api calls for shop orders to the engines that keep them: reading orders, routes and
 * refunds, buying, and getting drugs prescribed. Where an order is concerned, the handler looks it
 * up together with the caller, through shopOrders.find, orderFor or answering, and then shapes it
 * into the reply or hands it to an engine. Both ways to a prescription, makeUpOrderPrescription
 * and applyDivuduInquiry, run through withTaker, which checks the identity number before the step
 * and keeps it afterwards. Several handlers pass on what a rest pattern collects, so a field added
 * to a declaration travels on to the engine without being named again.
 */
import { inquiryHealth } from '@/common/health'
import { IdentityCodeValid } from '@/common/identity'
import * as api from '@/features/shopOrders/api'
import { formerHealth, tellHealth } from '../engines/health'
import * as partner from '../engines/partnerHospital'
import { checkNumber, learnNumber } from '../engines/persons'
import { routeOf } from '../engines/routes'
import { checkout, freightFor, giveUp, hospitalPrescribes, lastPrescriptionOf, masterOf, orderFor, prescribe, receive, rowOf, shopOrders, tellNext } from '../engines/shopOrders'
import { orderAnswering, wishBehind } from '../engines/wishes'
import { personOf, type Person } from '../tables/people'
import { answer, mallPageOf, refuse } from '../wiring/answer'
import { amount, count, filled, idNumber, listOf, mobile, oneOf, optional, quantity, record, suited, text } from '../wiring/fields'
import { filePath } from '../wiring/files'

const mallPaging = { current: optional(count), size: optional(count) }

const lists = [
  [api.queryOrderListOfUser, 'buyer'],
  [api.orderManagement, 'pharmacist'],
] as const
// Both lists share one handler and differ in the role under which the caller's orders are
// gathered. An empty dealState lets every order through; otherwise the state must match exactly.
// The filter runs before mallPageOf, so paging works on the matching orders.
for (const [list, role] of lists) {
  answer(list, { dealState: text, ...mallPaging }, ({ dealState, ...query }, caller) =>
    mallPageOf(
      shopOrders.of(caller, role).filter(order => !dealState || order.dealState === dealState),
      query,
      rowOf,
    ),
  )
}

const answering = (caller: Person, reqId: string) => orderAnswering(caller, reqId) ?? refuse('该愿望单还没有订单')
answer(api.orderDetailInfo, { reserveId: text, reqId: text }, ({ reserveId, reqId }, caller) => {
  // A filled reqId wins and reserveId is then ignored; with an empty reqId the order is looked up
  // by reserveId.
  const order = reqId ? answering(caller, reqId) : orderFor(caller, reserveId)
  return {
    reserveOrderMst: { ...masterOf(order), wishId: wishBehind(caller, order) },
    reserveOrderHistory: { reserveOrderId: order.id },
    refundRequest: order.refund?.refundRequest,
    waitPayTime: order.waitPayTime,
    DimOrgSaleShop: order.shop,
  }
})

const byOrder = { orderId: filled }
answer(api.orderDetailDrugList, byOrder, ({ orderId }, caller) => shopOrders.find(caller, orderId).dtlList)
answer(api.queryCancelOrderInfo, byOrder, ({ orderId }, caller) => {
  const order = orderFor(caller, orderId)
  return { reserveOrderMst: masterOf(order), reserveDrugInfoVos: order.dtlList }
})
// An order without a refund is refused here, while orderDetailInfo leaves refundRequest undefined
// for it.
answer(api.refundDetail, byOrder, ({ orderId }, caller) => shopOrders.find(caller, orderId).refund ?? refuse('该订单没有退款'))

// Takes the last entry of the route. An empty route gives an undefined remark instead of an error.
answer(api.searchOrderLogistics, { mailNumber: filled }, ({ mailNumber }, caller) => ({ remark: routeOf(caller, mailNumber).at(-1)?.remark }))
answer(api.routeQueryOrder, { mailNumber: filled, phoneStr: text }, ({ mailNumber, phoneStr }, caller) => routeOf(caller, mailNumber, phoneStr))

// --- buying -----------------------------------------------------------------------------------------

answer(api.getFreight, { province: filled, payable: amount }, ({ province, payable }) => freightFor(province, payable))
answer(
  api.payOrderOfBuyNow,
  { addressId: filled, readVersion: text, payable: amount, postage: amount, dtlList: listOf(record({ dimDrugId: filled, drugNum: quantity }), 20) },
  ({ dtlList, ...purchase }, caller) => {
    // The code comes back as reserveOrderCode but goes out under the key reverseOrderCode, so the
    // reply is built by hand instead of passing the result through.
    const { id, reserveOrderCode } = checkout(caller, { ...purchase, wanted: dtlList })
    return { id, reverseOrderCode: reserveOrderCode }
  },
)
answer(api.confirmReceipt, { id: filled }, ({ id }, caller) => receive(shopOrders.find(caller, id, 'receive')))
answer(api.applyForRefund, { reserveOrderId: filled, reason: oneOf('0', '1', '2', '3', '4', '5'), explain: text }, ({ reserveOrderId, reason, explain }, caller) =>
  giveUp(caller, shopOrders.find(caller, reserveOrderId, 'cancel'), reason, explain),
)

// --- prescription drugs -----------------------------------------------------------------------------

const validCard = suited(idNumber, IdentityCodeValid, '请输入正确的身份证号')
/**
 * These fields arrive as user in makeUpOrderPrescription; applyDivuduInquiry builds an object with
 * the same four keys from its own field names. A change here must be matched there.
 */
const person = { username: filled, idCard: validCard, contactPhone: filled, diagnosis: filled }

/** Does what needs to know who takes the drugs of an order: a person whom the buyer keeps without a number has it from then on, and what was told of their health counts here, too. */
function withTaker<T>(caller: Person, { cloudUserId }: { cloudUserId: string }, { username: userName, idCard }: { username: string; idCard: string }, act: () => T) {
  // The buyer comes from the order, not from the caller, who may be a pharmacist acting for them.
  // The order must name an existing person.
  const [buyer, taker] = [personOf(cloudUserId)!, { userName, idCard }]
  // The check comes first: if it throws, act does not run and no number is learned.
  checkNumber(buyer, undefined, taker, caller)
  // The result is not awaited, so act has to finish its work synchronously. If it throws,
  // learnNumber is skipped and a failed request leaves no number behind.
  const done = act()
  learnNumber(buyer, undefined, taker)
  return done
}

answer(api.orderPrescription, byOrder, ({ orderId: reserveOrderId }, caller) => {
  const order = orderFor(caller, reserveOrderId)
  // A prescription already on the order takes precedence. Failing that, the reply is what the
  // partner was asked, with the order's id put in last so that it overrides one of the same name;
  // with neither, it is null.
  const asked = partner.userAskedFor(order)
  return order.prescription ?? (asked ? { ...asked, reserveOrderId } : null)
})
answer(api.prescriptionHistory, (_, caller) => lastPrescriptionOf(caller))
// The work is done by the field check: a bad number is turned away before the handler runs, and
// null means it passed.
answer(api.validateIdCard, { idCard: validCard }, () => null)
answer(
  api.makeUpOrderPrescription,
  { reserveOrderId: filled, readVersion: text, ...person, cloudImgAttachmentROList: listOf(record({ originFileUrl: filePath }), 3) },
  ({ reserveOrderId, readVersion, cloudImgAttachmentROList, ...user }, caller) => {
    const order = orderFor(caller, reserveOrderId, 'prescribe')
    // What the hospital refuses is for the pharmacist to decide, never for the buyer.
    if (hospitalPrescribes.on && order.cloudUserId === caller.id) refuse('该订单由合作医院问诊开方，如有疑问请联系药师')
    withTaker(caller, order, user, () => prescribe(order, { ...user, cloudImgAttachmentVOList: cloudImgAttachmentROList }, readVersion))
    // The buyer's own request ends here. What follows is for somebody else filling in the details
    // on the buyer's behalf.
    if (order.cloudUserId === caller.id) return
    // Sets the pharmacist if the order has none; one already set stays, even when a different
    // pharmacist completes the details.
    order.pharmacistId ??= caller.id
    tellNext(order, '药师已为您完善用药信息，')
  },
)

answer(api.queryDivuduDiagnoseList, { reserveOrderMstId: filled, idcard: validCard }, ({ reserveOrderMstId }, caller) =>
  partner.diagnosesFor(shopOrders.find(caller, reserveOrderMstId)),
)
const disease = record({ diseaseId: filled, diseaseName: filled })
/**
 * The question must be answered, but "no" is an answer: '0' is a non-empty string and passes,
 * while a missing value gets the message.
 */
const asked = suited(optional(oneOf('1', '0')), has => !!has, '请填写其他病史')
/**
 * All of these end up in told through the rest pattern below and go to inquiryHealth.read, so a
 * question added here reaches it without a change to the handler.
 */
const history = {
  ...{ liverType: asked, liverDesc: text, renalType: asked, renalDesc: text, amhtype: asked, amh: text },
  ...{ pmhtype: asked, pmh: text, fmhtype: asked, fmh: text, nurseType: asked, nurseDesc: text },
}
answer(
  api.applyDivuduInquiry,
  { outOrderId: filled, name: filled, idcard: validCard, phoneNo: mobile, diseaseInfos: listOf(disease, 3), formerHealth, ...history },
  ({ outOrderId, name, idcard: idCard, phoneNo, diseaseInfos, formerHealth, ...told }, caller) => {
    // An empty list would otherwise be joined into an empty diagnosis on the next line.
    if (!diseaseInfos.length) refuse('请选择疾病')
    // The partner is given one text for all diseases: the names A and B become "A、B". The ids are
    // not passed on.
    const user = { username: name, idCard, contactPhone: phoneNo, diagnosis: diseaseInfos.map(({ diseaseName }) => diseaseName).join('、') }
    const order = shopOrders.find(caller, outOrderId, 'inquire')
    // The partner is asked before the health answers are stored, so a request that throws leaves
    // the caller's health record as it was.
    const divuduImUrl = withTaker(caller, order, user, () => partner.ask(order, user))
    tellHealth(caller.id, { ...user, userName: name }, inquiryHealth.read(told), formerHealth)
    return { divuduImUrl }
  },
)
answer(api.getDivuduInquiryPresc, { reserveOrderMstId: filled }, ({ reserveOrderMstId }, caller) => ({
  imgPrescUrl: partner.prescriptionPicture(shopOrders.find(caller, reserveOrderMstId)),
}))
