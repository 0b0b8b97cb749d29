import { useEvent } from '@/common/bus'
import { whenSeen } from '@/components/whenSeen'

/**
 * Reads a page's orders again when one may stand otherwise, or the one of that id: each step of a consultation leaves a card in
 * the chat of both sides, its other people hear a command, and any order may have changed while the phone heard nothing.
 */
export function useOrderNews(reload: () => unknown, id?: string) {
  const hear = whenSeen(reload)
  useEvent('TIMChat_ChatGlobalMessageEvent', message => message?.body.type.startsWith('IHOSP_') && (!id || message.orderId === id) && hear())
  useEvent('TIMChat_ChatGlobalCMDMessageEvent', ({ templateType }) => templateType === 'CMD_CONSULTATIONS' && hear())
  useEvent('pushRestored', hear)
}
