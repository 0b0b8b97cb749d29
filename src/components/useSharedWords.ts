import type { UploadedFile } from '@/common/records'
import { FIRST_VERSION, OUTDATED, type Versioned } from '@/common/versions'
import { RequestError } from '@/common/request'
import { useDraft } from '@/platform/page'

export const isOutdated = (error: unknown) => error instanceof RequestError && error.code === OUTDATED

interface Shared<T, Words> {
  /** What a record says, in the form's fields; of a new one nothing. */
  wordsOf: (record?: T | null) => Words
  /** Asks for the record as it is now. */
  read: () => Promise<T | null | undefined>
  /** Keeps what the user writes; see `useDraft`. */
  draft?: typeof useDraft
}

/** The user's pictures, with those that others have added since the record was read. */
function withAdded(own: UploadedFile[], newer: UploadedFile[], read: UploadedFile[]) {
  const known = [...own, ...read]
  return [...own, ...newer.filter(found => !known.some(({ attachId, realAccessUrl }) => attachId === found.attachId || realAccessUrl === found.realAccessUrl))]
}

/** What the user has written, and beside it what others alone have changed since the record was read. All lists are of pictures. */
export function joined<T>(own: T, newer: T, read: T): T {
  if (JSON.stringify(own) === JSON.stringify(read)) return newer
  if (Array.isArray(own)) return withAdded(own, newer as typeof own, read as typeof own) as T
  if (typeof own !== 'object' || !own) return own
  return Object.fromEntries(Object.keys(own).map(name => [name, joined(own[name as keyof T], newer[name as keyof T], read[name as keyof T])])) as T
}

/** What others have written since a record was read. */
export const changedSince = <Words extends object>(read: Words, now: Words) =>
  Object.fromEntries(Object.entries(now).filter(([name, words]) => JSON.stringify(words) !== JSON.stringify(read[name as keyof Words]))) as Partial<Words>

/**
 * What the user writes in a record that others write, too; see versions.ts. Where somebody has written since it was read,
 * `newer` is what they have changed, to be shown beside the user's own words until these are saved.
 */
export function useSharedWords<T extends Versioned, Words extends object>({ wordsOf, read, draft = useDraft }: Shared<T, Words>) {
  const own = draft<Words>('written', wordsOf())
  const newer = draft<Partial<Words> | undefined>('newer', undefined)
  /** The record when it was read last: its version, and its words as text. */
  const known = draft('known', { version: '', words: JSON.stringify(wordsOf()) })

  /** Fills the form with a record, unless the user has begun to write and not given it up. */
  function meet(record?: T | null, givenUp = false) {
    const [written, found, former] = [JSON.stringify(own.value), JSON.stringify(wordsOf(record)), known.value.words]
    if (givenUp || written === former) {
      own.value = wordsOf(record)
      newer.value = undefined
    } else if (found !== former && found !== written) {
      const read = JSON.parse(former) as Words
      newer.value = changedSince(read, wordsOf(record))
      own.value = joined(own.value, wordsOf(record), read)
    }
    known.value = { version: record?.version ?? FIRST_VERSION, words: found }
  }

  /** Saves the user's words, unless there are newer ones: these are shown first. */
  async function save<Result>(send: (readVersion: string) => Promise<Result>) {
    try {
      const answer = await send(known.value.version)
      newer.value = undefined
      known.value = { ...known.value, words: JSON.stringify(own.value) }
      return answer
    } catch (error) {
      if (isOutdated(error)) meet(await read())
      throw error
    }
  }

  return { own, newer, meet, save }
}
