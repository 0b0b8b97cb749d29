/*
 * Drives the suggestions on a fake clock with a stubbed server, so that the order of keystrokes,
 * pauses and late replies is exact.
 */
import { expect, test, vi } from 'vitest'
import { useSuggest } from './useSuggest'

/**
 * The mock factory runs before ordinary constants are set, so these stubs must be hoisted with it.
 */
const api = vi.hoisted(() => ({ queryThink: vi.fn(), saveAssociateRecoChoose: vi.fn(async () => null) }))
vi.mock('./api', () => api)
vi.mock('vue', async actual => ({ ...(await actual<object>()), onUnmounted: () => {} }))

test('words come once the typing rests, for the last text, and not for a word that was taken', async () => {
  vi.useFakeTimers()
  api.queryThink.mockImplementation(({ text }) => new Promise(resolve => setTimeout(() => resolve([`${text}颗粒`]), text === '感' ? 9000 : 10)))
  const { words, open, type, pick } = useSuggest()
  for (const [text, pause] of [
    ['感', 400],
    ['感冒', 100],
    ['感冒灵', 400],
  ] as const) {
    type(text)
    await vi.advanceTimersByTimeAsync(pause)
  }
  // The second text is replaced after 100 ms, short of the 300 ms rest, and never asked for.
  expect([api.queryThink.mock.calls.map(([{ text }]) => text), words.value, open.value]).toEqual([['感', '感冒灵'], ['感冒灵颗粒'], true])
  await vi.advanceTimersByTimeAsync(9000)
  // The slow reply to the first text has arrived by now and is dropped, as another text is wanted.
  expect(words.value).toEqual(['感冒灵颗粒'])
  pick('感冒灵颗粒')
  for (const text of ['感冒灵颗粒', '.']) {
    type(text)
    await vi.advanceTimersByTimeAsync(9000)
  }
  expect([api.queryThink.mock.calls.length, open.value]).toEqual([2, false])
  vi.useRealTimers()
})
