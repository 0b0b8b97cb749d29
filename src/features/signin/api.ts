/*
 * Declares the server calls for signing in, registering, resetting a password, and answering a
 * shop's log-in code. Each is a typed function built by `post` or `postOnce` from an endpoint,
 * with the request and answer as type parameters. A flow by text message starts with
 * `getSmsCheckCode`, and the code the user received then goes along as `smsCheckCode`.
 */
import { actsOn, post } from '@/common/api'
import * as base from '@/common/endpoints/base'
import * as mvrx from '@/common/endpoints/mvrx'
import type { Flag } from '@/common/records'
import type { PatientInfo } from '@/features/persons/records'
import type { LoginInfo } from '@/store/records'

/**
 * Ties the calls made with `postOnce` to the one name 'signin'.
 */
const { postOnce } = actsOn('signin')

/** What an SMS code is for. */
export type Scence = '1' | '2' | '3' | '4'
/**
 * `as const` keeps the values as literals; as plain strings they wouldn't fit `Scence`.
 */
export const scences = { register: '1', password: '2', login: '3', destroyAccount: '4' } as const

interface Login {
  appId: string
  mobilePhone: string
  openId?: string
  userRole?: string
}

export const getSmsCheckCode = post<{ mobilePhone: string; scence: Scence }, null>(base.getSmsCheckCode, 'request', 'acts')
export const loginByLoginPwd = post<Login & { loginPwd: string }, LoginInfo>(base.loginByLoginPwd, 'request')
export const loginBySmsCheckCode = postOnce<Login & { smsCheckCode: string }, LoginInfo>(base.loginBySmsCheckCode, 'request')
/**
 * The answer may be null, so callers have to allow for a user without patient data.
 */
export const getPatientInfoByUserId = post<{ id: string }, PatientInfo | null>(base.getPatientInfoByUserId, 'request', 'userId')
export const editCid = post<{ appType: string; cid?: string; osType?: string }, null>(base.editCid, 'request', 'userId')
/**
 * `userRole` is required here, though optional at log-in, and this call passes no option after its
 * endpoint.
 */
export const register = postOnce<{ appId: string; mobilePhone: string; userName: string; loginPwd: string; smsCheckCode: string; openId?: string; userRole: string }, null>(
  base.register,
)
export const resetLoginPwd = postOnce<{ mobilePhone: string; loginPwd: string; smsCheckCode: string }, null>(base.resetLoginPwd, 'request')

/** The code by which a shop asks for a log-in, and who scanned it. */
export interface ShopCode {
  qrcodeSeq: string
  shopId: string
  shopUserId: string
  scanUserId: string
}

export const catchShopDiagnosisQRCode = post<ShopCode, null>(mvrx.catchShopDiagnosisQRCode)
/**
 * Sends the same four fields as `catchShopDiagnosisQRCode`, plus the user's decision in
 * `scanResult`.
 */
export const authorizeShopDiagnosisQRCode = postOnce<ShopCode & { scanResult: Flag }, null>(mvrx.authorizeShopDiagnosisQRCode)
