import { timeStamp } from '@/common/dates'
import { ageToTell } from '@/common/identity'
import { flagOf } from '@/common/records'
import type { HealthRecordForm } from '@/features/consultations/api'
import type { HealthRecord, HealthRecordSummary, ReportType, SentReports } from '@/features/consultations/records'
import { newId } from '../../tables/ids'
import type { Person } from '../../tables/people'
import { gone, refuse } from '../../wiring/answer'
import { filled, listOf, oneOf, record } from '../../wiring/fields'
import { storedPath } from '../../wiring/files'
import { rewrite } from '../../wiring/versions'
import { looksAfterPerson, ownPerson, patientsOf, personFor } from '../persons'
import { consultations, hasTreated, type StoredOrder } from './orders'

// What patients hand their doctors about an illness, the newest first.

export const healthRecords: HealthRecord[] = []

/** Who has read a record since it was last written, by its id. */
const readers = new Map<string, Set<string>>()

export const reports = listOf(record({ recordType: oneOf<ReportType[]>('EXAM', 'MRI', 'OUT_HOSPITAL', 'OTHER'), fileIdList: listOf(filled) }))

/** The pictures as the app reads them. Those that the record holds already stay as they are. */
function stored(recordList: SentReports[], former: HealthRecord['recordList'] = []) {
  const held = former.flatMap(({ fileList }) => fileList)
  return recordList.map(({ recordType, fileIdList }) => ({
    recordType,
    fileList: fileIdList.map(id => held.find(file => file.id === id) ?? { id, originFileUrl: storedPath(id) }),
  }))
}

type NewRecord = Pick<HealthRecord, 'ihospUserPatientId' | 'orderId' | 'patientSaid'> & { recordList: SentReports[] }

export function addHealthRecord({ recordList, ...content }: NewRecord): HealthRecord {
  const added = rewrite<HealthRecord>({ id: `hr${newId()}`, createDate: timeStamp(), ...content }, { recordList: stored(recordList) })
  healthRecords.unshift(added)
  return added
}

export const removeHealthRecord = (record: HealthRecord) => void healthRecords.splice(healthRecords.indexOf(record), 1)

// --- whose business they are ------------------------------------------------------------------------

const sharesOrder = (caller: Person, order?: StoredOrder) => !!order && (order.buyerUserId === caller.id || hasTreated(caller, order))
const orderOf = ({ orderId }: Pick<HealthRecord, 'orderId'>) => consultations.all.find(({ id }) => id === orderId)

/** Whoever looks after a person reads everything; others what belongs to an order of theirs, and what they wrote or have read as it is. */
const mayRead = (caller: Person, record: HealthRecord) =>
  looksAfterPerson(caller, record.ihospUserPatientId ?? '') || sharesOrder(caller, orderOf(record)) || !!readers.get(record.id)?.has(caller.id)

/** The records of a visiting person that somebody may read. */
export function recordsOf(caller: Person, personId: string) {
  const { id } = personFor(caller, personId)
  return healthRecords.filter(record => record.ihospUserPatientId === id && mayRead(caller, record))
}

/** What a visiting person complained of last, in a record or when consulting a doctor, as far as somebody may read it. */
export function lastComplaintOf(caller: Person, personId: string) {
  const { id } = personFor(caller, personId)
  const knowsAll = looksAfterPerson(caller, id)
  const orders = consultations.all.filter(order => order.orderSvcDetail.ihospUserPatientId === id && (knowsAll || hasTreated(caller, order)))
  const told = [...recordsOf(caller, id), ...orders.map(({ createDate, orderSvcDetail: { patientSaid } }) => ({ createDate, patientSaid }))]
  return told.filter(({ patientSaid }) => patientSaid).sort((one, other) => other.createDate!.localeCompare(one.createDate!))[0]?.patientSaid ?? null
}

export const recordFor = (caller: Person, id: string) => healthRecords.find(record => record.id === id && mayRead(caller, record)) ?? gone('病历不存在')

export function markRead(caller: Person, records: HealthRecord[]) {
  for (const { id } of records) readers.set(id, new Set([...(readers.get(id) ?? []), caller.id]))
}

/** What an assistant has read for a doctor whom they no longer serve is theirs to read no more. */
export function leaveHealthRecords(assistant: Person) {
  for (const record of healthRecords) {
    const known = readers.get(record.id)
    if (known?.delete(assistant.id) && mayRead(assistant, record)) known.add(assistant.id)
  }
}

/** A doctor's visiting persons with the newest record of each, for the doctor and the assistants. */
export function summariesOf(caller: Person, doctorId: string): HealthRecordSummary[] {
  return patientsOf(caller, doctorId)
    .flatMap(person => {
      const { id, userName, sex, contactPhone, keeperName } = person
      const newest = healthRecords.find(record => record.ihospUserPatientId === id && mayRead(caller, record))
      const readFlag = newest && readers.get(newest.id)?.has(caller.id) ? '1' : '0'
      return newest
        ? [{ id, userName, sex, age: ageToTell(person), contactPhone, keeperName, patientSaid: newest.patientSaid, updateTimeStr: newest.createDate!, readFlag } as const]
        : []
    })
    .sort((one, other) => other.updateTimeStr.localeCompare(one.updateTimeStr))
}

// --- writing ----------------------------------------------------------------------------------------

/** Not everybody may write over a record who reads it: that of an order belongs to the order's people. */
function mayWrite(caller: Person, record: HealthRecord) {
  const order = orderOf(record)
  return order ? sharesOrder(caller, order) : looksAfterPerson(caller, record.ihospUserPatientId ?? '')
}

/** A record as somebody reads it. */
export const recordAsRead = (caller: Person) => (record: HealthRecord) => ({ ...record, writeFlag: flagOf(mayWrite(caller, record)) })

function writableFor(caller: Person, id: string) {
  const found = recordFor(caller, id)
  return mayWrite(caller, found) ? found : refuse('您无权修改该病历')
}

/** Whom a new record may be about: nobody whom the user has taken off the own list. */
function writableAbout(caller: Person, personId: string) {
  const person = personFor(caller, personId)
  return person.cloudUserId === caller.id ? ownPerson(caller, personId) : person
}

/**
 * Writes a record anew or over its former self. Whom it is about follows from the record or its order; only a new one
 * without an order names the person.
 */
function written(caller: Person, { id, orderId, ihospUserPatientId, patientSaid, recordList, readVersion }: Required<HealthRecordForm>) {
  const order = id ? undefined : orderOf({ orderId })
  if (!id && orderId && !sharesOrder(caller, order)) gone('订单不存在')
  const former = id ? writableFor(caller, id) : order?.patientHrRecord
  if (former) return rewrite(former, { patientSaid, recordList: stored(recordList, former.recordList) }, readVersion)
  const personId = order ? order.orderSvcDetail.ihospUserPatientId : writableAbout(caller, ihospUserPatientId).id
  const added = addHealthRecord({ ihospUserPatientId: personId, orderId: order?.id, patientSaid, recordList })
  if (order) order.patientHrRecord = added
  return added
}

/** Whoever writes a record has read it; all others read it anew. */
export function saveHealthRecord(caller: Person, form: Required<HealthRecordForm>) {
  const record = written(caller, form)
  readers.set(record.id, new Set([caller.id]))
  return record
}
