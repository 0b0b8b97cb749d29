import type { Query } from '@/platform/address'
import { isChatBelow, paths, replaceByChat, replaceByGuestbook } from '@/platform/chat'
import type { CurChat } from '@/platform/chat/records'
import { onUserBack, usePage } from '@/platform/page'
import type { PageOptions } from '@/platform/pages'
import { useChats } from '@/store/chats'

/**
 * What a page was opened from, as its query tells; `canBack` says that the page below is neither. With `isOpenChat` most pages
 * mean a board.
 */
export function openedFrom(query: Query, returns?: PageOptions['returns']) {
  if (query.canBack) return undefined
  if (query.isOpenChat) return returns?.to ?? 'board'
  // A doctor decides on a renewal where the patient asked for it.
  if (query.isImChat || query.isopenchat || query.diagDrugId) return 'chat'
  if (query.isOpenGuest) return 'board'
  return returns?.always ? returns.to : undefined
}

/**
 * Leads a page that was opened from a chat or a board back there. Usually it still lies below, and the page just goes
 * back; after a deep link the chat opens in the page's place: the one that `ownChat` tells, or else that was opened last. When it
 * can't, the user still leaves the page.
 */
export function useReturnToChat(ownChat: () => CurChat | undefined = () => undefined) {
  const page = usePage()
  const from = openedFrom(page.query, page.returns)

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
