import { AsyncLocalStorage } from 'node:async_hooks'
import { text } from './fields'

// Some requests carry a key, under which they are sent again when their answer was lost. They get the first answer, as long as
// what they made still stands and their user has done nothing else there since. What was refused may be tried anew.

interface Done {
  userId?: string
  answer: Promise<unknown>
  conditions: (() => boolean)[]
}

/** By address and key. */
const done = new Map<string, Done>()
/** What each user did last with the records of a subject. */
const latest = new Map<string, string>()
/** Whoever isn't signed in is known by the key alone, and for so long. */
const REMEMBERED = 10 * 60_000

const running = new AsyncLocalStorage<Done['conditions']>()

/** Lets the request that is being answered be answered anew once something it made no longer stands. */
export const answeredWhile = (stands: () => boolean) => void running.getStore()?.push(stands)

interface Asked {
  address: string
  /** Whose records it changes; its address where there are no others. */
  subject?: string
  userId?: string
}

export function once<T>({ address, subject = address, userId }: Asked, param: unknown, step: () => Promise<T>): Promise<T> {
  const requestKey = text((param as { requestKey?: unknown } | undefined)?.requestKey, 'requestKey')
  const key = requestKey && `${address} ${requestKey}`
  const former = done.get(key)
  // The request itself may have ended its user's session.
  if (former && (!userId || userId === former.userId) && former.conditions.every(stands => stands())) return former.answer as Promise<T>

  const conditions: Done['conditions'] = []
  const answer = running.run(conditions, step)
  const forget = () => void done.delete(key)
  if (key) done.set(key, { userId, answer, conditions })
  answer.then(() => {
    if (!userId) return void setTimeout(forget, REMEMBERED).unref()
    const place = `${userId} ${subject}`
    const last = latest.get(place)
    if (last && last !== key) done.delete(last)
    if (key) latest.set(place, key)
  }, forget)
  return answer
}
