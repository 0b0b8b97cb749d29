import { post } from '@/common/api'
import * as base from '@/common/endpoints/base'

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

interface Parties {
  cloudUserId: string
  doctorUserId: string
  enterpriseId: string
}
type Partner = { targetUserId: string; enterpriseId: string }
type Found = TempSession | null

const call = <Param, Result>(address: string) => post<Param, Result>(address, 'fullUrlRequest')

/** Refuses when the doctor may start no more sessions with the patient. */
export const getTempSessionUseCount = call<Parties, unknown>(base.getTempSessionUseCount)
export const getSingleDocLatestImTemp = call<Partner, Found>(base.getSingleDocLatestImTemp)
export const getSingleAssLatestImTemp = call<Partner, Found>(base.getSingleAssLatestImTemp)
export const getSinglePatientLatestImTemp = call<Partner, Found>(base.getSinglePatientLatestImTemp)
export const getGroupLatestImTemp = call<Parties & { assistantUserId: string }, Found>(base.getGroupLatestImTemp)
export const getImTempByGroup = call<{ id: string; userId: string }, Found>(base.getImTempByGroup)
/** In minutes. */
export const getTempSessionOutTimeLength = call<{ id: string; userId: string }, number>(base.getTempSessionOutTimeLength)
export const saveImTempSessionDoctor = call<Parties, Found>(base.saveImTempSessionDoctor)
export const saveImTempSessionAss = call<Parties & { assistantUserId: string; isGroup: '1' | '0' }, Found>(base.saveImTempSessionAss)
