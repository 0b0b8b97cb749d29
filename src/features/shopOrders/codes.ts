import { now } from '@/common/clock'
import { cents } from '@/common/money'
import { isPickUp } from '@/common/orders'
import { regionText } from '@/features/addresses/records'
import type { DealState, Delivery, RefundState, ReserveLine, ReserveOrder, ReserveOrderDetail } from './records'

// What the codes of the shop's orders mean, for buyers and pharmacists alike.

export type Side = 'buyer' | 'pharmacist'

export const numberOf = ({ reserveOrderCode, reverseOrderCode }: Partial<ReserveOrder>) => reserveOrderCode ?? reverseOrderCode ?? ''

export const payMethodTexts: Record<string, string> = { ONLINE_PAYMENT: '微信支付', OFFLINE_PAYMENT: '线下支付' }

/** The tabs of the lists, in their order. */
export const orderTabs: { label: string; dealState: DealState | '' }[] = [
  { label: '全部', dealState: '' },
  { label: '待支付', dealState: 'WAIT_PAY' },
  { label: '待发货', dealState: 'WAIT_SHIP' },
  { label: '待收货', dealState: 'SHIPPED' },
  { label: '已完成', dealState: 'FINISH' },
  { label: '退款', dealState: 'CANCELLED' },
]

export const isUnpaid = ({ dealState }: Pick<ReserveOrder, 'dealState'>) => dealState === 'WAIT_PAY' || dealState === 'WAIT_PAYMENT'
/** Its buyer can pay it in the app. */
export const paysOnline = ({ dealState, payMethod }: ReserveOrder) => dealState === 'WAIT_PAY' && payMethod !== 'OFFLINE_PAYMENT'
/** The shop sends it only once somebody has told who takes the drugs. */
export const lacksPrescription = ({ dealState, otcFlag, prescriptionFlag }: ReserveOrder) => dealState === 'WAIT_SHIP' && !!otcFlag && !prescriptionFlag

const pictures: Partial<Record<DealState, string>> = {
  WAIT_PAY: 'my_wish_unpai',
  WAIT_SHIP: 'my_wish_send1',
  SHIPPED: 'my_wish_transi1',
  FINISH: 'Frame2371',
  CANCELLED: 'cancelorder',
}
export function getStateImg(order: ReserveOrder) {
  const name = lacksPrescription(order) ? 'icon_mark' : pictures[order.dealState]
  return name && `/static/imgs/online-shop/${name}@2x.png`
}

/** The server's word on what the buyer may do. */
export const showCodes = { pay: 0, payPharmacist: 9, paid: 1, prescribed: 7, lacksPrescription: 6, refund: 4, shipped: 2 } as const

/** How far the partner hospital's prescription is; nothing without an inquiry. */
export function inquiryOf({ divuduInquiryStatus: status = '' }: Pick<ReserveOrder, 'divuduInquiryStatus'>) {
  const stages: Record<string, 'missing' | 'issued' | 'failed' | undefined> = { 0: 'missing', 5: 'issued', 99: 'failed' }
  return status === '' ? undefined : (stages[status] ?? 'running')
}

/** Nobody has asked the partner hospital yet: afterwards it refuses to be asked again. */
export const canInquire = (order: Pick<ReserveOrder, 'divuduInquiryStatus'>) => [undefined, 'missing'].includes(inquiryOf(order))

/** It waits for its buyer to say who takes the drugs; with `inquiry` on, to the partner hospital, which may already be at it. */
export const lacksUser = (order: ReserveOrder, inquiry?: boolean) => lacksPrescription(order) && (!inquiry || canInquire(order))

// --- money ------------------------------------------------------------------------------------------

const DAY = 86_400_000

/** Until when an order can be paid, in ms. A phone whose clock is behind never promises more than the day. */
export const payDeadline = (waitPayTime?: number) => (waitPayTime ? Math.min(waitPayTime, now().getTime()) + DAY : 0)

/** What keeps an order from being paid: its time, or that it was given up. */
export const payEnd = (order: ReserveOrder, waitPayTime?: number) => ({
  until: isUnpaid(order) ? payDeadline(waitPayTime) : 0,
  ended: order.dealState === 'CANCELLED' ? '订单已取消' : undefined,
})

/** The freight before its relief; nothing when there was none. */
export const usualPostage = ({ beforePostage = 0, postage = 0 }: Pick<ReserveOrder, 'beforePostage' | 'postage'>) =>
  cents(beforePostage) > cents(postage) ? beforePostage : undefined

/** What an order costs, and what of it is due, paid or paid back: nothing where it was cancelled in time. */
export const sumsOf = ({ dealState, receipts, payState, payOrderDate, refundState }: ReserveOrder) => ({
  ...((dealState !== 'CANCELLED' || payState === 'FINISH_PAYMENT' || payOrderDate) && {
    [isUnpaid({ dealState }) ? '应付款' : refundState === 'SUCCESS' ? '已退款' : '实付款']: receipts,
  }),
  总计: receipts,
})

const refundTexts: Record<RefundState, string> = {
  WAIT_AUDIT: '退款待审核',
  AUDITED: '退款中',
  REJECTED: '退款已驳回',
  SUCCESS: '退款成功',
  FAIL: '退款失败',
  CANCELLED: '',
}
/** What became of the money of an order, in short. Not every list tells how far its refund is. */
export const refundOf = ({ refundState, dealState, payState }: Pick<ReserveOrder, 'refundState' | 'dealState' | 'payState'>) =>
  refundState ? refundTexts[refundState] : dealState === 'CANCELLED' && payState === 'FINISH_PAYMENT' ? '已申请退款' : ''

/** An order as its own page reads it, where its refund comes beside it. */
export const orderIn = ({ reserveOrderMst: order, refundRequest: refund }: ReserveOrderDetail): ReserveOrder => ({
  ...order,
  refundState: refund?.refundState ?? order.refundState,
})

const refundReasons = ['价格没有优势', '发货缓慢,等待时间过长', '药品不全', '买错了', '暂时不需要', '其他'].map((text, code) => ({ code: String(code), text }))
const SLOW = '1'
/** The reason that wants the buyer's own words. */
export const OTHER_REASON = '5'
/** Why an order is given up. An unpaid one can't be late. */
export const reasonsFor = (order: Pick<ReserveOrder, 'dealState'>) => refundReasons.filter(({ code }) => code !== SLOW || !isUnpaid(order))

// --- parcels ----------------------------------------------------------------------------------------

/** The drugs that travel together; those that haven't left come first. */
export function parcelsOf(lines: ReserveLine[]): ReserveLine[][] {
  const parcels = new Map<string, ReserveLine[]>([['', []]])
  for (const line of lines) {
    const key = (line.logisticsType && (line.logisticsType === '1' ? line.courierNumber : line.shopShipAddress)) || ''
    parcels.set(key, [...(parcels.get(key) ?? []), line])
  }
  return [...parcels.values()].filter(({ length }) => length)
}

export function parcelTitle([{ logisticsType, courierNumber, remark }]: ReserveLine[], order: ReserveOrder) {
  if (remark) return remark
  if (logisticsType === '0') return isPickUp(order) ? '已提货' : '门店配送'
  return logisticsType ? `顺丰快递${courierNumber ?? ''}` : isPickUp(order) ? '待提取' : '未发货'
}

/** What the page of a parcel's way needs; nothing while there is no way to show. */
export function deliveryOf([line]: ReserveLine[], order: ReserveOrder): Delivery | undefined {
  const { courierNumber, shopShipAddress, logisticsType, logisticsTime = '' } = line
  if (!courierNumber && !shopShipAddress) return undefined
  const { deliveryType, receivePhone, addressDetail = '' } = order
  const address = deliveryType === 'SELF_RAISE' ? `${regionText(order)}${addressDetail}` : (shopShipAddress ?? '')
  return { mailNumber: courierNumber, logisticsType, time: logisticsTime, address, deliveryType, phoneNumber: receivePhone }
}
