import type { Flag } from '@/common/records'

export type DeliveryState =
  'ORDER_WAIT_DEAL' | 'ORDER_WAIT_SELLER_SEND_GOODS' | 'ORDER_WAIT_BUYER_CONFIRM_GOODS' | 'ORDER_TRADE_FINISHED' | 'ORDER_TRADE_CLOSED' | 'ORDER_TRADE_CANCEL'

export interface DeliveryOrderLine {
  id: string
  drugName: string
  brand?: string
  spec: string
  batchNum?: string
  /** In package units; may have a fraction. */
  drugCnt: number
  packageUnit: string
  price: number
  /** A code for each package. */
  drugTracCodeList?: string[] | null
}

/** An order that a shop clerk brings to a patient. */
export interface DeliveryOrder {
  id: string
  state: DeliveryState
  /** The clerk who brings it; not every server says. */
  senderId?: string
  /** "EXCHANGING" while the order is handed over to another clerk. */
  exchangeStatus?: string
  orderTime: string
  patientName: string
  receName: string
  telephone: string
  address: string
  idCard?: string
  hospitalId?: string
  hospitalName?: string
  deptId?: string
  deptName?: string
  doctorName?: string
  wantSendDate?: string
  stateTime?: string
  /** The photo taken when the patient signed for the order. */
  clVerifyImage?: string
  totalAmt: number
  /** What the patient pays besides the insurance. */
  clInsuredPayAmt?: number
  noticePhones?: string
  dealInfo?: string
  remarks?: string
  /** Null when there are none. */
  orderInfoDtlList: DeliveryOrderLine[] | null
}

/** A step on an order's way from clerk to clerk. */
export interface OrderExchangeStep {
  operateTime: string
  orderExchangeDes: string
}

/** "HOSTORY" is how the servers spell it. */
export type ExchangeKind = 'EXCHANGE_IN' | 'EXCHANGE_OUT' | 'HOSTORY'

/** An order on its way from clerk to clerk. */
export interface OrderExchange {
  /** Of the order. */
  orderId: string
  orderTime: string
  patientName: string
  telephone: string
  address: string
  exchangeOutUserName?: string
  exchangeInUserName?: string
  /** An empty text counts as "0": refused. */
  isAccept?: Flag | ''
}

export interface Clerk {
  id: string
  userName: string
}
export interface ClerkShop {
  id: string
  shopName: string
}

/** A hospital, or one of its departments. */
export interface HospitalPlace {
  id: string
  name: string
}
