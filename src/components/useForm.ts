import { watch, type InjectionKey } from 'vue'
import { DONE_BEFORE, type Versioned } from '@/common/agreed'
import { copy } from '@/common/joined'
import { giveUpForm, inAttempt } from '@/common/once'
import { isRefused } from '@/common/request'
import { $simpleToast } from '@/platform/notices'
import { useQuestions } from '@/platform/ownQuestions'
import { beforeUserBack } from '@/platform/page'
import { NO_ANSWER } from '@/platform/userError'
import { isAwaited, type Loaded } from './useLoad'
import { useShared, type Shared } from './useShared'
import { useSheets } from './useSheets'
import { useSubmit, type Check } from './useSubmit'

// All that users fill in rests on this: page or sheet, it keeps what is written, for whom it is about alone (useSheets.ts); asks before
// a step back loses it; means the same thing when it is sent again; and meets what colleagues have written meanwhile (useShared.ts).
// See AppForm and FormPopup.

interface Options<Words extends object, T extends Versioned, Answer> {
  /** What stands there before the user writes. It is asked anew for everybody and everything that the form is about. */
  start?: () => Words
  /** In the place of `start`. */
  shared?: Shared<Words, T>
  /** Whom or what the words are about. Those for nobody yet go along to whoever is chosen first. */
  about?: () => string | undefined
  /** Read in their order; the first that fails is shown and nothing is sent. */
  checks?: (words: Words) => Check[]
  /** A last question before it goes out. */
  sure?: (words: Words) => Promise<boolean>
  /** Answer `false` where it wasn't sent after all. */
  send: (words: Words, readVersion: string) => Answer | Promise<Answer>
  /** What follows once it is out, with what `send` answered. */
  sent?: (answer: Exclude<Answer, false>) => unknown
  busyText?: string
  success?: string
  /** Tells several forms of a page apart. */
  name?: string
  /** The record that the words belong to: they outlive the page, until they are sent. Nothing is lost by leaving, and nothing asked. */
  keptFor?: string
  /** With a password in it: nothing of it is kept, and nobody asks before it goes. */
  isSecret?: boolean
  /** What a step back asks, in words of the form's own. */
  question?: { title?: string; text: string }
}

export function useForm<Words extends object, T extends Versioned = never, Answer = unknown>({
  shared,
  start = () => shared!.wordsOf(),
  about = () => '',
  checks,
  sure,
  send,
  sent: then,
  busyText,
  success,
  name = 'form',
  keptFor,
  isSecret,
  question,
}: Options<Words, T, Answer>) {
  const { alert, confirmEnd } = useQuestions()
  const sheets = useSheets({ start, about, name, keptFor, isSecret })
  const { kept, isWritten } = sheets
  const { loaded, isReady, newer, save } = useShared(shared, sheets)

  let asking = new AbortController()
  let isSent = false
  const run = useSubmit(
    async () => {
      const { open, about: who } = kept.value
      const sent = copy(open.words)
      isSent = false
      if (sure && !(await sure(open.words))) return
      let answer: Answer | false
      try {
        answer = await inAttempt(open.attempt, () => save(send))
        if (answer === false) return
      } catch (error) {
        if (!isRefused(error, DONE_BEFORE)) throw error
        open.attempt = crypto.randomUUID()
        return void (await alert(error.message, { title: '提示' }))
      }
      isSent = true
      sheets.end(open, sent, who)
      // There is nothing to ask any more.
      asking.abort()
      if (success) $simpleToast(success)
      await then?.(answer as Exclude<Answer, false>)
    },
    { busyText, checks: () => [[!isReady.value, isAwaited(loaded) ? '加载中，请稍候' : NO_ANSWER], ...(checks?.(kept.value.open.words) ?? [])] },
  )

  /** Asks before something is lost. Answers whether the user agrees. */
  async function isGivenUp() {
    const isAsked = isWritten.value
    if (isAsked) {
      asking = new AbortController()
      const { title, text } = question ?? { text: '填写的内容还没有提交，确定放弃？' }
      const answer = confirmEnd('', text, '放弃', { title, cancelText: '继续编辑', signal: asking.signal })
      if (!(await answer) && isWritten.value) return false
      const { open } = kept.value
      giveUpForm(open.attempt)
      open.attempt = crypto.randomUUID()
    }
    sheets.giveUp(isAsked)
    return true
  }
  const mayLeave = async () => isSecret || (keptFor && !question) || isGivenUp()
  beforeUserBack(mayLeave)
  watch(about, () => sheets.turn(run.busy.value), { flush: 'sync' })

  return {
    get words() {
      return kept.value.open.words
    },
    set words(words: Words) {
      kept.value.open.words = words
    },
    /** What stood there before the user wrote. */
    get begun(): Words {
      return kept.value.open.begun
    },
    get isWritten() {
      return isWritten.value
    },
    /** It was sent as it stands there: who comes back to it doesn't send it again by mistake. */
    get isOut() {
      return !!kept.value.open.isOut && !isWritten.value
    },
    get isReady() {
      return isReady.value
    },
    get busy() {
      return run.busy.value
    },
    get newer() {
      return newer.value
    },
    /** The shared record as it was read last. */
    loaded,
    learn: sheets.learn,
    renew: sheets.renew,
    /** Whether its sheet may go, or its page. */
    mayLeave,
    /** Forgets what is written, if the user agrees. */
    async giveUp() {
      const isAgreed = await isGivenUp()
      if (isAgreed) sheets.forget()
      return isAgreed
    },
    /** Its sheet has gone, and with it what stood there. */
    close: () => void (keptFor || sheets.forget()),
    /** Answers whether it was sent. */
    submit: async () => (await run()) && isSent,
    /** Begins the next one. */
    reset: sheets.reset,
  }
}

/** A form as its frame knows it. */
export interface Form {
  readonly isWritten: boolean
  readonly isReady: boolean
  readonly busy: boolean
  readonly newer?: { title: string; text: string; isOwn: boolean }[]
  readonly loaded: Loaded<unknown>
  giveUp: () => Promise<boolean>
  mayLeave: () => Promise<boolean>
  close: () => void
  submit: () => Promise<boolean>
}
export const formKey: InjectionKey<Form> = Symbol('form')
