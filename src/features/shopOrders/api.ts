import { actsOn, get, post } from '@/common/api'
import * as base from '@/common/endpoints/base'
import type { HealthRead } from '@/common/health'
import type { MallPage, MallQuery } from '@/common/records'
import type { Rewriting } from '@/common/agreed'
import type { MailAddress } from '@/features/addresses/records'
import type { ShopDrugLine } from '@/features/shop/records'
import type { CancelInfo, Diagnosis, DivuduInquiry, OrderPrescription, OrderRow, Refund, ReserveLine, ReserveOrder, ReserveOrderDetail, RouteNode } from './records'

const { postOnce, putOnce, postChange } = actsOn('shopOrders')

// --- reading ----------------------------------------------------------------------------------------

/** The buyer's own orders; an empty state asks for all. */
export const queryOrderListOfUser = get<MallQuery & { dealState: string }, MallPage<OrderRow>>(base.queryOrderListOfUser, 'userId')
/** The orders of the pharmacist's customers. */
export const orderManagement = get<MallQuery & { dealState: string }, MallPage<OrderRow>>(base.orderManagement)
/** By the order's id, or by that of the wish which it answers. */
export const orderDetailInfo = get<{ reserveId?: string; reqId?: string }, ReserveOrderDetail>(base.orderDetailInfo)
export const orderDetailDrugList = get<{ orderId: string }, ReserveLine[]>(base.orderDetailDrugList)
export const queryCancelOrderInfo = get<{ orderId: string }, CancelInfo>(base.queryCancelOrderInfo)
export const refundDetail = get<{ orderId: string }, Refund>(base.refundDetail)

/** The latest news of a parcel. */
export const searchOrderLogistics = post<{ mailNumber: string }, { remark?: string }>(base.searchOrderLogistics)
/** A parcel's way, the first step first. Of the online shop it takes the end of the receiver's number. */
export const routeQueryOrder = post<{ mailNumber: string; phoneStr?: string }, RouteNode[]>(base.routeQueryOrder)

// --- buying -----------------------------------------------------------------------------------------

export interface FreightQuery {
  /** The province's code, or its name. */
  province: string
  /** What the drugs cost, with two decimals. */
  payable: string
  dtlReqList: { dimDrugId: string; subTotal: number }[]
}
/** Amounts in yuan: the freight, what is left of it, and the relief. */
export const getFreight = post<FreightQuery, { freight: number; finalFreight: number; derate: number }>(base.getFreight)

type Receiver = Pick<
  MailAddress,
  'addressDetail' | 'areaCode' | 'areaInitCode' | 'areaName' | 'cityCode' | 'cityName' | 'provinceCode' | 'provinceName' | 'receiveUserName' | 'receivePhone'
>
/** Sums of money travel as text, to the fen. */
export type SentLine = Pick<ShopDrugLine, 'dimDrugId' | 'drugFactory' | 'drugName' | 'drugNum' | 'drugPackage' | 'shopId' | 'spec'> & {
  markedPrice: string | number
  sellPrice: string | number
}

export interface NewOrder extends Receiver, Rewriting {
  dataEntrance: 'PATIENT_BUY'
  sourceFrom: 'APP'
  deliveryType: 'DELIVERY_MAIL'
  payMethod: 'ONLINE_PAYMENT'
  cloudUserId: string
  userName: string
  addressId: string
  contactPhone: string
  payable: string
  postage: string
  deratePostage: string
  beforePostage: string
  dtlList: SentLine[]
}
export const payOrderOfBuyNow = postOnce<NewOrder, Pick<ReserveOrder, 'id' | 'reverseOrderCode'>>(base.payOrderOfBuyNow)
export const confirmReceipt = putOnce<{ id: string }, null>(base.confirmReceipt)
/** Cancels an unpaid order, and asks for the money of a paid one. */
export const applyForRefund = putOnce<{ reserveOrderId: string; reason: string; refundMode: '0'; explain: string }, null>(base.applyForRefund)

// --- prescription drugs -----------------------------------------------------------------------------

export const orderPrescription = get<{ orderId: string }, OrderPrescription | null>(`${base.orderPrescription}/:orderId`)
/** What the user last told about a person who takes drugs. */
export const prescriptionHistory = get<object, Partial<OrderPrescription> | null>(`${base.prescriptionHistory}/:userId`, 'userId')
/** Refuses a number that no identity card has. */
export const validateIdCard = get<{ idCard: string }, null>(`${base.validateIdCard}/:idCard`)
/** Each picture stands there under three names. */
export const makeUpOrderPrescription = postChange<
  Rewriting &
    HealthRead &
    Omit<OrderPrescription, 'cloudImgAttachmentVOList' | 'version'> & { cloudImgAttachmentROList: Record<'realFilePath' | 'relativeUri' | 'originFileUrl', string>[] },
  null
>(base.makeUpOrderPrescription)

/** What the person may suffer from, as the partner hospital has it. */
export const queryDivuduDiagnoseList = post<{ birthday: string; idcard: string; reserveOrderMstId: string }, Diagnosis[]>(base.queryDivuduDiagnoseList)
/** Asks the partner hospital for a prescription; answers the page where its doctor writes. */
export const applyDivuduInquiry = postOnce<DivuduInquiry, { divuduImUrl?: string }>(base.applyDivuduInquiry)
export const getDivuduInquiryPresc = post<{ reserveOrderMstId: string }, { imgPrescUrl?: string } | null>(base.getDivuduInquiryPresc)
