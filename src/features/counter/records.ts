import type { Unread } from '@/common/agreed'
import type { Sex } from '@/common/identity'
import { type Flag, isSet } from '@/common/records'
import type { ConnectState, RequestType, WantedDrugLine } from '@/features/prescription/records'

// The records of a remote consultation, from the shop's request to the reviewed prescription.

/** An earlier visit that the shop attached. */
export interface CashHistory {
  chDate?: string
  hospitalName: string
  diagnosisName: string
  /** "OUT" for a record that the patient brought. */
  dataSource: string
  chDtlList: { fileUrl: string }[]
}

/** What the shop hands on from page to page until the request goes out. */
export interface TaskDraft {
  type: 'doctor' | 'richtext' | 'regDoctor' | 'ph'
  shopId: string
  doctorId?: string
  diseasesId?: string
  patient?: ConsultPatient
  wantDrugList?: WantedDrugLine[]
  /** The drugs need the proof of an earlier prescription. */
  proofPrescFlag?: boolean
  /** The partner hospital may not prescribe one of them. */
  haveForbidDrug?: boolean
}

/** A person known to the remote-prescription platform. */
export interface ConsultPatient {
  id: string
  userName: string
  idCard?: string
  mobilePhone: string
  sex?: Sex
  birthday?: string
  // What is known of their health, and what ails them.
  patientSaid?: string
  diagnosisName?: string
  familyHistory?: string
  medicalHistory?: string
  patientAllergy?: string
  liverStatus?: string
  kidneyStatus?: string
}

/** The consultation task, as both sides read it. */
export interface RemoteConsultTask extends Unread {
  id: string
  patientId: string
  patientName: string
  patientPhone: string
  patientIdcard?: string
  patientSex?: Sex
  patientAge?: number | string
  patientSaid: string
  patientAllergy?: string
  medicalHistory?: string
  familyHistory?: string
  liverStatus?: string
  kidneyStatus?: string
  diagnosisName?: string
  wantDrugList: WantedDrugLine[]
  cashHistoryResp?: CashHistory
  /** The paths of earlier prescriptions that some drugs need, joined by commas. */
  historyPrescUrl?: string
  shopId: string
  shopName: string
  shopUserId: string
  /** Whom the desks' push messages reach. */
  requestCloudUserId: string
  communicationType: 'VIDEO' | 'RICHTEXT'
  requestType: RequestType
  registerRequestId?: string
  createDate: string
  /** Empty until a doctor has accepted. */
  videoRoomId?: number
  connectState: ConnectState
  /** "1": a pharmacist reviews the prescription. */
  remoteAuthFlag: Flag
  prescId?: string
  drugLimitAlertMessage?: string
  /** Where the pharmacist's seal belongs. */
  signatureCoordinateResp?: { axisx: number; axisy: number }
}

/** A doctor or pharmacist offered to a shop. */
export interface OnlineDoctor {
  id: string
  doctorName: string
  headImgUrl?: string
  professionalTitleLabel?: string
  deptName?: string
  hospitalName?: string
  advantage?: string
  description?: string
  goodEvaluationCnt: number
  waitCnt: number
  isOnline: Flag
  certificateImgUrl?: string
}

/** What a shop may do. */
export interface ShopPrescCapability {
  disablePrescFlag: Flag
  richtextDiagnoseFlag: Flag
  canRichtextPresc: Flag
  canVideoPresc: Flag
  remoteOpdFlag: Flag
  canRemoteOpdPresc: Flag
}

export interface ShopDisease {
  id: string
  diseasesName: string
}

/** Who registers a shop's patients with the outpatient doctors of a hospital. */
export interface RegistrationClerk extends OnlineDoctor {
  /** "1" while one of the doctors can take a patient. */
  opdDoctorOnlineFlag?: Flag
  opdDoctorList?: Pick<OnlineDoctor, 'id' | 'headImgUrl' | 'doctorName' | 'deptName' | 'isOnline'>[] | null
}
/** Whether somebody registers and somebody treats. */
export const isFree = ({ isOnline, opdDoctorOnlineFlag }: RegistrationClerk) => isSet(isOnline) && isSet(opdDoctorOnlineFlag)
