import { asking, notSold, type StateTable } from '@/common/orders'
import type { WishDrugLine } from '@/features/shop/records'
import type { PayMethod, ReserveOrder } from '@/features/shopOrders/records'

// What customers wish for when the shop doesn't have it, and what their pharmacists make of it.

/** Who looks at wishes: the customer who wished, or the pharmacist who answers. */
export type WishSide = 'customer' | 'pharmacist'

/** Not answered yet; answered with an order that is to be paid; paid but not sold yet; done; given up. */
export type WishState = 'NORMAL' | 'WAIT_PAY' | 'WAIT_CONFIRM' | 'FINISH' | 'CANCELLED'
/** `isAnswered`: the pharmacist has answered. `isSettled`: no money is asked for, any more or ever. */
export const wishStates: StateTable<WishState, 'isAnswered' | 'isSettled' | 'isOver'> = {
  NORMAL: { text: '未响应', tone: 'due', isAnswered: false, isSettled: false, isOver: false },
  WAIT_PAY: { text: '待支付', tone: 'due', isAnswered: true, isSettled: false, isOver: false },
  WAIT_CONFIRM: { ...notSold, isAnswered: true, isSettled: true, isOver: false },
  FINISH: { text: '已响应', tone: 'done', isAnswered: true, isSettled: true, isOver: true },
  CANCELLED: { text: '已取消', tone: 'over', isAnswered: false, isSettled: true, isOver: true },
}
const ask = asking(wishStates, 'dealState')
/** Waits for a pharmacist's answer. */
export const isNew = ask(({ isAnswered, isOver }) => !isAnswered && !isOver)
/** Its answer waits for the customer's money. */
export const isUnpaid = ask(({ isAnswered, isSettled }) => isAnswered && !isSettled)
/** Paid for, and not sold yet. */
export const isUnsold = ask(({ isSettled, isOver }) => isSettled && !isOver)

/** The first two answer with an order, to be sold now or later; all others of the dictionary with words alone. */
export type ResponseState = 'COMMON_SALE' | 'DELAY_SALE' | (string & {})
export const isSale = (state?: ResponseState) => state === 'COMMON_SALE' || state === 'DELAY_SALE'

export interface WishOrder {
  id: string
  reqOrderCode: string
  submitDate: string
  contactPhone: string
  reqDesc?: string
  cloudUserId: string
  userName?: string
  mobilePhone?: string
  receiveUserName?: string
  /** By the customer, or by a pharmacist for the customer. */
  sourceFrom: 'APP' | 'AGENT_ORDER'
  dataEntrance: 'NORMAL' | 'REPEAT_BUY' | 'AGENT_NORMAL'
  dealState: WishState
  /** Why it was given up. */
  dealStateDesc?: string
  /** The pharmacist who looks after it. */
  dealUserId?: string
  dealUserName?: string
  responseState?: ResponseState
  responseDate?: string
  responseDesc?: string
  remarks?: string
  areaInitCode?: string
  dtlList?: WishDrugLine[]
  fileList?: { id: string; originFileUrl: string }[]
  /** The order that answers it; an empty text while there is none. */
  reserveOrderMstResp: ReserveOrder | ''
}

export const orderOf = ({ reserveOrderMstResp: order }: WishOrder) => (order && order.id ? order : undefined)

/** Why a pharmacist can't answer a wish any more: somebody was quicker, or the customer took it back. */
export function objectionToAnswer(
  { dealState, responseDate, dealUserId, dealUserName }: Pick<WishOrder, 'dealState' | 'responseDate' | 'dealUserId' | 'dealUserName'>,
  pharmacistId: string,
) {
  if (isNew({ dealState })) return ''
  if (!responseDate) return '用户已取消该愿望单'
  return dealUserId === pharmacistId ? '该愿望单已响应' : `该愿望单已由${dealUserName}响应`
}

/** The tabs of the lists, in their order. Answered ones stay under the last, whatever became of them. */
export const wishTabs: { label: string; dealState: WishState }[] = [
  { label: '未响应', dealState: 'NORMAL' },
  { label: '已响应', dealState: 'FINISH' },
]

/** A customer for whom a pharmacist may order. */
export interface Customer {
  id: string
  cloudUserId: string
  userName?: string
  mobilePhone: string
  /** The pharmacist who looks after the customer. */
  doctorUserName?: string
}

export const payMethods: { value: PayMethod; label: string }[] = [
  { value: 'ONLINE_PAYMENT', label: '线上支付' },
  { value: 'OFFLINE_PAYMENT', label: '线下支付' },
]

declare module '@/platform/chat/records' {
  interface MessageContents {
    /** The pharmacist's answer to a wish: the reservation order, or the wish order that it will come from. */
    DRUG_SEARCH_ONLINE_RESERVE: { drugName?: string; reserveId?: string; requireId?: string }
  }
}
