import type { Sex } from '@/common/identity'
import type { Flag } from '@/common/records'

/** A drug of a shop, as prescriptions and consultation requests choose it. */
export interface ShopDrug {
  /** Its key at the remote-prescription platform. */
  dimDrugId: string
  drugName: string
  spec: string
  factoryName: string
  packageUnit: string
  price: string
  approvalNumber?: string
  /** Its code in the medical-insurance catalogue. */
  ybgjGoodsCode?: string
  /** The hospital's own code. */
  hisDrugCode?: string
}

/** A drug's package leaflet. */
export interface DrugLeaflet {
  ibVersion?: string
  spec?: string
  genericName?: string
  factoryName?: string
  approvalNumber?: string
  /** The leaflet's further headings, in their order. */
  extValues?: { name: string; value: string }[]
}

/** How a drug is taken. The three dictionary fields hold labels. */
export interface DrugUsage {
  drugMethod?: string
  dosage?: string | number
  dosageUnit?: string
  frequency?: string
  /** "1" when the first dose is doubled. */
  firstDoubleFlag?: Flag
}

/** How many drugs a prescription may have. */
export const MOST_DRUGS = 5

/** Stands in an outpatient's prescription for what only the hospital's own says. */
export const TOLD_ELSEWHERE = '1'

/** A usage in words, part by part; what isn't known is left out. `perDose` stands before the dose. */
export function usageParts({ drugMethod, dosage, dosageUnit = '', frequency, firstDoubleFlag }: DrugUsage, perDose = '') {
  const told = (part?: string) => (part === TOLD_ELSEWHERE ? '' : part)
  const dose = dosage && dosageUnit !== TOLD_ELSEWHERE && `${perDose}${dosage}${dosageUnit}`
  return [told(drugMethod), dose, told(frequency), firstDoubleFlag === '1' && '首剂量加倍'].filter(Boolean).map(String)
}

/** A drug that the patient wants, as the shop asks for it. */
export interface WantedDrugLine {
  drugId: string
  dimDrugId?: string
  drugName?: string
  commonName?: string
  spec?: string
  factoryName?: string
  packageUnit?: string
  approvalNumber?: string
  price?: string
  drugNum: number
  hisDrugCode?: string
  ybgjGoodsCode?: string
}

/** One drug of a prescription. The three dictionary fields hold labels. */
export interface PrescDrugLine {
  dimDrugId: string
  dosage: string
  dosageUnit?: string
  drugFactory?: string
  drugMethod?: string
  drugName?: string
  drugNum: number
  drugSpec?: string
  firstDoubleFlag: Flag
  frequency?: string
  packageUnits?: string
  price: string
  hisDrugCode?: string
  ybgjGoodsCode?: string
}

export interface PrescFile {
  base64?: string
  /** The file's path, in records that come back. */
  url?: string
  /** Sealed by a doctor or a pharmacist; or the photo of one on paper. */
  fileType: 'DOCTOR_SUBMIT_PRESC' | 'PHARMACIST_SUBMIT_PRESC' | 'SHOP_SUBMIT_PRESC_NO_SIGNATURE_PHOTO'
}

/** A prescription as the doctor's pages build and submit it. */
export interface RemotePresc {
  taskId: string
  diagnosisName: string
  medicalHistory?: string
  patientAllergy?: string
  doctorId: string
  patientId: string
  patientIdcard?: string
  patientName: string
  patientPhone: string
  patientSex?: Sex
  patientSaid?: string
  shopId: string
  shopUserId: string
  totalPrice?: number
  dtlList: PrescDrugLine[]
  prescCode?: string
  prescDate?: string
  dataList?: PrescFile[]
}

/** A stored prescription, with its review. */
export interface StoredPresc extends RemotePresc {
  id: string
  patientAge?: number
  liverStatus?: string
  kidneyStatus?: string
  /** Empty while no pharmacist has decided. */
  pharmacistAuthStatus: Flag | ''
  pharmacistAuthRemarks: string
}

/** What the pharmacist decided; empty while nobody has. The servers write it as text or as a number, and a refused one must never read as passed. */
export function verdictOf(presc?: { pharmacistAuthStatus?: Flag | '' | 0 | null } | null) {
  const status = String(presc?.pharmacistAuthStatus ?? '')
  return status && (status === '0' ? 'refused' : 'passed')
}

/** A prescription from a shop, as its patient finds it again. */
export interface FormerPresc {
  id: string
  prescCode: string
  /** "SHOP" for one that a pharmacist reviewed, the others come from a doctor. */
  prescFrom: string
  doctorName?: string
  pharmacistName?: string
  formatTime: string
  diagnosisName?: string
  dtlList?: { drugName: string; drugSpec?: string; drugFactory?: string; price?: string }[] | null
}

/** Where a pharmacist's task comes from. */
export type PrescFrom = 'DOCTOR' | 'SHOP' | 'THIRD_INTERFACE'
