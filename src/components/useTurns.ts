import { computed, toValue, type MaybeRefOrGetter } from 'vue'
import { calm } from '@/platform/motion'
import { usePage } from '@/platform/page'

/** After how many ms the next of several pictures comes: never while another page covers them, nor where motion isn't wanted. */
export function useTurns(time: MaybeRefOrGetter<number>) {
  const page = usePage()
  return computed(() => (page.visible && !calm() ? toValue(time) : 0))
}
