/*
 * Checks that days and times are read and written in China's time, whatever zone the phone is in.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { chosenDay, onCalendar } from '@/components/calendarDays'
import { addDays, daysBetween, timeStamp, toDate, weekdayOf } from './dates'

afterEach(() => void vi.unstubAllEnvs())

// In the first, half past two is no time of this day, and in the last the day begins hours after China's.
test.each(['America/New_York', 'Asia/Urumqi', 'Asia/Shanghai', 'Pacific/Kiritimati', 'Pacific/Honolulu'])('a phone in %s reads and writes the days of the chain', zone => {
  vi.stubEnv('TZ', zone)
  const dose = toDate('2027-03-14 02:30:00')
  // China is eight hours ahead of UTC, so 02:30 there is 18:30 of the day before.
  expect(dose.toISOString()).toBe('2027-03-13T18:30:00.000Z')
  expect([timeStamp(dose), timeStamp(addDays(dose, 1)), weekdayOf(dose)]).toEqual(['2027-03-14 02:30:00', '2027-03-15 02:30:00', 7])
  expect([onCalendar(dose).getDate(), chosenDay(onCalendar(dose))]).toEqual([14, '2027-03-14'])
  // Only some two and a half hours lie between the two, but so does midnight: calendar days are
  // counted, not spans of 24 hours.
  expect(daysBetween(toDate('2027-03-13 23:59:59'), dose)).toBe(1)
})

// A text without a zone is China's time already; one with Z is UTC, so 01:07:02 becomes 09:07:02.
test.each([
  ['2027-1-5', '2027-01-05 00:00:00'],
  ['2027/01/05 9:07', '2027-01-05 09:07:00'],
  ['2027-01-05T09:07:02', '2027-01-05 09:07:02'],
  ['2027-01-05T01:07:02.000Z', '2027-01-05 09:07:02'],
])('%s is read as a day of the chain', (written, meant) => expect(timeStamp(toDate(written))).toBe(meant))
