/*
 * Holds the first run open by hand, to show that calls made meanwhile lead to a single further run
 * once it ends.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { gathered } from './gathered'

vi.useFakeTimers()
afterEach(() => vi.clearAllTimers())

test('calls that come together run once, and one more after a run that is still on its way', async () => {
  const ends: (() => void)[] = []
  const run = vi.fn(() => new Promise<void>(resolve => ends.push(resolve)))
  const soon = gathered(run)
  for (let call = 0; call < 5; call++) void soon()
  await vi.advanceTimersByTimeAsync(250)
  expect(run).toHaveBeenCalledTimes(1)
  for (let call = 0; call < 5; call++) void soon()
  // Far past the 200 ms wait, yet the second run holds back until the first promise settles.
  await vi.advanceTimersByTimeAsync(5000)
  expect(run).toHaveBeenCalledTimes(1)
  ends[0]()
  await vi.advanceTimersByTimeAsync(0)
  expect(run).toHaveBeenCalledTimes(2)
})
