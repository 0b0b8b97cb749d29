import type { Versioned } from '@/common/agreed'
import type { Sex } from '@/common/identity'
import type { Flag } from '@/common/records'
import type { DeliveryType } from '@/features/addresses/records'
import type { AdviceDrugLine } from '@/features/advice/records'
import type { UserPatient } from '@/features/persons/records'
import type { PrescriptionShop, Shop } from '@/features/shop/records'

// A doctor's drug advice, which the patient books, pays and receives.

/** Issued, booked, on its way, received, and closed. */
export type AdviceOrderStatus = 'DIAG_DRUG_ORDER_SUBMIT' | 'DIAG_DRUG_ORDER_PAID' | 'DIAG_DRUG_ORDER_PROCESSING' | 'DIAG_DRUG_ORDER_FINISH' | 'DIAG_DRUG_ORDER_CLOSE'

/** In WeChat, or at the shop. */
export const payMethods = { online: 2, atShop: 3 } as const
export type PayMethod = (typeof payMethods)[keyof typeof payMethods]

/** A parcel of a courier, or one that a shop brings by itself. */
export interface ExpressParcel {
  /** A value of the dictionary of couriers, or "SHOP_DELIVERY". */
  expressCompanyCode: string
  expressNumber: string
  /** How far it is: "1" to "6". */
  orderStatus: string
  shopResp?: Pick<Shop, 'shopName' | 'telephone'>
}

/** The person who takes the drugs. */
type DrugUser = Partial<
  Pick<
    UserPatient,
    'userName' | 'idCard' | 'contactPhone' | 'patientRelation' | 'tall' | 'weight' | 'patientAllergy' | 'medicalHistory' | 'medicalFamily' | 'liverFun' | 'kidneyFun' | 'attachId'
  >
> & { sex?: Sex; age?: string }

export interface DrugAdviceOrder extends DrugUser, Versioned {
  id: string
  orderStatus: AdviceOrderStatus
  createDate: string
  buyerUserId: string
  /** The doctor's user id, and the id in the internet hospital. */
  doctorId: string
  ihospDoctorId?: string
  doctorName?: string
  /** For whom the doctor advised it; empty when a patient booked a drug package. */
  ihospUserPatientId?: string
  /** The advice of a consultation that it stems from. */
  ihospOrderSvcDiagDrugId?: string
  /** The often-used advice whose drugs it took. */
  normalSvcDiagDrugId?: string
  diagnosisName: string
  /** 1 while the patient can still book it. */
  orderDrugFlag: Flag

  dtList: AdviceDrugLine[]
  /** Amounts in yuan: the drugs, the service, the freight, all together, and what was paid. */
  amountSum: number
  svcFee: number
  hasSvcFeeFlag?: Flag
  expressAmount?: number
  orderMoney: number
  realPayMoney?: number
  drawbackMoney?: number

  deliveryType?: DeliveryType
  /** A mail address's id, or the id of the shop that hands it over. */
  addressId?: string
  receiveUserName?: string
  receivePhone?: string
  provinceName?: string
  cityName?: string
  areaName?: string
  addressDetail?: string
  /** The shop that sends a mail order. */
  assignShopId?: string
  wantShopBeanResp?: PrescriptionShop
  prescId?: string
  expressList?: ExpressParcel[]
  autoReceiveDate?: string
  /** Until when it is to be fetched, where it is paid at the shop. */
  orderPickExpTime?: string

  payMethod?: PayMethod
  payStatus?: 'WAIT_PAY' | 'PAY_SUCCESS'
  payChannel?: string
  payDate?: string
  orderPayId?: string
  /** Until when it is to be booked and paid. */
  orderPayExpTime?: string

  cancelReason?: string
  cancelReasonRemark?: string
  cancelUserId?: string
  /** The patient's request for the money: with the platform, or refused. */
  applyCanncelStatus?: 'INIT' | 'FAIL'
  rejectReason?: string
  drawbackStatus?: 'DRAWBACK_INIT' | 'DRAWBACK_FINISH'
}

/** With what a patient fetches the drugs at a shop. */
export interface PickupPresc {
  /** The code is valid; a shop took it; the drugs were sold; it was cancelled. */
  prescStatus: 'INIT' | 'EXTRACT' | 'SELLED' | 'CANCEL'
  prescExtractCode: string
  extractTime?: string
}
