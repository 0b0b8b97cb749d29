import { timeStamp } from '@/common/dates'
import { flagOf, isSet } from '@/common/records'
import type { WishDrugLine } from '@/features/shop/records'
import { isInShop, isPayable, OTHER_REASON } from '@/features/shopOrders/records'
import type { PreparedOrder } from '@/features/wishes/api'
import { isNew, isSale, isUnpaid, isUnsold, objectionToAnswer, type ResponseState, type WishOrder, type WishState } from '@/features/wishes/records'
import { newId, numberFrom } from '../tables/ids'
import { personOf, type Person } from '../tables/people'
import { gone, refuse } from '../wiring/answer'
import { rewrite } from '../wiring/versions'
import { addNote } from './boards'
import { drugOf } from './catalogue'
import { answerersOf, answersTo, isInCharge, looksAfter, objectionTo, tellOfShop } from './customers'
import { notify } from './notify'
import { OrderKind } from './orders'
import { freightFor, giveUp, lineOf, masterOf, place, settle, tellNext, tellPharmacist, type StoredOrder } from './shopOrders'

// What customers wish for, and how their pharmacists answer: with words, or with an order that the customer confirms and pays.

type StoredWish = Omit<WishOrder, 'reserveOrderMstResp'> & { order?: StoredOrder }

export const wishes = new OrderKind(
  '愿望单',
  'dealState',
  {
    customer: ({ id }: Person, wish: StoredWish) => wish.cloudUserId === id,
    pharmacist: (person: Person, wish: StoredWish) => isInCharge(person, wish.cloudUserId, wish.dealUserId) || (isNew(wish) && answerersOf(wish.cloudUserId).includes(person)),
    /** Might have answered it, and learns who was faster; what was ordered is none of theirs. */
    colleague: (person: Person, { cloudUserId }: StoredWish) => answerersOf(cloudUserId).includes(person),
  },
  {
    cancel: { by: ['customer'], from: isNew.states, to: 'CANCELLED' },
    answer: { by: ['pharmacist', 'colleague'], from: isNew.states, to: 'FINISH' },
    offer: { by: ['pharmacist'], from: isNew.states, to: 'WAIT_PAY' },
    pay: { from: ['WAIT_PAY'], to: 'FINISH' },
    payAhead: { from: ['WAIT_PAY'], to: 'WAIT_CONFIRM' },
    giveUp: { from: [...isUnpaid.states, ...isUnsold.states], to: 'CANCELLED' },
    sell: { by: ['pharmacist'], from: ['WAIT_CONFIRM'], to: 'FINISH' },
    /** The customer didn't want it any more, and doesn't get the money back. */
    resume: { from: ['FINISH'], to: 'WAIT_CONFIRM' },
  },
  ({ cloudUserId, dealUserId }) => tellOfShop(cloudUserId, dealUserId, ...answerersOf(cloudUserId).map(({ id }) => id)),
)

/** A wish as the app reads it. Where its pharmacist has left, the customer turns to another. */
export const wishOf = ({ order, ...wish }: StoredWish) => ({
  ...wish,
  ...(personOf(wish.dealUserId)?.isClosed && { dealUserId: undefined, dealUserName: undefined }),
  reserveOrderMstResp: order ? masterOf(order) : ('' as const),
})

/** The order that answers a wish, for its customer and whoever answered. */
export const orderAnswering = (caller: Person, id: string) => wishes.of(caller, 'customer', 'pharmacist').find(wish => wish.id === id)?.order

/** The wish that an order answers, for the same. */
export const wishBehind = (caller: Person, order: StoredOrder) => wishes.of(caller, 'customer', 'pharmacist').find(wish => wish.order === order)?.id

/** A wish for whoever opens it. */
export const wishFor = (caller: Person, id: string) => wishOf({ ...wishes.find(caller, id), order: orderAnswering(caller, id) })

/** Answered wishes stay in the list of the answered ones, whatever becomes of them; a wish taken back stands nowhere. */
const isIn = (dealState: WishState) => (wish: StoredWish) => (isNew({ dealState }) ? isNew(wish) : !!wish.responseDate)

export const wishesOf = (customer: Person, state: WishState) => wishes.of(customer, 'customer').filter(isIn(state))
/** What waits for an answer stands with all who may give it, and what was answered with whoever did. */
export const inboxOf = (pharmacist: Person, state: WishState) => wishes.of(pharmacist, 'pharmacist').filter(isIn(state))
/** How many wishes a pharmacist has answered. */
export const countServedBy = (pharmacistId: string) => wishes.all.filter(({ dealUserId, responseDate }) => dealUserId === pharmacistId && responseDate).length

// --- the customer -----------------------------------------------------------------------------------

type New = Pick<StoredWish, 'contactPhone' | 'reqDesc' | 'fileList'> & Partial<StoredWish>

function newWish(customer: Person, content: New): StoredWish {
  const id = newId()
  const pharmacist = answersTo(customer.id)
  return {
    id: `wish${id}`,
    reqOrderCode: numberFrom('YW', id),
    submitDate: timeStamp(),
    cloudUserId: customer.id,
    userName: customer.userName,
    mobilePhone: customer.mobilePhone,
    sourceFrom: 'APP',
    dataEntrance: 'NORMAL',
    dealState: 'NORMAL',
    dealUserId: pharmacist?.id,
    dealUserName: pharmacist?.userName,
    ...content,
  }
}

/** Takes a wish; its drugs are those of the catalogue. */
export function register(customer: Person, { wanted, ...content }: New & { wanted: { drugId: string; drugNum: number }[] }) {
  const dtlList = wanted.map(({ drugId, drugNum }): WishDrugLine => {
    const { drugName, spec: drugSpec, factoryName: drugFactory, packageUnit, drugImgUrl, price } = drugOf(drugId)
    return { id: `line${newId()}`, drugId, drugNum, drugName, drugSpec, drugFactory, packageUnit, drugImgUrl, price: Number(price) }
  })
  const wish = wishes.add(newWish(customer, { ...content, dtlList }))
  // One pharmacist finds it on the board; where others may answer it too, these hear of it here.
  call(
    answerersOf(customer.id).filter(({ id }) => id !== wish.dealUserId),
    wish,
  )
  return wish
}

/** Tells pharmacists of a wish that waits for one of them. */
function call(pharmacists: Person[], wish: StoredWish) {
  const { id, userName, dealState } = wish
  for (const pharmacist of pharmacists)
    notify(pharmacist.id, {
      msgType: '1',
      msgTitle: '愿望单',
      msgContent: `${userName}的愿望单等待${isNew(wish) ? '响应' : '销售确认'}`,
      msgUrl: `/pages/online-shop/doctor/demand/detail?id=${id}`,
      isPast: () => wish.dealState !== dealState,
    })
}

export const takeBack = (customer: Person, id: string) => wishes.take('cancel', wishes.find(customer, id, 'cancel'))
/** Nobody answers a customer who has left, or sells what was kept for them. What waited for a pharmacist who has left waits for the others. */
export function leaveWishes(leaver: Person) {
  for (const wish of wishes.of(leaver, 'customer')) {
    if (isNew(wish)) wishes.take('cancel', wish)
    if (isUnsold(wish)) wishes.take('giveUp', wish)
  }
  for (const wish of wishes.all) {
    const { cloudUserId, dealUserId, order } = wish
    const isLeft = isNew(wish) ? looksAfter(leaver, cloudUserId) : isUnsold(wish) && dealUserId === leaver.id && isInShop(order!)
    if (!isLeft) continue
    const others = answerersOf(cloudUserId, leaver)
    call(others, wish)
    tellOfShop(cloudUserId, ...others.map(({ id }) => id))
  }
}

/** The order that a pharmacist prepared for a customer, as long as it can be changed. */
function preparedOrder(customer: Person, id: string) {
  const { order } = wishes.of(customer, 'customer').find(({ order }) => order?.id === id) ?? gone('订单不存在')
  if (!isPayable(order!)) refuse('订单状态已变更，请刷新后重试')
  return order!
}

type Receiver = Omit<PreparedOrder, 'payable' | 'postage' | 'deliveryType' | 'payMethod' | 'cloudUserId' | 'remarks' | 'shopId'>

export function changeReceiver(customer: Person, id: string, receiver: Receiver, readVersion?: string) {
  const order = preparedOrder(customer, id)
  if (order.userConfirmFlag === '1') refuse('已确认订单无法修改！')
  if (!receiver.receiveUserName || !receiver.receivePhone) refuse('请先填写姓名/电话')
  if (order.deliveryType === 'DELIVERY_MAIL' && !receiver.addressDetail) refuse('请先填写地址')
  // Nothing of the former address stays.
  rewrite(
    order,
    order.deliveryType === 'DELIVERY_MAIL' ? { areaInitCode: undefined, ...receiver } : { receiveUserName: receiver.receiveUserName, receivePhone: receiver.receivePhone },
    readVersion,
  )
  tellOfShop(customer.id, order.pharmacistId)
}

export function confirm(customer: Person, id: string) {
  const order = preparedOrder(customer, id)
  order.userConfirmFlag = '1'
  tellOfShop(customer.id, order.pharmacistId)
  if (order.payMethod === 'OFFLINE_PAYMENT') tellPharmacist(order, '预约信息已确认，请在收款后登记', { isPast: () => !isPayable(order) })
}

// --- the pharmacist ---------------------------------------------------------------------------------

export interface Offer extends Omit<PreparedOrder, 'payable' | 'cloudUserId'> {
  lines: { dimDrugId: string; drugNum: number; sellPrice: number; shopId: string }[]
}

interface Words {
  responseState: ResponseState
  responseDesc?: string
  remarks?: string
}

/** Prepares the order that answers a wish. The pharmacist sets the prices and the freight. */
export function prepare(pharmacist: Person, wish: StoredWish, { responseState }: Words, { lines, postage, ...offer }: Offer) {
  const byMail = offer.deliveryType === 'DELIVERY_MAIL'
  const isLater = responseState === 'DELAY_SALE'
  if (!offer.receiveUserName || !offer.receivePhone) refuse('请填写取药人和预留电话')
  if (byMail ? !offer.addressDetail || !offer.provinceName : !offer.shopId) refuse(byMail ? '请填写收货地址' : '请选择自提门店')
  if (lines.some(({ drugNum }) => drugNum >= 99)) refuse('超出药品购买限制')
  if (isLater && offer.payMethod !== 'OFFLINE_PAYMENT') refuse('延迟销售仅支持线下支付')
  const usual = byMail ? freightFor(offer.provinceName!, 0).freight : 0
  const order = place({
    ...offer,
    cloudUserId: wish.cloudUserId,
    pharmacistId: pharmacist.id,
    reqOrderCode: wish.reqOrderCode,
    lines: lines.map(({ dimDrugId, drugNum, sellPrice, shopId }) => lineOf(drugOf(dimDrugId), drugNum, sellPrice, shopId)),
    freight: byMail ? { freight: Math.max(usual, postage), finalFreight: postage, derate: Math.max(0, usual - postage) } : undefined,
    paid() {
      order.unsoldFlag = flagOf(isLater)
      wishes.take(isLater ? 'payAhead' : 'pay', wish)
    },
    closed: () => wishes.take('giveUp', wish),
    resumed: () => void (isSet(order.unsoldFlag) && !isUnsold(wish) && wishes.take('resume', wish)),
  })
  return order
}

/** Writes the answer down. */
export function answerWith(pharmacist: Person, wish: StoredWish, words: Words, order?: StoredOrder) {
  Object.assign(wish, words, { dealUserId: pharmacist.id, dealUserName: pharmacist.userName, responseDate: timeStamp(), order })
  wishes.take(order ? 'offer' : 'answer', wish)
}

/** The customer finds the order in the pharmacist's board. */
function sendCard(pharmacist: Person, { id: requireId, cloudUserId: toUserId }: StoredWish, { id: reserveId, dtlList }: StoredOrder) {
  const { id: doctorId } = pharmacist
  const card = { drugName: dtlList.map(({ drugName }) => drugName).join('、'), reserveId, requireId }
  addNote(pharmacist, { fromUserId: doctorId, toUserId, doctorId, msgType: 'DRUG_SEARCH_ONLINE_RESERVE', msgJson: JSON.stringify(card) })
}

/** Answers a wish, with an order where something is sold. */
export function respond(pharmacist: Person, id: string, words: Words, offer?: Offer) {
  const wish = wishes.find(pharmacist, id, 'answer')
  const objection = objectionToAnswer(wish, pharmacist.id)
  if (objection) refuse(objection)
  const order = isSale(words.responseState) ? prepare(pharmacist, wish, words, offer ?? refuse('请填写预约单')) : undefined
  answerWith(pharmacist, wish, words, order)
  if (order) sendCard(pharmacist, wish, order)
  notify(wish.cloudUserId, { msgType: '1', msgTitle: '愿望单', msgContent: '药师已响应您的愿望单', msgUrl: `/pages/online-shop/patient/demand/middle?id=${wish.id}` })
}

/** Orders for a customer who hasn't wished for anything. */
export function orderForCustomer(pharmacist: Person, customerId: string, offer: Offer) {
  const objection = objectionTo(pharmacist, customerId)
  if (objection) refuse(objection)
  const wish = newWish(personOf(customerId)!, { contactPhone: offer.contactPhone ?? '', sourceFrom: 'AGENT_ORDER', dataEntrance: 'AGENT_NORMAL' })
  const words = { responseState: 'COMMON_SALE', remarks: offer.remarks }
  const order = prepare(pharmacist, wish, words, offer)
  answerWith(pharmacist, wishes.add(wish), words, order)
  sendCard(pharmacist, wish, order)
}

/** The customer has paid the pharmacist. */
export function takeMoney(pharmacist: Person, orderId: string) {
  const { order } = wishes.of(pharmacist, 'pharmacist').find(wish => wish.order?.id === orderId) ?? gone('订单不存在')
  if (order!.payMethod !== 'OFFLINE_PAYMENT') refuse('该订单由用户在线支付')
  settle(order!, pharmacist)
}

/** Sells what was paid for later delivery, or learns that the customer doesn't need it any more. */
export function finish(pharmacist: Person, id: string, sells: boolean, words: Partial<Words>) {
  const wish = wishes.find(pharmacist, id, 'sell')
  const { order } = wish
  if (!order || !isUnsold(wish)) return refuse('愿望单状态已变更，请刷新后重试')
  // The customer may have asked for the money back meanwhile.
  const isWanted = isInShop(order)
  if (sells && !isWanted) refuse('用户已申请退款，不能销售')
  if (!sells && isWanted) giveUp(pharmacist, order, OTHER_REASON, words.responseDesc || '药师确认用户不需要')
  order.unsoldFlag = flagOf(!sells)
  if (!sells) Object.assign(wish, words)
  wishes.take('sell', wish)
  if (sells) tellNext(order, '药师已确认销售，')
}
