import { now } from '@/common/clock'
import { addDays, formatDate, toDate, weekdayOf, type DateLike } from '@/common/dates'
import { isSet } from '@/common/records'
import type { Frequency, MedicationPlan, Period } from './records'

// When doses are due.

/** Some servers write a single value as a number. */
export const valuesOf = (text?: string | number | null) => (text ? String(text).split(',') : [])

const names: Record<Frequency['notifyCycle'], string> = { day: '每天', week: '每周', date: '每月' }
const weekdays = ['', '一', '二', '三', '四', '五', '六', '日']
export const dayTexts = {
  week: weekdays.slice(1).map((name, place) => ({ value: String(place + 1), label: `周${name}` })),
  date: Array.from({ length: 31 }, (_, place) => ({ value: String(place + 1), label: String(place + 1) })),
}

/** "每周一、三", "每月1、15日". */
export function frequencyText({ notifyCycle, cycleValues }: Frequency) {
  if (notifyCycle === 'week') return names.week + cycleValues.map(value => weekdays[Number(value)] ?? value).join('、')
  return notifyCycle === 'date' ? `${names.date}${cycleValues.join('、')}日` : names.day
}

export const frequencyOf = ({ notifyCycle, cycleValues }: Pick<MedicationPlan, 'notifyCycle' | 'cycleValues'>): Frequency =>
  notifyCycle === 'week' || notifyCycle === 'date' ? { notifyCycle, cycleValues: valuesOf(cycleValues) } : { notifyCycle: 'day', cycleValues: [] }

export const isProfessional = ({ notifyLevel }: Pick<MedicationPlan, 'notifyLevel'>) => isSet(notifyLevel)
/** A simple plan without a weekday is for one dose. */
export const isOnce = ({ notifyLevel, cycleValues }: Pick<MedicationPlan, 'notifyLevel' | 'cycleValues'>) => !isProfessional({ notifyLevel }) && !cycleValues
export const isExpired = ({ dateStatus }: Pick<MedicationPlan, 'dateStatus'>) => dateStatus === 'EXP'

/** "08:30", whatever a stored plan wrote: only so two times can be told apart. */
export const timeText = (time?: string | null) => /^\d+:\d\d/.exec(time ?? '')?.[0].padStart(5, '0') ?? ''

export const inOrder = (values: string[]) => values.toSorted((one, other) => Number(one) - Number(other))

const isDueOn = ({ notifyCycle, cycleValues }: Frequency, day: Date) =>
  notifyCycle === 'day' || cycleValues.includes(notifyCycle === 'week' ? String(weekdayOf(day)) : formatDate(day, 'd'))

/** The next three days of a frequency; none where no day was chosen. */
export function nextDays(frequency: Frequency, from = now()) {
  const days: string[] = []
  // The 31st alone comes a third time after half a year.
  for (let ahead = 0; ahead < 200 && days.length < 3; ahead++) {
    const day = addDays(from, ahead)
    if (isDueOn(frequency, day)) days.push(formatDate(day, 'yyyy-MM-dd'))
  }
  return days
}

type Schedule = Pick<MedicationPlan, 'notifyLevel' | 'notifyCycle' | 'cycleValues' | 'notifyEffTime' | 'notifyExpTime'>

/** Whether a period has a day left on which a dose is due. */
export const hasDays = ({ notifyEffTime, notifyExpTime }: Pick<Schedule, 'notifyEffTime' | 'notifyExpTime'>, frequency: Frequency) =>
  !notifyExpTime || nextDays(frequency, new Date(Math.max(toDate(notifyEffTime).getTime(), now().getTime())))[0] <= dayOf(notifyExpTime)

/** Whether a plan reminds at a time of a day. What reminds once ends before that time comes again. */
export function isDueAt(plan: Schedule, at: Date) {
  const isWithin = at >= toDate(plan.notifyEffTime) && (!plan.notifyExpTime || at < toDate(plan.notifyExpTime))
  return isWithin && (isOnce(plan) || isDueOn(frequencyOf(plan), at))
}

/** When a time of day comes next. */
export function nextTime(time: string, from: Date) {
  const today = toDate(`${formatDate(from, 'yyyy-MM-dd')} ${time}:00`)
  return today > from ? today : addDays(today, 1)
}

/** The last day of a period lies behind. */
export const isOver = ({ notifyExpTime }: Period) => !!notifyExpTime && notifyExpTime < dayOf(now())

export const dayOf = (date?: DateLike | null) => (date ? formatDate(toDate(date), 'yyyy-MM-dd') : '')

/** The last of so many days on which a drug is taken. The first one counts: seven days are seven times the doses of a day. */
export const lastDay = (first: string, days: number) => formatDate(addDays(toDate(first), days - 1), 'yyyy-MM-dd')
/** How many days a period lasts; one at least. */
export const daysOf = ({ notifyEffTime, notifyExpTime }: Period) =>
  Math.max(1, Math.round((toDate(notifyExpTime).getTime() - toDate(notifyEffTime).getTime()) / 86_400_000) + 1 || 1)
