import { computed } from 'vue'
import { FIRST_VERSION, OUTDATED, type Versioned } from '@/common/agreed'
import { copy, isSame } from '@/common/joined'
import { isRefused } from '@/common/request'
import { NoAnswer } from '@/platform/userError'
import { useLoad } from './useLoad'
import type { useSheets } from './useSheets'

// A record that others may write, too, while a form is open; see agreed.ts. What they have changed is merged with the user's words,
// answer by answer, and told.

/** How a field is told: its name, and its value in words where that isn't a text. The rest of the record may tell more of it. */
type Label<Value, Words> = string | readonly [name: string, text: (value: Value, words: Words) => string]
/**
 * Each field of a shared record is one answer with a name of its own: two are merged by these. What has no name belongs to the
 * value that it is a part of, as its unit does to a dose. Only an id has none: nobody reads or writes it.
 */
type Labels<Words> = { [Name in keyof Words]-?: Label<Words[Name], Words> | (Name extends 'id' | `${string}Id` ? null : never) }

export interface Shared<Words extends object, T extends Versioned> {
  read: () => Promise<T | null | undefined>
  /** What it says, in the form's fields; of a new one nothing. */
  wordsOf: (record?: T | null) => Words
  labels: Labels<Words>
}

/** What differs from all that is known of it. */
const changed = <Words extends object>(now: Words, ...known: Words[]) =>
  Object.fromEntries(Object.entries(now).filter(([name, value]) => !known.some(words => isSame(value, words[name as keyof Words])))) as Partial<Words>

/** How a form meets what others have written. Without a shared record there is nobody to meet. */
export function useShared<Words extends object, T extends Versioned>(shared: Shared<Words, T> | undefined, { kept, isWritten, learn }: ReturnType<typeof useSheets<Words>>) {
  /** Takes in the record as it is now. Answers whether others have written what the user hasn't read yet. */
  function meet({ wordsOf }: Shared<Words, T>, found?: T | null) {
    const { open, version } = kept.value
    kept.value.version = found?.version ?? FIRST_VERSION
    // Nobody has written in a record that isn't there yet.
    if (!found && version) return false
    const now = wordsOf(found)
    const theirs = version ? changed(now, open.begun, ...open.sent) : now
    const isNews = !!version && Object.keys(theirs).length > 0
    if (isNews && isWritten.value) open.newer = theirs
    learn(theirs)
    // The rest is the user's own, whose answer was lost: what they have written since corrects it, also back to what stood there first.
    Object.assign(open.begun, copy(now))
    if (kept.value.version !== version) open.sent = []
    return isNews
  }

  const loaded = useLoad(async () => {
    const found = await shared?.read()
    if (shared) meet(shared, found)
    return found ?? null
  })
  if (shared) void loaded.reload()

  return {
    loaded,
    /** Until the record is there nothing can be saved: it would be lost. */
    isReady: computed(() => !shared || !!kept.value.version),
    newer: computed(() => {
      const { newer, words, begun } = kept.value.open
      if (!newer || !shared) return undefined
      const told = (Object.entries(shared.labels) as [keyof Words, Label<never, Words> | null][]).flatMap(([name, label]) => {
        if (!label || newer[name] === undefined) return []
        const [title, text] = typeof label === 'string' ? [label, String] : label
        return [{ title, text: text(newer[name] as never, begun) || '（已清空）', isOwn: !isSame(newer[name], words[name]) }]
      })
      return told.length ? told : undefined
    }),
    /** Saves the words, unless they rest on an older version; answers `false` where its user has to read a newer one first. */
    async save<Answer>(send: (words: Words, readVersion: string) => Answer | Promise<Answer>): Promise<Answer | false> {
      const { open } = kept.value
      // Words that were kept are there before their record, which says more than they do.
      if (shared && loaded.data === undefined && !loaded.isGone) {
        const { newer } = open
        if ((await loaded.reload()) === undefined && !loaded.isGone) throw new NoAnswer()
        if (open.newer !== newer) return false
      }
      const again = () => {
        // What is sent is a copy: nothing but the user writes into the words.
        const words = copy(open.words)
        open.sent.push(words)
        return send(copy(words), kept.value.version ?? '')
      }
      try {
        return await again()
      } catch (error) {
        if (!shared || !isRefused(error, OUTDATED) || meet(shared, await shared.read())) throw error
        // The newer version is the user's own, whose answer was lost.
        return again()
      }
    },
  }
}
