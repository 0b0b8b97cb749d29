import { addDays, formatDate, timeStamp, toDate } from '@/common/dates'
import type { MedicationPlan, NewPlan, ReminderDrugLine, ReminderMessage } from '@/features/plans/records'
import { dayTexts, frequencyOf, isDueAt, isOnce } from '@/features/plans/schedule'
import { newId } from '../tables/ids'
import type { Person } from '../tables/people'
import { plans, taken, told, type StoredPlan } from '../tables/plans'
import { refuse } from '../wiring/answer'
import { devSection } from '../wiring/dev'
import { notify } from './notify'
import { patientFor } from './patients'

// Medication plans, and the reminders that come of them.

export const plansOf = ({ id }: Person) => plans.filter(({ userId }) => userId === id)
export const planFor = (person: Person, id: string) => plansOf(person).find(plan => plan.id === id) ?? refuse('用药计划不存在')

const statusOf = ({ notifyEffTime, notifyExpTime }: Pick<StoredPlan, 'notifyEffTime' | 'notifyExpTime'>) => {
  const now = timeStamp()
  if (notifyExpTime && notifyExpTime < now) return 'EXP'
  return notifyEffTime > now ? 'WAIT' : 'EFF'
}

/** A plan as its user reads it, with the person as known now. */
export function recordOf(person: Person, { lines, appraisals, userId: _, ...plan }: StoredPlan): MedicationPlan {
  const { userName, idCard, mobilePhone } = patientFor(person, plan.drugPatientId)
  return {
    ...plan,
    drugPatientName: userName, drugPatientIdcard: idCard, drugPatientPhone: mobilePhone,
    drugNotifySetDtlRespList: lines, dateStatus: statusOf(plan), appraiseCnt: appraisals.length,
  }
}

export function savePlan(person: Person, { drugNotifySetDtlReqList: lines, ...told }: NewPlan, id?: string) {
  const former = id ? planFor(person, id) : undefined
  if (!lines.length) refuse('请先填写用药时间')
  if (new Set(lines.map(({ notifyTimes }) => notifyTimes)).size < lines.length) refuse('已添加相同时间，请重新选择')
  const { notifyCycle, cycleValues } = frequencyOf(told)
  const isDay = (day: string) => notifyCycle !== 'day' && dayTexts[notifyCycle].some(({ value }) => value === day)
  if (notifyCycle !== 'day' && !isOnce(told) && !(cycleValues.length && cycleValues.every(isDay))) refuse('请先填写用药频次')
  if (told.notifyExpTime && told.notifyExpTime < told.notifyEffTime) refuse('结束时间不能早于开始时间')
  const plan: StoredPlan = {
    id: id ?? `plan${newId()}`,
    userId: person.id,
    // A paused plan stays paused when it is changed; one whose time was over begins again.
    notifyStatus: former && statusOf(former) !== 'EXP' ? former.notifyStatus : '1',
    appraisals: former?.appraisals ?? [],
    ...told,
    drugPatientName: patientFor(person, told.drugPatientId).userName,
    lines: lines.toSorted((one, other) => one.notifyTimes.localeCompare(other.notifyTimes)),
  }
  if (former) plans.splice(plans.indexOf(former), 1, plan)
  else plans.unshift(plan)
  return plan
}

export const removePlan = (person: Person, id: string) => void plans.splice(plans.indexOf(planFor(person, id)), 1)

// --- reminders --------------------------------------------------------------------------------------

/** A dose: one drug at one time. */
interface Dose extends ReminderMessage {
  notifyDrugInstDtlRespList: ReminderDrugLine[]
}

/** The doses of a plan on a day. */
function remindersOn(plan: StoredPlan, day: Date): Dose[] {
  const notifyDay = formatDate(day, 'yyyy-MM-dd')
  return plan.lines.flatMap(({ dosage, dosageUnit, notifyTimes }) => {
    const notifyDatetime = `${notifyDay} ${notifyTimes}:00`
    if (plan.notifyStatus !== '1' || !isDueAt(plan, toDate(notifyDatetime))) return []
    const id = [plan.id, notifyDay, notifyTimes.replace(':', '')].join('-')
    const { drugName, drugMethod, drugPatientName } = plan
    const drug = { drugName, drugMethod, dosage, dosageUnit, medicationDesc: `${drugMethod ? `${drugMethod}，` : ''}一次${dosage}${dosageUnit}` }
    return [{ id, notifyDay, notifyDatetime, notifyTime: notifyTimes, notifyStatus: taken.has(id) ? '2' : '1', drugPatientName, notifyDrugInstDtlRespList: [drug] }]
  })
}

/** What a user, or anybody, has to take today and tomorrow, in its order. */
export const remindersOf = (held: StoredPlan[]) =>
  [0, 1].flatMap(ahead => held.flatMap(plan => remindersOn(plan, addDays(new Date(), ahead)))).toSorted((one, other) => one.notifyDatetime.localeCompare(other.notifyDatetime))

export function take(person: Person, id: string) {
  if (!remindersOf(plansOf(person)).some(reminder => reminder.id === id)) refuse('提醒不存在')
  taken.add(id)
}

function remind(userId: string, { id, drugPatientName, notifyDrugInstDtlRespList: [drug] }: Dose) {
  if (told.has(id)) return
  told.add(id)
  notify(userId, { msgType: '41', msgTitle: '用药提醒', msgContent: `${drugPatientName}该服用${drug.drugName}了：${drug.medicationDesc}。`, msgUrl: '/pages/drug-remind/index' })
}

/** The doses that nobody was told of yet, with their users. */
const ahead = () => plans.flatMap(plan => remindersOf([plan]).flatMap(reminder => (told.has(reminder.id) || taken.has(reminder.id) ? [] : [{ userId: plan.userId, reminder }])))

setInterval(() => {
  const now = timeStamp()
  const justNow = timeStamp(Date.now() - 60_000)
  for (const { userId, reminder } of ahead()) if (reminder.notifyDatetime <= now && reminder.notifyDatetime > justNow) remind(userId, reminder)
}, 5000).unref()

devSection('用药提醒', () =>
  ahead().map(({ userId, reminder }) => ({
    text: `${reminder.notifyDatetime.slice(5, 16)}　${reminder.drugPatientName}　${reminder.notifyDrugInstDtlRespList[0].drugName}`,
    moves: { 到时间了: () => remind(userId, reminder) },
  })),
)

