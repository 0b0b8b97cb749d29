import { reactive } from 'vue'

export interface Toast {
  text: string
  position: 'top' | 'middle' | 'bottom'
  /** A picture's address above the text. */
  picture?: string
}

export interface ModalOptions {
  title?: string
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

const ask = <T>(list: Question<T>[], question: object, closed: T, ...ends: (AbortSignal | undefined)[]) =>
  new Promise<T>(resolve => {
    if (ends.some(end => end?.aborted)) return resolve(closed)
    const id = nextId++
    const answer = (value: T) => {
      const at = list.findIndex(open => open.id === id)
      if (at >= 0) list.splice(at, 1)
      resolve(value)
    }
    list.push({ ...question, id, answer })
    for (const end of ends) end?.addEventListener('abort', () => answer(closed))
  })

/** Questions of something that may go, and they with it. A page has them from useQuestions. */
export function questionsOf(life?: AbortSignal) {
  const modal = ({ signal, ...options }: ModalOptions): Promise<ModalAnswer> => ask(notices.modals, options, 'closed', life, signal)
  return {
    modal,
    /** Asks a question; true only for the confirming button. */
    confirm: async (content: string, options: Partial<ModalOptions> = {}) => (await modal({ content, ...options })) === 'confirm',
    alert: (content: string, options: Partial<ModalOptions> = {}) => modal({ showCancel: false, content, ...options }),
    /** Offers a choice; answers its index, or nothing when the user closed the sheet. */
    actionSheet: (items: string[], title?: string, { closeText, signal }: { closeText?: string; signal?: AbortSignal } = {}): Promise<number | undefined> =>
      ask(notices.sheets, { items, title, closeText }, undefined, life, signal),
  }
}

/** Questions of the app as a whole, and of what a tap begins outside of a page. */
export const { modal, confirm, alert, actionSheet } = questionsOf()
