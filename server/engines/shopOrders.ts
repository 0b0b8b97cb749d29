import type { Buying, Rewriting } from '@/common/agreed'
import { addDays, formatDate, timeStamp } from '@/common/dates'
import { billText, cents, costOf, sumOf } from '@/common/money'
import { isPickUp } from '@/common/orders'
import { isSet } from '@/common/records'
import type { MailAddress } from '@/features/addresses/records'
import {
  inquiryOf,
  isGivenUp,
  isInShop,
  isReceived,
  isSent,
  isUnpaid,
  lacksPrescription,
  OTHER_REASON,
  reasonsFor,
  showCodes,
  waitsFor,
  type Awaited,
  type OrderPrescription,
  type Refund,
  type RefundState,
  type ReserveLine,
  type ReserveOrder,
} from '@/features/shopOrders/records'
import type { ShelfDrug } from '../tables/drugs'
import { newId, numberFrom } from '../tables/ids'
import { personOf, type Person } from '../tables/people'
import { gone, refuse } from '../wiring/answer'
import { rewrite } from '../wiring/versions'
import { addressFor } from './addresses'
import { soldOnline } from './catalogue'
import { answerersOf, inPlaceOf, isInCharge, tellOfShop } from './customers'
import { knownText } from './health'
import { notify } from './notify'
import { OrderKind, type Moves } from './orders'
import { asRead, endPayment, openPayment } from './payments'
import { shopSeenFrom } from './shops'

// The orders of the online shop: bought by customers or prepared by their pharmacists, paid, sent in parcels, received, or given
// up. What the shop's back office does stands on /dev.

export interface StoredOrder extends ReserveOrder {
  cloudUserId: string
  reserveOrderCode: string
  dtlList: ReserveLine[]
  /** The pharmacist who prepared it, or settled what the partner hospital had refused. */
  pharmacistId?: string
  refund?: Refund
  prescription?: OrderPrescription
  /** Why it was given up, in words. */
  closedFor?: string
  /** The number of the wish that it answers. */
  reqOrderCode?: string
  /** Runs when the money is there, when nobody pays, and when the money that was asked back stays. */
  paid?: () => void
  closed?: () => void
  resumed?: () => void
}

const PAY_DAYS = 1

/** The pharmacists with whom an order stands, or stood, because the partner hospital refused it. */
const settlersOf = (order: StoredOrder) => (inquiryOf(order) === 'failed' ? answerersOf(order.cloudUserId) : [])

export const show = (order: StoredOrder) => tellOfShop(order.cloudUserId, order.pharmacistId, ...settlersOf(order).map(({ id }) => id))

export const shopOrders = new OrderKind(
  '药品订单',
  'dealState',
  {
    buyer: ({ id }: Person, order: StoredOrder) => order.cloudUserId === id,
    /** What the partner hospital refuses to somebody without a pharmacist stands with all of them, until one has settled it. */
    pharmacist: (person: Person, order: StoredOrder) =>
      isInCharge(person, order.cloudUserId, order.pharmacistId) || (awaitedIn(order) === 'verdict' && settlersOf(order).includes(person)),
  },
  {
    pay: { from: ['WAIT_PAY'], to: 'WAIT_SHIP' },
    cancel: { by: ['buyer'], from: ['WAIT_PAY'], to: 'CANCELLED' },
    askMoneyBack: { by: ['buyer'], from: isInShop.states, to: 'CANCELLED' },
    refuseMoney: { from: ['CANCELLED'], to: 'WAIT_SHIP' },
    prescribe: { by: ['buyer', 'pharmacist'], from: isInShop.states },
    inquire: { by: ['buyer'], from: isInShop.states },
    send: { from: ['WAIT_SHIP', 'SHIPPED'], to: 'SHIPPED' },
    receive: { by: ['buyer'], from: ['SHIPPED'], to: 'FINISH' },
  },
  show,
)

/** An order for whoever opens it. Of several pharmacists with whom it stood, the others learn what became of it. */
export function orderFor(caller: Person, id: string, step?: Parameters<typeof shopOrders.take>[0]) {
  const order = shopOrders.all.find(order => order.id === id)
  if (order && settlersOf(order).includes(caller) && !shopOrders.of(caller).includes(order)) {
    if (order.pharmacistId) gone(`${personOf(order.pharmacistId)?.userName}已处理该订单`)
    if (isGivenUp(order)) gone('用户已取消订单')
  }
  return shopOrders.find(caller, id, step)
}

/** The order under its own number, or that of the wish which it answers, for whoever pays it. */
export const orderNumbered = (buyer: Person, code: string) =>
  shopOrders.of(buyer, 'buyer').find(({ reserveOrderCode, reqOrderCode }) => code && [reserveOrderCode, reqOrderCode].includes(code)) ?? gone('订单不存在')

const news = ({ id }: StoredOrder, msgContent: string, side = 'patient/order') =>
  ({ msgType: '1', msgTitle: '药品订单', msgContent, msgUrl: `/pages/online-shop/${side}/orderDetail?reserveId=${id}` }) as const
const tellBuyer = (order: StoredOrder, msgContent: string) => notify(order.cloudUserId, news(order, msgContent))

interface Told {
  /** Where nobody has prepared it. */
  whom?: Person[]
  /** Who did it, and needn't hear of it. */
  teller?: Person
  isPast?: () => boolean
}
export function tellPharmacist(order: StoredOrder, msgContent: string, { whom = [], teller, isPast }: Told = {}) {
  for (const pharmacist of order.pharmacistId ? inPlaceOf(order.pharmacistId, order.cloudUserId) : whom)
    if (pharmacist !== teller) notify(pharmacist.id, { ...news(order, `${order.userName}：${msgContent}`, 'doctor/demand'), isPast })
}

/** Asks pharmacists to settle what the partner hospital refused. */
export function callSettlers(order: StoredOrder, whom = order.pharmacistId ? inPlaceOf(order.pharmacistId, order.cloudUserId) : settlersOf(order)) {
  const asking = news(order, `${order.userName}：合作医院不予开方，请核实用药信息`, 'doctor/demand')
  for (const { id } of whom) notify(id, { ...asking, isPast: () => awaitedIn(order) !== 'verdict' })
}

/** What a paid order waits for now. */
const awaitedIn = (order: StoredOrder) => waitsFor(order, hospitalPrescribes.on)

/** What comes next, for the buyer of a paid order: nobody comes for drugs that can't be had yet. */
function nextOf(order: StoredOrder) {
  const ready = isPickUp(order) ? '请到店取药' : '药房将为您发货'
  const sold = isSet(order.unsoldFlag) ? '药师确认销售后将通知您' : ready
  const steps: Partial<Record<Awaited, string>> = {
    user: `请完善用药人信息，之后${sold}`,
    hospital: `处方开具后${sold}`,
    verdict: '处方开具失败，请联系药师或申请退款',
  }
  return steps[awaitedIn(order)!] ?? sold
}

/** Tells the buyer how an order stands, which is no news any more once it waits for something else. */
function tellStanding(order: StoredOrder, msgContent: string) {
  const awaited = awaitedIn(order)
  notify(order.cloudUserId, { ...news(order, msgContent), isPast: () => awaitedIn(order) !== awaited })
}
/** The same by what comes next. */
export const tellNext = (order: StoredOrder, happened: string) => tellStanding(order, `${happened}${nextOf(order)}`)

/** The buyer waits for an order, and so does the pharmacist who prepared it: both hear that nothing comes of it, but for whoever ended it. */
function tellEnd(order: StoredOrder, msgContent: string, endedBy?: Person) {
  if (endedBy?.id !== order.cloudUserId) tellBuyer(order, msgContent)
  tellPharmacist(order, msgContent, { teller: endedBy })
}

// --- as the app sees it -------------------------------------------------------------------------------

/** Whose request was refused has the order again, and may ask anew while it is in the shop. */
const asksForMoney = ({ refund }: StoredOrder) => !!refund && refund.refundRequest.refundState !== 'REJECTED'

function showCode(order: StoredOrder): number | undefined {
  if (isUnpaid(order)) return order.payMethod === 'OFFLINE_PAYMENT' ? showCodes.payPharmacist : showCodes.pay
  if (isSent(order) && !isReceived(order)) return showCodes.shipped
  if (asksForMoney(order)) return showCodes.refund
  if (lacksPrescription(order)) return showCodes.lacksPrescription
  if (!isInShop(order) || order.dtlList.some(({ logisticsType }) => logisticsType)) return undefined
  return order.otcFlag ? showCodes.prescribed : showCodes.paid
}

/** The order without what the server alone needs, under its other name for the number. */
export function masterOf(order: StoredOrder) {
  const { reserveOrderCode, reqOrderCode, pharmacistId, refund, prescription, paid, closed, resumed, closedFor, ...master } = order
  const code = showCode(order)
  const remarks = isGivenUp(order) ? closedFor : order.remarks
  const pharmacist = personOf(pharmacistId)
  return {
    ...master,
    remarks,
    ...(prescription && { patientName: prescription.username }),
    ...(refund && { responseDesc: closedFor }),
    ...(!pharmacist?.isClosed && { dealUserId: pharmacist?.id, dealUserName: pharmacist?.userName }),
    reverseOrderCode: reserveOrderCode,
    refundState: refund?.refundRequest.refundState,
    showType: code === undefined ? undefined : { code },
  }
}

export function rowOf(order: StoredOrder) {
  const { drugName, drugFactory, drugImgUrl, spec, otcType, sellPrice: price, drugNum } = order.dtlList[0]
  return { ...masterOf(order), reserveOrderCode: order.reserveOrderCode, drugName, drugFactory, drugImgUrl, spec, otcType, price, drugNum }
}

// --- placing ----------------------------------------------------------------------------------------

const FREE_FROM = 99
const HOME_REGION = /^(32|江苏)/

/** Parcels within the chain's own region cost less; from a certain sum on they travel free. */
export function freightFor(province: string, goods: number) {
  const freight = HOME_REGION.test(province) ? 6 : 10
  const finalFreight = cents(goods) >= cents(FREE_FROM) ? 0 : freight
  return { freight, finalFreight, derate: freight - finalFreight }
}

/** What a drug is stands in the catalogue, whatever a request says. */
export const lineOf = (drug: ShelfDrug, drugNum: number, sellPrice = Number(drug.price), shopId = 's1'): ReserveLine => ({
  id: `line${newId()}`,
  dimDrugId: drug.id,
  drugName: drug.drugName,
  drugFactory: drug.factoryName,
  drugPackage: drug.packageUnit,
  drugImgUrl: drug.drugImgUrl,
  spec: drug.spec,
  otcType: drug.otcType,
  drugNum,
  markedPrice: Number(drug.price) || '',
  sellPrice,
  shopId,
  shop: shopSeenFrom(shopId),
})

export const goodsOf = (lines: ReserveLine[]) => sumOf(...lines.map(({ sellPrice, drugNum }) => costOf(sellPrice, drugNum)))

const wantedIn = (lines: Pick<ReserveLine, 'dimDrugId' | 'drugNum'>[]) => lines.map(({ dimDrugId, drugNum }): [string, number] => [dimDrugId, drugNum])

type Receiver = Partial<Omit<MailAddress, 'id' | 'cloudUserId' | 'defaultFlag'>>
export interface Placed
  extends
    Receiver,
    Buying,
    Pick<
      StoredOrder,
      'cloudUserId' | 'payMethod' | 'deliveryType' | 'pharmacistId' | 'reqOrderCode' | 'paid' | 'closed' | 'resumed' | 'contactPhone' | 'shopId' | 'remarks' | 'addressId'
    > {
  lines: ReserveLine[]
  freight?: { freight: number; finalFreight: number; derate: number }
}

/** Places an order, which can be paid for a day. */
export function place({ lines, freight = { freight: 0, finalFreight: 0, derate: 0 }, readBill, ...content }: Placed): StoredOrder {
  const drugTotalAmt = goodsOf(lines)
  if (!lines.length || drugTotalAmt <= 0) refuse('请添加药品并填写售价')
  const receipts = asRead({ readBill }, wantedIn(lines), sumOf(drugTotalAmt, freight.finalFreight))
  const id = newId()
  const order: StoredOrder = {
    id: `ro${id}`,
    reserveOrderCode: numberFrom('YY', id),
    dealState: 'WAIT_PAY',
    payState: 'WAIT_PAYMENT',
    createDate: timeStamp(),
    waitPayTime: Date.now(),
    userName: personOf(content.cloudUserId)?.userName,
    otcFlag: lines.some(({ otcType }) => otcType === 'Rx'),
    drugTotalAmt,
    postage: freight.finalFreight,
    beforePostage: freight.freight,
    deratePostage: freight.derate,
    receipts,
    dtlList: lines,
    shop: content.shopId ? shopSeenFrom(content.shopId) : undefined,
    ...content,
  }
  if (order.payMethod === 'ONLINE_PAYMENT') {
    const until = addDays(new Date(), PAY_DAYS).getTime()
    order.payOrderId = openPayment({ payerId: order.cloudUserId, title: order.reserveOrderCode, amount: receipts, until, paid: () => settle(order) })
  }
  return shopOrders.add(order, !!content.pharmacistId || !!content.reqOrderCode)
}

export interface Purchase extends Partial<Rewriting> {
  addressId: string
  /** What the buyer saw: the price of the drugs, and the freight. */
  payable: number
  postage: number
  wanted: { dimDrugId: string; drugNum: number }[]
}

/** A customer buys drugs by mail, at the prices of now. */
export function checkout(buyer: Person, { addressId, readVersion, payable, postage, wanted }: Purchase) {
  const { id, defaultFlag, version, ...receiver } = addressFor(buyer, addressId, readVersion)
  // Its limit counts for the whole order, in however many lines a drug is named.
  const numberOf = (id: string) => wanted.reduce((sum, { dimDrugId, drugNum }) => sum + (dimDrugId === id ? drugNum : 0), 0)
  const lines = wanted.map(({ dimDrugId, drugNum }) => lineOf(soldOnline(dimDrugId, numberOf(dimDrugId)), drugNum))
  const freight = freightFor(receiver.provinceCode || receiver.provinceName, goodsOf(lines))
  const readBill = billText(wantedIn(wanted), sumOf(payable, postage))
  const how = { payMethod: 'ONLINE_PAYMENT', deliveryType: 'DELIVERY_MAIL' } as const
  return place({ ...receiver, ...how, cloudUserId: buyer.id, contactPhone: receiver.receivePhone, addressId, lines, freight, readBill })
}

// --- paying, receiving, giving up -------------------------------------------------------------------

/** While this is on, the partner hospital prescribes what orders lack a prescription for; see partnerHospital.ts. */
export const hospitalPrescribes = { on: false }

/** The money is there, in WeChat or with the pharmacist, who has waited for it. */
export function settle(order: StoredOrder, taker?: Person) {
  shopOrders.take('pay', order)
  Object.assign(order, { payState: 'FINISH_PAYMENT', payOrderDate: timeStamp(), divuduInquiryStatus: order.otcFlag && hospitalPrescribes.on ? '0' : '' })
  order.paid?.()
  tellNext(order, '支付成功，')
  tellPharmacist(order, '订单已支付', { teller: taker })
}

export function receive(order: StoredOrder) {
  if (order.dtlList.some(({ logisticsType }) => !logisticsType)) refuse('还有药品未发出，请收齐后再确认收货')
  shopOrders.take('receive', order)
}

/** No money is taken, or it is given back. */
function close(order: StoredOrder, closedFor: string, closedBy?: Person) {
  shopOrders.take('cancel', order)
  order.closedFor = closedFor
  endPayment(order.payOrderId)
  order.closed?.()
  tellEnd(order, `订单已取消，原因：${closedFor}`, closedBy)
}

const REFUND_DAYS = 3

/** An unpaid order is cancelled at once; for a paid one the shop looks at the request first. */
export function giveUp(caller: Person, order: StoredOrder, reason: string, explain: string) {
  const closedFor = (reason === OTHER_REASON ? explain : reasonsFor(order).find(({ code }) => code === reason)?.text) || '其他'
  if (isUnpaid(order)) return close(order, closedFor, caller)
  if (asksForMoney(order)) refuse('您已申请过退款')
  if (order.dtlList.some(({ logisticsType }) => logisticsType)) refuse('药品已发出，不能申请退款')
  shopOrders.take('askMoneyBack', order)
  order.closedFor = closedFor
  order.refund = {
    refundRequest: { reserveOrderCode: order.reserveOrderCode, refundState: 'WAIT_AUDIT', reason, explain, refundAmount: order.receipts },
    estimateTime: formatDate(addDays(new Date(), REFUND_DAYS), 'yyyy-MM-dd'),
    refundRequestHistories: [],
  }
  moveRefund(order, 'WAIT_AUDIT')
  tellEnd(order, `订单已取消并申请退款，原因：${closedFor}`, caller)
}

/** The shop's decisions; the newest stands first. */
function moveRefund(order: StoredOrder, state: RefundState, rejectReason?: string) {
  const { refundRequest, refundRequestHistories } = order.refund!
  Object.assign(refundRequest, { refundState: state, rejectReason })
  refundRequestHistories.unshift({ refundRequestState: state, createTime: timeStamp() })
  show(order)
}

function grantRefund(order: StoredOrder) {
  moveRefund(order, 'AUDITED')
  tellBuyer(order, '退款申请已审核通过，请等待退款到账')
}

/** The payment didn't go through; it is tried again. */
function failToPayBack(order: StoredOrder) {
  moveRefund(order, 'FAIL')
  tellBuyer(order, '退款未能到账，商家将重新退款')
}

function payBack(order: StoredOrder) {
  moveRefund(order, 'SUCCESS')
  order.refund!.refundRequest.refundSuccessTime = timeStamp().replace(' ', 'T')
  endPayment(order.payOrderId)
  tellBuyer(order, '退款已到账，请注意查收')
}

/** What was paid and isn't paid back is delivered. Whoever heard that nothing comes of it hears this, too. */
function rejectRefund(order: StoredOrder) {
  shopOrders.take('refuseMoney', order)
  order.resumed?.()
  const awaited = awaitedIn(order)
  const reason = awaited === 'pharmacy' ? '药品已备好，无法退款' : '该订单不符合退款条件'
  moveRefund(order, 'REJECTED', reason)
  tellPharmacist(order, `退款申请已被驳回：${reason}，订单继续`, { whom: settlersOf(order), isPast: () => awaitedIn(order) !== awaited })
  tellBuyer(order, `退款申请已被驳回：${reason}。${nextOf(order)}`)
}

/** Whether the buyer has left, who would confirm the receipt. */
const isReceivedByNobody = ({ cloudUserId, dtlList }: StoredOrder) => !!personOf(cloudUserId)?.isClosed && dtlList.every(({ logisticsType }) => logisticsType)

/** A buyer who leaves gets back at once what was paid for drugs that are still in the shop. What a pharmacist who leaves had to settle is for the others. */
export function leaveShopOrders(leaver: Person) {
  for (const order of shopOrders.all) {
    const { cloudUserId, pharmacistId } = order
    if (awaitedIn(order) !== 'verdict' || !isInCharge(leaver, cloudUserId, pharmacistId)) continue
    const others = answerersOf(cloudUserId, leaver)
    callSettlers(order, others)
    tellOfShop(cloudUserId, ...others.map(({ id }) => id))
  }
  for (const order of shopOrders.of(leaver, 'buyer')) {
    if (isUnpaid(order) || isInShop(order)) giveUp(leaver, order, OTHER_REASON, '用户已注销账号')
    if (isGivenUp(order) && order.refund && order.refund.refundRequest.refundState !== 'SUCCESS') payBack(order)
  }
}

// --- prescription data --------------------------------------------------------------------------------

/** Who takes the drugs; the shop sends them once it knows. */
export function prescribe(order: StoredOrder, told: Omit<OrderPrescription, 'reserveOrderId' | 'version'>, readVersion?: string) {
  if (!order.otcFlag) refuse('该订单没有处方药')
  const prescription = rewrite({ ...order.prescription, reserveOrderId: order.id } as OrderPrescription, told, readVersion)
  shopOrders.take('prescribe', order)
  Object.assign(order, { prescription, prescriptionFlag: true })
}

/** What a user told last about somebody who takes drugs. */
export const lastPrescriptionOf = (buyer: Person) => shopOrders.of(buyer, 'buyer').find(({ prescription }) => prescription)?.prescription ?? null

// --- the back office ----------------------------------------------------------------------------------

/** Sends drugs: the last of several by the pharmacy itself, all others by courier. */
function send(order: StoredOrder, lines: ReserveLine[]) {
  const { address } = shopSeenFrom(order.shopId || 's1')
  const parcel = `SF${newId()}`
  for (const [place, line] of lines.entries()) {
    const byShop = isPickUp(order) || (place > 0 && place === lines.length - 1)
    Object.assign(line, { logisticsTime: timeStamp(), ...(byShop ? { logisticsType: '0', shopShipAddress: address } : { logisticsType: '1', courierNumber: parcel }) })
  }
  shopOrders.take('send', order)
  if (awaitedIn(order) === 'pharmacy') tellStanding(order, '部分药品已发出，其余药品备齐后发出')
  else tellStanding(order, isPickUp(order) ? '药品已交付' : '药品已发货，请留意收货')
}

/** What keeps the shop from sending an order, as /dev tells it. */
const hindrances: Partial<Record<Awaited, string>> = { user: '待完善用药信息', hospital: '待合作医院开方', verdict: '合作医院不予开方，待药师处理', sale: '待药师销售确认' }

shopOrders.watch({
  // Whoever sends the drugs, or hands them over, reads for whom they are.
  describe({ cloudUserId, dtlList, receipts, reserveOrderCode, prescription, ...order }) {
    const taker = isInShop(order) && prescription ? [`用药人${prescription.username}`, knownText(prescription)] : []
    return [personOf(cloudUserId)?.userName, dtlList.map(({ drugName }) => drugName).join('、'), `${receipts}元`, reserveOrderCode, ...taker].join('　')
  },
  lacks: order => hindrances[awaitedIn(order)!],
  moves(order): Moves {
    const state = order.refund?.refundRequest.refundState
    if (state === 'WAIT_AUDIT') return { 退款审核通过: () => grantRefund(order), 退款驳回: () => rejectRefund(order) }
    if (state === 'AUDITED' || state === 'FAIL') return { 退款到账: () => payBack(order), 退款失败: () => failToPayBack(order) }
    const waiting = order.dtlList.filter(({ logisticsType }) => !logisticsType)
    if (!(isInShop(order) || isSent(order)) || isReceived(order) || !waiting.length) return {}
    return { 发货: () => send(order, waiting), ...(waiting.length > 1 && { 先发一件: () => send(order, waiting.slice(0, 1)) }) }
  },
  deadlines: {
    WAIT_PAY: {
      name: '支付超时',
      at: ({ payMethod, waitPayTime = 0 }) => (payMethod === 'ONLINE_PAYMENT' ? timeStamp(addDays(new Date(waitPayTime), PAY_DAYS)) : undefined),
      then: order => close(order, '超时未支付'),
    },
    SHIPPED: { name: '收货', at: order => (isReceivedByNobody(order) ? timeStamp() : undefined), then: receive },
  },
})
