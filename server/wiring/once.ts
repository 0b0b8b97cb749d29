import { AsyncLocalStorage } from 'node:async_hooks'
import { text } from './fields'

// Some requests carry a key, under which they are sent again when their answer was lost. They get the first answer, as long as
// what they made is as they left it and their user has done nothing else there since. What was refused may be tried anew.

interface Done {
  userId?: string
  answer: Promise<unknown>
  /** Whether all that the request made is as it was when it was answered. */
  isAsLeft: () => boolean
}

/** By address and key. */
const done = new Map<string, Done>()
/** What each user did last with the records of a subject. */
const latest = new Map<string, string>()
/** Whoever isn't signed in is known by the key alone, and for so long. */
const REMEMBERED = 10 * 60_000

const running = new AsyncLocalStorage<(() => unknown)[]>()

/** Lets the request that is being answered be answered anew once something that it made has gone on. */
export const answeredWhile = (read: () => unknown) => void running.getStore()?.push(read)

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
  if (former && (!userId || userId === former.userId) && former.isAsLeft()) return former.answer as Promise<T>

  const made: (() => unknown)[] = []
  const answer = running.run(made, step)
  const request: Done = { userId, answer, isAsLeft: () => true }
  const forget = () => void done.delete(key)
  if (key) done.set(key, request)
  answer.then(() => {
    const left = made.map(read => read())
    request.isAsLeft = () => made.every((read, place) => read() === left[place])
    if (!userId) return void setTimeout(forget, REMEMBERED).unref()
    const place = `${userId} ${subject}`
    const last = latest.get(place)
    if (last && last !== key) done.delete(last)
    if (key) latest.set(place, key)
  }, forget)
  return answer
}
