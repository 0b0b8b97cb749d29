import type { InquiryHealth } from '@/common/health'
import type { Sex } from '@/common/identity'
import type { Flag } from '@/common/records'
import type { Versioned } from '@/common/agreed'
import type { DeliveryType, MailAddress } from '@/features/addresses/records'
import type { CatalogDrug, Shop, ShopDrugLine } from '@/features/shop/records'

// The orders of the online shop, which its server calls reserve orders. What their codes mean stands in codes.ts.

/** Unpaid has two codes; the last two wait for the shop to look at them. */
export type DealState = 'WAIT_PAY' | 'WAIT_PAYMENT' | 'FINISH_PAYMENT' | 'WAIT_SHIP' | 'SHIPPED' | 'FINISH' | 'CANCELLED' | 'NEW' | 'WAIT_AUDIT' | 'AUDITED'
type PayState = 'WAIT_PAYMENT' | 'FINISH_PAYMENT'
/** In WeChat, or with the pharmacist. */
export type PayMethod = 'ONLINE_PAYMENT' | 'OFFLINE_PAYMENT'
export type RefundState = 'WAIT_AUDIT' | 'AUDITED' | 'REJECTED' | 'SUCCESS' | 'FAIL' | 'CANCELLED'

export interface ReserveOrder extends Partial<Omit<MailAddress, 'id' | 'defaultFlag'>> {
  id: string
  /** The order's number; which of the two names it has depends on the request. See `numberOf`. */
  reserveOrderCode?: string
  reverseOrderCode?: string
  dealState: DealState
  payState?: PayState
  payMethod?: PayMethod
  /** What the buyer may do now; see `stepsOf`. */
  showType?: { code: number }
  refundState?: RefundState
  /** From when the time to pay runs, in ms. */
  waitPayTime?: number

  /** Amounts in yuan: to pay or paid, the drugs, the freight, and the freight before any relief. */
  receipts: number
  drugTotalAmt?: number
  postage?: number | string
  beforePostage?: number
  deratePostage?: number

  createDate?: string
  payOrderDate?: string
  deliveryType?: DeliveryType
  contactPhone?: string
  addressId?: string
  /** The pharmacy that hands it over. */
  shopId?: string
  shop?: Shop
  courierNumber?: string
  remarks?: string
  userName?: string

  /** It holds a prescription drug; what that needs is complete. */
  otcFlag?: boolean
  prescriptionFlag?: boolean
  /** How far the partner hospital's inquiry is; see `inquiryOf`. */
  divuduInquiryStatus?: string
  divuduImUrl?: string

  /** Of an order that a pharmacist prepared: who that was, "1" once the buyer has confirmed it, its payment record, a word of the pharmacist. */
  dealUserId?: string
  dealUserName?: string
  userConfirmFlag?: Flag
  payOrderId?: string
  responseDesc?: string
  fileList?: { id: string; originFileUrl?: string }[]
  dtlList?: ReserveLine[]
}

/** A drug of an order, and the parcel that holds it. */
export interface ReserveLine extends Omit<ShopDrugLine, 'shopName'> {
  id: string
  shop?: Pick<Shop, 'id' | 'shopName'>
  /** Sent by courier, or brought or handed over by a pharmacy; nothing until it has left. */
  logisticsType?: '1' | '0'
  courierNumber?: string
  shopShipAddress?: string
  logisticsTime?: string
  /** The parcel's latest news. */
  remark?: string
}

/** A row of a list, with one of its drugs. */
export type OrderRow = ReserveOrder & Pick<CatalogDrug, 'drugName' | 'drugFactory' | 'drugImgUrl' | 'spec' | 'otcType' | 'price'> & { drugNum: number }

export interface ReserveOrderDetail {
  reserveOrderMst: ReserveOrder
  reserveOrderHistory?: { reserveOrderId: string }
  refundRequest?: RefundRequest
  waitPayTime?: number
  /** The pharmacy that sells it. */
  DimOrgSaleShop?: Shop
}

/** What a cancellation shows before it is sent. */
export interface CancelInfo {
  reserveOrderMst: ReserveOrder
  reserveDrugInfoVos: ReserveLine[]
}

export interface RefundRequest {
  reserveOrderCode: string
  refundState: RefundState
  reason: string
  /** The buyer's own words. */
  explain?: string
  /** Those of the shop that refused. */
  rejectReason?: string
  refundAmount: number
  refundSuccessTime?: string
}

export interface Refund {
  refundRequest: RefundRequest
  estimateTime: string
  refundRequestHistories: { refundRequestState: RefundState; createTime: string }[]
}

/** A step of a parcel's way, the first ones first. */
export interface RouteNode {
  acceptAddress: string
  remark: string
  acceptTime: string
}

/** A parcel as the page of its way takes it. */
export interface Delivery {
  mailNumber?: string
  logisticsType?: '1' | '0'
  time: string
  address: string
  deliveryType?: DeliveryType
  phoneNumber?: string
}

// --- prescription drugs -----------------------------------------------------------------------------

/** Who takes the drugs of an order, and why. */
export interface OrderPrescription extends Versioned {
  reserveOrderId: string
  username: string
  idCard: string
  contactPhone: string
  diagnosis: string
  cloudImgAttachmentVOList?: { originFileUrl: string }[]
}

export interface Diagnosis {
  icdcode: string
  diseaseName: string
}

/** What the partner hospital wants to know before it prescribes. */
export interface DivuduInquiry extends InquiryHealth {
  outOrderId: string
  name: string
  idcard: string
  phoneNo: string
  sex: Sex
  /** In kg; asked of children alone. */
  weight?: string
  diseaseInfos: { diseaseId: string; diseaseName: string }[]
  patientId: string
  userId: string
  companyId: string
  companyName: string
  doctorId?: string
  doctorName?: string
  drugType: string | number
}
