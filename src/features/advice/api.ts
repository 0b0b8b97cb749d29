import { post, postOnce } from '@/common/api'
import * as base from '@/common/endpoints/base'
import type { PageQuery, PageResult } from '@/common/records'
import type { NewAdvice } from '@/features/advisedDrugs/api'
import type { DoctorDrug } from '@/features/advisedDrugs/records'
import type { CheckItem, CheckType, ConsultDrugAdvice, DoctorPatient, OrderCheckAdvice } from './records'

// What doctors advised and ordered in a consultation; `id` is the order's.

export const queryOrderSvcDiagDrugByOrderId = post<PageQuery & { id: string }, PageResult<ConsultDrugAdvice>>(base.queryOrderSvcDiagDrugByOrderId)
export const queryOrderCheckList = post<{ id: string }, OrderCheckAdvice[] | null>(base.queryOrderCheckList)
export const queryOrderExamList = post<{ id: string }, OrderCheckAdvice[] | null>(base.queryOrderExamList)

/** All that a doctor advised in consultations. */
export const queryPatientSvcDiagDrugByDoctorId = post<PageQuery & { doctorId: string; enterpriseId: string }, PageResult<ConsultDrugAdvice>>(base.queryPatientSvcDiagDrugByDoctorId)

// One advice by its own id.

export const getOrderSvcDiagDrugById = post<{ id: string }, ConsultDrugAdvice>(base.getOrderSvcDiagDrugById)
export const getOrderSvcDiagCheckById = post<{ id: string }, OrderCheckAdvice>(base.getOrderSvcDiagCheckById)
export const getOrderSvcDiagExamById = post<{ id: string }, OrderCheckAdvice>(base.getOrderSvcDiagExamById)

// What a doctor can order, and the orders.

interface Hospital {
  enterpriseId: string
}
export const queryCheckItemSelList = post<Hospital & { checkType: CheckType }, CheckItem[] | null>(base.queryCheckItemSelList)
export const queryCheckBodyPartSelList = post<Hospital, { id: string; partName: string }[] | null>(base.queryCheckBodyPartSelList)
export const queryCheckMethodList = post<Hospital, { id: string; methodName: string }[] | null>(base.queryCheckMethodList)

/** `subCheckItemId` is the part of the body. */
export interface CheckOrder {
  orderId: string
  itemList: { checkItemId: string; subCheckItemId?: string; checkMethodId?: string; remarks?: string }[]
}
export const saveOrderSvcDiagCheck = postOnce<CheckOrder, null>(base.saveOrderSvcDiagCheck)

/** `subCheckItemIds` are joined by commas. */
export interface TestOrder {
  orderId: string
  itemList: { checkItemId: string; subCheckItemIds: string }[]
}
export const saveOrderSvcDiagExam = postOnce<TestOrder, null>(base.saveOrderSvcDiagExam)

// Drug advice: for whom, which drugs, and what a doctor writes in a consultation.

export const queryDiagDrugUserPatientList = post<PageQuery & Hospital & { keyword: string; docUserId: string }, PageResult<DoctorPatient>>(base.queryDiagDrugUserPatientList)

type DrugQuery = PageQuery & Hospital & { doctorId: string; /** A name, or its initials in pinyin. */ drugName: string }
/** The drugs that a doctor often advises, and all that the doctor may advise. */
export const queryDoctorCommonlyDrugList = post<DrugQuery, PageResult<DoctorDrug>>(base.queryDoctorCommonlyDrugList)
export const queryDoctorDrugList = post<DrugQuery, PageResult<DoctorDrug>>(base.queryDoctorDrugList)

export const editOrderSvcDiagDrug = postOnce<Pick<NewAdvice, 'diagnosisName' | 'normalSvcDiagDrugId' | 'svcFee' | 'amountSum' | 'dtList'> & { orderId: string }, null>(base.editOrderSvcDiagDrug)
