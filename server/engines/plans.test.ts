import { expect, test, vi } from 'vitest'
import { toDate } from '@/common/dates'
import type { NewPlan } from '@/features/plans/records'
import { lastDay } from '@/features/plans/schedule'
import '../seeds/people'
import { personOf } from '../tables/people'
import { remindersOf, savePlan, take } from './plans'

vi.hoisted(() => vi.useFakeTimers({ now: new Date('2027-02-26T10:00+08:00') }))
vi.mock('../wiring/push', () => ({ sendCommand: () => {} }))

const patient = personOf('1001')!
const at = (day: number, time: string) => vi.setSystemTime(toDate(`2027-${day > 25 ? 2 : 3}-${day} ${time}`))
const dose = (notifyTimes: string, dosage = '1') => ({ dosage, dosageUnit: '片', notifyTimes })
const week: NewPlan = {
  drugName: '阿莫西林胶囊', factoryName: '本院', drugPatientId: 'p1001', notifyLevel: '1', notifyCycle: 'day',
  notifyEffTime: '2027-02-27 00:00:00', notifyExpTime: `${lastDay('2027-02-27', 7)} 23:59:59`, drugNotifySetDtlReqList: [dose('00:00'), dose('08:00')],
}
type Plan = ReturnType<typeof savePlan>
const told = (plan: Plan) => remindersOf([plan]).map(({ notifyDay, notifyTime, notifyStatus, notifyDrugInstDtlRespList: [{ dosage }] }) => `${notifyDay.slice(8)} ${notifyTime} ${dosage}${notifyStatus === '2' ? ' taken' : ''}`)

test('a drug for seven days reminds on seven days, the midnights among them', () => {
  at(26, '10:00')
  const plan = savePlan(patient, week)
  const days = new Set<string>()
  for (const day of [26, 27, 28, 1, 2, 3, 4, 5, 6, 7]) {
    at(day, '12:00')
    for (const reminder of told(plan)) days.add(reminder)
  }
  expect([...days]).toEqual(['27', '28', '01', '02', '03', '04', '05'].flatMap(day => [`${day} 00:00 1`, `${day} 08:00 1`]))
  expect(() => savePlan(patient, { ...week, notifyCycle: 'week', cycleValues: '1', notifyExpTime: '2027-02-28 23:59:59' })).toThrow('没有用药的日子')
})

test('a single dose isn’t passed over when its plan arrives late', () => {
  at(1, '09:01')
  const once = savePlan(patient, { ...week, notifyLevel: '0', notifyCycle: 'week', notifyEffTime: '2027-03-01 08:59:50', notifyExpTime: '2027-03-02 08:59:50', drugNotifySetDtlReqList: [dose('09:00')] })
  expect(told(once)).toEqual(['01 09:00 1'])
})

test('no dose comes up for a time that had passed, and what was taken stays when its plan changes', () => {
  at(1, '10:00')
  const today = { ...week, notifyEffTime: '2027-03-01 00:00:00', notifyExpTime: '2027-03-02 23:59:59', drugNotifySetDtlReqList: [dose('08:00'), dose('12:00'), dose('20:00')] }
  const plan = savePlan(patient, today)
  expect(told(plan)).toEqual(['01 12:00 1', '01 20:00 1', '02 08:00 1', '02 12:00 1', '02 20:00 1'])
  at(1, '20:30')
  take(patient, `${plan.id}-2027-03-01-1200`)
  expect(() => take(patient, `${plan.id}-2027-03-02-0800`)).toThrow('今天没有这次用药')

  const changed = savePlan(patient, { ...today, drugNotifySetDtlReqList: [dose('11:00', '2'), dose('20:00', '2')] }, plan.id)
  expect(told(changed)).toEqual(['01 12:00 1 taken', '01 20:00 2', '02 11:00 2', '02 20:00 2'])
  at(2, '00:10')
  take(patient, `${plan.id}-2027-03-01-2000`)
  changed.notifyStatus = '0'
  expect(told(changed)).toEqual([])
})
