import type { PastVisit } from '@/features/prescRecords/records'
import type { StoredPresc } from '@/features/prescription/records'

/** A prescription from a partner's system, for the shop that sells its drugs. */
export interface PartnerPresc extends Pick<
  StoredPresc,
  'id' | 'diagnosisName' | 'dtlList' | 'patientName' | 'patientSex' | 'patientAge' | 'patientPhone' | 'patientIdcard' | 'patientSaid' | 'shopId'
> {
  prescCode: string
  doctorName: string
  hospitalName: string
  deptName: string
  prescDate: string
}
export const partnerPrescs: PartnerPresc[] = []

/** Earlier visits, by the patient's id at the counter, with the shop or the user who uploaded them. */
export const pastVisits: (PastVisit & { patientId: string; owner: string })[] = []
