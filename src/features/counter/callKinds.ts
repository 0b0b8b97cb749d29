import { MessageType as codes } from '@/common/push'

// What a call of the shop's is about: who answers, which news it brings, and what ends it.

export type Step = 'accepted' | 'reloaded' | 'drafted' | 'finished' | 'reviewed'

export interface CallKind {
  question: string
  /** What the answer does that ends the call. */
  stop: string
  /** Who answers, and whom the shop rates in the end. */
  who: string
  rated: 'doctor' | 'ph'
  /** Without a room nobody sees each other. */
  silent?: boolean
  steps: Record<number, Step>
  /** What ends the call from outside, in words for the shop. */
  endings: Record<number, string>
}

/** This user has asked again on another phone. */
const replaced: CallKind['endings'] = { [codes.patient_otherTerminalCancel]: '门店其它终端强制取消' }

const withDoctor: CallKind = {
  question: '确定要取消问诊吗?',
  stop: '取消问诊',
  who: '医生',
  rated: 'doctor',
  steps: {
    [codes.patient_doctorAccept]: 'accepted',
    [codes.patient_doctorReload]: 'reloaded',
    [codes.patient_draft]: 'drafted',
    [codes.patient_doctorFinish]: 'finished',
    [codes.patient_doctorFinishAgain]: 'finished',
    [codes.patient_reviewed]: 'reviewed',
  },
  endings: {
    ...replaced,
    [codes.patient_doctorCancel]: '医生取消问诊',
    [codes.patient_doctorOffline]: '医生离线,请重新发起',
    [codes.patient_pharmacistOffline]: '药师离线,请重新发起',
    [codes.patient_brokenOff]: '问诊已异常中断,确认退出',
  },
}

const withPharmacist: CallKind = {
  question: '确定要取消审方吗?',
  stop: '取消审方',
  who: '药师',
  rated: 'ph',
  steps: {
    [codes.patient_pharmacistAccept]: 'accepted',
    [codes.patient_pharmacistReload]: 'reloaded',
    [codes.patient_pharmacistFinish]: 'finished',
  },
  endings: {
    ...replaced,
    [codes.patient_pharmacistCancel]: '药师取消审方,请重新发起',
    [codes.patient_pharmacistOffline]: '药师离线,请重新发起',
  },
}

export const kinds = { doctor: withDoctor, regDoctor: withDoctor, ph: withPharmacist, third: { ...withPharmacist, silent: true } }
export type KindName = keyof typeof kinds
