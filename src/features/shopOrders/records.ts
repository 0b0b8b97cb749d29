import type { InquiryHealth } from '@/common/health'
import type { Sex } from '@/common/identity'
import { asking, type StateTable } from '@/common/orders'
import { isSet, type Flag } from '@/common/records'
import type { Answering, PaidAhead, Prescribed, Retelling, Versioned } from '@/common/agreed'
import type { DeliveryType, MailAddress } from '@/features/addresses/records'
import type { CatalogDrug, Shop, ShopDrugLine } from '@/features/shop/records'

// The orders of the online shop, which its server calls reserve orders. How buyers and pharmacists read them stands in codes.ts.

/** Unpaid has two codes; the last two wait for the shop to look at them. */
export type DealState = 'WAIT_PAY' | 'WAIT_PAYMENT' | 'FINISH_PAYMENT' | 'WAIT_SHIP' | 'SHIPPED' | 'FINISH' | 'CANCELLED' | 'NEW' | 'WAIT_AUDIT' | 'AUDITED'

/** `isPayable`: its money is taken now. `isInShop`: paid, and the drugs are still there. `isSent`: they have left, or were handed over. */
export const dealStates: StateTable<
  DealState,
  'isUnpaid' | 'isPayable' | 'isInShop' | 'isSent' | 'isOver',
  { /** Where the drugs are fetched at a pharmacy. */ fetched?: string; picture?: string }
> = {
  WAIT_PAY: { text: '待支付', tone: 'due', picture: 'my_wish_unpai', isUnpaid: true, isPayable: true, isInShop: false, isSent: false, isOver: false },
  WAIT_PAYMENT: { text: '待支付', tone: 'due', isUnpaid: true, isPayable: false, isInShop: false, isSent: false, isOver: false },
  FINISH_PAYMENT: { text: '已支付', tone: 'running', isUnpaid: false, isPayable: false, isInShop: false, isSent: false, isOver: false },
  NEW: { text: '新建订单', tone: 'due', isUnpaid: false, isPayable: false, isInShop: false, isSent: false, isOver: false },
  WAIT_AUDIT: { text: '待通过', tone: 'due', isUnpaid: false, isPayable: false, isInShop: false, isSent: false, isOver: false },
  AUDITED: { text: '已通过', tone: 'running', isUnpaid: false, isPayable: false, isInShop: false, isSent: false, isOver: false },
  WAIT_SHIP: { text: '待发货', tone: 'due', fetched: '待提取', picture: 'my_wish_send1', isUnpaid: false, isPayable: false, isInShop: true, isSent: false, isOver: false },
  SHIPPED: { text: '已发货', tone: 'running', fetched: '已提货', picture: 'my_wish_transi1', isUnpaid: false, isPayable: false, isInShop: false, isSent: true, isOver: false },
  FINISH: { text: '已完成', tone: 'done', picture: 'Frame2371', isUnpaid: false, isPayable: false, isInShop: false, isSent: true, isOver: true },
  CANCELLED: { text: '已取消', tone: 'over', picture: 'cancelorder', isUnpaid: false, isPayable: false, isInShop: false, isSent: false, isOver: true },
}
const ask = asking(dealStates, 'dealState')
export const isUnpaid = ask(({ isUnpaid }) => isUnpaid)
export const isPayable = ask(({ isPayable }) => isPayable)
export const isInShop = ask(({ isInShop }) => isInShop)
export const isSent = ask(({ isSent }) => isSent)
export const isReceived = ask(({ isSent, isOver }) => isSent && isOver)
export const isGivenUp = ask(({ isSent, isOver }) => !isSent && isOver)

type PayState = 'WAIT_PAYMENT' | 'FINISH_PAYMENT'
/** In WeChat, or with the pharmacist. */
export type PayMethod = 'ONLINE_PAYMENT' | 'OFFLINE_PAYMENT'
export type RefundState = 'WAIT_AUDIT' | 'AUDITED' | 'REJECTED' | 'SUCCESS' | 'FAIL' | 'CANCELLED'

/** `isDue`: the money is still to come. What failed is paid again. */
export const refundStates: Record<RefundState, { text: string; isDue: boolean }> = {
  WAIT_AUDIT: { text: '退款待审核', isDue: true },
  AUDITED: { text: '退款中', isDue: true },
  REJECTED: { text: '退款已驳回', isDue: false },
  SUCCESS: { text: '退款成功', isDue: false },
  FAIL: { text: '退款失败', isDue: true },
  CANCELLED: { text: '', isDue: false },
}

export interface ReserveOrder extends Partial<Omit<MailAddress, 'id' | 'defaultFlag'>>, PaidAhead, Answering, Prescribed {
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

/** The money is there, or was until it went back. */
export const isPaid = ({ payState, payOrderDate }: ReserveOrder) => payState === 'FINISH_PAYMENT' || !!payOrderDate

/** The server's word on what the buyer may do. */
export const showCodes = { pay: 0, payPharmacist: 9, paid: 1, prescribed: 7, lacksPrescription: 6, refund: 4, shipped: 2 } as const

/** The shop sends it only once somebody has told who takes the drugs. Not every list says which those are. */
export const lacksPrescription = (order: ReserveOrder) => isInShop(order) && (order.showType?.code === showCodes.lacksPrescription || (!!order.otcFlag && !order.prescriptionFlag))

/** How far the partner hospital's prescription is; nothing without an inquiry. */
export function inquiryOf({ divuduInquiryStatus: status = '' }: Pick<ReserveOrder, 'divuduInquiryStatus'>) {
  const stages: Record<string, 'missing' | 'issued' | 'failed' | undefined> = { 0: 'missing', 5: 'issued', 99: 'failed' }
  return status === '' ? undefined : (stages[status] ?? 'running')
}

/** Nobody has asked the partner hospital yet: afterwards it refuses to be asked again. */
export const canInquire = (order: Pick<ReserveOrder, 'divuduInquiryStatus'>) => [undefined, 'missing'].includes(inquiryOf(order))

/** Some of its drugs have left the pharmacy, and some haven't. */
const isPartlySent = ({ dtlList = [] }: ReserveOrder) => dtlList.some(({ logisticsType }) => logisticsType) && dtlList.some(({ logisticsType }) => !logisticsType)

/** Paid ahead, and still to be sold, whatever else is lacking. */
export const isUnsold = (order: ReserveOrder) => isInShop(order) && isSet(order.unsoldFlag)

/**
 * What an order waits for: its buyer's money, or the money's way back; who takes a prescription drug; the partner hospital, or the
 * pharmacist after the hospital has refused; the pharmacist's sale of what was paid ahead; the pharmacy, which has all it needs; or
 * the buyer's receipt.
 */
export type Awaited = 'payment' | 'refund' | 'user' | 'hospital' | 'verdict' | 'sale' | 'pharmacy' | 'receipt'

/** The one place that says what an order waits for; nothing once it is over. With `inquiry` on, the partner hospital prescribes. */
export function waitsFor(order: ReserveOrder, inquiry?: boolean): Awaited | undefined {
  if (isUnpaid(order)) return 'payment'
  if (isGivenUp(order)) return order.refundState && refundStates[order.refundState]?.isDue ? 'refund' : undefined
  if (isReceived(order)) return undefined
  if (isSent(order)) return isPartlySent(order) ? 'pharmacy' : 'receipt'
  if (!isInShop(order)) return undefined
  if (!lacksPrescription(order)) return isUnsold(order) ? 'sale' : 'pharmacy'
  if (!inquiry || canInquire(order)) return 'user'
  return inquiryOf(order) === 'failed' ? 'verdict' : 'hospital'
}

const refundReasons = ['价格没有优势', '发货缓慢,等待时间过长', '药品不全', '买错了', '暂时不需要', '其他'].map((text, code) => ({ code: String(code), text }))
const SLOW = '1'
/** The reason that wants the buyer's own words. */
export const OTHER_REASON = '5'
/** Why an order is given up. An unpaid one can't be late. */
export const reasonsFor = (order: Pick<ReserveOrder, 'dealState'>) => refundReasons.filter(({ code }) => code !== SLOW || !isUnpaid(order))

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
export interface DivuduInquiry extends InquiryHealth, Retelling {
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
