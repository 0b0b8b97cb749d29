import { useEvent } from '@/common/bus'

/**
 * Hears that an order may stand otherwise, as long as the component lives: each step of a consultation leaves a card in the
 * chat of both sides. Without an id any order may have changed while the phone heard nothing.
 */
export function useOrderNews(heard: (orderId?: string) => void) {
  useEvent('TIMChat_ChatGlobalMessageEvent', message => message?.body.type.startsWith('IHOSP_') && heard(message.orderId))
  useEvent('pushRestored', () => heard())
}
