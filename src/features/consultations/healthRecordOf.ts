import { existing } from '@/common/request'
import { getUserPatientInfo } from '@/features/persons/api'
import type { UserPatient } from '@/features/persons/records'
import { getOrderInfo, getUserPatientHrById } from './api'
import type { HealthRecord } from './records'

export type RecordPatient = Partial<Pick<UserPatient, 'id' | 'userName' | 'sex' | 'age' | 'weight' | 'tall' | 'patientSaid' | 'patientAllergy'>>

/**
 * A health record with the person whom it is about: the record of this id, or that of an order, if the order has one. The
 * record itself says to which order or person it belongs.
 */
export async function healthRecordOf({ id, orderId }: { id?: string; orderId?: string }): Promise<{ record?: HealthRecord; patient: RecordPatient }> {
  const record = id ? await getUserPatientHrById({ id }) : undefined
  const personId = record?.ihospUserPatientId
  const order = record && !record.orderId ? undefined : getOrderInfo({ id: record?.orderId ?? orderId ?? '' })
  // Another doctor of the same person doesn't share the order.
  const found = await (personId ? order?.catch(() => undefined) : order)
  const detail = found?.orderSvcDetail
  const patient = detail ? { ...detail, id: detail.ihospUserPatientId } : existing(await getUserPatientInfo({ id: personId ?? '' }))
  return { record: record ?? found?.patientHrRecord, patient }
}
