import { isChatBelow, paths, replaceByChat, replaceByGuestbook } from '@/platform/chat'
import type { CurChat } from '@/platform/chat/records'
import { onUserBack, usePage } from '@/platform/page'
import type { Opened } from '@/platform/pages'
import { useChats } from '@/store/chats'

/**
 * Leads a page that was opened from a chat or a board back there. Usually it still lies below, and the page just goes
 * back; after a deep link the chat opens in the page's place: the one that `ownChat` tells, or else that was opened last. When it
 * can't, the user still leaves the page.
 */
export function useReturnToChat(ownChat: () => CurChat | undefined = () => undefined) {
  const page = usePage()
  const { openedBy } = page.query as Opened
  const from = openedBy === 'page' ? undefined : openedBy

  async function reopen() {
    const { board, chat: last } = useChats()
    const chat = ownChat() ?? last
    if (!from || isChatBelow(page)) return false
    if (from === 'chat') return !!chat && replaceByChat(page, chat)
    return !!board && replaceByGuestbook(page, board)
  }

  onUserBack(async () => !(await reopen()))

  return {
    from,
    /** Leaves the page when its work is done. The pages between it and the chat have served their purpose too. */
    async leave() {
      if (await reopen()) return
      const isBack = from && (await page.backTo(paths[from]))
      if (!isBack) await page.close()
    },
  }
}
