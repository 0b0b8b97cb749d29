import { onBeforeUpdate, onMounted, onUpdated, type Ref } from 'vue'
import { giveKeyboard } from '@/platform/keyboard'

const controlsIn = (row?: Element) => (row ? [row, ...row.querySelectorAll('button, a, [tabindex]')] : [])

/** A row that changes its place in a list takes the keyboard along, also to another page of the list, where it is drawn anew. */
export function keepKeyboard(list: Readonly<Ref<HTMLElement | null>>, keysOfRows: () => unknown[]) {
  let keys: unknown[] = []
  let held: { control: Element; key: unknown; at: number } | undefined
  const learn = () => void (keys = keysOfRows())

  onMounted(learn)
  onBeforeUpdate(() => {
    const control = document.activeElement!
    const place = list.value?.contains(control) ? [...list.value.children].findIndex(row => row.contains(control)) : -1
    held = place in keys ? { control, key: keys[place], at: controlsIn(list.value!.children[place]).indexOf(control) } : undefined
  })
  onUpdated(() => {
    learn()
    if (held) giveKeyboard(list.value!, held.control.isConnected ? held.control : controlsIn(list.value!.children[keys.indexOf(held.key)])[held.at])
  })
}
