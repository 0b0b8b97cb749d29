import type { Query, Target } from './address'
import type { PageOptions } from './pages'

/** Who opened a page: a chat, a leave-message board, or any other page. */
export type Opener = 'chat' | 'board' | 'page'

/**
 * What an address asks its page with. Addresses from outside, such as the servers' links, say in many words who opens the page:
 * `isOpenChat` means a chat for health records, and a board for most others.
 */
export function askedBy({ path, query }: Target, { opener }: Pick<PageOptions, 'opener'>): Query {
  const { canBack, isOpenChat, isImChat, isopenchat, isOpenGuest, ...asked } = query
  const told = (): Opener | undefined => {
    if (canBack) return 'page'
    if (isOpenChat) return opener ?? (path.includes('/file/') ? 'chat' : 'board')
    // A doctor decides on a renewal where the patient asked for it.
    if (isImChat || isopenchat || asked.diagDrugId) return 'chat'
    return isOpenGuest ? 'board' : opener
  }
  const openedBy = told()
  return openedBy ? { openedBy, ...asked } : asked
}
