import type { Offered, Versioned } from '@/common/agreed'
import { asking, type StateTable } from '@/common/orders'
import type { Flag } from '@/common/records'

export type DeliveryState =
  'ORDER_WAIT_DEAL' | 'ORDER_WAIT_SELLER_SEND_GOODS' | 'ORDER_WAIT_BUYER_CONFIRM_GOODS' | 'ORDER_TRADE_FINISHED' | 'ORDER_TRADE_CLOSED' | 'ORDER_TRADE_CANCEL'

/** `isReady`: its clerk packs it, or has done so. `isTaken`: the patient has the drugs. */
export const deliveryStates: StateTable<DeliveryState, 'isReady' | 'isSent' | 'isTaken' | 'isOver'> = {
  ORDER_WAIT_DEAL: { text: '待处理', tone: 'due', isReady: false, isSent: false, isTaken: false, isOver: false },
  ORDER_WAIT_SELLER_SEND_GOODS: { text: '待发货', tone: 'due', isReady: true, isSent: false, isTaken: false, isOver: false },
  ORDER_WAIT_BUYER_CONFIRM_GOODS: { text: '待收货', tone: 'running', isReady: true, isSent: true, isTaken: false, isOver: false },
  ORDER_TRADE_FINISHED: { text: '已完成', tone: 'done', isReady: true, isSent: true, isTaken: true, isOver: true },
  ORDER_TRADE_CLOSED: { text: '已关闭', tone: 'over', isReady: true, isSent: true, isTaken: false, isOver: true },
  ORDER_TRADE_CANCEL: { text: '已取消', tone: 'over', isReady: false, isSent: false, isTaken: false, isOver: true },
}
const ask = asking(deliveryStates, 'state')
export const isPacked = ask(({ isReady, isSent, isOver }) => isReady && !isSent && !isOver)
export const isOnTheWay = ask(({ isSent, isOver }) => isSent && !isOver)
export const isOpen = ask(({ isOver }) => !isOver)
export const isTaken = ask(({ isTaken }) => isTaken)
/** Nobody has taken the drugs, or ever will. */
export const isGivenUp = ask(({ isTaken, isOver }) => !isTaken && isOver)

export interface DeliveryOrderLine extends Versioned {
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
export interface DeliveryOrder extends Offered {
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

/** Somebody else is asked to take it, and hasn't answered yet. */
const isOffered = ({ exchangeStatus }: Pick<DeliveryOrder, 'exchangeStatus'>) => exchangeStatus === 'EXCHANGING'

/** What a delivery waits for: its drugs; a colleague's answer, before which it moves for nobody; its clerk; the patient's signature. Nothing once it is over. */
export function waitsFor(order: Pick<DeliveryOrder, 'state' | 'exchangeStatus'>) {
  if (!isOpen(order)) return undefined
  if (isOffered(order)) return 'colleague'
  if (isOnTheWay(order)) return 'patient'
  return isPacked(order) ? 'clerk' : 'drugs'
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
