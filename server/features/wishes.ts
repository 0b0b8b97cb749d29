/*
 * Carries a wish from the customer who submits it to the pharmacist who responds, and on to the
 * order that may come of it. The customer registers, lists, withdraws and confirms; the pharmacist
 * reads an inbox, responds with or without an offer, finishes the wish or records payment. A
 * pharmacist can also order for a customer without a wish, using the same fields as an offer. The
 * handlers check and rename fields, while the state of a wish changes in the engine.
 */
import { finds } from '@/common/search'
import { submitRequireOrderByPatient } from '@/features/shop/api'
import * as api from '@/features/wishes/api'
import { customersByPhone, objectionTo, pharmacistOf } from '../engines/customers'
import { changeReceiver, confirm, finish, inboxOf, orderForCustomer, register, respond, takeBack, takeMoney, wishesOf, wishFor, wishOf, type Offer } from '../engines/wishes'
import { labelOf } from '../tables/dictionaries'
import { isPharmacist } from '../tables/people'
import { answer, mallPageOf, pageOf, refuse } from '../wiring/answer'
import { count, filled, flag, listOf, mobile, money, oneOf, optional, paging, quantity, record, suited, text } from '../wiring/fields'
import { storedPath } from '../wiring/files'

const states = oneOf('NORMAL', 'FINISH')
const pictures = listOf(text, 3)
/**
 * The client sends ids of uploaded pictures; the wish keeps each id together with the path derived
 * from it.
 */
const stored = (ids: string[]) => ids.map(id => ({ id, originFileUrl: storedPath(id) }))

// --- the customer -----------------------------------------------------------------------------------

answer(
  submitRequireOrderByPatient,
  { contactPhone: mobile, reqDesc: text, fileList: pictures, dtlList: listOf(record({ drugId: filled, drugNum: quantity }), 20) },
  ({ fileList, dtlList, ...wish }, caller) => register(caller, { ...wish, fileList: stored(fileList), wanted: dtlList }).id,
)
// An empty dealUserId leaves the list unfiltered; a filled one keeps the wishes handled by that
// person.
answer(api.queryRequireList, { dealState: states, dealUserId: text, ...paging }, ({ dealState, dealUserId, ...query }, caller) =>
  pageOf(
    wishesOf(caller, dealState).filter(wish => !dealUserId || wish.dealUserId === dealUserId),
    query,
    wishOf,
  ),
)
for (const getInfo of [api.getRequireInfo, api.getRequireInfos]) answer(getInfo, { id: filled }, ({ id }, caller) => wishFor(caller, id))
// takeBack has to throw to report a failure, since the reply is true whenever it returns.
answer(api.cancelReqMstByPatient, { reqMstId: filled }, ({ reqMstId }, caller) => {
  takeBack(caller, reqMstId)
  return true
})

/**
 * Shared by the customer's change of address and, through prepared, by the pharmacist's offers and
 * orders: a field added here reaches all of them.
 */
const receiver = {
  receiveUserName: text,
  receivePhone: text,
  contactPhone: text,
  addressDetail: text,
  areaCode: text,
  areaName: text,
  cityCode: text,
  cityName: text,
  provinceCode: text,
  provinceName: text,
}
// readVersion is taken out so that change holds nothing but receiver fields.
answer(api.updateReserveOrder, { id: filled, readVersion: text, ...receiver }, ({ id, readVersion, ...change }, caller) => changeReceiver(caller, id, change, readVersion))
answer(api.updateUserReserveOrder, { id: filled }, ({ id }, caller) => confirm(caller, id))

// --- the pharmacist ---------------------------------------------------------------------------------

answer(api.wishOrder, { cloudUserId: text, keyword: text, dealStates: states, ...paging }, ({ cloudUserId, keyword, dealStates, ...query }, caller) => {
  // The keyword is matched against the contact phone alone, not against the description or the
  // drugs. An empty cloudUserId admits all customers.
  const found = inboxOf(caller, dealStates).filter(wish => (!cloudUserId || wish.cloudUserId === cloudUserId) && finds(keyword, wish.contactPhone))
  return pageOf(found, query, wishOf)
})

const prepared = {
  ...receiver,
  areaInitCode: text,
  remarks: text,
  shopId: text,
  postage: money,
  deliveryType: oneOf('DELIVERY_MAIL', 'SELF_RAISE'),
  payMethod: oneOf('ONLINE_PAYMENT', 'OFFLINE_PAYMENT'),
}
const lines = listOf(record({ dimDrugId: filled, drugNum: quantity, sellPrice: money, shopId: filled }), 50)

const words = { remarks: text, responseDesc: text }
/**
 * A state passes if the dictionary gives it a label different from the code itself. A code that
 * labelOf hands back unchanged is refused.
 */
const answerState = suited(filled, state => labelOf('RESPONSE_STATE', state) !== state, '请选择响应情况')
const offer = record({ ...prepared, dtlList: lines })
/**
 * Renames dtlList to lines, the name the engine's Offer uses. Both a response with an offer and a
 * direct order pass through here, so they reach the engine in one shape.
 */
const offered = ({ dtlList, ...order }: ReturnType<typeof offer>): Offer => ({ ...order, lines: dtlList })

// A response may come without an offer, for instance when there is nothing to sell; respond then
// gets undefined as its last argument.
answer(api.response, { id: filled, responseState: answerState, ...words, resMst: optional(offer) }, ({ id, resMst, ...answered }, caller) =>
  respond(caller, id, answered, resMst && offered(resMst)),
)
// The flag becomes a boolean: '1' is true and any other value false.
answer(api.updateWaitConfirmReqOrder, { id: filled, sellFlag: flag, ...words }, ({ id, sellFlag, ...said }, caller) => finish(caller, id, sellFlag === '1', said))
answer(api.updateReserveOrderPayState, { id: filled }, ({ id }, caller) => takeMoney(caller, id))

// Two api calls lead to one action. With cloudUserId taken out, the rest has exactly the fields of
// an offer and can go through offered.
for (const submit of [api.daikexiadan, api.submitReqImAgentOrderByDoctor]) {
  answer(submit, { cloudUserId: filled, ...prepared, dtlList: lines }, ({ cloudUserId, ...order }, caller) => orderForCustomer(caller, cloudUserId, offered(order)))
}

answer(api.bindPhone, { mobilePhone: text, current: optional(count), size: optional(count) }, ({ mobilePhone, ...query }, caller) => {
  // Stands before the search, so that other callers learn nothing about which numbers are known.
  if (!isPharmacist(caller)) refuse('只有药师可以查询用户')
  // The person's id is sent twice, as id and as cloudUserId. A customer without a pharmacist gets
  // an undefined doctorUserName.
  return mallPageOf(customersByPhone(mobilePhone), query, ({ id, userName, mobilePhone }) => ({
    id,
    cloudUserId: id,
    userName,
    mobilePhone,
    doctorUserName: pharmacistOf(id)?.userName,
  }))
})
answer(api.doctorValidate, { cloudUserId: filled }, ({ cloudUserId }, caller) => {
  // objectionTo gives the reason as text, which becomes the refusal; null tells the caller that
  // they may order for this customer.
  const objection = objectionTo(caller, cloudUserId)
  return objection ? refuse(objection) : null
})
