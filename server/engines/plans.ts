import { addDays, formatDate, timeStamp, toDate } from '@/common/dates'
import { usageText } from '@/common/usage'
import { dayName, isEarly, isTaken, type DoseTimeLine, type NewPlan } from '@/features/plans/records'
import { dayTexts, frequencyOf, hasDays, isDueAt, isOnce } from '@/features/plans/schedule'
import { newId } from '../tables/ids'
import { personOf, type Person } from '../tables/people'
import { plans, told, type Dose, type StoredPlan } from '../tables/plans'
import { gone, refuse } from '../wiring/answer'
import { devSection } from '../wiring/dev'
import { addNew } from '../wiring/once'
import { nextVersion } from '../wiring/versions'
import { sendCommand } from '../wiring/push'
import { notify } from './notify'
import { patientFor } from './patients'

// Medication plans, and the reminders that come of them.

export const plansOf = ({ id }: Person) => plans.filter(({ userId }) => userId === id)
export const planFor = (person: Person, id: string) => plansOf(person).find(plan => plan.id === id) ?? gone('用药计划不存在')

const statusOf = ({ notifyEffTime, notifyExpTime }: Pick<StoredPlan, 'notifyEffTime' | 'notifyExpTime'>) => {
  const now = timeStamp()
  if (notifyExpTime && notifyExpTime < now) return 'EXP'
  return notifyEffTime > now ? 'WAIT' : 'EFF'
}

/** A plan as its user reads it, with the person as known now. */
export function recordOf(person: Person, { lines, appraisals, userId: _user, past: _past, ...plan }: StoredPlan) {
  const { userName, idCard, mobilePhone } = patientFor(person, plan.drugPatientId)
  return {
    ...plan,
    drugPatientName: userName,
    drugPatientIdcard: idCard,
    drugPatientPhone: mobilePhone,
    drugNotifySetDtlRespList: lines.map(({ place: _place, ...line }) => line),
    dateStatus: statusOf(plan),
    appraiseCnt: appraisals.length,
  }
}

const minutesOf = ({ notifyTimes }: DoseTimeLine) => Number(notifyTimes.slice(0, 2)) * 60 + Number(notifyTimes.slice(3))

/** The user's phones read it again. */
const show = (userId: string) => sendCommand(userId, 'CMD_DRUG_PLANS')

/** The doses of a day in their order. One that goes on is the one nearest to it, so that it is neither lost today nor asked for twice. */
function placed(lines: DoseTimeLine[], former: StoredPlan['lines'], goesOn: (line: StoredPlan['lines'][number]) => boolean) {
  const places = new Map<DoseTimeLine, number>()
  const pairs = lines.flatMap(line => former.filter(goesOn).map(other => ({ line, place: other.place, apart: Math.abs(minutesOf(line) - minutesOf(other)) })))
  for (const { line, place } of pairs.toSorted((one, other) => one.apart - other.apart)) {
    if (!places.has(line) && ![...places.values()].includes(place)) places.set(line, place)
  }
  let next = Math.max(0, ...former.map(({ place }) => place + 1))
  return lines.toSorted((one, other) => one.notifyTimes.localeCompare(other.notifyTimes)).map(line => ({ ...line, place: places.get(line) ?? next++ }))
}

export function savePlan(person: Person, { drugNotifySetDtlReqList: lines, ...told }: NewPlan, id?: string, readVersion?: string) {
  const former = id ? planFor(person, id) : undefined
  // Nobody plans for strangers.
  patientFor(person, told.drugPatientId)
  if (!lines.length) refuse('请先填写用药时间')
  if (new Set(lines.map(({ notifyTimes }) => notifyTimes)).size < lines.length) refuse('已添加相同时间，请重新选择')
  const { notifyCycle, cycleValues } = frequencyOf(told)
  const isDay = (day: string) => notifyCycle !== 'day' && dayTexts[notifyCycle].some(({ value }) => value === day)
  if (notifyCycle !== 'day' && !isOnce(told) && !(cycleValues.length && cycleValues.every(isDay))) refuse('请先填写用药频次')
  if (told.notifyExpTime && told.notifyExpTime < told.notifyEffTime) refuse('结束时间不能早于开始时间')
  if (told.notifyExpTime && told.notifyExpTime < timeStamp()) refuse('当前计划已过期，请重新编辑时间！')
  if (!isOnce(told) && !hasDays(told, frequencyOf(told))) refuse('用药周期内没有用药的日子')
  const due = former ? openIn(former, 0).map(({ id }) => id) : []
  const isSame = former?.drugName === told.drugName && former.drugPatientId === told.drugPatientId
  /** Who has taken one drug hasn't taken the other; and a plan for a single dose is for another one each time that it is saved. */
  const goesOn = ({ place }: StoredPlan['lines'][number]) => !isOnce(told) && (isSame || due.includes(doseId(former!, today(), place)))
  const plan: StoredPlan = {
    id: id ?? `plan${newId()}`,
    userId: person.id,
    // A paused plan stays paused when it is changed; one whose time was over begins again.
    notifyStatus: former && statusOf(former) !== 'EXP' ? former.notifyStatus : '1',
    appraisals: former?.appraisals ?? [],
    // A single dose is counted from the tap on: what is late or goes by another clock must not pass it over.
    past: { until: isOnce(told) ? told.notifyEffTime : timeStamp(), due, doses: former ? leftOf(former, isSame) : [] },
    ...told,
    lines: placed(lines, former?.lines ?? [], goesOn),
    ...(former && nextVersion(former, readVersion)),
  }
  if (former) plans.splice(plans.indexOf(former), 1, plan)
  else addNew(plans, plan)
  show(person.id)
  return plan
}

export function removePlan(person: Person, id: string) {
  plans.splice(plans.indexOf(planFor(person, id)), 1)
  show(person.id)
}

export const leavePlans = (person: Person) => plansOf(person).forEach(({ id }) => removePlan(person, id))

// --- reminders --------------------------------------------------------------------------------------

const doseId = ({ id }: StoredPlan, day: string, place: number) => [id, day, place].join('-')

/** The doses of a plan that nobody has taken, on a day that lies so many days ahead; those of a paused plan, too. */
function openIn(plan: StoredPlan, days: number): Dose[] {
  const { until, due, doses } = plan.past
  const { userName: drugPatientName } = patientFor(personOf(plan.userId)!, plan.drugPatientId)
  const notifyDay = formatDate(addDays(new Date(), days), 'yyyy-MM-dd')
  const asPlanned = plan.lines.flatMap(({ dosage, dosageUnit, notifyTimes, place }) => {
    const notifyDatetime = `${notifyDay} ${notifyTimes}:00`
    const id = doseId(plan, notifyDay, place)
    const isOver = doses.some(dose => dose.id === id) || (notifyDatetime < until && !due.includes(id))
    if (isOver || !isDueAt(plan, toDate(notifyDatetime))) return []
    const { drugName, drugMethod } = plan
    const drug = { drugName, drugMethod, dosage, dosageUnit, medicationDesc: usageText({ drugMethod, dosage, dosageUnit }) }
    return [{ id, notifyDay, notifyDatetime, notifyTime: notifyTimes, notifyStatus: '1', drugPatientName, notifyDrugInstDtlRespList: [drug] }]
  })
  return [...doses.filter(dose => dose.notifyDay === notifyDay && !isTaken(dose)), ...asPlanned]
}

/** The doses that a plan has written down, with others as they are now. */
const keeping = ({ past }: StoredPlan, added: Dose[]) => [...past.doses.filter(({ id }) => !added.some(dose => dose.id === id)), ...added]

/**
 * What a plan that is changed takes along as it was: whatever was taken, and what yesterday left open of the same drug, unless the
 * plan rested. Today's open doses are those of the changed plan.
 */
const leftOf = (plan: StoredPlan, isSame: boolean) =>
  keeping(plan, plan.notifyStatus === '1' ? openIn(plan, -1) : []).filter(dose => isTaken(dose) || (isSame && dose.notifyDay < today()))

const today = () => formatDate(new Date(), 'yyyy-MM-dd')

/** What was taken stays for its day and the one on which it was, whatever becomes of the plan. */
const takenToday = ({ past }: StoredPlan) => past.doses.filter(dose => isTaken(dose) && [dose.notifyDay, dose.takenOn].includes(today()))

/** What a user, or anybody, has to take today and tomorrow, in its order, after what is still open from yesterday. */
export const remindersOf = (held: StoredPlan[]) =>
  held
    .flatMap(plan => [...takenToday(plan), ...(plan.notifyStatus === '1' ? [-1, 0, 1].flatMap(days => openIn(plan, days)) : [])])
    .toSorted((one, other) => one.notifyDatetime.localeCompare(other.notifyDatetime))

/** The reminders of these are no news any more. */
const taken = new Set<string>()

/** Tomorrow's doses can't have been taken, apart from those of the next hour. Who says so twice has taken one. */
export function take(person: Person, id: string) {
  const plan = plansOf(person).find(plan => id.startsWith(`${plan.id}-`)) ?? refuse('今天没有这次用药')
  if (plan.past.doses.some(dose => dose.id === id && isTaken(dose))) return
  const dose = remindersOf([plan]).find(dose => dose.id === id)
  if (!dose || (isEarly(dose) && dayName(dose) === '明天')) return refuse('今天没有这次用药')
  plan.past.doses = keeping(plan, [{ ...dose, notifyStatus: '2', takenOn: today() }])
  taken.add(id)
  show(person.id)
}

export function pause(plan: StoredPlan) {
  if (plan.notifyStatus !== '1') return
  plan.past.doses = keeping(
    plan,
    [-1, 0].flatMap(days => openIn(plan, days)).filter(({ notifyDatetime }) => notifyDatetime <= timeStamp()),
  )
  plan.notifyStatus = '0'
  show(plan.userId)
}

/** What came up on the days of the pause was not to be taken. */
export function resume(plan: StoredPlan) {
  if (plan.notifyStatus === '1') return
  const midnight = `${today()} 00:00:00`
  if (plan.past.until < midnight) Object.assign(plan.past, { until: midnight, due: [] })
  plan.notifyStatus = '1'
  show(plan.userId)
}

const keyOf = ({ id, notifyTime }: Dose) => `${id} ${notifyTime}`

function remind(userId: string, reminder: Dose) {
  if (told.has(keyOf(reminder))) return
  told.add(keyOf(reminder))
  const {
    drugPatientName,
    notifyDrugInstDtlRespList: [drug],
  } = reminder
  const msgContent = `${drugPatientName}该服用${drug.drugName}了：${drug.medicationDesc}。`
  notify(userId, { msgType: '41', msgTitle: '用药提醒', msgContent, msgUrl: '/pages/drug-remind/index', isPast: () => taken.has(reminder.id) })
  sendCommand(userId, 'CMD_DRUG_NOTIFY', { txt: msgContent })
}

/** The doses that nobody was told of yet, with their users. */
const ahead = () => plans.flatMap(plan => remindersOf([plan]).flatMap(reminder => (told.has(keyOf(reminder)) || isTaken(reminder) ? [] : [{ userId: plan.userId, reminder }])))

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
