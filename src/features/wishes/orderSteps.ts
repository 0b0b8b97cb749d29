import { sumOf } from '@/common/money'
import { openSteps, type StepRules } from '@/common/orders'
import { refundOf } from '@/features/shopOrders/codes'
import { isGivenUp as isOrderGivenUp, waitsFor, type Awaited, type ReserveOrder } from '@/features/shopOrders/records'
import { isNew, isUnpaid, isUnsold, orderOf, type WishOrder, type WishSide } from './records'

// How a wish stands, what its answer costs, and what can be done.

/** The order that answers it was cancelled, or its money is asked back. */
export function isGivenUp(wish: WishOrder) {
  const order = orderOf(wish)
  return !!order && isOrderGivenUp(order)
}

/** Drugs and freight together. */
export const totalOf = ({ drugTotalAmt, postage }: ReserveOrder) => (drugTotalAmt === undefined ? undefined : sumOf(drugTotalAmt, postage || 0))

export type WishStep = '取消愿望单' | '咨询药师' | '查看详情' | '去支付' | '完善信息' | '申请退款' | '退款明细' | '联系TA' | '去响应' | '用户已支付' | '销售确认' | '退款详情'

/** With `inquiry` on, the partner hospital prescribes. */
type Seen = WishOrder & { inquiry?: boolean }

/** As long as the order that answers it stands, too. */
const still = (stands: (wish: WishOrder) => boolean) => (wish: WishOrder) => stands(wish) && !isGivenUp(wish)
export const awaitsMoney = still(isUnpaid)
export const awaitsSale = still(isUnsold)
const hasRefund = (wish: WishOrder) => {
  const order = orderOf(wish)
  return order && refundOf(order)
}
/** Whether the order that answers it waits for that. */
const awaits = (awaited: Awaited) => (wish: Seen) => {
  const order = orderOf(wish)
  return order && waitsFor(order, wish.inquiry) === awaited
}
/** The pharmacist learns here that the customer has paid outside of the app. */
const isPaidOutside = (wish: WishOrder) => {
  const order = orderOf(wish)
  return awaitsMoney(wish) && order?.payMethod === 'OFFLINE_PAYMENT' && (order.userConfirmFlag === '1' || wish.dataEntrance === 'AGENT_NORMAL')
}

const steps: Record<'list' | 'page', Record<WishSide, StepRules<Seen, WishStep>>> = {
  list: {
    customer: { 取消愿望单: still(isNew), 咨询药师: true, 查看详情: true, 去支付: awaitsMoney, 完善信息: awaits('user') },
    pharmacist: { 联系TA: true, 查看详情: true },
  },
  page: {
    customer: { 咨询药师: true, 去支付: awaitsMoney, 申请退款: awaits('verdict'), 退款明细: hasRefund },
    pharmacist: { 联系TA: true, 去响应: still(isNew), 用户已支付: isPaidOutside, 完善信息: awaits('verdict'), 销售确认: awaitsSale, 退款详情: hasRefund },
  },
}

export const stepsOf = (wish: Seen, side: WishSide, place: 'list' | 'page') => openSteps(wish, steps[place][side])
