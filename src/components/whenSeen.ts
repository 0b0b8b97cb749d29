import { gathered } from '@/common/gathered'
import { usePage } from '@/platform/page'

/**
 * Reads again what news are about; call the answer for each piece. Several that come together make one reload. A covered page
 * makes none: it reads its records anyway when it shows.
 */
export function whenSeen(reload: () => unknown, time?: number) {
  const page = usePage()
  const soon = gathered(() => page.visible && reload(), time)
  return () => void (page.visible && soon())
}
