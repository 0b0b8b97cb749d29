import { $switchTab } from '@/common/ui'
import { onShow, usePage } from '@/platform/page'
import { openForResult, tabs } from '@/platform/stack'
import { useUser } from '@/store/user'

/**
 * For a tab that belongs to a signed-in user: runs each time that user sees it. Anybody else is asked to sign in; who
 * leaves that page as nobody gets to the first tab.
 */
export function onSignedInShow(hook: () => void) {
  const { path } = usePage()
  const user = useUser()
  let asking = false

  async function askSignIn() {
    if (asking) return
    asking = true
    await openForResult('/pages/user/login', { returnUrl: `/${path}`, type: 'tabBar' })
    asking = false
    if (!user.userId) await $switchTab(`/${tabs.items[0].pagePath}`)
  }

  onShow(() => void (user.userId ? hook() : askSignIn()))
}
