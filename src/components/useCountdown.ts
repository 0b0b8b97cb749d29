import { computed, inject, onUnmounted, ref, watch } from 'vue'
import { now } from '@/common/clock'
import { toDate, type DateLike } from '@/common/dates'
import { pageKey } from '@/platform/page'

const two = (value: number) => String(value).padStart(2, '0')

/** The time until a moment, told every second while its page is seen. Without a moment nothing is left. */
export function useCountdown(until: () => DateLike | null | undefined, onOver?: () => void) {
  const time = ref(now())
  const seconds = computed(() => {
    const end = until()
    return end ? Math.max(0, Math.ceil((toDate(end).getTime() - time.value.getTime()) / 1000)) : 0
  })
  function tick() {
    const running = seconds.value > 0
    time.value = now()
    if (running && !seconds.value) onOver?.()
  }
  let timer = setInterval(tick, 1000)
  const rest = () => clearInterval(timer)
  const page = inject(pageKey, undefined)
  watch(
    () => page?.visible,
    isSeen => {
      rest()
      if (!isSeen) return
      tick()
      timer = setInterval(tick, 1000)
    },
  )
  onUnmounted(rest)
  return {
    seconds,
    /** Hours, minutes and seconds: "01:05:09". */
    text: computed(() => [seconds.value / 3600, (seconds.value / 60) % 60, seconds.value % 60].map(part => two(Math.floor(part))).join(':')),
    /** Takes a moment set just now into account at once. */
    refresh: () => void (time.value = now()),
  }
}
