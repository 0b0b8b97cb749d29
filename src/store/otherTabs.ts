import { $storage } from '@/common/storage'
import { closeStorage } from '@/platform/storage'
import type { LoginInfo } from './records'
import { useUser } from './user'

const whoIn = (login?: Partial<LoginInfo> | null) => `${login?.userId} ${login?.defaultRole?.id}`

/**
 * The tabs of a browser share one sign-in. Where another tab has signed somebody out or in, this one starts over, and neither
 * shows nor keeps anything of the former person.
 */
export function followOtherTabs() {
  const user = useUser()
  let isOver = false
  function compare() {
    if (isOver || whoIn($storage.getData<LoginInfo>('appLoginInfo')) === whoIn(user.loginInfo)) return
    isOver = true
    closeStorage()
    // What still runs here does nothing more in anybody's name.
    user.$reset()
    document.documentElement.style.display = 'none'
    location.reload()
  }
  addEventListener('storage', compare)
  // A page that the browser has put to sleep hears of nothing.
  addEventListener('pageshow', compare)
}
