/*
 * Loads the recommended words at once and gives back a computed word that moves on every three
 * seconds while the page is shown, from the first again at each show.
 */
import { computed, onUnmounted, ref } from 'vue'
import { useLoad } from '@/components/useLoad'
import { onHide, onShow } from '@/platform/page'
import { queryFindRecoList } from './api'

const TURN = 3000

/** The recommended search words, which take turns while the page is seen. */
export function useFindWord() {
  const words = useLoad(() => queryFindRecoList({}), { report: false, keep: 'findRecoList' })
  void words.reload()
  const place = ref(0)
  let timer: ReturnType<typeof setInterval> | undefined
  const rest = () => clearInterval(timer)
  onShow(() => {
    // Without this, a second show with no hide between would leave two timers counting.
    rest()
    place.value = 0
    timer = setInterval(() => place.value++, TURN)
  })
  onHide(rest)
  onUnmounted(rest)
  // The place only grows, so the remainder wraps it: with 3 words, place 4 gives index 1.
  return computed(() => (words.data?.length ? words.data[place.value % words.data.length].drugName : ''))
}
