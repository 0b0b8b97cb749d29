import { sumOf } from '@/common/money'
import { openSteps, type StepRules, type Tone } from '@/common/orders'
import { lacksUser, refundOf } from '@/features/shopOrders/codes'
import type { ReserveOrder } from '@/features/shopOrders/records'
import { orderOf, type WishOrder, type WishSide, type WishState } from './records'

// How a wish stands, what its answer costs, and what can be done.

export const tones: Record<WishState, Tone> = { NORMAL: 'due', WAIT_PAY: 'due', WAIT_CONFIRM: 'due', FINISH: 'done', CANCELLED: 'over' }

/** The order that answers it was cancelled, or its money is asked back. */
export const isGivenUp = (wish: WishOrder) => orderOf(wish)?.dealState === 'CANCELLED'

/** Drugs and freight together. */
export const totalOf = ({ drugTotalAmt, postage }: ReserveOrder) => (drugTotalAmt === undefined ? undefined : sumOf(drugTotalAmt, postage || 0))

export type WishStep = '取消愿望单' | '咨询药师' | '查看详情' | '去支付' | '完善信息' | '退款明细' | '联系TA' | '去响应' | '用户已支付' | '销售确认' | '退款详情'

/** With `inquiry` on, the partner hospital prescribes. */
type Seen = WishOrder & { inquiry?: boolean }

const stands = (state: WishState) => (wish: WishOrder) => wish.dealState === state && !isGivenUp(wish)
const hasRefund = (wish: WishOrder) => {
  const order = orderOf(wish)
  return order && refundOf(order)
}
/** It was paid, and somebody has to know who takes a prescription drug. */
const lacksWords = (wish: Seen) => {
  const order = orderOf(wish)
  return order && lacksUser(order, wish.inquiry)
}
/** The pharmacist learns here that the customer has paid outside of the app. */
const isPaidOutside = (wish: WishOrder) => {
  const order = orderOf(wish)
  return stands('WAIT_PAY')(wish) && order?.payMethod === 'OFFLINE_PAYMENT' && (order.userConfirmFlag === '1' || wish.dataEntrance === 'AGENT_NORMAL')
}

const steps: Record<'list' | 'page', Record<WishSide, StepRules<Seen, WishStep>>> = {
  list: {
    customer: { 取消愿望单: stands('NORMAL'), 咨询药师: true, 查看详情: true, 去支付: stands('WAIT_PAY'), 完善信息: lacksWords },
    pharmacist: { 联系TA: true, 查看详情: true },
  },
  page: {
    customer: { 咨询药师: true, 去支付: stands('WAIT_PAY'), 退款明细: hasRefund },
    pharmacist: { 联系TA: true, 去响应: stands('NORMAL'), 用户已支付: isPaidOutside, 销售确认: stands('WAIT_CONFIRM'), 退款详情: hasRefund },
  },
}

export const stepsOf = (wish: Seen, side: WishSide, place: 'list' | 'page') => openSteps(wish, steps[place][side])
