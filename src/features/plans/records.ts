import { addDays, formatDate } from '@/common/dates'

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
  /** "yyyy-MM-dd", perhaps with a time. */
  notifyDay: string
  notifyDatetime: string
  notifyTime: string
  /** "2" once the dose was taken. */
  notifyStatus: string
  drugPatientName: string
  notifyDrugInstDtlRespList: ReminderDrugLine[]
}

/** "今天" or "明天"; nothing for any other day. */
export function dayName(date: string, today = new Date()) {
  const day = date.slice(0, 10)
  if (day === formatDate(today, 'yyyy-MM-dd')) return '今天'
  return day === formatDate(addDays(today, 1), 'yyyy-MM-dd') ? '明天' : ''
}
