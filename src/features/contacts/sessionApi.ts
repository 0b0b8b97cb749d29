/*
 * Binds the endpoints for temporary chat sessions to typed requests, all built through one helper
 * that adds a shared option. A caller checks the allowance, reads the latest session and the
 * permitted length, and then saves a new session if none can be used.
 */
import type { BegunAgain } from '@/common/agreed'
import { type AddressOf, post } from '@/common/api'
import * as base from '@/common/endpoints/base'
import type { TempSession } from './records'

interface Parties {
  cloudUserId: string
  doctorUserId: string
}
/**
 * The other side of the chat: the patient when staff ask, the assistant or else the doctor when
 * the patient asks.
 */
type Partner = { targetUserId: string }
/**
 * Null means that there is no session, which isLive treats like one that has ended.
 */
type Found = TempSession | null

const call = <Param, Result>(address: AddressOf<Result>, ...own: 'enterpriseId'[]) => post<Param, Result>(address, 'fullUrlRequest', ...own)

/** Refuses when the doctor may start no more sessions with the patient. */
export const getTempSessionUseCount = call<Parties, unknown>(base.getTempSessionUseCount, 'enterpriseId')
export const getSingleDocLatestImTemp = call<Partner, Found>(base.getSingleDocLatestImTemp, 'enterpriseId')
export const getSingleAssLatestImTemp = call<Partner, Found>(base.getSingleAssLatestImTemp, 'enterpriseId')
export const getSinglePatientLatestImTemp = call<Partner, Found>(base.getSinglePatientLatestImTemp, 'enterpriseId')
export const getGroupLatestImTemp = call<Parties & { assistantUserId: string }, Found>(base.getGroupLatestImTemp, 'enterpriseId')
export const getImTempByGroup = call<{ id: string; userId: string }, Found>(base.getImTempByGroup)
/** In minutes. */
export const getTempSessionOutTimeLength = call<{ id: string; userId: string }, number>(base.getTempSessionOutTimeLength)
export const saveImTempSessionDoctor = call<Parties, Found>(base.saveImTempSessionDoctor, 'enterpriseId')
export const saveImTempSessionAss = call<Parties & BegunAgain & { assistantUserId: string; isGroup: '1' | '0' }, Found>(base.saveImTempSessionAss, 'enterpriseId')
