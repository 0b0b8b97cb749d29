import type { MessageGroupId } from '@/features/messages/records'
import { onShow } from '@/platform/page'
import { useMessages } from '@/store/messages'
import { useUser } from '@/store/user'
import { useNews } from './useNews'
import { whenLookedAt } from './whenLookedAt'

/** Whoever looks at a list of notices has read them, also those that come meanwhile. */
export function useNoticesSeen(kind: MessageGroupId) {
  const read = whenLookedAt(async () => useUser().userId && useMessages().readNotices(kind))
  onShow(read)
  useNews('CMD_MESSAGES_NEW', read)
}
