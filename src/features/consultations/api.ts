import { post, postOnce } from '@/common/api'
import * as base from '@/common/endpoints/base'
import type { Flag, PageQuery, PageResult } from '@/common/records'
import type { UserPatient } from '@/features/persons/records'
import type { OrderListQuery } from '@/store/imApi'
import type { ConsultOrder, SentReports } from './records'

export const getOrderInfo = post<{ id: string }, ConsultOrder>(base.getOrderInfo)

/** A patient's orders in some states, joined by commas; for a doctor those of the doctor's patients. */
export const queryPatientIhospOrderList = post<
  PageQuery & { buyerUserId: string; enterpriseId: string; orderStatusStr?: string; doctorId?: string },
  PageResult<ConsultOrder>
>(base.queryPatientIhospOrderList)

/** A doctor's orders in one state or all, of one patient or all. An assistant's are `queryAssistantIhospOrderList`. */
export const queryDoctorIhospOrderList = post<OrderListQuery & { doctorId: string; buyerUserId?: string }, PageResult<ConsultOrder>>(base.queryDoctorIhospOrderList)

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
