import { useQuestions } from '@/platform/ownQuestions'
import { usePage } from '@/platform/page'

/** Says why a page can't go on, and closes it. On a page that isn't seen the notice has to wait. */
export function useFarewell() {
  const { alert } = useQuestions()
  const page = usePage()
  return async (title: string, reason: string) => {
    if (!page.visible) return
    await alert(reason, { title, confirmText: '确认' })
    await page.close()
  }
}
