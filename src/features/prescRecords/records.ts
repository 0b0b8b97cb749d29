import type { OrderState } from '@/common/orders'
import type { Flag } from '@/common/records'
import type { ConnectState } from '@/features/counter/records'
import { type PrescFile, type PrescFrom, type StoredPresc, verdictOf } from '@/features/prescription/records'

// What became of remote consultations and reviews.

/** A consultation that a shop asked for, or a partner's prescription that it has. */
export interface ConsultRecord {
  /** Of a partner's prescription. */
  id?: string
  connectState?: ConnectState | ''
  communicationType?: 'VIDEO' | 'RICHTEXT'
  communicationId?: string
  prescId?: string
  patientName: string
  patientSex?: string
  patientAge?: number
  patientPhone?: string
  doctorName?: string
  /** Set where one of the chain's own doctors answers in writing, not the partner hospital. */
  doctorId?: string
  diagnosisName?: string
  /** Empty while no pharmacist has decided. */
  pharmacistAuthStatus?: Flag | ''
  pharmacistAuthRemarks?: string
  requestDate: string
}

/** How a consultation stands; none where nobody was asked yet. */
export function stateOf({ connectState, ...record }: Pick<ConsultRecord, 'connectState' | 'pharmacistAuthStatus'>): OrderState {
  if (connectState === 'WAIT_CONNECT' || connectState === 'SUCCESS') return { text: '接诊中', tone: 'running' }
  if (connectState === 'FINISH') return verdictOf(record) === 'refused' ? { text: '不通过', tone: 'over' } : { text: '已完成', tone: 'done' }
  return connectState ? { text: '已关闭', tone: 'over' } : { text: '', tone: 'due' }
}
export const isRefused = (record: ConsultRecord) => record.connectState === 'FINISH' && verdictOf(record) === 'refused'
/** No pharmacist has decided about it, and none is at it. */
export const canReview = ({ connectState, ...record }: Pick<ConsultRecord, 'connectState' | 'pharmacistAuthStatus'>) =>
  !verdictOf(record) && !['FINISH', 'WAIT_CONNECT', 'SUCCESS'].includes(connectState ?? '')

/** A prescription with all that is known of it. */
export interface PrescRecord extends Omit<StoredPresc, 'dataList' | 'pharmacistAuthRemarks'> {
  prescFrom: PrescFrom
  /** "0" for western medicine. */
  prescType?: string
  doctorName?: string
  pharmacistName?: string
  hospitalName?: string
  deptName?: string
  formatPrescDate?: string
  formatPharmacistDate?: string
  createDate?: string
  shopName?: string
  address?: string
  telephone?: string
  /** "1": its patient may ask the same doctor again. */
  returnVisitFlag?: Flag
  connectState?: ConnectState | ''
  dataList?: (Omit<PrescFile, 'fileType'> & { fileType: string })[] | null
}

/** A prescription in its doctor's or pharmacist's history. */
export interface HistoryRow {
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
