import { beforeEach, expect, test, vi } from 'vitest'
import { askTime, now } from './clock'

vi.useFakeTimers()
const REAL = Date.UTC(2027, 0, 5, 12)
/** Whether a phone knows the time once it has an answer: one that came so late, with its clock so much ahead, in ms. */
function answerArrives({ ahead = 0, late = 200, date = new Date(REAL).toUTCString() as string | null } = {}) {
  vi.setSystemTime(REAL + ahead)
  const learn = askTime()
  vi.setSystemTime(REAL + ahead + late)
  learn(date)
  // The answer names whole seconds.
  return Math.abs(now().getTime() - REAL - late) <= 1000
}
beforeEach(() => void answerArrives())

test.each([
  ['half an hour ahead', { ahead: 1_800_000 }],
  ['a day behind', { ahead: -86_400_000 }],
  ['right, with an answer that took a minute', { late: 60_000 }],
  ['right, without a date', { date: null }],
  ['right, with a date that is none', { date: 'soon' }],
])('a phone that is %s knows the time of the servers', (_, phone) => expect(answerArrives(phone)).toBe(true))

test('a clock that is set while the app runs is seen through with the next answer', () => {
  for (const ahead of [3_600_000, -7_200_000, 0]) expect(answerArrives({ ahead })).toBe(true)
  // What is learnt from a quick answer outlives one that takes long.
  answerArrives({ ahead: 3_600_000 })
  expect(answerArrives({ ahead: 3_600_000, late: 50_000 })).toBe(true)
})
