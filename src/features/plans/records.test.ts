/*
 * Checks the day name of a reminder and whether it is too early to call its dose taken, against a
 * fixed clock.
 */
import { expect, test, vi } from 'vitest'
import { dayName, isEarly, type ReminderMessage } from './records'

// With ten past midnight as now, the limit of isEarly is 01:10: 00:30 today isn't early, 23:45
// today is.
vi.useFakeTimers({ now: new Date('2027-03-02T00:10+08:00') })
const dose = { id: '1', notifyStatus: '1', drugPatientName: '王秀兰' }

// Servers name the day in one of two fields, with or without a time.
test.each<[Partial<ReminderMessage> & { notifyTime: string }, string, boolean]>([
  [{ notifyDay: '2027-03-01', notifyTime: '23:45' }, '昨天', false],
  [{ notifyDatetime: '2027-03-02 00:30:00', notifyTime: '00:30' }, '今天', false],
  [{ notifyDay: '2027-03-02 00:00:00', notifyTime: '23:45' }, '今天', true],
  [{ notifyDay: '2027-03-03', notifyTime: '8:00' }, '明天', true],
  [{ notifyTime: '08:00' }, '', false],
])('ten minutes past midnight %o is of: %s', (when, name, early) => expect([dayName({ ...dose, ...when }), isEarly({ ...dose, ...when })]).toEqual([name, early]))
