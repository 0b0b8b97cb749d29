import { openSteps, type StepRules, type Tone } from '@/common/orders'
import { useOrderState } from '@/components/useOrderState'
import { useUser } from '@/store/user'
import type { DeliveryOrder, DeliveryState } from './records'

// How a delivery stands, and what its clerk can do: one table for all pages that show orders.

const tones: Record<DeliveryState, Tone> = {
  ORDER_WAIT_DEAL: 'due',
  ORDER_WAIT_SELLER_SEND_GOODS: 'due',
  ORDER_WAIT_BUYER_CONFIRM_GOODS: 'running',
  ORDER_TRADE_FINISHED: 'done',
  ORDER_TRADE_CLOSED: 'over',
  ORDER_TRADE_CANCEL: 'over',
}
export const useDeliveryState = () => useOrderState('dtp_order_state', tones, 'shop')

export type DeliveryStep = '拒收' | '转交配送' | '开始配送' | '签收' | '拒单' | '接单'

const steps: Partial<Record<DeliveryState, StepRules<DeliveryOrder, DeliveryStep>>> = {
  ORDER_WAIT_SELLER_SEND_GOODS: { 转交配送: true, 开始配送: true },
  ORDER_WAIT_BUYER_CONFIRM_GOODS: { 拒收: true, 转交配送: true, 签收: true },
}

/** Whoever had it before, or is asked to take it, only looks. */
const isOwn = ({ senderId }: DeliveryOrder) => !senderId || senderId === useUser().userId
/** While somebody else decides whether to take it, it moves for nobody. */
const canMove = (order: DeliveryOrder) => isOwn(order) && order.exchangeStatus !== 'EXCHANGING'
export const stepsOf = (order: DeliveryOrder, isOffered: boolean): DeliveryStep[] => (isOffered ? ['拒单', '接单'] : canMove(order) ? openSteps(order, steps[order.state]) : [])

/** The codes of its packages are gathered before it leaves, its lines change at the patient's door. */
export const canTrace = (order: DeliveryOrder) => order.state === 'ORDER_WAIT_SELLER_SEND_GOODS' && isOwn(order)
export const isAtTheDoor = (order: DeliveryOrder) => order.state === 'ORDER_WAIT_BUYER_CONFIRM_GOODS' && isOwn(order)
export const canChange = (order: DeliveryOrder) => isAtTheDoor(order) && canMove(order)
