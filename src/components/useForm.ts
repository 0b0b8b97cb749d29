import { computed, ref, watch, type InjectionKey, type Ref } from 'vue'
import { DONE_BEFORE, FIRST_VERSION, OUTDATED, type Versioned } from '@/common/agreed'
import { copy, isSame, joined } from '@/common/joined'
import { inAttempt } from '@/common/once'
import { RequestError } from '@/common/request'
import { $simpleToast, alert, confirm } from '@/platform/notices'
import { beforeUserBack, useDraft, useForgetting } from '@/platform/page'
import { NO_ANSWER } from '@/platform/userError'
import { useRecordDraft } from '@/store/drafts'
import { useLoad, type Loaded } from './useLoad'
import { useSubmit, type Check } from './useSubmit'

// All that users fill in rests on this: page or sheet, it keeps what is written, for whom it is about alone; asks before a step back
// loses it; means the same thing when it is sent again; and meets what colleagues have written meanwhile. See AppForm and FormPopup.

/** How a field is told: its name, and its value in words where that isn't a text. */
type Label<Value> = string | readonly [name: string, text: (value: Value) => string]
/**
 * Each field of a shared record is one answer with a name of its own: two are merged by these. What has no name belongs to the
 * value that it is a part of, as its unit does to a dose. Only an id has none: nobody reads or writes it.
 */
export type Labels<Words> = { [Name in keyof Words]-?: Label<Words[Name]> | (Name extends 'id' | `${string}Id` ? null : never) }

/** A record that others may write, too; see agreed.ts. */
interface Shared<Words extends object, T extends Versioned> {
  read: () => Promise<T | null | undefined>
  /** What it says, in the form's fields; of a new one nothing. */
  wordsOf: (record?: T | null) => Words
  labels: Labels<Words>
}

interface Options<Words extends object, T extends Versioned> {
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
  send: (words: Words, readVersion: string) => unknown
  /** What follows once it is out. */
  sent?: () => unknown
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

/** What is written about one person or thing. */
interface Sheet<Words> {
  words: Words
  /** The same without what the user has written. */
  begun: Words
  /** What others have changed in the shared record, to be shown until the next save. */
  newer?: Partial<Words>
  /** What went out: its answer may have been lost. */
  sent: Words[]
  /** Under which it goes out until it is answered; see once.ts. */
  attempt: string
}

interface Kept<Words> {
  about: string
  open: Sheet<Words>
  /** What is written about others, for when they are chosen again. */
  aside: Record<string, Sheet<Words>>
  /** The shared record as it was read last. */
  read?: { version: string; words: Words }
}

/** What differs from all that is known of it. */
const changed = <Words extends object>(now: Words, ...known: Words[]) =>
  Object.fromEntries(Object.entries(now).filter(([name, value]) => !known.some(words => isSame(value, words[name as keyof Words])))) as Partial<Words>

const isRefused = (error: unknown, code: string): error is RequestError => error instanceof RequestError && error.code === code

export function useForm<Words extends object, T extends Versioned = never>({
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
}: Options<Words, T>) {
  const record = keptFor ? useRecordDraft(keptFor) : undefined
  const begin = (words = start()): Sheet<Words> => ({ words, begun: copy(words), sent: [], attempt: crypto.randomUUID() })
  const anew = (): Kept<Words> => ({ about: about() ?? '', open: begin(), aside: {} })
  const kept = (isSecret ? ref(anew()) : (record?.draft ?? useDraft)(name, anew())) as Ref<Kept<Words>>
  const dropDraft = record?.end ?? useForgetting(name)
  function forget() {
    kept.value = anew()
    dropDraft()
  }
  const isWritten = computed(() => !isSame(kept.value.open.words, kept.value.open.begun))

  /** Somebody else, or something else, is chosen: what was written about the former one stays with them. */
  function turnTo(next = '') {
    const { about: former, open, aside } = kept.value
    if (next === former) return
    const { [next]: waiting = begin(), ...others } = aside
    // What is on its way needs no place.
    const isLeft = !!former && isWritten.value && !run.busy.value
    kept.value = {
      ...kept.value,
      about: next,
      aside: { ...others, ...(isLeft && { [former]: open }) },
      open: former ? waiting : { ...waiting, words: joined(open.words, waiting.words, open.begun) },
    }
    if (isLeft && next) $simpleToast('已另起一份，换回后仍可看到刚才填写的内容')
  }

  /** Takes in what is known now; what the user has written stays. */
  function learn(known: Partial<Words>) {
    const { open } = kept.value
    const now = { ...open.begun, ...known }
    open.words = joined(open.words, now, open.begun)
    open.begun = copy(now)
  }

  /** Takes in the shared record as it is now. Answers whether others have written what the user hasn't read yet. */
  function meet(found?: T | null) {
    const { open, read } = kept.value
    const now = shared!.wordsOf(found)
    const before = read?.words ?? open.begun
    const theirs = read && changed(now, before, ...open.sent)
    const isNews = !!theirs && Object.keys(theirs).length > 0
    if (isNews && isWritten.value) open.newer = theirs
    Object.assign(open, { words: joined(open.words, now, before), begun: joined(open.begun, now, before) })
    kept.value.read = { version: found?.version ?? FIRST_VERSION, words: copy(now) }
    return isNews
  }
  const loaded = useLoad(async () => {
    const found = await shared?.read()
    if (shared) meet(found)
    return found ?? null
  })
  if (shared) void loaded.reload()
  /** Until the record is there nothing can be saved: it would be lost. */
  const isReady = computed(() => !shared || !!kept.value.read)

  async function sendOnce() {
    const { open } = kept.value
    const again = () => send(open.words, kept.value.read?.version ?? '')
    open.sent.push(copy(open.words))
    try {
      return await again()
    } catch (error) {
      if (!shared || !isRefused(error, OUTDATED) || meet(await shared.read())) throw error
      // The newer version is the user's own, whose answer was lost.
      return again()
    }
  }

  let asking = new AbortController()
  /** It is out: there is nothing to ask any more, and what comes next is another one. */
  function end(open: Sheet<Words>, sent: Words) {
    Object.assign(open, { begun: sent, sent: [sent], newer: undefined, attempt: crypto.randomUUID() })
    if (kept.value.read) kept.value.read.words = copy(sent)
    asking.abort()
    if (keptFor) dropDraft()
  }

  let isSent = false
  const run = useSubmit(
    async () => {
      const { open } = kept.value
      const sent = copy(open.words)
      isSent = false
      if (sure && !(await sure(open.words))) return
      try {
        if ((await inAttempt(open.attempt, sendOnce)) === false) return
      } catch (error) {
        if (!isRefused(error, DONE_BEFORE)) throw error
        open.attempt = crypto.randomUUID()
        return void (await alert(error.message, { title: '提示' }))
      }
      isSent = true
      end(open, sent)
      if (success) $simpleToast(success)
      await then?.()
    },
    { busyText, checks: () => [[!isReady.value, NO_ANSWER], ...(checks?.(kept.value.open.words) ?? [])] },
  )

  /** Asks before something is lost. Answers whether the user agrees. */
  async function isGivenUp(isLost = () => isWritten.value) {
    if (isLost()) {
      asking = new AbortController()
      const { title, text } = question ?? { text: '填写的内容还没有提交，确定放弃？' }
      if (!(await confirm(text, { title, confirmText: '放弃', confirmColor: 'var(--danger)', cancelText: '继续编辑', signal: asking.signal })) && isLost()) return false
    }
    if (keptFor) dropDraft()
    return true
  }
  const mayLeave = async (isLost?: () => boolean) => isSecret || (keptFor && !question) || isGivenUp(isLost)
  // With its page goes what is written about others, too.
  beforeUserBack(() => mayLeave(() => isWritten.value || (!!kept.value.about && Object.keys(kept.value.aside).length > 0)))

  turnTo(about())
  watch(about, turnTo, { flush: 'sync' })

  const newer = computed(() => {
    const { newer, words } = kept.value.open
    if (!newer || !shared) return undefined
    const told = (Object.entries(shared.labels) as [keyof Words, Label<never> | null][]).flatMap(([name, label]) => {
      if (!label || newer[name] === undefined) return []
      const [title, text] = typeof label === 'string' ? [label, String] : label
      return [{ title, text: text(newer[name] as never) || '（已清空）', isOwn: !isSame(newer[name], words[name]) }]
    })
    return told.length ? told : undefined
  })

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
    learn,
    /** Whether its sheet may go, or its page. */
    mayLeave: () => mayLeave(),
    /** Forgets what is written, if the user agrees. */
    async giveUp() {
      const isAgreed = await isGivenUp()
      if (isAgreed) forget()
      return isAgreed
    },
    /** Its sheet has gone, and with it what stood there. */
    close: () => void (keptFor || forget()),
    /** Answers whether it was sent. */
    submit: async () => (await run()) && isSent,
    /** Begins the next one. */
    reset: (words?: Words) => void (kept.value.open = begin(words)),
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
