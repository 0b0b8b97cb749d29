import { post, postOnce } from '@/common/api'
import * as base from '@/common/endpoints/base'
import type { Flag, PageQuery, PageResult } from '@/common/records'
import type { PrescriptionShop } from '@/features/shop/records'
import type { AdviceDrugLine, AdviceName, AdvicePlan, DeliveryType, DoctorDrug, DrugAdviceOrder, PayMethod, PickupPresc } from './records'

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
export const getDiagDrugOrderNewestDrugInfo = post<{ id: string; userId: string } & Seen, DrugAdviceOrder>(base.getDiagDrugOrderNewestDrugInfo)
export const getPrescById = post<{ id: string; userId: string }, PickupPresc>(base.getPrescById)

export interface AdviceOrderQuery extends PageQuery {
  enterpriseId: string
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
export const queryDiagDrugOrderList = post<AdviceOrderQuery, PageResult<DrugAdviceOrder>>(base.queryDiagDrugOrderList)

// --- what the doctor does ---------------------------------------------------------------------------

/** A drug as it is sent: the server knows the rest. */
export type SentDrugLine = Pick<AdviceDrugLine, 'drugId' | 'drugNum'> & Partial<AdviceDrugLine>

export interface NewAdvice {
  diagnosisName: string
  doctorId: string
  enterpriseId: string
  ihospOrderSvcDiagDrugId?: string
  ihospUserPatientId?: string
  normalSvcDiagDrugId?: string
  svcFee?: number
  /** With two decimals; empty when it is 0. */
  amountSum?: string
  dtList: SentDrugLine[]
}
export const saveDiagDrugOrder = postOnce<NewAdvice, null>(base.saveDiagDrugOrder)
/** Confirms a patient's request for drugs, as the doctor changed it. */
export const modifyAndConfirmBuyDrugService = postOnce<Pick<NewAdvice, 'diagnosisName' | 'doctorId' | 'enterpriseId' | 'svcFee' | 'dtList'> & { id: string }, null>(
  base.modifyAndConfirmBuyDrugService,
)

// --- what the patient does --------------------------------------------------------------------------

export interface AdviceBooking {
  diagDrugOrderId: string
  deliveryType: DeliveryType
  payMethod: PayMethod
  /** A mail address's id, or the id of the shop that hands the drugs over. */
  addressId: string
  assignShopId?: string
}
export const saveDiagDrugOrderAddress = postOnce<AdviceBooking, { payMstId?: string }>(base.saveDiagDrugOrderAddress)
/** Books a doctor's drug package without an advice. */
export const saveDiagDrugOrderByPatient = postOnce<NewAdvice & Omit<AdviceBooking, 'diagDrugOrderId'>, { orderId: string; payMstId?: string }>(base.saveDiagDrugOrderByPatient)
/** Asks a doctor for drugs, perhaps for those of an order again; answers the chat where the doctor decides. */
export const submitBuyDrugService = postOnce<Pick<NewAdvice, 'doctorId' | 'enterpriseId' | 'ihospUserPatientId'> & Partial<Omit<NewAdvice, 'amountSum'>>, { groupId: string }>(base.submitBuyDrugService)
/** What a patient may ask a doctor for. */
export const queryPatientBuyDoctorDrugList = post<
  PageQuery & Pick<NewAdvice, 'doctorId' | 'enterpriseId' | 'ihospUserPatientId'> & { drugName: string; buyerUserId: string },
  PageResult<DoctorDrug>
>(base.queryPatientBuyDoctorDrugList)

export const applyCancelDiagDrugOrder = postOnce<{ id: string; cancelReason?: string; cancelReasonRemark?: string; cancelUserId?: string }, null>(base.applyCancelDiagDrugOrder)
export const confirmDiagDrugOrderReceive = postOnce<{ id: string; userId: string }, null>(base.confirmDiagDrugOrderReceive)
/** `addressId` is the id of the new shop. */
export const updateDiagDrugOrderWantShop = post<{ id: string; addressId: string }, null>(base.updateDiagDrugOrderWantShop)

type DrugUserFields = 'ihospUserPatientId' | 'userName' | 'idCard' | 'sex' | 'age' | 'contactPhone' | 'patientRelation' | 'tall' | 'weight' | 'patientAllergy' | 'medicalHistory' | 'medicalFamily' | 'liverFun' | 'kidneyFun' | 'attachId'
/** Saves the whole person: a field that isn't sent is empty. */
export const updateDiagDrugOrderPatient = post<{ diagDrugOrderId: string } & Pick<DrugAdviceOrder, DrugUserFields>, null>(base.updateDiagDrugOrderPatient)

/** The shops that can fill a prescription, the nearest first. */
export const queryShopListByPresc = post<{ prescId: string; keyword?: string; shopDistance?: string } & Seen & Partial<PageQuery>, PrescriptionShop[]>(base.queryShopListByPresc)
/** The same for an often-used advice. */
export const queryShopListByNormalSvcDiagDrug = post<{ id: string } & Seen, PrescriptionShop[]>(base.queryShopListByNormalSvcDiagDrug)

// --- a doctor's often-used advices ------------------------------------------------------------------

export const queryNormalSvcDiagDrugNameList = post<{ doctorId: string; enterpriseId: string } & Partial<PageQuery>, AdviceName[]>(base.queryNormalSvcDiagDrugNameList)
export const queryNormalSvcDiagDrugList = post<
  PageQuery & { doctorId: string; enterpriseId: string; diagDrugNameId?: string; showFlag?: 1; keyword?: string },
  PageResult<AdvicePlan>
>(base.queryNormalSvcDiagDrugList)
export const getNormalSvcDiagDrugById = post<{ id: string }, AdvicePlan>(base.getNormalSvcDiagDrugById)

/** Answers the id of the new name. */
export const saveNormalSvcDiagDrugName = postOnce<{ doctorId: string; enterpriseId: string; showName: string }, string>(base.saveNormalSvcDiagDrugName)
/** Its advices go with it. */
export const deleteNormalSvcDiagDrugName = post<{ id: string }, null>(base.deleteNormalSvcDiagDrugName)

export type PlanHead = Pick<AdvicePlan, 'diagDrugNameId' | 'diagnosisName' | 'svcFee' | 'hasSvcFeeFlag'> & { doctorId: string; enterpriseId: string }
/** The id of the advice that the doctor already keeps for this diagnosis under this name; nothing when there is none. */
export const judgeNormalSvcDiagDrugByName = post<PlanHead, string | null>(base.judgeNormalSvcDiagDrugByName)
/** Adds an advice without an id, and changes any other. That of `oldId` goes. */
export const saveNormalSvcDiagDrug = postOnce<PlanHead & { id?: string; oldId?: string; dtList: SentDrugLine[] }, null>(base.saveNormalSvcDiagDrug)
export const deleteNormalSvcDiagDrug = post<{ id: string }, null>(base.deleteNormalSvcDiagDrug)
export const updateNormalSvcDiagDrugShowFlag = post<Pick<AdvicePlan, 'id' | 'showFlag'>, null>(base.updateNormalSvcDiagDrugShowFlag)
export const updateNormalOrderAuditFlag = post<{ id: string; orderAuditFlag: Flag }, null>(base.updateNormalOrderAuditFlag)
