import type { PrescDraft } from '@/platform/video'

/** What a consultation's push messages carry. Each code reads some of it. */
export interface PushContent {
  /** The consultation task that the message is about. */
  cid?: string
  roomId?: number
  /** A pharmacist's verdict: "1" passed, "0" refused for `reason`. */
  flag?: string
  reason?: string
  /** The doctor's draft. */
  message?: PrescDraft
  /** A chat line: a text, or the path of a picture. */
  msgType?: 'txt' | 'image'
  msgContent?: string
  mvrxCommunicationId?: string
}

export interface CmdMessage {
  /** The code, in decimal digits. */
  cmd: string
  content: PushContent
  time?: number
}

/** The codes that have a name. The first digit tells who hears them: 1 the shop, 2 a doctor, 3 a pharmacist. */
export const MessageType = {
  patient_queueCntChange: 101,
  patient_doctorAccept: 110,
  patient_pharmacistAccept: 111,
  patient_otherTerminalCancel: 130,
  patient_pharmacistCancel: 131,
  patient_doctorCancel: 132,
  patient_doctorFinish: 140,
  patient_pharmacistFinish: 141,
  patient_draft: 151,
  patient_doctorReload: 160,
  patient_pharmacistReload: 161,
  patient_brokenOff: 500,
  patient_doctorOffline: 520,
  patient_pharmacistOffline: 530,
  patient_doctorFinishAgain: 1040,
  patient_reviewed: 1041,
  patient_registered: 1061,
  doctorListChange: 1920,
  pharmacistListChange: 1930,
  doctor_queueCntChange: 201,
  doctor_patientCancel: 230,
  doctor_pharmacistFinishAccept: 2041,
  pharmacist_queueCntChange: 301,
  pharmacist_patientCancel: 330,
  pharmacist_doctorCancel: 3032,
  pharmacist_doctorFinishAgain: 3040,
  chatLine: 5001,
  // What becomes of a written consultation, for both sides.
  written_doctorAccept: 5110,
  written_cancel: 5132,
  written_doctorFinish: 5140,
  written_reviewed: 5141,
  partnerAccepted: 6010,
} as const

export type PushCode = (typeof MessageType)[keyof typeof MessageType]

declare module './bus' {
  interface AppEvents {
    /** A push message arrived. */
    vzWebScoketUpdate: CmdMessage
    /** Something changed in a consultation at the partner hospital. */
    vzDivuduWebScoketUpdate: undefined
    /** The push channel stands, at first or again: what was pushed before is gone, so pages read their records again. */
    pushRestored: undefined
  }
}
