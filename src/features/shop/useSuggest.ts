import { onUnmounted, ref } from 'vue'
import { messageOf } from '@/common/request'
import { $simpleToast } from '@/common/ui'
import { queryThink, saveAssociateRecoChoose } from './api'

/** The user has stopped typing for a moment. */
const REST = 300
/** Such a text would lead elsewhere in the address of the request. */
const DOTS = /^\.{1,2}$/

/** Words that a text may become while the user types it. */
export function useSuggest(think = (text: string) => queryThink({ text })) {
  const words = ref<string[]>([])
  /** Whether they are to be seen now. */
  const open = ref(false)
  let chosen = ''
  let wanted = ''
  let timer: ReturnType<typeof setTimeout> | undefined

  async function ask() {
    const text = wanted
    try {
      const found = (await think(text)) ?? []
      if (text !== wanted) return
      words.value = found
      open.value = true
    } catch (error) {
      if (text !== wanted) return
      open.value = false
      $simpleToast(messageOf(error))
    }
  }

  /** The user typed this. */
  function type(text: string) {
    wanted = text.trim()
    if (!wanted || wanted === chosen || DOTS.test(wanted)) return stop()
    clearTimeout(timer)
    timer = setTimeout(ask, REST)
  }

  /** The search for a text begins; for that text no words are wanted. */
  function stop(text = chosen) {
    clearTimeout(timer)
    chosen = text
    wanted = ''
    open.value = false
  }

  /** The user took this word. */
  function pick(word: string) {
    stop(word)
    saveAssociateRecoChoose({ drugName: word }).catch(() => {})
  }

  onUnmounted(() => stop())
  return { words, open, type, pick, stop }
}
