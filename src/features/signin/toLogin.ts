import { $navigateTo, $simpleToast } from '@/common/ui'

/** Tells the user what was done, and asks for the log-in a moment later. */
export async function toLogin(text: string) {
  $simpleToast(text)
  await new Promise(resolve => setTimeout(resolve, 1000))
  await $navigateTo('/pages/user/login')
}
