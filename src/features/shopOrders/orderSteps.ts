import { isPickUp, notReady, notSold, openSteps, type OrderState, type StepRules } from '@/common/orders'
import { paysOnline, refundOf, type Side } from './codes'
import { dealStates, isGivenUp, isInShop, isPaid, isUnpaid, isUnsold, showCodes, waitsFor, type ReserveOrder } from './records'

// How an order of the online shop stands, and what can be done with it.

/** For whoever reads it, and wherever: an order that was paid and given up tells what became of the money. */
export function stateOf(order: ReserveOrder): OrderState {
  const aside = refundOf(order)
  if (isUnsold(order)) return { ...notSold, aside }
  if (isPickUp(order) && isInShop(order) && waitsFor(order) !== 'pharmacy') return { ...notReady, aside }
  const { text, tone, fetched } = dealStates[order.dealState] ?? { text: '', tone: 'over' }
  return { text: (isPickUp(order) && fetched) || text, tone, aside }
}

export type ShopStep = '取消订单' | '去支付' | '立即支付' | '咨询药师' | '申请退款' | '问诊开方' | '完善信息' | '退款明细' | '退款详情' | '确认收货' | '确认预约信息' | '查看愿望单'

/** With `inquiry` on, the partner hospital prescribes. */
type Seen = ReserveOrder & { inquiry?: boolean }
type Rules = StepRules<Seen, ShopStep>

const lacksUser = (order: Seen) => waitsFor(order, order.inquiry) === 'user'
const isInquired = (order: Seen) => order.inquiry && lacksUser(order)
/** What the hospital refuses to prescribe is for the pharmacist to settle. */
const awaitsVerdict = (order: Seen) => waitsFor(order, order.inquiry) === 'verdict'
const isFilledIn = (order: Seen) => !order.inquiry && lacksUser(order)

/** What the server lets the buyer do. */
const byCode: Record<number, Rules> = {
  [showCodes.pay]: { 取消订单: true, 去支付: true },
  [showCodes.payPharmacist]: { 取消订单: true, 咨询药师: true },
  [showCodes.paid]: { 申请退款: true },
  [showCodes.prescribed]: { 申请退款: true },
  [showCodes.lacksPrescription]: { 申请退款: true, 问诊开方: isInquired, 完善信息: isFilledIn },
  // Whose refund was refused still gets the drugs, once it is known who takes them.
  [showCodes.refund]: { 退款明细: true, 问诊开方: isInquired, 完善信息: isFilledIn },
  // As long as some of the drugs are still at the pharmacy, its buyer reads so.
  [showCodes.shipped]: { 确认收货: true },
}

/** The pharmacist takes the money, once the buyer has confirmed the order on the wish's page. */
const paysPharmacist = (order: Seen) => isUnpaid(order) && order.payMethod === 'OFFLINE_PAYMENT'

const onPage: Record<Side, Rules> = {
  buyer: {
    咨询药师: paysPharmacist,
    确认预约信息: order => paysPharmacist(order) && order.wishId && order.userConfirmFlag !== '1',
    立即支付: paysOnline,
    // Its notice leads here, and names this way out.
    申请退款: awaitsVerdict,
    退款明细: refundOf,
  },
  pharmacist: {
    查看愿望单: order => (paysPharmacist(order) || isUnsold(order)) && order.wishId,
    退款详情: refundOf,
    完善信息: awaitsVerdict,
  },
}

/** The buttons of an order in a list, or on its own page. */
export function stepsOf(order: Seen, side: Side, place: 'list' | 'page' = 'list') {
  const { showType } = order
  if (place === 'page') return openSteps(order, onPage[side])
  // What became of a refund can be read for as long as the order stands there.
  if (side === 'buyer') return openSteps<Seen, ShopStep>(order, { ...(order.refundState && { 退款明细: true }), ...byCode[showType?.code ?? -1] })
  return openSteps<Seen, ShopStep>(order, isGivenUp(order) ? { 退款详情: isPaid } : { 完善信息: awaitsVerdict })
}
