import { post, postOnce } from '@/common/api'
import * as base from '@/common/endpoints/base'
import type { Flag, PageQuery, PageResult } from '@/common/records'
import type { UserPatient } from '@/features/persons/records'
import type { OrderListQuery } from '@/store/imApi'
import type { CaseRecord, ConsultOrder, DoctorService, HealthRecord, HealthRecordSummary, OrderedService, SentReports } from './records'

// --- services ---------------------------------------------------------------------------------------

/** What a doctor offers, all of it or one kind. */
export const getDoctorServiceList = post<{ doctorId: string; enterpriseId: string; serviceType?: string }, DoctorService[] | null>(base.getDoctorServiceList)
/** One service, with what its price is for this user. */
export const getDoctorServiceById = post<{ id: string; userId: string }, DoctorService>(base.getDoctorServiceById)

/** The quick service before a diagnosis, by the doctor's id in the internet hospital. */
export const getDoctorRelQuickPreDiagnosisSvc = post<{ id: string }, DoctorService>(base.getDoctorRelQuickPreDiagnosisSvc)
/** Whether the user has used up the price of a first order. */
export const queryUseFirstPreferentialStatus = post<{ enterpriseId: number; doctorSvcId: string; userId: string }, boolean>(base.queryUseFirstPreferentialStatus)

/** All services of a doctor, for the doctor or an assistant: the stopped ones too. */
export const queryDoctorSvcList = post<PageQuery & { doctorId: string; enterpriseId: string }, PageResult<DoctorService>>(base.queryDoctorSvcList)
export const updateIhospDoctorSvcShowFlag = post<{ id: string; showFlag: Flag }, null>(base.updateIhospDoctorSvcShowFlag)

// --- orders -----------------------------------------------------------------------------------------

export const getOrderInfo = post<{ id: string }, ConsultOrder>(base.getOrderInfo)

/** A patient's orders in some states, joined by commas; for a doctor those of the doctor's patients. */
export const queryPatientIhospOrderList = post<
  PageQuery & { buyerUserId: string; enterpriseId: string; orderStatusStr?: string; doctorId?: string },
  PageResult<ConsultOrder>
>(base.queryPatientIhospOrderList)

/** A doctor's orders in one state or all, of one patient or all. An assistant's are `queryAssistantIhospOrderList`. */
export const queryDoctorIhospOrderList = post<OrderListQuery & { doctorId: string; buyerUserId?: string }, PageResult<ConsultOrder>>(base.queryDoctorIhospOrderList)

/** What a visiting person told a doctor the last time. */
export const getLastUserPatientSaid = post<{ id: string }, string | null>(base.getLastUserPatientSaid)

/** An application for a service: the visiting person, as the order is to keep them, and the patient's words. */
export interface ServiceOrder
  extends Pick<UserPatient, 'userName' | 'idCard' | 'contactPhone' | 'liverFun' | 'kidneyFun' | 'medicalHistory' | 'medicalFamily' | 'patientAllergy' | 'patientSaid'> {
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
  extends CaseRecord,
    Pick<OrderedService, 'userName' | 'idCard' | 'contactPhone' | 'sex' | 'age' | 'tall' | 'weight' | 'liverFun' | 'kidneyFun' | 'medicalFamily' | 'patientAllergy' | 'ihospUserPatientId'>,
    Pick<OrderedService, 'doctorId' | 'doctorSvcId' | 'svcName' | 'servcieType' | 'endDiagnosisTime'> {
  orderMstId: string
}
export const saveOrderSvcDiagnosis = postOnce<CaseRecordForm, null>(base.saveOrderSvcDiagnosis)

/** The order's own record needs no id: there is one at most. */
export interface HealthRecordForm {
  id?: string
  orderId?: string
  ihospUserPatientId?: string
  patientSaid: string
  recordList: SentReports[]
}
/** Answers the record's id. */
export const addOrEditUserPatientHr = postOnce<HealthRecordForm, string>(base.addOrEditUserPatientHr)
export const getUserPatientHrById = post<{ id: string }, HealthRecord>(base.getUserPatientHrById)
/** The records of a visiting person, the newest first. */
export const queryUserPatientHrList = post<PageQuery & { id: string }, PageResult<HealthRecord>>(base.queryUserPatientHrList)
/** A doctor's visiting persons with records; `cloudUserId` is the doctor's. */
export const queryAllUserPatientHrListByDoc = post<PageQuery & { cloudUserId: string; enterpriseId: string }, PageResult<HealthRecordSummary>>(base.queryAllUserPatientHrListByDoc)
