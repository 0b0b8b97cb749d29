/*
 * Plays plans through on a fake clock: a test sets the time, saves, takes, pauses or resumes, and
 * compares the reminders listed then. The lists reach from today to tomorrow, with a dose from
 * shortly before midnight kept while the night is young. Saving with the id of a plan changes that
 * plan, and much here turns on what becomes of today's doses: a taken one stays as it was, an open
 * one follows the change.
 */
import { expect, test, vi } from 'vitest'
import { toDate } from '@/common/dates'
import type { NewPlan } from '@/features/plans/records'
import { lastDay } from '@/features/plans/schedule'
import '../seeds/people'
import { personOf } from '../tables/people'
import { userMessages } from './notify'
import { pause, remindersOf, resume, savePlan, take } from './plans'

// This runs before the imports, so the modules already load under the fake time.
vi.hoisted(() => vi.useFakeTimers({ now: new Date('2027-02-26T10:00+08:00') }))
vi.mock('../wiring/push', () => ({ sendCommand: () => {} }))

const patient = personOf('1001')!
/**
 * Days above 25 fall in February and the rest in March: 28 gives 28 February, 1 gives 1 March. It
 * moves the clock without firing timers.
 */
const at = (day: number, time: string) => vi.setSystemTime(toDate(`2027-${day > 25 ? 2 : 3}-${day} ${time}`))
const dose = (notifyTimes: string, dosage = '1') => ({ dosage, dosageUnit: '片', notifyTimes })
const week: NewPlan = {
  drugName: '阿莫西林胶囊',
  factoryName: '本院',
  drugPatientId: 'p1001',
  notifyLevel: '1',
  notifyCycle: 'day',
  notifyEffTime: '2027-02-27 00:00:00',
  notifyExpTime: `${lastDay('2027-02-27', 7)} 23:59:59`,
  drugNotifySetDtlReqList: [dose('00:00'), dose('08:00')],
}
type Plan = ReturnType<typeof savePlan>
/**
 * Gives one text per reminder, such as `01 12:00 1 taken`: day, time, dosage and whether it was
 * taken.
 */
const told = (plan: Plan) =>
  remindersOf([plan]).map(
    ({ notifyDay, notifyTime, notifyStatus, notifyDrugInstDtlRespList: [{ dosage }] }) => `${notifyDay.slice(8)} ${notifyTime} ${dosage}${notifyStatus === '2' ? ' taken' : ''}`,
  )

test('a drug for seven days reminds on seven days, the midnights among them', () => {
  at(26, '10:00')
  const plan = savePlan(patient, week)
  // A reminder can be listed on more than one day; the set keeps it once, in the order of first
  // sight. The loop begins a day before the period and runs two days past it, so that a day too
  // many would show.
  const days = new Set<string>()
  for (const day of [26, 27, 28, 1, 2, 3, 4, 5, 6, 7]) {
    at(day, '12:00')
    for (const reminder of told(plan)) days.add(reminder)
  }
  expect([...days]).toEqual(['27', '28', '01', '02', '03', '04', '05'].flatMap(day => [`${day} 00:00 1`, `${day} 08:00 1`]))
  // What is over begins only with another period, and what has no day left never reminds.
  expect(() => savePlan(patient, week, plan.id)).toThrow('当前计划已过期')
  at(28, '12:00')
  expect(() => savePlan(patient, { ...week, notifyCycle: 'week', cycleValues: '6', notifyExpTime: '2027-03-04 23:59:59' })).toThrow('没有用药的日子')
})

test('a single dose isn’t passed over when its plan arrives late', () => {
  at(1, '09:01')
  // 09:00 is a minute ago, but it lies after the plan's start at 08:59:50. The period ends ten
  // seconds before the next 09:00, so there is no second dose.
  const once = savePlan(patient, {
    ...week,
    notifyLevel: '0',
    notifyCycle: 'week',
    notifyEffTime: '2027-03-01 08:59:50',
    notifyExpTime: '2027-03-02 08:59:50',
    drugNotifySetDtlReqList: [dose('09:00')],
  })
  expect(told(once)).toEqual(['01 09:00 1'])
})

const daily = { ...week, notifyEffTime: '2027-03-01 00:00:00', notifyExpTime: '2027-03-03 23:59:59' }
const takes = (plan: Plan, time: string) => take(patient, remindersOf([plan]).find(({ notifyDatetime }) => notifyDatetime === `2027-03-${time}:00`)?.id ?? '')

test('no dose comes up for a time that had passed, and none twice because its time changes', () => {
  at(1, '10:00')
  const plan = savePlan(patient, { ...daily, drugNotifySetDtlReqList: [dose('08:00'), dose('12:00'), dose('20:00')] })
  // Today's 08:00 had passed when the plan was made, so that time begins tomorrow.
  expect(told(plan)).toEqual(['01 12:00 1', '01 20:00 1', '02 08:00 1', '02 12:00 1', '02 20:00 1'])
  at(1, '20:30')
  takes(plan, '01 12:00')
  expect(() => takes(plan, '02 08:00')).toThrow('今天没有这次用药')
  const later = savePlan(patient, { ...daily, drugNotifySetDtlReqList: [dose('08:00'), dose('13:00', '2'), dose('21:00', '2')] }, plan.id)
  // The open dose of 20:00 moves to 21:00 with its new dosage. 13:00 doesn't come up today, as the
  // dose of 12:00 was taken already.
  expect(told(later)).toEqual(['01 12:00 1 taken', '01 21:00 2', '02 08:00 1', '02 13:00 2', '02 21:00 2'])
  const earlier = savePlan(patient, { ...daily, drugNotifySetDtlReqList: [dose('07:00'), dose('08:00'), dose('13:00'), dose('20:00')] }, plan.id)
  // The same open dose moves back to 20:00 and stays, although it is 20:30 by now; 07:00 is new
  // and begins tomorrow.
  expect(told(earlier)).toEqual(['01 12:00 1 taken', '01 20:00 1', '02 07:00 1', '02 08:00 1', '02 13:00 1', '02 20:00 1'])
})

test('another drug in a plan is taken for itself, and only what is still open goes on as its dose', () => {
  at(1, '08:00')
  const plan = savePlan(patient, { ...daily, drugNotifySetDtlReqList: [dose('09:00'), dose('10:00')] })
  takes(plan, '01 09:00')
  at(1, '10:30')
  const other = savePlan(patient, { ...daily, drugName: '头孢克肟胶囊', drugNotifySetDtlReqList: [dose('10:00'), dose('21:00')] }, plan.id)
  // 10:00 was still open and goes on under the other drug, 21:00 is added, and the taken 09:00
  // remains.
  expect(told(other)).toEqual(['01 09:00 1 taken', '01 10:00 1', '01 21:00 1', '02 10:00 1', '02 21:00 1'])
  at(2, '00:10')
  const again = savePlan(patient, { ...daily, drugNotifySetDtlReqList: [dose('21:00')] }, plan.id)
  expect(told(again)).toEqual(['02 21:00 1', '03 21:00 1'])
})

test('a dose that is corrected is the corrected one today, too, also after a pause', () => {
  at(1, '08:00')
  const plan = savePlan(patient, { ...daily, drugNotifySetDtlReqList: [dose('09:00')] })
  at(1, '10:00')
  pause(plan)
  resume(plan)
  // 09:00 is an hour ago but still open, so it is asked for with 0.5 instead of being left out
  // like a new dose whose time has passed.
  const corrected = savePlan(patient, { ...daily, drugNotifySetDtlReqList: [dose('09:00', '0.5')] }, plan.id)
  expect(told(corrected)).toEqual(['01 09:00 0.5', '02 09:00 0.5'])
})

test('a plan that is changed while it rests asks for nothing of those days', () => {
  at(1, '08:00')
  const plan = savePlan(patient, { ...daily, drugNotifySetDtlReqList: [dose('09:00')] })
  pause(plan)
  at(3, '08:00')
  const changed = savePlan(patient, { ...daily, drugNotifySetDtlReqList: [dose('10:00')] }, plan.id)
  resume(changed)
  // Neither the old 09:00 nor the new 10:00 comes up for the first two days, and the period ends
  // today, so nothing follows.
  expect(told(changed)).toEqual(['03 10:00 1'])
})

test('what is open at midnight stays open as it was, until it is taken or the day is over', () => {
  at(1, '08:00')
  const plan = savePlan(patient, { ...daily, drugNotifySetDtlReqList: [dose('09:00'), dose('23:45')] })
  takes(plan, '01 09:00')
  at(2, '00:10')
  expect(told(plan)).toEqual(['01 23:45 1', '02 09:00 1', '02 23:45 1', '03 09:00 1', '03 23:45 1'])
  const changed = savePlan(patient, { ...daily, drugNotifySetDtlReqList: [dose('22:00', '2')] }, plan.id)
  pause(changed)
  expect(told(changed)).toEqual([])
  resume(changed)
  // Yesterday's 23:45 keeps its dosage of 1, while 22:00 with 2 counts from the 2nd on. The pause
  // hid the open dose without ending it.
  expect(told(changed)).toEqual(['01 23:45 1', '02 22:00 2', '03 22:00 2'])
  takes(changed, '01 23:45')
  expect(told(changed)).toEqual(['01 23:45 1 taken', '02 22:00 2', '03 22:00 2'])
  // The doses of a pause were not to be taken.
  pause(changed)
  at(3, '10:00')
  resume(changed)
  // The plan rested from 00:10 on the 2nd until now, so 22:00 of that day is not asked for
  // afterwards.
  expect(told(changed)).toEqual(['03 22:00 2'])
})

test('the reminder of a dose waits to be read until the dose is taken', () => {
  at(1, '08:50')
  const plan = savePlan(patient, { ...daily, drugName: '格列美脲片', drugNotifySetDtlReqList: [dose('09:00')] })
  at(1, '09:00')
  // Setting the clock to 09:00 fired nothing; advancing it runs the timers that are due, so the
  // message can arrive.
  vi.advanceTimersByTime(5000)
  // No other test uses this drug name, which tells the message from those of other plans. One
  // without `isPast` counts as waiting.
  const waits = () => userMessages.flatMap(({ msgContent, isPast }) => (msgContent.includes('格列美脲片') ? !isPast?.() : []))
  expect(waits()).toEqual([true])
  takes(plan, '01 09:00')
  expect(waits()).toEqual([false])
})

test('a dose of the first minutes of tomorrow can be taken tonight', () => {
  at(1, '23:30')
  const plan = savePlan(patient, { ...daily, drugNotifySetDtlReqList: [dose('00:15')] })
  takes(plan, '02 00:15')
  for (const [day, time] of [
    [1, '23:31'],
    [2, '00:15'],
  ] as const) {
    at(day, time)
    // The mark has to hold on both sides of midnight, while the dose is tomorrow's and when it has
    // become today's.
    expect(told(plan)[0]).toBe('02 00:15 1 taken')
  }
})

test('a single dose that is planned again is another one', () => {
  const once = (at: string, time: string): NewPlan => ({
    ...week,
    notifyLevel: '0',
    notifyCycle: 'week',
    notifyEffTime: `2027-03-01 ${at}:00`,
    notifyExpTime: `2027-03-02 ${at}:00`,
    drugNotifySetDtlReqList: [dose(time)],
  })
  at(1, '08:00')
  const plan = savePlan(patient, once('08:00', '09:00'))
  at(1, '09:00')
  takes(plan, '01 09:00')
  // Both saves share one plan id, yet the taken 09:00 must not make the dose of 12:00 count as
  // taken.
  expect(told(savePlan(patient, once('09:00', '12:00'), plan.id))).toEqual(['01 09:00 1 taken', '01 12:00 1'])
})

test('a dose that is to come names its user as they are called now', () => {
  at(1, '08:00')
  const plan = savePlan(patient, { ...daily, drugNotifySetDtlReqList: [dose('09:00')] })
  const { userName } = patient
  patient.userName = '王秀岚'
  // The set has a single entry only if all listed reminders carry the new name, though the plan
  // was saved under the old one.
  expect(new Set(remindersOf([plan]).map(({ drugPatientName }) => drugPatientName))).toEqual(new Set(['王秀岚']))
  patient.userName = userName
})
