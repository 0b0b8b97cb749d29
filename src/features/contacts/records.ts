import type { Versioned } from '@/common/agreed'
import { finds } from '@/common/search'

/** A patient in a doctor's contacts, or a customer in a pharmacist's. The version is that of the notes. */
export interface BoundPatient extends Versioned {
  /** Of the bond with the doctor; among the members of a group, of the membership. */
  id: string
  /** The patient's user id. */
  cloudUserId: string
  /** The doctor's or pharmacist's user id. */
  doctorId: string
  userName: string
  /** What the doctor calls the patient. */
  doctorRemark?: string
  sex?: string
  mobilePhone?: string
  headImgUrl?: string
  /** The names of the patient's visiting persons. */
  patientNames?: string
}

/** Whether a patient is meant by a part of the number, or of any name that stands in the list. */
export const isMeantBy = (words: string, { userName, doctorRemark, patientNames, mobilePhone }: BoundPatient) => finds(words, userName, doctorRemark, patientNames, mobilePhone)

/** People under the first letters of their names; "#" for all others. */
export type PeopleByInitial = Record<string, BoundPatient[] | null>

/** Patients that belong together for their doctor. */
export interface PatientGroup extends Versioned {
  /** "0" stands for the patients without a group. */
  id: string
  groupName?: string
  groupDesc?: string
  groupNum?: number
  /** "1" when the patient who was asked about belongs to it. */
  isCheck?: string
}

/** Somebody who came to a doctor lately. */
export interface NewPatient {
  id: string
  userName: string
  sex?: string
  bindDate: string
}

/** A patient as the own doctor reads the record. */
export interface PatientRecord extends BoundPatient {
  age?: number | string
  idCard?: string
  /** The names of the patient's groups. */
  groupName?: string
  /** How the patient came to the doctor, a value of a dictionary. */
  bindType?: string
  /** How often the patient consulted this doctor. */
  diagnoseNum?: number
}

/** Somebody who buys from a pharmacist. */
export interface CustomerRecord {
  id: string
  userName?: string
  mobilePhone: string
  headImgUrl?: string
  sex?: string
  age?: number | string
  idCard?: string
}

/** What a pharmacist keeps of a customer. */
export interface CustomerBond extends Versioned {
  id: string
  cloudUserId: string
  doctorUserId: string
  doctorRemark?: string
  remarks?: string
}

/** A chat that the server opened for a limited time. */
export interface TempSession {
  /** Milliseconds since 1970. */
  sessionEndTimeStamp: number
  /** Set for a group of assistant, doctor and patient. */
  groupId?: string
  doctorUserId: string
  cloudUserId: string
  assistantUserId?: string
}
