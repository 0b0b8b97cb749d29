/*
 * Checks how requests and file downloads behave on a connection that goes quiet, with `fetch`
 * stubbed and the clock faked. The silent stubs must hear the abort signal themselves, since
 * nothing else would end them. A request that has to wait is started first, then the clock is
 * moved, and its outcome is read last.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { fetchFile, http, LONGEST_SILENCE } from './http'
import { tellOfDeadLine } from './network'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/** A server whose file comes in parts, each after a pause; after the last pause nothing follows. */
const sendIn = (pauses: number[], isWhole: boolean) =>
  vi.stubGlobal('fetch', async (_: string, { signal }: RequestInit) => {
    const body = new ReadableStream({
      async start(parts) {
        signal!.addEventListener('abort', () => parts.error(new Error('aborted')))
        for (const pause of pauses) {
          await new Promise(resolve => setTimeout(resolve, pause))
          parts.enqueue(new Uint8Array(10))
        }
        if (isWhole) parts.close()
      },
    })
    return new Response(body)
  })

test('a file may come slowly, but a line that goes silent ends it', async () => {
  const read = async () => (await (await fetchFile('/package')).arrayBuffer()).byteLength
  const almost = LONGEST_SILENCE - 1

  // Each pause ends 1 ms before the limit and each part restarts the count: 59,997 ms pass in all,
  // and three parts of 10 bytes make 30.
  sendIn([almost, almost, almost], true)
  const slow = read()
  await vi.advanceTimersByTimeAsync(3 * almost)
  expect(await slow).toBe(30)

  sendIn([100], false)
  // The catch is attached before the clock moves, or the rejection would count as unhandled. The
  // part at 100 ms restarts the silence, so the abort falls at 20,100 ms.
  const lost = read().catch(({ message }) => message)
  await vi.advanceTimersByTimeAsync(LONGEST_SILENCE + 100)
  expect(await lost).toBe('aborted')
})

test('what only reads is asked again over another connection once one is found dead', async () => {
  // That of the machine knows nothing of this clock.
  vi.spyOn(AbortSignal, 'timeout').mockImplementation(time => {
    const end = new AbortController()
    setTimeout(() => end.abort(), time)
    return end.signal
  })
  /** The server never hears of the first ones. */
  let dead = 2
  let asked = 0
  vi.stubGlobal(
    'fetch',
    (_: string, { signal }: RequestInit) =>
      new Promise((resolve, reject) => {
        signal!.addEventListener('abort', () => reject(new Error('aborted')))
        if (++asked > dead) resolve(new Response('{"data":1}'))
      }),
  )
  const read = http('/query', { onlyReads: true })
  const done = http('/save').catch(({ message }) => message)
  await vi.advanceTimersByTimeAsync(20_000)
  expect(asked).toBe(2)
  // The dead line makes the read go out again at once as request 3, which stays unanswered too. So
  // soon after a death a try gets 5000 ms, so request 4 follows within the 5100 and is answered,
  // as 4 > 3.
  dead = 3
  tellOfDeadLine()
  await vi.advanceTimersByTimeAsync(5100)
  expect((await read).body).toEqual({ data: 1 })
  // 20,000 + 5100 + 35,000 passes the default timeout of 60,000, so the save fails. The count
  // still at 4 shows that it was never sent twice.
  await vi.advanceTimersByTimeAsync(35_000)
  expect([await done, asked]).toEqual(['请求失败', 4])

  // It takes no longer than any other, and a network that is gone is no reason to try.
  dead = Infinity
  const lost = http('/query', { onlyReads: true }).catch(({ message }) => message)
  await vi.advanceTimersByTimeAsync(60_000)
  expect(await lost).toBe('请求失败')
  // A fetch that fails by itself leaves the signal unaborted, so the rejection comes at once and
  // no clock needs to move.
  vi.stubGlobal('fetch', () => Promise.reject(new TypeError('Failed to fetch')))
  await expect(http('/query', { onlyReads: true })).rejects.toThrow('请求失败')
})
