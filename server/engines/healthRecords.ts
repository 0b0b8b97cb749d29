/*
 * Checks the reports that come with a patient's account of an illness, and files that account in
 * memory. `reports` admits the listed kinds alone, each with its file ids; addHealthRecord turns
 * every id into a path and adds the record to the shared list.
 */
import { timeStamp } from '@/common/dates'
import type { HealthRecord, ReportType, SentReports } from '@/features/consultations/records'
import { filled, listOf, oneOf, record } from '../wiring/fields'
import { storedPath } from '../wiring/files'
import { newId } from '../wiring/ids'

// What patients hand their doctors about an illness, the newest first.

export const healthRecords: HealthRecord[] = []

export const reports = listOf(record({ recordType: oneOf<ReportType[]>('EXAM', 'MRI', 'OUT_HOSPITAL', 'OTHER'), fileIdList: listOf(filled) }))

/** The pictures as the app reads them. */
const stored = ({ recordType, fileIdList }: SentReports) => ({ recordType, fileList: fileIdList.map(id => ({ id, originFileUrl: storedPath(id) })) })

type NewRecord = Pick<HealthRecord, 'ihospUserPatientId' | 'orderId' | 'patientSaid'> & { recordList: SentReports[] }

export function addHealthRecord({ recordList, ...content }: NewRecord): HealthRecord {
  const added = { id: `hr${newId()}`, createDate: timeStamp(), ...content, recordList: recordList.map(stored) }
  // Adding at the front keeps the list's order. Caller and list share this object, so a later
  // change to it shows in both.
  healthRecords.unshift(added)
  return added
}
