import type { Buying, Rewriting } from '@/common/agreed'
import { actsOn, post } from '@/common/api'
import * as base from '@/common/endpoints/base'
import type { PageQuery, PageResult } from '@/common/records'
import type { DeliveryType } from '@/features/addresses/records'
import type { NewAdvice } from '@/features/advice/api'
import type { DoctorDrug } from '@/features/advice/records'
import type { PrescriptionShop } from '@/features/shop/records'
import type { DrugAdviceOrder, PayMethod, PickupPresc } from './records'

const { postOnce, postChange } = actsOn('advisedDrugs')

/** The phone's position as the servers want it; empty where the user keeps it. */
export interface Seen {
  latitude?: string
  longitude?: string
}

// --- one order --------------------------------------------------------------------------------------

export const getDiagDrugOrderDetail = post<{ id: string; userId?: string } & Seen, DrugAdviceOrder>(base.getDiagDrugOrderDetail)
/** The order that came of an advice, by the id that the chat's card carries. */
export const getDiagDrugOrderDetailByDiagId = post<{ id: string }, DrugAdviceOrder>(base.getDiagDrugOrderDetailByDiagId)
/** The order with its drugs as the catalogue has them today. */
export const getDiagDrugOrderNewestDrugInfo = post<{ id: string } & Seen, DrugAdviceOrder>(base.getDiagDrugOrderNewestDrugInfo, 'userId')
export const getPrescById = post<{ id: string }, PickupPresc>(base.getPrescById, 'userId')

export interface AdviceOrderQuery extends PageQuery {
  buyerUserId?: string
  doctorId?: string
  ihospUserPatientId?: string
  /** States, joined by commas. */
  orderStatusStr?: string
  keyword?: string
  searchType?: number
  /** 1 leaves out orders of whose drugs none can be bought any more. */
  validateDrugFlag?: 1
}
export const queryDiagDrugOrderList = post<AdviceOrderQuery, PageResult<DrugAdviceOrder>>(base.queryDiagDrugOrderList, 'enterpriseId')

// --- what the patient does --------------------------------------------------------------------------

export interface AdviceBooking extends Rewriting, Buying {
  diagDrugOrderId: string
  deliveryType: DeliveryType
  payMethod: PayMethod
  /** A mail address's id, or the id of the shop that hands the drugs over. */
  addressId: string
  assignShopId?: string
}
export const saveDiagDrugOrderAddress = postOnce<AdviceBooking, { payMstId?: string }>(base.saveDiagDrugOrderAddress)
/** Books a doctor's drug package without an advice. */
export const saveDiagDrugOrderByPatient = postOnce<NewAdvice & Omit<AdviceBooking, 'diagDrugOrderId'>, { orderId: string; payMstId?: string }>(
  base.saveDiagDrugOrderByPatient,
  'enterpriseId',
)
/** Asks a doctor for drugs, perhaps for those of an order again; answers the chat where the doctor decides. */
export const submitBuyDrugService = postOnce<Pick<NewAdvice, 'doctorId' | 'ihospUserPatientId'> & Partial<Omit<NewAdvice, 'amountSum'>>, { groupId: string }>(
  base.submitBuyDrugService,
  'enterpriseId',
)
/** What a patient may ask a doctor for. */
export const queryPatientBuyDoctorDrugList = post<
  PageQuery & Pick<NewAdvice, 'doctorId' | 'ihospUserPatientId'> & { drugName: string; buyerUserId: string },
  PageResult<DoctorDrug>
>(base.queryPatientBuyDoctorDrugList, 'enterpriseId')

export const applyCancelDiagDrugOrder = postOnce<{ id: string; cancelReason?: string; cancelReasonRemark?: string; cancelUserId?: string }, null>(base.applyCancelDiagDrugOrder)
export const confirmDiagDrugOrderReceive = postOnce<{ id: string }, null>(base.confirmDiagDrugOrderReceive, 'userId')
/** `addressId` is the id of the new shop. */
export const updateDiagDrugOrderWantShop = postChange<{ id: string; addressId: string }, null>(base.updateDiagDrugOrderWantShop)

type DrugUserFields =
  | 'ihospUserPatientId'
  | 'userName'
  | 'idCard'
  | 'sex'
  | 'age'
  | 'contactPhone'
  | 'patientRelation'
  | 'tall'
  | 'weight'
  | 'patientAllergy'
  | 'medicalHistory'
  | 'medicalFamily'
  | 'liverFun'
  | 'kidneyFun'
  | 'attachId'
/** Saves the whole person: a field that isn't sent is empty. */
export const updateDiagDrugOrderPatient = postChange<{ diagDrugOrderId: string } & Rewriting & Pick<DrugAdviceOrder, DrugUserFields>, null>(base.updateDiagDrugOrderPatient)

/** The shops that can fill a prescription, the nearest first. */
export const queryShopListByPresc = post<{ prescId: string; keyword?: string; shopDistance?: string } & Seen & Partial<PageQuery>, PrescriptionShop[]>(base.queryShopListByPresc)
/** The same for an often-used advice. */
export const queryShopListByNormalSvcDiagDrug = post<{ id: string } & Seen, PrescriptionShop[]>(base.queryShopListByNormalSvcDiagDrug)
