import { gathered } from '@/common/gathered'
import { renewal } from '@/common/renewal'
import { useSeen } from '@/platform/page'

/**
 * Reads again what news are about; call the answer for each piece. Several that come together make one reload, which is asked for until
 * it is answered: `reload` rejects where it learnt nothing. A covered page makes none: it reads its records anyway when it shows.
 */
export function whenSeen(reload: () => unknown, time?: number) {
  const isSeen = useSeen()
  const renew = renewal(async () => reload(), isSeen)
  const soon = gathered(() => isSeen() && renew(), time)
  return () => void (isSeen() && soon())
}
