/*
 * Turns the endpoints for consultation records, partner prescriptions and a patient's earlier
 * visits into typed request functions. Lists and single records are read through `post`; what
 * creates or removes something goes through the functions that `actsOn` gives. The types check
 * bodies and answers at compile time only, so callers still deal with a null answer, as
 * `useLastPdf` does with a missing path.
 */
import type { Clearing } from '@/common/agreed'
import { actsOn, post } from '@/common/api'
import * as mvrx from '@/common/endpoints/mvrx'
import type { Flag, PageQuery, PageResult } from '@/common/records'
import type { PrescRecord } from '@/features/prescription/records'
import type { HistoryRow, PastVisit, ShopPackage, TaskRecord } from './records'

const { postOnce, postRemoval } = actsOn('prescRecords')

interface One {
  id: string
}

/** The consultations that a shop's user asked for; with `shopId` those of a leader's shop. */
export const queryRequestUserCommunicationInfoList = post<PageQuery & { keyword: string; shopId?: string }, PageResult<TaskRecord>>(mvrx.queryRequestUserCommunicationInfoList)
/** The path of a prescription's newest document. */
export const getLastPdf = post<One, string | null>(mvrx.getLastPdf)

/**
 * `phoneFacts` gives these fields except `terminalType`, which `useReview` adds as 'APP'.
 */
interface FromPhone {
  terminalId: string
  terminalType?: 'APP'
  version: string
  equipmentModel?: string
}
/** Asks the doctor of a prescription again; answers the new task's id. */
export const addDoctorPrescByPrescId = postOnce<FromPhone & { clearFlag: Flag; prescId: string; patientUserId: string }, string>(mvrx.addDoctorPrescByPrescId)

/**
 * `TaskRecord` leaves `id` optional; joining it with `One` makes it certain here, so a row's id
 * can go straight to `getShopThirdPrescById`.
 */
export const queryShopThirdPrescList = post<PageQuery & { patientName: string; shopId: string; authModel: 0 }, PageResult<TaskRecord & One>>(mvrx.queryShopThirdPrescList)
export const getShopThirdPrescById = post<One, PrescRecord | null>(mvrx.getShopThirdPrescById, 'userId')
/** Has a partner's prescription reviewed; answers the new task's id. */
export const submitPrescPharmacistAuthApp = postOnce<FromPhone & Clearing & { prescId: string }, string>(mvrx.submitPrescPharmacistAuthApp, 'userId')

export const queryPrescListByDoctor = post<PageQuery & { doctorId: string }, PageResult<HistoryRow>>(mvrx.queryPrescListByDoctor)
/**
 * Takes the same body and answers the same rows as the doctors' list, even the name `doctorId`, so
 * the compiler won't notice when the two are mixed up.
 */
export const queryPrescListByPharmacistr = post<PageQuery & { doctorId: string }, PageResult<HistoryRow>>(mvrx.queryPrescListByPharmacistr)
export const getShopCurrentBillingPackageDetail = post<{ shopId: string }, ShopPackage>(mvrx.getShopCurrentBillingPackageDetail)

/**
 * Not paged, and null is a possible answer besides an empty list.
 */
export const queryPatientCashHistoryList = post<{ patientId: string }, PastVisit[] | null>(mvrx.queryPatientCashHistoryList)
export const delPatientCashHistoryInfo = postRemoval<One>(mvrx.delPatientCashHistoryInfo)
/**
 * `chDate` and `dtlList` stay optional as in `PastVisit`, while the hospital and the diagnosis
 * must be given.
 */
type NewVisit = Pick<PastVisit, 'chDate' | 'hospitalName' | 'diagnosisName' | 'dtlList'> & { patientId: string; mobilePhone?: string; userName?: string; cloudUserId: string }
export const addPatientCashHistoryInfo = postOnce<NewVisit, null>(mvrx.addPatientCashHistoryInfo, '$$request')
