import { MessageType as codes, type PushCode } from '@/common/push'
import type { ConnectState, PrescFrom, RequestType, StoredPresc } from '@/features/prescription/records'

// How the tasks of the counter go on. There are seven kinds; each has a table of its steps: from where to where, and whose phones
// hear of it by which message. Nothing else changes how far a task is.

/** What a doctor prescribed is `reviewing` as long as any pharmacist may take it, and `taken` in the hands of one. The last six are for good. */
export type Stage = 'waiting' | 'talking' | 'reviewing' | 'taken' | 'refused' | 'passed' | 'rejected' | 'finished' | 'withdrawn' | 'brokenOff' | 'declined'

interface StageFacts {
  /** What the phones read of it: the task's state, and a pharmacist's verdict on the prescription. An end leaves the verdict as it was. */
  connectState: ConnectState
  pharmacistAuthStatus?: StoredPresc['pharmacistAuthStatus']
  isOpen: boolean
  /** What a doctor prescribed lies with the pharmacists. */
  isInReview: boolean
}

export const readings: Record<Stage, StageFacts> = {
  waiting: { connectState: 'WAIT_CONNECT', pharmacistAuthStatus: '', isOpen: true, isInReview: false },
  talking: { connectState: 'SUCCESS', pharmacistAuthStatus: '', isOpen: true, isInReview: false },
  reviewing: { connectState: 'SUCCESS', pharmacistAuthStatus: '', isOpen: true, isInReview: true },
  taken: { connectState: 'SUCCESS', pharmacistAuthStatus: '', isOpen: true, isInReview: true },
  /** The doctor mends the prescription. */
  refused: { connectState: 'SUCCESS', pharmacistAuthStatus: '0', isOpen: true, isInReview: false },
  passed: { connectState: 'FINISH', pharmacistAuthStatus: '1', isOpen: false, isInReview: false },
  /** Nobody mends what stands on paper. */
  rejected: { connectState: 'FINISH', pharmacistAuthStatus: '0', isOpen: false, isInReview: false },
  finished: { connectState: 'FINISH', pharmacistAuthStatus: '', isOpen: false, isInReview: false },
  withdrawn: { connectState: 'REQUEST_CANCEL', isOpen: false, isInReview: false },
  brokenOff: { connectState: 'CONNECTED_OFF', isOpen: false, isInReview: false },
  declined: { connectState: 'SERVICE_CANCEL', isOpen: false, isInReview: false },
}

const stages = Object.keys(readings) as Stage[]
const OPEN = stages.filter(stage => readings[stage].isOpen)
export const isOpen = (stage: Stage) => OPEN.includes(stage)
/** Somebody is at it: what ends it now breaks it off. */
const BEGUN = OPEN.slice(1)
export const hasBegun = (stage: Stage) => BEGUN.includes(stage)

/** Who takes part in a task. */
export type Side = 'shop' | 'doctor' | 'pharmacist'

interface Step {
  from: Stage[]
  /** Some steps change no stage. */
  to?: Stage
  news?: Partial<Record<Side, PushCode>>
}

export type StepName =
  /** Whoever was asked takes it, and may come back to it on another phone. */
  | 'accept'
  | 'comeBack'
  | 'register'
  | 'prescribe'
  /** The doctor hands a refused prescription in again. */
  | 'mend'
  /** A pharmacist takes a doctor's prescription in hand, or leaves what she has there to the others. */
  | 'examine'
  | 'putBack'
  | 'pass'
  | 'refuse'
  /** The shop takes its request back, or ends what has begun. */
  | 'withdraw'
  | 'hangUp'
  /** Whoever was asked ends it, or is gone. */
  | 'decline'
  | 'lapse'

type Steps = Partial<Record<StepName, Step>>

const byShop = {
  withdraw: { from: ['waiting'], to: 'withdrawn', news: { doctor: codes.doctor_patientCancel, pharmacist: codes.pharmacist_patientCancel } },
  hangUp: { from: BEGUN, to: 'brokenOff', news: { doctor: codes.doctor_patientCancel, pharmacist: codes.pharmacist_patientCancel } },
} satisfies Steps

const byDoctor = {
  ...byShop,
  accept: { from: ['waiting'], to: 'talking', news: { shop: codes.patient_doctorAccept } },
  comeBack: { from: BEGUN, news: { shop: codes.patient_doctorReload } },
  decline: { from: OPEN, to: 'declined', news: { shop: codes.patient_doctorCancel, pharmacist: codes.pharmacist_doctorCancel } },
  lapse: { from: ['waiting'], to: 'declined', news: { shop: codes.patient_doctorOffline } },
} satisfies Steps

const IN_REVIEW = stages.filter(stage => readings[stage].isInReview)

/** What a doctor prescribes counts once a pharmacist has passed it. */
const reviewed = {
  ...byDoctor,
  prescribe: { from: ['talking'], to: 'reviewing', news: { shop: codes.patient_doctorFinish } },
  mend: { from: ['refused'], to: 'reviewing', news: { shop: codes.patient_doctorFinishAgain, pharmacist: codes.pharmacist_doctorFinishAgain } },
  examine: { from: IN_REVIEW, to: 'taken' },
  putBack: { from: ['taken'], to: 'reviewing' },
  pass: { from: IN_REVIEW, to: 'passed', news: { shop: codes.patient_reviewed, doctor: codes.doctor_pharmacistFinishAccept } },
  refuse: { from: IN_REVIEW, to: 'refused', news: { shop: codes.patient_reviewed, doctor: codes.doctor_pharmacistFinishAccept } },
} satisfies Steps

/** A prescription that the shop holds already, on paper or from a partner's system. */
const held = {
  ...byShop,
  accept: { from: ['waiting'], to: 'talking', news: { shop: codes.patient_pharmacistAccept } },
  comeBack: { from: ['talking'], news: { shop: codes.patient_pharmacistReload } },
  putBack: { from: ['talking'], to: 'waiting' },
  pass: { from: ['talking'], to: 'passed', news: { shop: codes.patient_pharmacistFinish } },
  refuse: { from: ['talking'], to: 'rejected', news: { shop: codes.patient_pharmacistFinish } },
  decline: { from: ['waiting', 'talking'], to: 'declined', news: { shop: codes.patient_pharmacistCancel } },
  lapse: { from: ['waiting', 'talking'], to: 'declined', news: { shop: codes.patient_pharmacistOffline } },
} satisfies Steps

export interface TaskKind {
  steps: Steps
  /** Who is asked: a doctor or a registration clerk of the chain, one of its pharmacists, or the partner hospital. */
  asks: 'doctor' | 'clerk' | 'pharmacist' | 'partner'
  /** The sides see each other in a video room. */
  inRoom?: boolean
  /** Where its prescription comes from. */
  prescFrom: PrescFrom
  /** What the phones read of the kind. */
  told: { requestType: RequestType; communicationType: 'VIDEO' | 'RICHTEXT'; remoteAuthFlag: '0' | '1' }
}

const told = { requestType: 'DOCTOR', communicationType: 'VIDEO', remoteAuthFlag: '1' } as const
const prescFrom = 'DOCTOR'

export const taskKinds = {
  video: { asks: 'doctor', inRoom: true, prescFrom, told, steps: reviewed },
  registration: {
    asks: 'clerk',
    inRoom: true,
    prescFrom,
    told: { ...told, requestType: 'REGISTER' },
    steps: { ...byDoctor, register: { from: ['talking'], to: 'finished' } },
  },
  /** Follows a registration: the hospital has reviewed what its own doctor prescribes. */
  outpatient: {
    asks: 'doctor',
    inRoom: true,
    prescFrom,
    told: { ...told, remoteAuthFlag: '0' },
    steps: { ...byDoctor, prescribe: { from: ['talking'], to: 'finished', news: { shop: codes.patient_doctorFinish } } },
  },
  written: {
    asks: 'doctor',
    prescFrom,
    told: { ...told, communicationType: 'RICHTEXT' },
    steps: { ...reviewed, accept: { from: ['waiting'], to: 'talking' } },
  },
  partnerWritten: {
    asks: 'partner',
    prescFrom,
    told: { ...told, communicationType: 'RICHTEXT' },
    steps: { ...reviewed, accept: { from: ['waiting'], to: 'talking', news: { shop: codes.partnerAccepted } } },
  },
  photo: { asks: 'pharmacist', inRoom: true, prescFrom: 'SHOP', told: { ...told, requestType: 'PHARMACIST' }, steps: held },
  partnerPresc: { asks: 'pharmacist', prescFrom: 'THIRD_INTERFACE', told: { ...told, requestType: 'PHARMACIST' }, steps: held },
} satisfies Record<string, TaskKind>

export type KindName = keyof typeof taskKinds
export const kindOf = ({ kind }: { kind: KindName }): TaskKind => taskKinds[kind]

/** Why a task doesn't take a step now. */
export const obstacles: Record<Stage, string> = {
  waiting: '问诊未在进行中',
  talking: '该问诊已被接诊',
  reviewing: '处方正在审核中',
  taken: '处方正在审核中',
  refused: '处方正等待医生修改',
  passed: '该问诊已结束',
  rejected: '该问诊已结束',
  finished: '该问诊已结束',
  withdrawn: '该问诊已结束',
  brokenOff: '该问诊已结束',
  declined: '该问诊已结束',
}
