import { actsOn, post } from '@/common/api'
import * as base from '@/common/endpoints/base'
import type { HealthRead } from '@/common/health'
import type { CountedPage, Flag, PageQuery, PageResult } from '@/common/records'
import type { Buying, Rewriting } from '@/common/agreed'
import type { NewAdvice } from '@/features/advice/api'
import type { UserPatient } from '@/features/persons/records'
import type {
  CaseRecord,
  CheckItem,
  CheckType,
  ConsultOrder,
  ConsultOrderStatus,
  HealthRecord,
  HealthRecordSummary,
  OrderCheckAdvice,
  OrderedService,
  SentReports,
} from './records'

const { postChange, postOnce, postRecord } = actsOn('consultations')

// --- orders -----------------------------------------------------------------------------------------

export const getOrderInfo = post<{ id: string }, ConsultOrder>(base.getOrderInfo)

/** A patient's orders in some states, joined by commas; for a doctor those of the doctor's patients. */
export const queryPatientIhospOrderList = post<PageQuery & { buyerUserId: string; orderStatusStr?: string; doctorId?: string }, PageResult<ConsultOrder>>(
  base.queryPatientIhospOrderList,
  'enterpriseId',
)

interface OrderListQuery extends PageQuery {
  orderStatus?: string
  keyword?: string
}
export const queryAssistantIhospOrderList = post<OrderListQuery, CountedPage<ConsultOrder>>(base.queryAssistantIhospOrderList, 'fullUrlRequest', 'enterpriseId')
/** A doctor's orders in one state or all, of one patient or all. An assistant's are `queryAssistantIhospOrderList`. */
export const queryDoctorIhospOrderList = post<OrderListQuery & { doctorId: string; buyerUserId?: string }, CountedPage<ConsultOrder>>(
  base.queryDoctorIhospOrderList,
  'enterpriseId',
)

/** The open orders between a patient and a doctor, or those of a group. */
export const queryPatientIhospOrderNotFinish = post<PageQuery & { doctorId: string; buyerUserId: string; groupId?: string }, ConsultOrder[] | null>(
  base.queryPatientIhospOrderNotFinish,
  'fullUrlRequest',
  'enterpriseId',
)
/** How many orders of a doctor are in each state. */
export const getDoctorOrderNum = post<{ doctorId: string }, { orderNumResp: { orderStatus: ConsultOrderStatus; orderNum: number | string }[] | null }>(
  base.getDoctorOrderNum,
  'fullUrlRequest',
  'enterpriseId',
)

/** Takes on a paid order. */
export const beginOrderSvc = post<{ orderId: string }, null>(base.beginOrderSvc, 'fullUrlRequest', 'enterpriseId')
export const finishOrder = post<{ orderMstId: string }, null>(base.finishOrder, 'fullUrlRequest')

/** What a visiting person told a doctor the last time. */
export const getLastUserPatientSaid = post<{ id: string }, string | null>(base.getLastUserPatientSaid)

/** An application for a service: the visiting person, as the order is to keep them, and the patient's words. */
export interface ServiceOrder
  extends Buying, Pick<UserPatient, 'userName' | 'idCard' | 'contactPhone' | 'liverFun' | 'kidneyFun' | 'medicalHistory' | 'medicalFamily' | 'patientAllergy' | 'patientSaid'> {
  doctorSrvId: string
  doctorUserId: string
  userPatientId: string
  tall: number
  weight: number
  recordList?: SentReports[]
  appSourceFrom?: 'APP'
  /** Whether the purchase began at a scanned code. */
  saleSourceFrom?: 'SCAN_SVC' | 'UNKNOWN'
}

export interface PlacedOrder {
  /** "1" when it is to be paid now. */
  isPay: Flag
  orderId: string
  payMstId?: string
  /** The chat of a team service. */
  groupId?: string
}
export const addIhospSvcOrder = postOnce<ServiceOrder, PlacedOrder>(base.addIhospSvcOrder)

/** Ends an order with a reason from the dictionary of its side; a doctor may do without one. */
export const cancelOrder = postOnce<{ orderMstId: string; cancelReason?: string; cancelReasonRemark?: string }, null>(base.cancelOrder)

// --- what both sides write down ---------------------------------------------------------------------

/** The doctor's notes, with the order's person as they are. */
export interface CaseRecordForm
  extends
    Omit<CaseRecord, 'version'>,
    Rewriting,
    Pick<
      OrderedService,
      'userName' | 'idCard' | 'contactPhone' | 'sex' | 'age' | 'tall' | 'weight' | 'liverFun' | 'kidneyFun' | 'medicalFamily' | 'patientAllergy' | 'ihospUserPatientId'
    >,
    Pick<OrderedService, 'doctorId' | 'doctorSvcId' | 'svcName' | 'servcieType' | 'endDiagnosisTime'> {
  orderMstId: string
}
export const saveOrderSvcDiagnosis = postChange<CaseRecordForm, null>(base.saveOrderSvcDiagnosis)

/** The order's own record needs no id: there is one at most. */
export interface HealthRecordForm extends Rewriting {
  id?: string
  orderId?: string
  ihospUserPatientId?: string
  patientSaid: string
  recordList: SentReports[]
}
/** Answers the record's id. */
export const addOrEditUserPatientHr = postRecord<HealthRecordForm, string>(base.addOrEditUserPatientHr)
export const getUserPatientHrById = post<{ id: string }, HealthRecord>(base.getUserPatientHrById)
/** The records of a visiting person, the newest first. */
export const queryUserPatientHrList = post<PageQuery & { id: string }, PageResult<HealthRecord>>(base.queryUserPatientHrList)
/** A doctor's visiting persons with records; `cloudUserId` is the doctor's. */
export const queryAllUserPatientHrListByDoc = post<PageQuery & { cloudUserId: string }, PageResult<HealthRecordSummary>>(base.queryAllUserPatientHrListByDoc, 'enterpriseId')

export const queryOrderCheckList = post<{ id: string }, OrderCheckAdvice[] | null>(base.queryOrderCheckList)
export const queryOrderExamList = post<{ id: string }, OrderCheckAdvice[] | null>(base.queryOrderExamList)

export const getOrderSvcDiagCheckById = post<{ id: string }, OrderCheckAdvice>(base.getOrderSvcDiagCheckById)
export const getOrderSvcDiagExamById = post<{ id: string }, OrderCheckAdvice>(base.getOrderSvcDiagExamById)

// What a doctor can order, and the orders.

export const queryCheckItemSelList = post<{ checkType: CheckType }, CheckItem[] | null>(base.queryCheckItemSelList, 'enterpriseId')
export const queryCheckBodyPartSelList = post<object, { id: string; partName: string }[] | null>(base.queryCheckBodyPartSelList, 'enterpriseId')
export const queryCheckMethodList = post<object, { id: string; methodName: string }[] | null>(base.queryCheckMethodList, 'enterpriseId')

/** `subCheckItemId` is the part of the body. */
export interface CheckOrder {
  orderId: string
  itemList: { checkItemId: string; subCheckItemId?: string; checkMethodId?: string; remarks?: string }[]
}
export const saveOrderSvcDiagCheck = postOnce<CheckOrder & HealthRead, null>(base.saveOrderSvcDiagCheck)

/** `subCheckItemIds` are joined by commas. */
export interface TestOrder {
  orderId: string
  itemList: { checkItemId: string; subCheckItemIds: string }[]
}
export const saveOrderSvcDiagExam = postOnce<TestOrder & HealthRead, null>(base.saveOrderSvcDiagExam)

export const editOrderSvcDiagDrug = postOnce<Pick<NewAdvice, 'diagnosisName' | 'normalSvcDiagDrugId' | 'svcFee' | 'amountSum' | 'dtList'> & { orderId: string } & HealthRead, null>(
  base.editOrderSvcDiagDrug,
)
