import { $navigateTo, $simpleToast } from '@/common/ui'
import { pause } from '@/platform/pause'
import { backTo, currentPage } from '@/platform/stack'

/** Tells the user what was done, and a moment later leads back to the log-in, which knows where it leads. */
export async function toLogin(text: string) {
  $simpleToast(text)
  await pause(1000)
  const here = currentPage()
  if (!here || !(await backTo(here, ({ path }) => path === 'pages/user/login'))) await $navigateTo('/pages/user/login')
}
