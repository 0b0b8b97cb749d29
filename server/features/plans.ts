import { addDays, formatDate } from '@/common/dates'
import * as api from '@/features/plans/api'
import type { ReminderMessage } from '@/features/plans/records'
import { drugs } from '../seeds/drugs'
import { answer } from '../wiring/answer'

const reminder = (id: string, daysAhead: number, notifyTime: string, place: number): ReminderMessage => {
  const notifyDay = formatDate(addDays(new Date(), daysAhead), 'yyyy-MM-dd')
  const line = { drugName: drugs[place].drugName, medicationDesc: '口服，一次1片', drugMethod: '口服', dosage: '1', dosageUnit: '片' }
  return { id, notifyDay, notifyDatetime: `${notifyDay} ${notifyTime}:00`, notifyTime, notifyStatus: '1', drugPatientName: '王秀兰', notifyDrugInstDtlRespList: [line] }
}

/** The reminders by user id. */
const reminders = new Map([['1001', () => [reminder('r1', 0, '08:00', 0), reminder('r2', 0, '20:00', 9), reminder('r3', 1, '08:00', 0)]]])

answer(api.queryUserSelfDrugNotifyList, (_, { id }) => reminders.get(id)?.() ?? [])
