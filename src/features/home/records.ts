/** A doctor with whom the user has a leave-message board. */
export interface MyDoctor {
  doctorUserId: string
  doctorName: string
  ihospDoctorId: string
  doctorHeadUrl?: string
  /** A value of the dictionary of titles. */
  professionalTitle?: string
  hospitalName?: string
}

/** Somebody who gives advice: a doctor, a pharmacist, a pharmacy. */
export interface Adviser {
  id: string
  headImgUrl?: string
  doctorName: string
  professionalTitle?: string
}

/** What a scanned WeChat code stands for: a doctor's service, or a doctor. */
export interface ScanScene {
  sceneUseType: 'DOCTOR_SVC' | (string & {})
  /** The service's id, else the doctor's id at the internet hospital. */
  refObjId: string
  /** The doctor's user id; empty when the code names nobody. */
  doctorId: string
}
