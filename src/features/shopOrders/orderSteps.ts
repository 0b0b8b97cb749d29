import { isPickUp, openSteps, type OrderState, type StepRules, type Tone } from '@/common/orders'
import { canInquire, isUnpaid, lacksPrescription, paysOnline, refundOf, showCodes, type Side } from './codes'
import type { DealState, ReserveOrder } from './records'

// How an order of the online shop stands, and what can be done with it.

const states: Record<DealState, [text: string, tone: Tone]> = {
  WAIT_PAY: ['待支付', 'due'],
  WAIT_PAYMENT: ['待支付', 'due'],
  FINISH_PAYMENT: ['已支付', 'running'],
  NEW: ['新建订单', 'due'],
  WAIT_AUDIT: ['待通过', 'due'],
  AUDITED: ['已通过', 'running'],
  WAIT_SHIP: ['待发货', 'due'],
  SHIPPED: ['已发货', 'running'],
  FINISH: ['已完成', 'done'],
  CANCELLED: ['已取消', 'over'],
}
/** Nobody sends what is fetched at a pharmacy. */
const pickUpTexts: Partial<Record<DealState, string>> = { WAIT_SHIP: '待提取', SHIPPED: '已提货' }

/** For whoever reads it, and wherever: an order that was paid and given up tells what became of the money. */
export function stateOf(order: ReserveOrder): OrderState {
  const [text, tone] = states[order.dealState] ?? ['', 'over']
  return { text: (isPickUp(order) && pickUpTexts[order.dealState]) || text, tone, aside: refundOf(order) }
}

export type ShopStep = '取消订单' | '去支付' | '立即支付' | '咨询药师' | '申请退款' | '问诊开方' | '完善信息' | '退款明细' | '退款详情' | '确认收货' | '确认预约信息' | '查看愿望单'

/** With `inquiry` on, the partner hospital prescribes. `wishId`: the wish that it answers, where that is known. */
type Seen = ReserveOrder & { inquiry?: boolean; wishId?: string }
type Rules = StepRules<Seen, ShopStep>

const isInquired = (order: Seen) => order.inquiry && canInquire(order)
const isFilledIn = ({ inquiry }: Seen) => !inquiry

/** What the server lets the buyer do. */
const byCode: Record<number, Rules> = {
  [showCodes.pay]: { 取消订单: true, 去支付: true },
  [showCodes.payPharmacist]: { 取消订单: true, 咨询药师: true },
  [showCodes.paid]: { 申请退款: true },
  [showCodes.prescribed]: { 申请退款: true },
  [showCodes.lacksPrescription]: { 申请退款: true, 问诊开方: isInquired, 完善信息: isFilledIn },
  // Whose refund was refused still gets the drugs, once it is known who takes them.
  [showCodes.refund]: { 退款明细: true, 问诊开方: order => lacksPrescription(order) && isInquired(order), 完善信息: order => lacksPrescription(order) && isFilledIn(order) },
  [showCodes.shipped]: { 确认收货: true },
}

/** The pharmacist takes the money, once the buyer has confirmed the order on the wish's page. */
const paysPharmacist = (order: Seen) => isUnpaid(order) && order.payMethod === 'OFFLINE_PAYMENT'

const onPage: Record<Side, Rules> = {
  buyer: {
    咨询药师: paysPharmacist,
    确认预约信息: order => paysPharmacist(order) && order.wishId && order.userConfirmFlag !== '1',
    立即支付: paysOnline,
    退款明细: refundOf,
  },
  pharmacist: { 查看愿望单: order => paysPharmacist(order) && order.wishId, 退款详情: refundOf },
}

/** The buttons of an order in a list, or on its own page. */
export function stepsOf(order: Seen, side: Side, place: 'list' | 'page' = 'list') {
  const { showType, dealState, payState } = order
  if (place === 'page') return openSteps(order, onPage[side])
  // What became of a refund can be read for as long as the order stands there.
  if (side === 'buyer') return openSteps<Seen, ShopStep>(order, { ...(order.refundState && { 退款明细: true }), ...byCode[showType?.code ?? -1] })
  return openSteps<Seen, ShopStep>(order, dealState === 'CANCELLED' ? { 退款详情: () => payState === 'FINISH_PAYMENT' } : {})
}
