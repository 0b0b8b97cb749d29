import { addDays, formatDate, timeStamp, toDate } from '@/common/dates'
import { usageText } from '@/common/usage'
import type { MedicationPlan, NewPlan } from '@/features/plans/records'
import { dayTexts, frequencyOf, hasDays, isDueAt, isOnce } from '@/features/plans/schedule'
import { newId } from '../tables/ids'
import type { Person } from '../tables/people'
import { plans, told, type Dose, type StoredPlan } from '../tables/plans'
import { refuse } from '../wiring/answer'
import { devSection } from '../wiring/dev'
import { sendCommand } from '../wiring/push'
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
export function recordOf(person: Person, { lines, appraisals, userId: _user, past: _past, ...plan }: StoredPlan): MedicationPlan {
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
  if (!isOnce(told) && !hasDays(told, frequencyOf(told))) refuse('用药周期内没有用药的日子')
  const plan: StoredPlan = {
    id: id ?? `plan${newId()}`,
    userId: person.id,
    // A paused plan stays paused when it is changed; one whose time was over begins again.
    notifyStatus: former && statusOf(former) !== 'EXP' ? former.notifyStatus : '1',
    appraisals: former?.appraisals ?? [],
    // A single dose is counted from the tap on: what is late or goes by another clock must not pass it over.
    past: { until: isOnce(told) ? told.notifyEffTime : timeStamp(), due: former ? dosesIn([former], 0).map(({ id }) => id) : [], taken: former?.past.taken ?? [] },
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

/** The doses of a plan on a day. What was taken stays as it was, whatever becomes of the plan. */
function dosesOn(plan: StoredPlan, day: Date): Dose[] {
  const { until, due, taken } = plan.past
  const notifyDay = formatDate(day, 'yyyy-MM-dd')
  const open = plan.lines.flatMap(({ dosage, dosageUnit, notifyTimes }) => {
    const notifyDatetime = `${notifyDay} ${notifyTimes}:00`
    const id = [plan.id, notifyDay, notifyTimes.replace(':', '')].join('-')
    const isOver = taken.some(dose => dose.id === id) || (notifyDatetime < until && !due.includes(id))
    if (plan.notifyStatus !== '1' || isOver || !isDueAt(plan, toDate(notifyDatetime))) return []
    const { drugName, drugMethod, drugPatientName } = plan
    const drug = { drugName, drugMethod, dosage, dosageUnit, medicationDesc: usageText({ drugMethod, dosage, dosageUnit }) }
    return [{ id, notifyDay, notifyDatetime, notifyTime: notifyTimes, notifyStatus: '1', drugPatientName, notifyDrugInstDtlRespList: [drug] }]
  })
  return [...taken.filter(dose => dose.notifyDay === notifyDay), ...open]
}
/** The doses of a day that lies so many days ahead. */
const dosesIn = (held: StoredPlan[], days: number) => held.flatMap(plan => dosesOn(plan, addDays(new Date(), days)))

/** What a user, or anybody, has to take today and tomorrow, in its order. */
export const remindersOf = (held: StoredPlan[]) => [0, 1].flatMap(days => dosesIn(held, days)).toSorted((one, other) => one.notifyDatetime.localeCompare(other.notifyDatetime))

/** Tomorrow's doses can't have been taken; those of a late evening are told of after midnight, too. */
export function take(person: Person, id: string) {
  const plan = plansOf(person).find(plan => id.startsWith(`${plan.id}-`))
  const dose = plan && [-1, 0].flatMap(days => dosesIn([plan], days)).find(dose => dose.id === id)
  if (!dose) return refuse('今天没有这次用药')
  if (dose.notifyStatus === '1') plan.past.taken.push({ ...dose, notifyStatus: '2' })
}

function remind(userId: string, { id, drugPatientName, notifyDrugInstDtlRespList: [drug] }: Dose) {
  if (told.has(id)) return
  told.add(id)
  const msgContent = `${drugPatientName}该服用${drug.drugName}了：${drug.medicationDesc}。`
  notify(userId, { msgType: '41', msgTitle: '用药提醒', msgContent, msgUrl: '/pages/drug-remind/index' })
  sendCommand(userId, 'CMD_DRUG_NOTIFY', { txt: msgContent })
}

/** The doses that nobody was told of yet, with their users. */
const ahead = () => plans.flatMap(plan => remindersOf([plan]).flatMap(reminder => (told.has(reminder.id) || reminder.notifyStatus === '2' ? [] : [{ userId: plan.userId, reminder }])))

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

