import type { MessageGroupId } from '@/features/messages/records'
import { onReturn, onShow } from '@/platform/page'
import { useMessages } from '@/store/messages'
import { useUser } from '@/store/user'
import { useNews } from './useNews'

/** Whoever looks at a list of notices has read them, also those that come meanwhile. */
export function useNoticesSeen(kind: MessageGroupId) {
  const messages = useMessages()
  const read = async () => {
    if (useUser().userId && !document.hidden) await messages.readNotices(kind).catch(() => {})
  }
  onShow(read)
  onReturn(read)
  useNews('CMD_MESSAGES_NEW', read)
}
