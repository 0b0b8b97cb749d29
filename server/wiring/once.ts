import { AsyncLocalStorage } from 'node:async_hooks'
import { createHash } from 'node:crypto'
import { DONE_BEFORE, type Keyed } from '@/common/agreed'
import { text } from './fields'
import { refuse } from './refusal'

// Some requests carry a key, under which they are sent again when their answer was lost. They get the first answer, as long as
// what they made and changed is as they left it and their user has done nothing else there since on that phone. What was refused may
// be tried anew. Who has corrected the request meanwhile meant one thing, not two: what the first one made gives way.

interface Done {
  userId?: string
  /** What it asked with, as a hash: a stranger's requests take no room here. */
  asked: string
  answer: Promise<unknown>
  /** Whether all that the request made is as it was when it was answered. */
  isAsLeft: () => boolean
  /** Whether it has gone on, as an order that was paid on another phone: nobody makes a second one unasked. */
  hasGoneOn: () => boolean
  /** Takes back what it made; nothing where others may have read it. */
  undo?: () => unknown
}

/** By address and key. */
const done = new Map<string, Done>()
/** What was done last on each phone with the records of a subject. */
const latest = new Map<string, string>()
/** Whoever isn't signed in is known by the key alone, and for so long. */
const REMEMBERED = 10 * 60_000

interface Made {
  read: () => unknown
  undo?: () => unknown
  isThere?: () => boolean
}
const running = new AsyncLocalStorage<Made[]>()

/**
 * Lets the request that is being answered be answered anew once something that it made has changed; not while `isThere` says that
 * it only goes its way. With `undo` a corrected request takes the place of this one.
 */
export const answeredWhile = (read: () => unknown, undo?: () => unknown, isThere?: () => boolean) => void running.getStore()?.push({ read, undo, isThere })

/** What a record says, each value under its path. */
const valuesOf = (value: unknown, path = ''): [string, unknown][] =>
  value && typeof value === 'object' ? Object.entries(value).flatMap(([name, part]) => valuesOf(part, `${path}.${name}`)) : [[path, value]]

/** Lets the request that takes a step be answered anew once anything that it changes in the record from here on has changed again. */
export function changes(record: object) {
  if (!running.getStore()) return
  const before = new Map(valuesOf(record))
  /** Known once the request is answered, which is when this is first read. */
  let changed: string[] | undefined
  answeredWhile(() => {
    const now = new Map(valuesOf(record))
    changed ??= [...new Set([...before.keys(), ...now.keys()])].filter(path => now.get(path) !== before.get(path))
    return JSON.stringify(changed.map(path => now.get(path)))
  })
}

/** Puts a new record into a list of its user's alone, the first or the last there. */
export function addNew<T>(list: T[], record: T, place: 'first' | 'last' = 'first') {
  if (place === 'first') list.unshift(record)
  else list.push(record)
  answeredWhile(
    () => list.includes(record),
    () => list.splice(list.indexOf(record), 1),
  )
}

/** The same for the same words, in whatever order they were sent. */
const hashOf = (param: object) =>
  createHash('sha256')
    .update(JSON.stringify(param, (_, value) => (value && typeof value === 'object' && !Array.isArray(value) ? Object.fromEntries(Object.entries(value).sort()) : value)))
    .digest('base64')

interface Asked {
  address: string
  /** Whose records it changes; its address where there are no others. */
  subject?: string
  userId?: string
  /** From which of the user's phones it comes. */
  phone?: string
}

export async function once<T>({ address, subject = address, userId, phone = userId }: Asked, { requestKey, ...param }: Keyed, step: () => Promise<T>): Promise<T> {
  const sentKey = text(requestKey, 'requestKey')
  const key = sentKey && `${address} ${sentKey}`
  const asked = key && hashOf(param)
  const former = done.get(key)
  // The request itself may have ended its user's session.
  if (former && (!userId || userId === former.userId)) {
    const isCorrected = asked !== former.asked
    if (!isCorrected && former.isAsLeft()) return former.answer as Promise<T>
    // Whose sign-in has run out meanwhile corrects it once they are back.
    if (userId !== former.userId) return step()
    if (isCorrected || former.hasGoneOn()) await takeBack(former)
  }

  const made: Made[] = []
  const answer = running.run(made, step)
  const request: Done = { userId, asked, answer, isAsLeft: () => true, hasGoneOn: () => false }
  const forget = () => void done.delete(key)
  if (key) done.set(key, request)
  answer.then(() => {
    const left = made.map(({ read }) => read())
    request.isAsLeft = () => made.every(({ read }, place) => read() === left[place])
    request.hasGoneOn = () => made.some(({ isThere }) => isThere?.())
    if (made.length && made.every(({ undo }) => undo)) request.undo = () => made.forEach(({ undo }) => undo!())
    if (!userId) return void (key && setTimeout(forget, REMEMBERED).unref())
    const place = `${phone} ${subject}`
    const last = latest.get(place)
    if (last && last !== key) done.delete(last)
    if (key) latest.set(place, key)
  }, forget)
  return answer
}

/** Makes room for a correction, unless others have begun to rely on what the first request made. */
async function takeBack({ answer, isAsLeft, undo }: Done) {
  const isDone = await answer.then(
    () => true,
    () => false,
  )
  if (!isDone) return
  if (!undo || !isAsLeft()) refuse('刚才的内容其实已经提交成功，这次没有提交。请先查看已提交的内容；如需另外提交一份，请再点一次', Number(DONE_BEFORE))
  undo()
}
