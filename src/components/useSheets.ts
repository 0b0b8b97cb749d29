import { computed, ref, type Ref } from 'vue'
import { copy, isSame, joined } from '@/common/joined'
import { $simpleToast } from '@/platform/notices'
import { useDraft, useForgetting, usePage, type OwnPage } from '@/platform/page'
import { leaveWords } from '@/platform/storage'
import { useAside, useRecordDraft } from '@/store/drafts'

// What a form has written about one person or thing is a sheet of its own. Of somebody else it says nothing, and it is there again
// when its person is: also after the sheet about the next one was sent and its page has gone.

interface Sheet<Words> {
  words: Words
  /** The same without what the user has written. */
  begun: Words
  /** What others have changed in the shared record, to be shown until the next save. */
  newer?: Partial<Words>
  /** What went out: its answer may have been lost. */
  sent: Words[]
  /** What was sent last stands there. */
  isOut?: boolean
  /** Under which it goes out until it is answered; see once.ts. */
  attempt: string
}

interface Kept<Words> {
  about: string
  open: Sheet<Words>
  /** Of the shared record as it was read last. */
  version?: string
  /** About whom something waits since this page was opened. */
  waiting?: string[]
}

interface Options<Words> {
  start: () => Words
  about: () => string | undefined
  name: string
  keptFor?: string
  isSecret?: boolean
}

/** A page that was opened for another record has sheets of its own. */
const subjectOf = ({ path, query }: OwnPage) =>
  [path, ...Object.entries(query).flatMap(([name, value]) => (/^id$|Id$/.test(name) ? value : ((value as { id?: string } | null)?.id ?? [])))].join(' ')

const lacks = (one: object, other: object) => Object.keys(other).some(name => !(name in one))

export function useSheets<Words extends object>({ start, about, name, keptFor, isSecret }: Options<Words>) {
  const record = keptFor ? useRecordDraft(keptFor) : undefined
  const aside = useAside<Sheet<Words>>(`${keptFor ?? subjectOf(usePage())} ${name}`)
  const begin = (words = start()): Sheet<Words> => ({ words, begun: copy(words), sent: [], attempt: crypto.randomUUID() })
  const anew = (): Kept<Words> => ({ about: '', open: begin() })
  const kept = (isSecret ? ref(anew()) : (record?.draft ?? useDraft)(name, anew())) as Ref<Kept<Words>>
  const dropDraft = record?.end ?? useForgetting(name)
  // Another version of the app has begun it, whose fields had other names.
  const [before, now] = [kept.value.open.begun, copy(start())]
  if (lacks(before, now) && lacks(now, before)) {
    leaveWords(kept.value.open)
    kept.value = anew()
  }
  const isWritten = computed(() => !isSame(kept.value.open.words, kept.value.open.begun))

  /** Takes in what is known now; what the user has written stays. */
  function learn(known: Partial<Words>) {
    const { open } = kept.value
    const now = { ...open.begun, ...known }
    open.words = joined(open.words, now, open.begun)
    open.begun = copy(now)
  }

  /** Somebody else, or something else, is chosen. What was written for nobody yet goes along. */
  function turn(isBusy = false) {
    const { about: former, open } = kept.value
    const next = about() ?? ''
    if (next === former) return
    const waiting = aside.take(next) ?? begin()
    // Who chooses somebody else after an answer was lost corrects what was sent: it isn't to stand for both.
    if (former && next && !isBusy) [waiting.attempt, open.attempt] = [open.attempt, waiting.attempt]
    if (former && isWritten.value) {
      aside.put(former, open)
      kept.value.waiting = [...(kept.value.waiting ?? []), former]
      if (next && !isBusy) $simpleToast('已另起一份，换回后仍可看到刚才填写的内容')
    }
    kept.value.about = next
    kept.value.open = former ? waiting : { ...waiting, words: joined(open.words, waiting.words, open.begun) }
  }
  turn()

  return {
    kept,
    isWritten,
    learn,
    turn,
    /** It is out: what comes next is another one. */
    end(open: Sheet<Words>, sent: Words, who: string) {
      Object.assign(open, { begun: sent, sent: [sent], isOut: true, newer: undefined, attempt: crypto.randomUUID() })
      // The user may have turned to somebody else meanwhile.
      if (who !== kept.value.about) aside.take(who)
      if (keptFor) dropDraft()
    },
    /** The user has given up what is written here; once asked, about whomever. It is seen until its page or sheet has gone. */
    giveUp(isAsked: boolean) {
      const { open, waiting } = kept.value
      open.begun = copy(open.words)
      if (isAsked) waiting?.forEach(aside.take)
      if (keptFor) dropDraft()
    },
    forget() {
      kept.value = anew()
      turn()
      dropDraft()
    },
    /** These fields begin anew, such as those that tell of another person now; the others stay as they are written. */
    renew(part: Partial<Words>) {
      Object.assign(kept.value.open.words, part)
      Object.assign(kept.value.open.begun, copy(part))
    },
    reset: (words?: Words) => void (kept.value.open = begin(words)),
  }
}
