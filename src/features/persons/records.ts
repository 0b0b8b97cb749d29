import type { Sex } from '@/common/identity'
import type { Flag } from '@/common/records'

/** A person for whom the user consults a doctor or orders drugs: the user, a relative, anybody. */
export interface UserPatient {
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
  age?: string
  patientRelation?: string
  tall?: number | ''
  weight?: number | ''
  /** "1" normal, "0" abnormal. */
  liverFun: Flag
  kidneyFun: Flag
  patientAllergy?: string
  medicalHistory?: string
  medicalFamily?: string
  attachId?: string
  dimPatientId?: string
  patientSaid?: string
}
