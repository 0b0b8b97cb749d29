import { $back } from '@/common/ui'
import { liesBelow, replaceByChat, replaceByGuestbook } from '@/platform/chat'
import { onUserBack, usePage } from '@/platform/page'
import type { Query } from '@/platform/address'
import { useTxIm } from '@/store/txIm'

/** What a page was opened from. `isOpenChat` means the chat on the pages of health records, and a board on all others. */
export function openedFrom(path: string, query: Query): 'chat' | 'board' | undefined {
  if (query.isOpenChat) return /\/(patientIM|doctorIM)\/file\//.test(path) ? 'chat' : 'board'
  if (query.isImChat || query.isopenchat) return 'chat'
  return query.isOpenGuest ? 'board' : undefined
}

/**
 * Leads a page that was opened from a chat or a board back there. Usually it still lies below, and the page just goes
 * back; after a reload or a deep link the chat opens in the page's place. When it can't, the user still leaves the page.
 */
export function useReturnToChat() {
  const page = usePage()
  const from = openedFrom(page.path, page.query)

  async function reopen() {
    const { curChat, curGuestbook } = useTxIm()
    if (!from || liesBelow(from)) return false
    if (from === 'chat') return !!curChat && replaceByChat(curChat)
    return !!curGuestbook && replaceByGuestbook(curGuestbook)
  }

  onUserBack(async () => !(await reopen()))

  return {
    from,
    /** Leaves the page when its work is done. */
    async leave() {
      if (!(await reopen())) await $back()
    },
  }
}
