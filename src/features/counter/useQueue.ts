/*
 * Asks how many wait before a task and keeps the number in waitCnt, unless a newer question has
 * overtaken the answer.
 */
import { ref, type Ref } from 'vue'
import { newest } from '@/common/newest'
import { renewal } from '@/common/renewal'
import { messageOf } from '@/common/request'
import { $simpleToast } from '@/common/ui'
import { getWaitingInfo, NOT_QUEUED } from './api'

/** How many wait before a task, as long as `isWaiting`; nothing while that isn't known. */
export function useQueue(taskId: Ref<string>, { isWaiting, isOpen }: { isWaiting: () => boolean; isOpen: () => boolean }) {
  const waitCnt = ref<number | undefined>(0)
  const ask = newest()
  const readQueue = renewal(async isAgain => {
    const isNews = ask()
    try {
      const queue = await getWaitingInfo({ id: taskId.value, userId: '' })
      if (isNews()) waitCnt.value = queue?.waitCnt
    } catch (error) {
      // A failure no longer matters once the waiting is over or the task isn't queued. Any other
      // is thrown on to renewal, with a notice only where isAgain isn't set.
      if (!isWaiting() || messageOf(error) === NOT_QUEUED) return
      if (!isAgain) $simpleToast(messageOf(error))
      throw error
    }
  }, isOpen)
  return { waitCnt, readQueue }
}
