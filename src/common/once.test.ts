import { beforeEach, expect, test, vi } from 'vitest'
import { FORBIDDEN, GONE } from './agreed'
import { actsOn, setTransport } from './api'
import { giveUpForm, inAttempt, once } from './once'

const stored = new Map<string, string>()
vi.stubGlobal('sessionStorage', {
  getItem: (key: string) => stored.get(key) ?? null,
  setItem: (key: string, text: string) => stored.set(key, text),
  removeItem: (key: string) => stored.delete(key),
})
vi.mock('./storage', () => ({ $storage: { getData: () => ({ userId: '1' }) } }))

interface Sent {
  text: string
  id?: string
  requestKey?: string
}

const sent: Sent[] = []
let isLost = false
/**
 * The request is noted before the failure, so the key of a lost one can be compared too.
 */
const send = async (param: Sent) => {
  sent.push(param)
  if (isLost) throw new Error('请求失败')
}
const place = once('wishes', 'place', send)
const cancel = once('wishes', 'cancel', send)
const follow = once('contacts', 'follow', send)
/**
 * The error is swallowed here, and the flag is reset so that the next step is answered again.
 */
const lose = async (step: () => Promise<unknown>) => {
  isLost = true
  await step().catch(() => {})
  isLost = false
}
const keys = () => sent.map(({ requestKey }) => requestKey)

beforeEach(() => {
  stored.clear()
  sent.length = 0
})

// Following a contact in between belongs to another subject and leaves the pending wish alone.
test('a request whose answer was lost keeps its key until it is answered', async () => {
  await lose(() => place({ text: 'A' }))
  await follow({ text: '2' })
  await place({ text: 'A' })
  await place({ text: 'A' })
  const [first, , again, anew] = keys()
  expect(again).toBe(first)
  expect(anew).not.toBe(first)
})

// Both steps write over the one slot that wishes have, so the repeated A finds no match and three
// different keys go out.
test.each([
  ['another value', () => place({ text: 'B' })],
  ['taking it back', () => cancel({ text: 'A' })],
])('%s ends the attempt, so that the former one is done again', async (_, next) => {
  await lose(() => place({ text: 'A' }))
  await next()
  await place({ text: 'A' })
  expect(new Set(keys()).size).toBe(3)
})

// The second form sends the same request and inherits the key 'first', but the attempt now carries
// the form 'second', which is why giving that one up ends it.
test('what a form has sent is done again once its user has given it up', async () => {
  const fillIn = (form: string) => inAttempt(form, () => place({ text: 'A' }))
  await lose(() => fillIn('first'))
  // Its page has gone without a question.
  await lose(() => fillIn('second'))
  giveUpForm('second')
  await fillIn('third')
  expect(keys()).toEqual(['first', 'first', 'third'])
})

test('a change of values carries no key', async () => {
  const save = once('persons', 'save', send, ({ id }) => !id)
  await save({ text: 'A' })
  await save({ text: 'A', id: '1' })
  expect(keys()).toEqual([expect.any(String), undefined])
})

test('a deletion is done once its record is gone, and refused where the server has another reason', async () => {
  const remove = actsOn('persons').postRemoval<{ id: string }>('/deletePerson')
  const refuse = (code: string) => setTransport(() => Promise.reject(Object.assign(new Error('refused'), { code })))
  refuse(GONE)
  expect(await remove({ id: '1' })).toBeNull()
  refuse(FORBIDDEN)
  await expect(remove({ id: '1' })).rejects.toThrow('refused')
})
