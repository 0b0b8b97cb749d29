import type { PersonHealth } from '@/common/health'
import type { Sex } from '@/common/identity'
import type { Born, Kept, Versioned } from '@/common/agreed'

/** A person for whom the user consults a doctor or orders drugs: the user, a relative, anybody. */
export interface UserPatient extends Versioned, Born, Kept, PersonHealth {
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
  patientRelation?: string
  tall?: number | ''
  weight?: number | ''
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
  /** What the user may know of their health. */
  patientAllergy?: string
  medicalHistory?: string
}

/** What ails somebody, in their own words. Older orders that were placed without any repeat the person's allergy in their place. */
export const complaintOf = ({ patientSaid, patientAllergy }: Partial<Pick<UserPatient, 'patientSaid' | 'patientAllergy'>> = {}) =>
  patientSaid && patientSaid !== patientAllergy ? patientSaid : ''
