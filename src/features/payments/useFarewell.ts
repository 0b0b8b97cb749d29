import { onUnmounted } from 'vue'
import { alert } from '@/platform/notices'
import { usePage } from '@/platform/page'

/** Says why a page can't go on, and closes it. When the page goes before the user has read it, the notice goes along; on a page that isn't seen it has to wait. */
export function useFarewell() {
  const page = usePage()
  const gone = new AbortController()
  onUnmounted(() => gone.abort())
  return async (title: string, reason: string) => {
    if (!page.visible) return
    await alert(reason, { title, confirmText: '确认', signal: gone.signal })
    await page.close()
  }
}
