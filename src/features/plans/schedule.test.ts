/*
 * Checks the reckoning of doses: which days come next, whether a plan is due at a moment, how a
 * period's length and its last day belong together, and how stored times are read. Dates are given
 * outright, so nothing here depends on today.
 */
import { expect, test } from 'vitest'
import { toDate } from '@/common/dates'
import type { MedicationPlan } from './records'
import { daysOf, isDueAt, lastDay, nextDays, timeText } from './schedule'

// The search starts with the given day itself. For the 31st it passes over September and November
// and finds December 31 152 days ahead, within the 200 that nextDays looks at.
test.each([
  ['all days', { notifyCycle: 'day', cycleValues: [] }, '2024-02-28', ['2024-02-28', '2024-02-29', '2024-03-01']],
  ['weekdays', { notifyCycle: 'week', cycleValues: ['1', '3'] }, '2024-06-01', ['2024-06-03', '2024-06-05', '2024-06-10']],
  ['Sunday', { notifyCycle: 'week', cycleValues: ['7'] }, '2024-06-01', ['2024-06-02', '2024-06-09', '2024-06-16']],
  ['a day that few months have', { notifyCycle: 'date', cycleValues: ['31'] }, '2024-08-01', ['2024-08-31', '2024-10-31', '2024-12-31']],
  ['no day', { notifyCycle: 'week', cycleValues: [] }, '2024-06-01', []],
] as const)('the next days: %s', (_, frequency, from, days) => {
  // The copy turns the readonly list of the table into the plain array that Frequency asks for.
  expect(nextDays({ ...frequency, cycleValues: [...frequency.cycleValues] }, toDate(`${from} 12:00`))).toEqual(days)
})

test('one dose is due within its day, the last day of a period counts', () => {
  // Level "0" without cycleValues makes this a single dose, so the weekly cycle isn't looked at.
  // Only 08:00 on June 2 lies between 20:00 on the first day and 20:00 on the next.
  const once = { notifyLevel: '0', notifyCycle: 'week', notifyEffTime: '2024-06-01 20:00:00', notifyExpTime: '2024-06-02 20:00:00' } as MedicationPlan
  const period = { notifyLevel: '1', notifyCycle: 'day', notifyEffTime: '2024-06-01 00:00:00', notifyExpTime: '2024-06-02 23:59:59' } as MedicationPlan
  const due = (plan: MedicationPlan) => ['2024-06-01 08:00', '2024-06-02 08:00', '2024-06-02 21:00', '2024-06-03 08:00'].map(at => isDueAt(plan, toDate(at)))
  expect(due(once)).toEqual([false, true, false, false])
  expect(due(period)).toEqual([true, true, true, false])
})

test('a period counts its first day and its last one', () => {
  expect([lastDay('2024-02-26', 7), lastDay('2024-05-01', 1)]).toEqual(['2024-03-03', '2024-05-01'])
  // An end before the start gives -1 + 1 = 0 days, which is raised to 1.
  expect([daysOf({ notifyEffTime: '2024-02-26', notifyExpTime: '2024-03-03' }), daysOf({ notifyEffTime: '2024-05-02', notifyExpTime: '2024-05-01' })]).toEqual([7, 1])
})

test('times are read as they were meant, however a server writes them', () => {
  // "9:00" gets a leading zero, "20:10:00" loses its seconds, and null becomes an empty text.
  expect(['9:00', '20:10:00', null].map(timeText)).toEqual(['09:00', '20:10', ''])
})
