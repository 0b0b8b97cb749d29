import { reactive } from 'vue'

export interface Toast {
  text: string
  position: 'top' | 'middle' | 'bottom'
  /** A picture's address above the text. */
  picture?: string
}

export interface ModalOptions {
  title?: string
  /** Whom or what it is about, above the words. */
  about?: string
  content: string
  confirmText?: string
  confirmColor?: string
  cancelText?: string
  cancelColor?: string
  showCancel?: boolean
  /** Closes the dialog when its question has lost its meaning. */
  signal?: AbortSignal
}

/** How a modal ended: a dialog that was closed (back key) is not its cancel button. */
export type ModalAnswer = 'confirm' | 'cancel' | 'closed'

interface Question<T> {
  id: number
  answer: (answer: T) => void
}
type OpenModal = ModalOptions & Question<ModalAnswer>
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

const ask = <T>(list: Question<T>[], question: object, closed: T, signal?: AbortSignal) =>
  new Promise<T>(resolve => {
    const id = nextId++
    const answer = (value: T) => {
      const at = list.findIndex(open => open.id === id)
      if (at >= 0) list.splice(at, 1)
      resolve(value)
    }
    list.push({ ...question, id, answer })
    signal?.addEventListener('abort', () => answer(closed))
  })

export const modal = ({ signal, ...options }: ModalOptions): Promise<ModalAnswer> => ask(notices.modals, options, 'closed', signal)

/** Asks a question; true only for the confirming button. */
export const confirm = async (content: string, options: Omit<ModalOptions, 'content' | 'confirmColor'> = {}) => (await modal({ content, ...options })) === 'confirm'

/**
 * Asks before something is lost or ended for good; no other question has a red button. It names whom or what it is about, by the
 * record that is sent: the row that was meant may have moved under the finger. What concerns nobody else has no name.
 */
export const confirmEnd = async (about: string, content: string, confirmText: string, options: Pick<ModalOptions, 'title' | 'cancelText' | 'signal'> = {}) =>
  (await modal({ title: '提示', about, content, confirmText, confirmColor: 'var(--danger)', ...options })) === 'confirm'

export const alert = (content: string, options: Partial<ModalOptions> = {}) => modal({ showCancel: false, content, ...options })

interface SheetOptions {
  closeText?: string
  signal?: AbortSignal
}

/**
 * Offers a choice; answers what was tapped, or nothing when the user closed the sheet. It is the very record that the sheet showed:
 * the list that it came from may have changed meanwhile.
 */
export function actionSheet<const Text extends string>(items: readonly Text[], title?: string, options?: SheetOptions): Promise<Text | undefined>
export function actionSheet<Item>(items: readonly Item[], title: string | undefined, options: SheetOptions & { textOf: (item: Item) => string }): Promise<Item | undefined>
export async function actionSheet<Item>(items: readonly Item[], title?: string, { textOf = String, closeText, signal }: SheetOptions & { textOf?: (item: Item) => string } = {}) {
  const offered = [...items]
  const chosen = await ask<number | undefined>(notices.sheets, { items: offered.map(textOf), title, closeText }, undefined, signal)
  return chosen === undefined ? undefined : offered[chosen]
}
