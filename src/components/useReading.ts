import { computed, nextTick, ref, watch, type Ref } from 'vue'

/**
 * The text of a field whose owner has what it says, as "0，5" says 0.5. What is typed stays as it is until `leave`, which shows it
 * as it was understood; only what the owner gets by other means, such as a button, takes its place. A text that says something else
 * under other limits is read anew.
 */
export function useReading<T extends string | number>(value: Ref<T>, read: (text: string) => T, limits?: () => unknown[]) {
  const written = ref<string>()
  const text = computed(() => written.value ?? String(value.value))
  const isWriting = ref(false)
  let isTelling = false

  /** What stands there now, by whatever means. */
  function put(said: string) {
    written.value = said
    isTelling = true
    value.value = read(said)
    void nextTick(() => (isTelling = false))
  }
  /** Hears each sign, also one that an input method still holds. */
  function write({ target }: Event) {
    isWriting.value = true
    put((target as HTMLInputElement).value)
  }
  function leave() {
    isWriting.value = false
    written.value = undefined
  }
  watch(value, now => isTelling || now === read(text.value) || leave())
  if (limits) watch(limits, () => written.value === undefined || put(written.value))
  return { text, isWriting, put, write, leave }
}
