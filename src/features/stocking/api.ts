import { actsOn, post } from '@/common/api'
import * as base from '@/common/endpoints/base'
import * as picking from '@/common/endpoints/picking'
import * as presc from '@/common/endpoints/presc'
import type { HealthRead } from '@/common/health'
import type { PageQuery, PageResult } from '@/common/records'
import type { PatientInfo } from '@/features/persons/records'
import type { DataFrom, ListedDoctor, ListedDrug, PrescFlag, SellFlag, SellOrder, StockingDrugLine, StockingOrder } from './records'

const { postOnce, postChange } = actsOn('stocking')

// Doctors, shops and makers each see the orders that concern them.

export interface StockingQuery extends PageQuery {
  keyword?: string
  patientId?: string
  /** The first day, and the first that doesn't count any more. */
  beginPickingDate?: string
  endPickingDate?: string
  includeSellFlags?: SellFlag[]
  includePrescFlags?: PrescFlag[]
}
export const queryPickingListDoctorClient = post<StockingQuery & { doctorId?: string }, PageResult<StockingOrder>>(picking.queryPickingListDoctorClient)
export const queryPickingListShopClient = post<StockingQuery & { shopId?: string }, PageResult<StockingOrder>>(picking.queryPickingListShopClient)
export const queryPickingListFactoryClient = post<StockingQuery & { factoryId?: string }, PageResult<StockingOrder>>(picking.queryPickingListFactoryClient)

/** How many orders there are for a patient. */
export const queryPickingListDoctorClientCnt = post<{ doctorId: string; patientId: string }, number | null>(picking.queryPickingListDoctorClientCnt)

// One order.

export const getPickingDetail = post<{ id: string }, StockingOrder>(picking.getPickingDetail)
export const collectPicking = postChange<{ id: string }, null>(picking.collectPicking)
export const cancelCollectPicking = postChange<{ id: string }, null>(picking.cancelCollectPicking)
export const cancelPicking = postOnce<{ id: string; cancelRemarks: string }, null>(picking.cancelPicking)

export interface NewStocking {
  orgId?: string
  orgName?: string
  doctorId?: string
  /** The doctor's name. */
  dataFromRemarks?: string
  patientId?: string
  dataFrom: DataFrom
  patientAddress: string
  allergy: string
  remarks: string
  diagnosisName: string
  history: string
  dtl: (Omit<StockingDrugLine, 'drugId' | 'drugName' | 'drugFactory' | 'drugSpec'> & { dimDrugId: string })[]
  totalPrice: number
}
export const addPicking = postOnce<NewStocking & HealthRead, null>(picking.addPicking)
/** Adds a patient to the user's list; answers the record. */
export const addPatient = postChange<{ patientName: string; idCard: string; mobilePhone: string }, PatientInfo>(picking.addPatient, 'request')

// What an order is put together from.

export const queryDoctorByDeptList = post<{ id?: string }, ListedDoctor[] | null>(picking.queryDoctorByDeptList)
export const queryDoctorByShopList = post<PageQuery & { id?: string }, PageResult<ListedDoctor>>(picking.queryDoctorByShopList)

/** The drugs of a doctor's department. */
export const queryHospitalDrugInListByDoctorUserId = post<PageQuery & { id: string; keyword: string }, PageResult<ListedDrug>>(base.queryHospitalDrugInListByDoctorUserId, 'userId')
export const queryShopdrugList = post<PageQuery & { shopId?: string; drugName: string }, PageResult<ListedDrug>>(base.queryShopdrugList)
export const queryCompanyDrug = post<PageQuery & { searchKey: string }, PageResult<ListedDrug>>(picking.queryCompanyDrug)
/** The orders that the user marked. */
export const queryPickingListByCollection = post<PageQuery & { keyword: string }, PageResult<StockingOrder>>(presc.queryPickingListByCollection)

// Sales that belong to an order.

/** The patient's deliveries that belong to no order yet; `mobileOrIdCard` is the patient's identity number. */
export const queryOrderListByPatientInfo = post<{ mobileOrIdCard: string; pickingId: string }, SellOrder[] | null>(picking.queryOrderListByPatientInfo)
export const dealSell = postOnce<{ pickingOrderId: string; sellOrderId: string[] } & HealthRead, null>(picking.dealSell)
export const getPickingSellDetail = post<{ id: string }, SellOrder[] | null>(picking.getPickingSellDetail)
