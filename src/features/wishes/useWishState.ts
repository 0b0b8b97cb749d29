import type { OrderState } from '@/common/orders'
import { useOrderState } from '@/components/useOrderState'
import { stateOf as stateOfOrder } from '@/features/shopOrders/orderSteps'
import { isGivenUp } from './orderSteps'
import { orderOf, wishStates, type WishOrder } from './records'

/** How a wish stands, for whoever reads it: once the order that answers it is given up, it stands as that does. */
export function useWishState() {
  const stateOf = useOrderState('dealStateDict', wishStates)
  return (wish: WishOrder): OrderState => (isGivenUp(wish) ? stateOfOrder(orderOf(wish)!) : stateOf(wish.dealState))
}
