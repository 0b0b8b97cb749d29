import { now } from '@/common/clock'
import { addMinutes, daysBetween, toDate } from '@/common/dates'
import type { Flag } from '@/common/records'
import type { Versioned } from '@/common/agreed'

export interface ReminderDrugLine {
  drugName: string
  /** The usage in words. */
  medicationDesc?: string
  drugMethod?: string
  dosage?: string
  dosageUnit?: string
}

/** A reminder that the server made from a medication plan. */
export interface ReminderMessage {
  id: string
  /** "yyyy-MM-dd", perhaps with a time. Servers send one of both, or both. */
  notifyDay?: string
  notifyDatetime?: string
  notifyTime: string
  /** "2" once the dose was taken. */
  notifyStatus: string
  drugPatientName: string
  notifyDrugInstDtlRespList?: ReminderDrugLine[] | null
}

export const isTaken = ({ notifyStatus }: ReminderMessage) => notifyStatus === '2'

const dayOf = ({ notifyDay, notifyDatetime }: ReminderMessage) => (notifyDay || notifyDatetime || '').slice(0, 10)

const dayNames: Record<number, string> = { [-1]: '昨天', 0: '今天', 1: '明天' }
/** Nothing for any other day. */
export const dayName = (reminder: ReminderMessage) => dayNames[daysBetween(now(), toDate(dayOf(reminder)))] ?? ''

/** Its time comes in an hour or later: who says that it was taken may mean another one. */
export const isEarly = (reminder: ReminderMessage) => toDate(`${dayOf(reminder)} ${reminder.notifyTime}`) >= addMinutes(now(), 60)

/** A dose of a day. */
export interface DoseTimeLine {
  dosage: string
  dosageUnit: string
  /** "08:30". */
  notifyTimes: string
}

/** A drug as a plan names it. */
export interface PlannedDrug {
  drugName: string
  factoryName: string
  spec?: string
}

/** On which days doses are due: on all, on those of a week ("1" is Monday), or on those of a month. */
export interface Frequency {
  notifyCycle: 'day' | 'week' | 'date'
  cycleValues: string[]
}

/** From when to when, as "yyyy-MM-dd"; without an end it goes on. */
export interface Period {
  notifyEffTime: string
  notifyExpTime: string
}

/** What the server is told of a medication plan. */
export interface NewPlan extends PlannedDrug {
  drugPatientId: string
  /** "1" for a plan with a period, precautions and several doses a day; "0" for one dose at one time. */
  notifyLevel: Flag
  notifyCycle: Frequency['notifyCycle']
  /** Joined by commas; none in a simple plan for one dose. */
  cycleValues?: string
  notifyEffTime: string
  notifyExpTime?: string
  drugNotifySetDtlReqList: DoseTimeLine[]
  drugMethod?: string
  /** The values of precautions, joined by commas. */
  drugMemo?: string
  notifySettingFromType?: 'USER_SELF'
}

/** Reminds somebody of a drug. */
export interface MedicationPlan extends Omit<NewPlan, 'drugNotifySetDtlReqList'>, Versioned {
  id: string
  drugNotifySetDtlRespList?: DoseTimeLine[] | null
  drugPatientName: string
  drugPatientIdcard?: string
  drugPatientPhone?: string
  /** "1" while it reminds. */
  notifyStatus: string
  /** "EXP" once its time is over. */
  dateStatus?: string
  appraiseCnt?: number
}

/** How somebody gets on with a drug. */
export interface NotifyAppraise {
  id: string
  feel?: string
  explain: string
  /** Values of states, joined by commas. */
  ae?: string
  updateUserName?: string
  updateDate?: string
}
