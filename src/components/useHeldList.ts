import { computed, reactive, ref } from 'vue'
import { idOf, type DrawnRows } from './usePagedList'

const PAGE = 10

/** A list that the phone has as a whole, drawn some rows at a time as the thumb comes. */
export function useHeldList<T>(all: () => T[] | undefined, keyOf: (row: T) => unknown = idOf): DrawnRows<T> {
  const wanted = ref(1)
  const pages = computed<T[][]>(before => {
    const rows = all() ?? []
    return Array.from({ length: Math.min(wanted.value, Math.ceil(rows.length / PAGE)) }, (_, place) => {
      const page = rows.slice(place * PAGE, (place + 1) * PAGE)
      const former = before?.[place]
      return former?.length === page.length && page.every((row, index) => row === former[index]) ? former : page
    })
  })
  return reactive({
    pages,
    rows: computed(() => pages.value.flat()),
    status: computed(() => (wanted.value * PAGE < (all()?.length ?? 0) ? 'more' : 'noMore')),
    error: '',
    ready: computed(() => !!all()),
    keyOf,
    more: async () => void wanted.value++,
  }) as DrawnRows<T>
}
