import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { fetchFile, LONGEST_SILENCE } from './http'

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

  sendIn([almost, almost, almost], true)
  const slow = read()
  await vi.advanceTimersByTimeAsync(3 * almost)
  expect(await slow).toBe(30)

  sendIn([100], false)
  const lost = read().catch(({ message }) => message)
  await vi.advanceTimersByTimeAsync(LONGEST_SILENCE + 100)
  expect(await lost).toBe('aborted')
})
