import type { Sex } from '@/common/identity'
import type { Flag } from '@/common/records'
import type { Versioned } from '@/common/agreed'

/** Stands in a record where somebody was asked about their health and had nothing to tell; an empty text says that nobody asked. */
export const NONE = '无'

/** A person for whom the user consults a doctor or orders drugs: the user, a relative, anybody. */
export interface UserPatient extends Versioned {
  /** Empty until the server has saved the person. */
  id: string
  /** The user who keeps the record. */
  cloudUserId: string
  enterpriseId?: string
  userName: string
  /** Empty without a real-name check. */
  idCard?: string
  contactPhone?: string
  sex: Sex
  /** Whole years. */
  age?: string
  /** Told where no number tells it. */
  birthday?: string
  patientRelation?: string
  tall?: number | ''
  weight?: number | ''
  /** "1" normal, "0" abnormal; empty where nobody said. */
  liverFun: Flag | ''
  kidneyFun: Flag | ''
  /** Like the two that follow, `NONE` where there is nothing to tell. */
  patientAllergy?: string
  medicalHistory?: string
  medicalFamily?: string
  attachId?: string
  dimPatientId?: string
  patientSaid?: string
}

/** Somebody with whom an account has to do: the user, a relative, a patient of the doctor or the shop. */
export interface PatientInfo {
  id: string
  /** In the user's own record. */
  userId?: string
  userName: string
  /** The name, in records that come from the prescription platform. */
  patientName?: string
  mobilePhone: string
  idCard?: string
  sex?: string
  age?: number | string
  birthday?: string
}

type Told = Partial<Pick<UserPatient, 'patientSaid' | 'patientAllergy'>>

/** What ails somebody, in their own words. An order that was placed without any repeats the person's allergy in their place. */
export const complaintOf = ({ patientSaid, patientAllergy }: Told = {}) => (patientSaid && patientSaid !== patientAllergy ? patientSaid : '')
/** What somebody told a doctor, under its name. */
export const toldOf = (told: Told) => ({ name: told.patientSaid && !complaintOf(told) ? '过敏史' : '主诉', text: told.patientSaid ?? '' })
