import { computed, nextTick, ref, watch, type Ref } from 'vue'

/**
 * The text of a field whose owner has what it says, as "0，5" says 0.5. What is typed stays as it is until `leave`, which shows it
 * as it was understood; only what the owner gets by other means, such as a button, takes its place.
 */
export function useReading<T extends string | number>(value: Ref<T>, read: (text: string) => T) {
  const written = ref<string>()
  let isTelling = false
  const text = computed({
    get: () => written.value ?? String(value.value),
    set(typed) {
      written.value = typed
      isTelling = true
      value.value = read(typed)
      void nextTick(() => (isTelling = false))
    },
  })
  const leave = () => void (written.value = undefined)
  watch(value, now => isTelling || now === read(text.value) || leave())
  return { text, leave }
}
