import { $navigateTo } from '@/common/ui'
import { onShow, usePage } from '@/platform/page'
import { useUser } from '@/store/user'

/** For a tab that belongs to a signed-in user: runs each time that user sees it. Anybody else is asked to sign in. */
export function onSignedInShow(hook: () => unknown) {
  const { path } = usePage()
  const user = useUser()
  onShow(() => {
    if (!user.userId) return void $navigateTo('/pages/user/login', { returnUrl: `/${path}`, type: 'tabBar' })
    hook()
  })
}
