import { onUnmounted } from 'vue'
import { now } from '@/common/clock'
import { addDays, startOfDay } from '@/common/dates'
import { onReturn, onShow, useSeen } from '@/platform/page'

/** Reads again what tells of today or of yesterday once another day has begun, while the user was away or before their eyes. */
export function onNextDay(renew: () => unknown) {
  const isSeen = useSeen()
  let midnight = 0
  let timer = 0
  function wait() {
    midnight = addDays(startOfDay(now()), 1).getTime()
    clearTimeout(timer)
    timer = window.setTimeout(look, midnight - now().getTime() + 1000)
  }
  function look() {
    if (!isSeen()) return
    const isNext = now().getTime() >= midnight
    wait()
    if (isNext) renew()
  }
  wait()
  onShow(look)
  onReturn(look)
  onUnmounted(() => clearTimeout(timer))
}
