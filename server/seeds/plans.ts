/*
 * Saves four medication plans through the plan engine on behalf of one patient, one of them meant
 * for the husband, and then adjusts what was saved. All four start from the defaults in daily and
 * differ by their overrides. Dates count from the day on which the module loads.
 */
import { addDays, formatDate } from '@/common/dates'
import type { NewPlan } from '@/features/plans/records'
import { savePlan } from '../engines/plans'
import { drugs } from '../tables/drugs'
import { personOf } from '../tables/people'
import { plans } from '../tables/plans'
import { patientOf } from './patients'

const patient = personOf('1001')!
const husband = patientOf(patient.id, '钱福生')
const day = (daysAhead: number) => formatDate(addDays(new Date(), daysAhead), 'yyyy-MM-dd')

const drugOf = (place: number) => {
  const { drugName, factoryName, spec } = drugs[place]
  return { drugName, factoryName, spec }
}
/**
 * Makes one reminder of a single 片 for each entry in times. rest is spread last, so it replaces a
 * default: drugMethod: undefined clears 口服.
 */
const daily = (place: number, times: string[], rest: Partial<NewPlan> = {}): NewPlan => ({
  ...drugOf(place),
  drugPatientId: `p${patient.id}`,
  notifyLevel: '1',
  notifyCycle: 'day',
  notifyEffTime: `${day(-20)} 00:00:00`,
  drugMethod: '口服',
  drugMemo: '2',
  drugNotifySetDtlReqList: times.map(notifyTimes => ({ dosage: '1', dosageUnit: '片', notifyTimes })),
  ...rest,
})

const finished = savePlan(patient, daily(6, ['07:30'], { notifyEffTime: `${day(-40)} 00:00:00` }))
// With its start at day(-40), the plan ran for a month and is over.
finished.notifyExpTime = `${day(-10)} 23:59:59`
savePlan(patient, daily(11, ['08:00'], { drugPatientId: husband.id, notifyLevel: '0', notifyCycle: 'week', cycleValues: '1,3,5', drugMethod: undefined, drugMemo: undefined }))
savePlan(patient, daily(9, ['20:00']))
const metformin = savePlan(patient, daily(0, ['08:00']))
// They have reminded this morning, too.
for (const plan of plans) plan.past.until = `${day(0)} 00:00:00`
metformin.appraisals.push({ id: 'eva1', feel: '1', explain: '血糖比上个月平稳，饭后偶尔胃胀。', ae: '1', updateUserName: patient.userName, updateDate: `${day(-3)} 21:10:00` })
