import type { MessageGroupId } from '@/features/messages/records'
import { onReturn, onShow } from '@/platform/page'
import { useMessages } from '@/store/messages'
import { useNews } from './useNews'

/** The notices of a kind are read by whoever has their list before them, also those that come meanwhile. */
export function useReadNotices(kind: MessageGroupId) {
  const messages = useMessages()
  const read = async () => document.hidden || void (await messages.readNotices(kind).catch(() => {}))
  onShow(read)
  onReturn(read)
  useNews(['CMD_DOCTOR_NEWS', 'CMD_MESSAGES_NEW'], read)
}
