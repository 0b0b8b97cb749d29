import { $navigateTo, $simpleToast } from '@/common/ui'
import { pause } from '@/platform/pause'

/** Tells the user what was done, and asks for the log-in a moment later. */
export async function toLogin(text: string) {
  $simpleToast(text)
  await pause(1000)
  await $navigateTo('/pages/user/login')
}
