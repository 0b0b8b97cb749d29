import { $storage } from '@/common/storage'
import { pause } from '@/platform/pause'
import { leavePages } from '@/platform/stack'
import { closeStorage } from '@/platform/storage'
import type { LoginInfo } from './records'
import { useUser } from './user'

const whoIn = (login?: Partial<LoginInfo> | null) => `${login?.userId} ${login?.defaultRole?.id}`

/** So long another tab may take to write down whether its user will be back, in ms. */
const LAST_WORDS = 200

/**
 * The tabs of a browser share one sign-in. Where another tab has signed somebody out or in, this one starts over, and neither
 * shows nor keeps anything of the former person. Whose sign-in has only run out comes back to the pages here, too.
 */
export function followOtherTabs() {
  const user = useUser()
  let isOver = false
  async function compare() {
    if (isOver || whoIn($storage.getData<LoginInfo>('appLoginInfo')) === whoIn(user.loginInfo)) return
    isOver = true
    const { userId } = user
    closeStorage()
    // What still runs here does nothing more in anybody's name.
    user.$reset()
    document.documentElement.style.display = 'none'
    await pause(LAST_WORDS)
    if ($storage.getData('awaited') === userId) leavePages()
    location.reload()
  }
  addEventListener('storage', compare)
  // A page that the browser has put to sleep hears of nothing.
  addEventListener('pageshow', compare)
}
