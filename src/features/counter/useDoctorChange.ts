/*
 * Reads the task again after a minute of waiting and may then ask whether the shop goes on waiting
 * or picks another doctor. A single timer drives this: it rests while the panel is open or
 * somebody talks, starts anew when either is over, and ends for good with the signal.
 */
import { onUnmounted, ref, watch } from 'vue'
import { rowsOf } from '@/common/records'
import { useQuestions } from '@/platform/ownQuestions'
import { queryDocListForOnlinePresc } from './api'
import type { TaskCall } from './useTaskCall'

const RECHECK = 60_000

/** While the shop waits, its task is looked at every minute; with `offers` it may go to another doctor then. */
export function useDoctorChange({ task, taskId, talking, signal, readTask }: TaskCall, { offers, diseasesId }: { offers: boolean; diseasesId?: string }) {
  const { modal } = useQuestions()
  /** The panel with the other doctors is open. */
  const choosing = ref(false)
  let timer: ReturnType<typeof setTimeout> | undefined

  async function recheck() {
    await readTask()
    if (offers && task.value) await offerChange(task.value.shopId)
    if (!choosing.value) wait()
  }

  async function offerChange(shopId: string) {
    const onDuty = rowsOf(await queryDocListForOnlinePresc({ diseasesId, shopId, isOnline: '1' }).catch(() => null))
    // With fewer than two on duty there is nobody else to offer. A doctor may also have accepted
    // while the list was on its way, so this is looked at again before the question opens.
    if (onDuty.length < 2 || talking.value || signal.aborted) return
    const answer = await modal({ title: '提示', content: '医生还未接诊，是否继续？', cancelText: '切换医生', confirmText: '继续等待', signal, isOver: () => talking.value })
    choosing.value = answer === 'cancel'
  }

  const stop = () => clearTimeout(timer)
  function wait() {
    // Both watchers and recheck lead here, so the former timer goes first and no second one runs
    // beside it.
    stop()
    if (!talking.value && !signal.aborted) timer = setTimeout(recheck, RECHECK)
  }

  function endWaiting() {
    stop()
    choosing.value = false
  }

  watch(talking, accepted => (accepted ? endWaiting() : wait()), { immediate: true })
  watch(choosing, open => (open ? stop() : wait()))
  watch(taskId, () => (choosing.value = false))
  signal.addEventListener('abort', endWaiting)
  onUnmounted(stop)

  return choosing
}
