import type { Tone } from '@/common/orders'
import { useOrderState } from '@/components/useOrderState'
import type { DeliveryState } from './records'

// How a delivery stands.

const tones: Record<DeliveryState, Tone> = {
  ORDER_WAIT_DEAL: 'due',
  ORDER_WAIT_SELLER_SEND_GOODS: 'due',
  ORDER_WAIT_BUYER_CONFIRM_GOODS: 'running',
  ORDER_TRADE_FINISHED: 'done',
  ORDER_TRADE_CLOSED: 'over',
  ORDER_TRADE_CANCEL: 'over',
}
export const useDeliveryState = () => useOrderState('dtp_order_state', tones, 'shop')
