import { onNextDay } from '@/components/onNextDay'
import { useNews } from '@/components/useNews'
import { whenSeen } from '@/components/whenSeen'
import { onReturn } from '@/platform/page'

/**
 * Reads again what is to be taken: a dose came up, or was taken on another phone; a plan changed; or another day has begun. Yesterday's
 * doses must not stand there as today's.
 */
export function useReminderNews(reload: () => unknown) {
  const hear = whenSeen(reload)
  onReturn(hear)
  onNextDay(hear)
  useNews(['CMD_DRUG_NOTIFY', 'CMD_DRUG_PLANS'], reload)
}
