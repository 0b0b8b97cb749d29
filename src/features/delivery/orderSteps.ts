import { openSteps, type OrderState, type StepRules } from '@/common/orders'
import { useOrderState } from '@/components/useOrderState'
import { useUser } from '@/store/user'
import { deliveryStates, isOnTheWay, isOpen, isPacked, waitsFor, type DeliveryOrder, type DeliveryState } from './records'

// How a delivery stands, and what its clerk can do: one table for all pages that show orders.

/** Whoever had it before, or is asked to take it, only looks. */
const isOwn = ({ senderId }: DeliveryOrder) => !senderId || senderId === useUser().userId

/**
 * How a delivery stands. Nobody packs once more what a colleague has, or may have soon: `byClerk` tells that the reader has it in
 * hand, or had.
 */
export function useDeliveryState() {
  const usualOf = useOrderState('dtp_order_state', deliveryStates, 'shop')
  return function stateOf(order: DeliveryOrder, byClerk = false): OrderState {
    if (waitsFor(order) === 'colleague') return { text: '转单中', tone: 'due' }
    return isOpen(order) && byClerk && !isOwn(order) ? { text: '已转出', tone: 'running' } : usualOf(order.state)
  }
}

export type DeliveryStep = '拒收' | '转交配送' | '开始配送' | '签收' | '拒单' | '接单'

const steps: Record<DeliveryState, StepRules<DeliveryOrder, DeliveryStep>> = {
  ORDER_WAIT_DEAL: {},
  ORDER_WAIT_SELLER_SEND_GOODS: { 转交配送: true, 开始配送: true },
  ORDER_WAIT_BUYER_CONFIRM_GOODS: { 拒收: true, 转交配送: true, 签收: true },
  ORDER_TRADE_FINISHED: {},
  ORDER_TRADE_CLOSED: {},
  ORDER_TRADE_CANCEL: {},
}

/** While somebody else decides whether to take it, it moves for nobody. */
const canMove = (order: DeliveryOrder) => isOwn(order) && waitsFor(order) !== 'colleague'
export const stepsOf = (order: DeliveryOrder, isAsked: boolean): DeliveryStep[] => (isAsked ? ['拒单', '接单'] : canMove(order) ? openSteps(order, steps[order.state]) : [])

/** The codes of its packages are gathered before it leaves, its lines change at the patient's door. */
export const canTrace = (order: DeliveryOrder) => isPacked(order) && isOwn(order)
export const isAtTheDoor = (order: DeliveryOrder) => isOnTheWay(order) && isOwn(order)
export const canChange = (order: DeliveryOrder) => isAtTheDoor(order) && canMove(order)
