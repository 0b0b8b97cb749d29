import { reactive, watch } from 'vue'

export interface Toast {
  text: string
  position: 'top' | 'middle' | 'bottom'
  /** A picture's address above the text. */
  picture?: string
}

/** What closes a question that has lost its meaning. */
interface Ends {
  signal?: AbortSignal
  /** What it says is so no longer. */
  isOver?: () => boolean
}

export interface ModalOptions extends Ends {
  title?: string
  /** Whom or what it is about, above the words. */
  about?: string
  content: string
  confirmText?: string
  confirmColor?: string
  cancelText?: string
  cancelColor?: string
  showCancel?: boolean
}

/** How a modal ended: a dialog that was closed (back key) is not its cancel button. */
export type ModalAnswer = 'confirm' | 'cancel' | 'closed'

interface Question<T> {
  id: number
  answer: (answer: T) => void
}
type OpenModal = Omit<ModalOptions, keyof Ends> & Question<ModalAnswer>
type OpenSheet = { title?: string; items: string[]; closeText?: string } & Question<number | undefined>

interface Notices {
  toast?: Toast
  loading: { text: string; mask: boolean }[]
  modals: OpenModal[]
  sheets: OpenSheet[]
}

export const notices = reactive<Notices>({ loading: [], modals: [], sheets: [] })

let toastTimer: ReturnType<typeof setTimeout> | undefined
let nextId = 1

/** A short notice. It takes the place of the loading indicator while it shows. */
export function $simpleToast(text: string, position: Toast['position'] = 'bottom', duration = 2000, picture?: string) {
  clearTimeout(toastTimer)
  notices.toast = { text, position, picture }
  toastTimer = setTimeout(() => (notices.toast = undefined), duration)
}

/** Shows the one loading indicator until every holder has let go; answers how this one lets go. */
export function loading(text = '', mask = true) {
  const holder = reactive({ text, mask })
  notices.loading.push(holder)
  return () => {
    const at = notices.loading.indexOf(holder)
    if (at >= 0) notices.loading.splice(at, 1)
  }
}

const ask = <T>(list: Question<T>[], question: object, closed: T, life: AbortSignal | undefined, { signal, isOver = () => false }: Ends) =>
  new Promise<T>(resolve => {
    const ends = [life, signal]
    if (ends.some(end => end?.aborted) || isOver()) return resolve(closed)
    const id = nextId++
    const answer = (value: T) => {
      const at = list.findIndex(open => open.id === id)
      if (at >= 0) list.splice(at, 1)
      stop()
      resolve(value)
    }
    const stop = watch(isOver, over => over && answer(closed))
    list.push({ ...question, id, answer })
    for (const end of ends) end?.addEventListener('abort', () => answer(closed))
  })

/** Whoever leaves the phone leaves no question on it: it may name a patient. */
export function dropQuestions() {
  for (const { answer } of [...notices.modals]) answer('closed')
  for (const { answer } of [...notices.sheets]) answer(undefined)
}

interface SheetOptions extends Ends {
  closeText?: string
}

/** Questions of something that may go, and they with it. A page has them from useQuestions. */
export function questionsOf(lifeOf: () => AbortSignal | undefined) {
  const modal = ({ signal, isOver, ...options }: ModalOptions): Promise<ModalAnswer> => ask(notices.modals, options, 'closed', lifeOf(), { signal, isOver })

  /**
   * Offers a choice; answers what was tapped, or nothing when the user closed the sheet. It is the very record that the sheet showed:
   * the list that it came from may have changed meanwhile.
   */
  function actionSheet<const Text extends string>(items: readonly Text[], title?: string, options?: SheetOptions): Promise<Text | undefined>
  function actionSheet<Item>(items: readonly Item[], title: string | undefined, options: SheetOptions & { textOf: (item: Item) => string }): Promise<Item | undefined>
  async function actionSheet<Item>(items: readonly Item[], title?: string, { textOf = String, closeText, ...ends }: SheetOptions & { textOf?: (item: Item) => string } = {}) {
    const offered = [...items]
    const chosen = await ask<number | undefined>(notices.sheets, { items: offered.map(textOf), title, closeText }, undefined, lifeOf(), ends)
    return chosen === undefined ? undefined : offered[chosen]
  }

  return {
    modal,
    /** Asks a question; true only for the confirming button. */
    confirm: async (content: string, options: Omit<ModalOptions, 'content' | 'confirmColor'> = {}) => (await modal({ content, ...options })) === 'confirm',
    /**
     * Asks before something is lost or ended for good; no other question has a red button. It names whom or what it is about, by the
     * record that is sent: the row that was meant may have moved under the finger. What concerns nobody else has no name.
     */
    confirmEnd: async (about: string, content: string, confirmText: string, options: Pick<ModalOptions, 'title' | 'cancelText' | keyof Ends> = {}) =>
      (await modal({ title: '提示', about, content, confirmText, confirmColor: 'var(--danger)', ...options })) === 'confirm',
    alert: (content: string, options: Partial<ModalOptions> = {}) => modal({ showCancel: false, content, ...options }),
    actionSheet,
  }
}

/** Questions of the app as a whole, whatever page is seen. */
export const { modal, confirm, alert, actionSheet } = questionsOf(() => undefined)
