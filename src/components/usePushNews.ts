import { usePush } from './usePush'
import { whenSeen } from './whenSeen'

/** What `useNews` is for commands: reads a page's records again when a push tells that others have moved something, or may have. */
export function usePushNews(code: number, reload: () => unknown, time?: number) {
  const hear = whenSeen(reload, time)
  usePush({ [code]: hear }, { onRestored: hear })
}
