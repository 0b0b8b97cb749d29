/*
 * Checks when `renewal` asks again and when it stops, on a faked clock that lets ten minutes of
 * pauses pass at once. A read that rejects without a code counts as unanswered and is repeated.
 * One that rejects with a code has been answered, and the asking ends there.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { renewal } from './renewal'
import { RequestError } from './request'

// Hoisted above the imports, so that the stubs stand before any imported module runs.
vi.hoisted(() => ['addEventListener', 'removeEventListener'].forEach(name => vi.stubGlobal(name, () => {})))
vi.useFakeTimers()
beforeEach(() => void vi.spyOn(console, 'warn').mockImplementation(() => {}))

const lost = () => Promise.reject(new RequestError('请求失败'))
const refused = () => Promise.reject(new RequestError('任务不存在', '1'))

test.each<[string, (() => Promise<string>)[], first: string | undefined, tries: number]>([
  ['an answer that was lost is asked for until it comes', [lost, lost, lost, async () => '通过'], undefined, 4],
  ['a no is an answer', [lost, refused], undefined, 2],
  ['what was answered is asked once', [async () => '通过'], '通过', 1],
])('%s', async (_, answers, first, tries) => {
  const read = vi.fn(() => (answers[read.mock.calls.length - 1] ?? answers.at(-1))())
  expect(await renewal(read, () => true)()).toBe(first)
  await vi.advanceTimersByTimeAsync(10 * 60_000)
  expect(read).toHaveBeenCalledTimes(tries)
})

test('what is asked anew takes the place of what is still asked for, and nobody asks for a page that has gone', async () => {
  let isOpen = true
  const asked: string[] = []
  const renew = renewal(
    (_, what: string) => {
      asked.push(what)
      return lost()
    },
    () => isOpen,
  )
  await renew('before')
  await renew('after')
  // One second brings one more try of 'after'; 'before' is no longer the latest turn and drops
  // out, hence three entries.
  await vi.advanceTimersByTimeAsync(1000)
  isOpen = false
  await vi.advanceTimersByTimeAsync(10 * 60_000)
  expect(asked).toEqual(['before', 'after', 'after'])
})
