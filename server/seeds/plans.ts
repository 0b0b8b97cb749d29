import { addDays, formatDate } from '@/common/dates'
import type { ReminderMessage } from '@/features/plans/records'
import { drugs } from '../tables/drugs'
import { reminders } from '../tables/plans'

const reminder = (id: string, daysAhead: number, notifyTime: string, place: number): ReminderMessage => {
  const notifyDay = formatDate(addDays(new Date(), daysAhead), 'yyyy-MM-dd')
  const line = { drugName: drugs[place].drugName, medicationDesc: '口服，一次1片', drugMethod: '口服', dosage: '1', dosageUnit: '片' }
  return { id, notifyDay, notifyDatetime: `${notifyDay} ${notifyTime}:00`, notifyTime, notifyStatus: '1', drugPatientName: '王秀兰', notifyDrugInstDtlRespList: [line] }
}

reminders.set('1001', () => [reminder('r1', 0, '08:00', 0), reminder('r2', 0, '20:00', 9), reminder('r3', 1, '08:00', 0)])
