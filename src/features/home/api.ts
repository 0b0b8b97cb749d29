/*
 * Declares typed server calls for leave-message doctors, shops, advisers, role functions and
 * scanned codes. The scanner uses the last three: it looks up what a code stands for, then either
 * records the scan of a service or binds the user to a doctor.
 */
import { post } from '@/common/api'
import * as base from '@/common/endpoints/base'
import type { Flag, PageQuery, PageResult } from '@/common/records'
import type { Shop } from '@/features/shop/records'
import type { ModuleDataItem } from '@/store/serverModules'
import type { Adviser, MyDoctor, ScanScene } from './records'

export const queryPatientLeaveMsgPageList = post<PageQuery & { cloudUserId: string }, PageResult<MyDoctor>>(base.queryPatientLeaveMsgPageList, 'enterpriseId')
export const queryAllShopList = post<PageQuery, PageResult<Shop>>(base.queryAllShopList)

interface AdviserQuery extends PageQuery {
  recommendFlag: Flag
  doctorServiceType: 'DOCTOR' | 'PHARMACIST'
}
export const queryDoctorInfoList = post<AdviserQuery, PageResult<Adviser>>(base.queryDoctorInfoList)

/** What a role can do. */
export const getSubApplyListByRole = post<{ appId: string; roleId: string }, ModuleDataItem[]>(base.getSubApplyListByRole, 'userId')

export const getSceneByQrCodeUrl = post<{ id: string }, ScanScene>(base.getSceneByQrCodeUrl)
/**
 * scanQr doesn't wait for this and drops its errors, so a failed record doesn't keep the user from
 * the service.
 */
export const saveDoctorSvcScanRecord = post<{ id: string }, null>(base.saveDoctorSvcScanRecord)
/** Refuses with this code when the two belong together already. */
export const ALREADY_BOUND = '11'
/**
 * scanQr takes an empty string in the answer as a failure.
 */
export const addUserDoctorBind = post<{ cloudUserId: string; doctorId: string; userName: string }, string>(base.addUserDoctorBind, '$$request', 'enterpriseId')
