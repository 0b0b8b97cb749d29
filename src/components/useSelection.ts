import { computed, isRef, ref, type Ref } from 'vue'

/** What the user ticked, in the order of the taps; a draft keeps it. Rows ask it for their tick and carry none themselves. */
export function useSelection<T>(keyOf: (row: T) => unknown = row => (row as { id?: unknown }).id, initial: T[] | Ref<T[]> = []) {
  const items = isRef(initial) ? initial : (ref([...initial]) as Ref<T[]>)
  const keys = computed(() => new Set(items.value.map(keyOf)))
  const has = (row: T) => keys.value.has(keyOf(row))
  return {
    items,
    has,
    toggle: (row: T) => void (items.value = has(row) ? items.value.filter(item => keyOf(item) !== keyOf(row)) : [...items.value, row]),
    clear: () => void (items.value = []),
  }
}
