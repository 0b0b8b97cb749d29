import { computed, nextTick, ref, watch, type Ref } from 'vue'

/**
 * The text of a field whose owner has what it says, as "0，5" says 0.5. What is typed stays as it is until `leave`, which shows it
 * as it was understood; only what the owner gets by other means, such as a button, takes its place.
 */
export function useReading<T extends string | number>(value: Ref<T>, read: (text: string) => T) {
  const written = ref<string>()
  const text = computed(() => written.value ?? String(value.value))
  const isWriting = ref(false)
  let isTelling = false

  /** Hears each sign, also one that an input method still holds. */
  function write({ target }: Event) {
    written.value = (target as HTMLInputElement).value
    isWriting.value = isTelling = true
    value.value = read(written.value)
    void nextTick(() => (isTelling = false))
  }
  function leave() {
    isWriting.value = false
    written.value = undefined
  }
  watch(value, now => isTelling || now === read(text.value) || leave())
  return { text, isWriting, write, leave }
}
