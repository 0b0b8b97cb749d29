import type { OrderState } from '@/common/orders'
import { type RemoteConsultTask } from '@/features/counter/records'
import { isUnderWay, prescStateOf, standingOf, standings, verdictOf, type Standing, type Stood } from '@/features/prescription/records'

// What became of remote consultations and reviews.

/** A consultation that a shop asked for, or a partner's prescription that it has. */
export interface TaskRecord extends Stood, Partial<Pick<RemoteConsultTask, 'communicationType' | 'requestType' | 'requestCloudUserId' | 'unReadCnt'>> {
  /** Of a partner's prescription. */
  id?: string
  communicationId?: string
  patientName: string
  patientSex?: string
  patientAge?: number | string
  patientPhone?: string
  doctorName?: string
  /** Set where one of the chain's own doctors answers in writing, not the partner hospital. */
  doctorId?: string
  pharmacistName?: string
  diagnosisName?: string
  pharmacistAuthRemarks?: string
  requestDate: string
}

const nothingYet: OrderState = { text: '', tone: 'due' }
const ofReviews: Partial<Record<Standing, string>> = { waiting: '待审方', talking: '审方中' }

/** How a consultation stands, or a review that the shop asked for. */
export function stateOf(record: TaskRecord): OrderState {
  const standing = standingOf(record)
  if (!standing) return nothingYet
  const { task } = standings[standing]
  return { ...task, text: (record.requestType === 'PHARMACIST' && ofReviews[standing]) || task.text }
}
/** How a partner's prescription stands, which the shop held before. */
export const heldStateOf = (record: TaskRecord) => prescStateOf(record, true) ?? nothingYet
export const isRefused = (record: TaskRecord) => verdictOf(record) === 'refused'
/** No pharmacist has decided about it, and none is at it. */
export const canReview = (record: Stood) => [undefined, 'ended'].includes(standingOf(record)) && !verdictOf(record)

/** Not every server tells who asked. */
export const isAskedBy = ({ requestCloudUserId }: TaskRecord, userId: string) => !requestCloudUserId || String(requestCloudUserId) === String(userId)

/** The page of the call that goes on; nothing where it is over, or another user's. */
export function callOf(record: TaskRecord, userId: string, ofPartner = false) {
  const { communicationId, communicationType, requestType } = record
  if (!isUnderWay(standingOf(record)) || !communicationId || communicationType === 'RICHTEXT' || !isAskedBy(record, userId)) return undefined
  if (ofPartner) return '/pages/remotePresc/txVideo/third'
  return `/pages/remotePresc/txVideo/${requestType === 'PHARMACIST' ? 'ph' : requestType === 'REGISTER' ? 'regDoctor' : 'doctor'}` as const
}

/** A prescription in its doctor's or pharmacist's history. */
export interface HistoryRow extends Omit<Stood, 'prescId'> {
  id: string
  patientName: string
  shopName?: string
  createDate: string
  /** Stars; none when nobody rated. */
  appraiseDoctor?: number
}

/** What a shop has paid for, and what is left of it. */
export interface ShopPackage {
  shopName: string
  remainAmount: string
  shopPackageUseDetail?: { prescDrugType: string; prescRecNum: number; packagePrescUsedCnt: number; packagePrescRemainCnt: number }[] | null
}

/** An earlier visit of a patient. */
export interface PastVisit {
  id: string
  /** "OUT" for one that a shop uploaded. */
  dataSource: string
  chDate?: string
  hospitalName: string
  diagnosisName: string
  dtlList?: { id?: string; chType: 'CH'; fileUrl: string }[] | null
}
