import { onMounted, onUnmounted, ref, type ShallowRef } from 'vue'

/** For a box that shows only its beginning until it is opened: whether there is more of it. */
export function useFold(box: Readonly<ShallowRef<HTMLElement | null>>) {
  const open = ref(false)
  const overflows = ref(false)

  /** An open box has no more than it shows; it stays foldable. */
  function measure() {
    const { scrollHeight = 0, clientHeight = 0 } = box.value ?? {}
    if (!open.value) overflows.value = scrollHeight > clientHeight + 1
  }
  const observer = new ResizeObserver(measure)
  onMounted(() => {
    // At once, so that nothing below moves.
    measure()
    observer.observe(box.value!)
  })
  onUnmounted(() => observer.disconnect())
  return { open, overflows, measure }
}
