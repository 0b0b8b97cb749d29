import { onUnmounted } from 'vue'
import { now } from '@/common/clock'
import { addDays, startOfDay } from '@/common/dates'
import { useNews } from '@/components/useNews'
import { whenSeen } from '@/components/whenSeen'
import { onReturn } from '@/platform/page'

/**
 * Reads again what is to be taken: a dose came up, or was taken on another phone; a plan changed; or another day has begun, while
 * the user was away or before their eyes. Yesterday's doses must not stand there as today's.
 */
export function useReminderNews(reload: () => unknown) {
  onReturn(reload)
  useNews(['CMD_DRUG_NOTIFY', 'CMD_DRUG_PLANS'], reload)

  const hear = whenSeen(reload)
  let midnight = 0
  function wait() {
    const today = startOfDay(now())
    midnight = window.setTimeout(
      () => {
        hear()
        wait()
      },
      addDays(today, 1).getTime() - now().getTime() + 1000,
    )
  }
  wait()
  onUnmounted(() => clearTimeout(midnight))
}
