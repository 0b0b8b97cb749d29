import type { Sex } from '@/common/identity'
import type { Flag } from '@/common/records'
import type { Versioned } from '@/common/agreed'
import type { UserPatient } from '@/features/persons/records'
import type { DrugUsage } from '@/common/usage'
import type { OtcType } from '@/features/shop/records'

/** What drugs a doctor advised a patient, in a consultation or on request. */
export interface ConsultDrugAdvice {
  id: string
  createDate: string
  diagnosisName: string
  doctorId: string
  doctorName?: string
  /** The visiting person. */
  ihospUserPatientId?: string
  patientName?: string
  sex?: Sex
  age?: string
  /** The often-used advice that it was made from. */
  normalSvcDiagDrugId?: string
  svcFee?: number
  /** What the drugs cost together, in yuan. */
  amountSum: number
  /** "0" while a pharmacist looks after the advice, "1" once its drugs are sold. */
  sellFlag?: Flag
  /** "1" once it was deleted. */
  delFlag?: Flag
  dtlList: AdviceDrugLine[]
}

/** A visiting person whom a doctor may advise drugs. */
export interface DoctorPatient extends Pick<UserPatient, 'id' | 'userName' | 'sex' | 'age' | 'contactPhone'> {
  headImgUrl?: string
  /** How many consultations with the doctor are going on. */
  svcOrderFlag: string
  /** When the person scanned the doctor's code. */
  docBindTime?: string
}

/** A drug that a doctor advises, with its count and usage. */
export interface AdviceDrugLine extends DrugUsage {
  drugId: string
  drugName: string
  spec?: string
  factoryName?: string
  brand?: string
  packageUnits?: string
  price: number | string
  drugNum: number
  /** Price times count. */
  drugAmountSum?: number
  drugImgUrl?: string
  otcType?: OtcType
  /** "1" while it is sold; anything else has stopped. */
  status?: string
  /** The parcel that holds it. */
  expressNumber?: string
}

export const isStopped = ({ status }: Pick<AdviceDrugLine, 'status'>) => status !== '1'

/** Whether a drug was advised and stopped since. Not every list tells how its drugs stand. */
export const hasStopped = ({ status }: Pick<AdviceDrugLine, 'status'>) => status === '0'
/** An advised drug as all read it. */
export const nameOf = (drug: Pick<AdviceDrugLine, 'drugName' | 'status'>) => (hasStopped(drug) ? `${drug.drugName}(已停用)` : drug.drugName)

/** Which drugs, how many, how they are taken, and the doctor's word beside them: what makes one advice another. */
export const termsOf = (lines: (Pick<AdviceDrugLine, 'drugId' | 'drugNum'> & DrugUsage)[]) =>
  lines
    .map(({ drugId, drugNum, drugMethod = '', dosage = '', dosageUnit = '', frequency = '', firstDoubleFlag, freqDetail = '' }) =>
      JSON.stringify([drugId, drugNum, drugMethod, String(dosage), dosageUnit, frequency, firstDoubleFlag === '1', freqDetail.trim()]),
    )
    .sort()
    .join()

/** A drug that a doctor may advise, with the usage that its leaflet names. */
export interface DoctorDrug extends DrugUsage {
  drugId: string
  drugName: string
  spec: string
  factoryName: string
  brand?: string
  packageUnit: string
  price: number | string
  drugImgUrl?: string
  otcType?: OtcType
  /** Values of the dictionary of special drugs, joined by commas. */
  specialDrugTypeStr?: string
  /** "0" once it has stopped. */
  status: Flag
  /** How many the shop nearest to the patient has, and its name. */
  drugCnt?: number
  shopName?: string
}

/** A doctor's often-used advices stand under names. */
export interface AdviceName {
  id: string
  showName: string
  /** How many advices it has. */
  diagNum?: number
}

/** An advice that a doctor often gives: the template of others. */
export interface AdvicePlan extends Versioned {
  id: string
  diagDrugNameId: string
  /** The name that it stands under. */
  diagDrugShowName?: string
  diagnosisName: string
  svcFee?: number
  hasSvcFeeFlag: Flag
  amountSum?: number
  /** Only enabled ones are offered. */
  showFlag: Flag
  /** "1" when the doctor confirms each order that is made from it. */
  orderAuditFlag: Flag
  detailList: AdviceDrugLine[]
}

// --- its cards in chats -----------------------------------------------------------------------------

interface SentDrugs {
  dtList: { drugName: string; spec: string; drugPrice: number | string; drugNum: number | string; packageUnits: string }[]
  /** What the doctor asks for the advice; it is in the sum. */
  svcFee?: number | string
  amountSum: number | string
}

declare module '@/platform/chat/records' {
  interface MessageContents {
    IHOSP_ORDER_SVC_DIAG_DRUG: RecordCard<SentDrugs>
    /** The patient asks for the same drugs again. `changed`: the doctor gave others, or other doses. */
    IHOSP_ORDER_SVC_BUY_DRUG: RecordCard<SentDrugs> & { confirmed?: boolean; changed?: boolean; /** Its consultation was over before the doctor decided. */ ended?: boolean }
  }
}
