import type { Sex } from '@/common/identity'
import type { Flag } from '@/common/records'
import type { UserPatient } from '@/features/persons/records'
import type { AdviceDrugLine } from '@/features/advisedDrugs/records'

/** A check or test that a doctor can order, with what belongs to it. */
export interface CheckItem {
  id: string
  checkName: string
  children?: { id: string; checkName: string }[]
}

/** Tests and checks, each with a catalogue of its own. */
export type CheckType = '1' | '2'

/** Checks or tests that a doctor ordered in a consultation. */
export interface OrderCheckAdvice {
  id: string
  createDate: string
  dtlList: OrderedCheck[]
}

export interface OrderedCheck {
  checkItemName: string
  /** The part of the body, or what belongs to a test. */
  subCheckItemName?: string
  checkMethodName?: string
  remarks?: string
}

/** What drugs a doctor advised a patient, in a consultation or on request. */
export interface ConsultDrugAdvice {
  id: string
  createDate: string
  diagnosisName: string
  doctorId: string
  doctorName?: string
  /** The visiting person. */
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
export interface DoctorPatient extends Pick<UserPatient, 'id' | 'userName' | 'sex' | 'contactPhone'> {
  headImgUrl?: string
  /** How many consultations with the doctor are going on. */
  svcOrderFlag: number
  /** When the person scanned the doctor's code. */
  docBindTime?: string
}
