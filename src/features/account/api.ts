import { actsOn, post } from '@/common/api'
import * as base from '@/common/endpoints/base'
import * as presc from '@/common/endpoints/presc'
import * as shop from '@/common/endpoints/shop'
import type { PageQuery, PageResult } from '@/common/records'
import type { FavoriteRow } from './records'

const { postOnce, postChange } = actsOn('account')

export const outlogin = post<{ appType: 'NORMAL'; cid?: string; osType?: string }, null>(base.outlogin, 'request', 'userId')

export interface UserFeedBack {
  appId: 'NORMAL'
  feedbackContent: string
  feedbackType?: string
  fbImgUrls?: string
  roleId: string
}
export const addUserFeedBack = postOnce<UserFeedBack, null>(base.addUserFeedBack, 'request', 'userId')

/** A pharmacist's role goes by the id "PHARMACIST". */
export const setUserDefaultRoleByObject = post<{ roleId: string }, null>(base.setUserDefaultRoleByObject, 'request', 'userId')

type OwnId = { id: string }

// How much work of their own shop staff and sales representatives have.
export const getPickingSumBySender = post<OwnId, { myPickingSum: number }>(presc.getPickingSumBySender, 'userId')
export const getSenderOrderSumByUserId = post<OwnId, { senderOrderSum: number }>(shop.getSenderOrderSumByUserId, 'userId')
export const getSellerShopAndDrugNumber = post<OwnId, { drugNumber: number; shopNumber: number }>(base.getSellerShopAndDrugNumber, 'userId')

interface OfDoctor {
  id: string
}
export const getDoctorPersonalStatistics = post<OfDoctor & { groupId: string }, { groupUserNum: number }>(base.getDoctorPersonalStatistics, 'enterpriseId')
/** How many advice sheets the doctor has written. */
export const getDiagDrugTotalPresc = post<OfDoctor, number>(base.getDiagDrugTotalPresc, 'enterpriseId')
/** What the doctor's consultations have earned, in yuan. */
export const queryIhospOrderAmount = post<{ doctorId: string }, number>(base.queryIhospOrderAmount, 'enterpriseId')

/** The server knows who changes the password; the code proves that the phone is at hand. */
export const modifyLoginPwd = postOnce<{ mobilePhone: string; smsCheckCode: string; oldLoginPwd: string; loginPwd: string }, null>(base.modifyLoginPwd, 'request', 'userId')
export const destroyAccount = postOnce<{ smsCheckCode: string }, null>(base.destroyAccount, 'request', 'userId')

/** What a customer may change in the own record; one field at a time. */
export type ProfileChange = Partial<Record<'userName' | 'nickName' | 'idCard' | 'sex', string>>
export const modifyUserInfo = postChange<ProfileChange, null>(base.modifyUserInfo, 'request', 'userId')

export const queryUserFavorPageList = post<PageQuery, PageResult<FavoriteRow>>(base.queryUserFavorPageList, 'userId')
