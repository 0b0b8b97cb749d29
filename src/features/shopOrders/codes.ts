import { now } from '@/common/clock'
import { cents } from '@/common/money'
import { isPickUp } from '@/common/orders'
import { rowsOf } from '@/common/records'
import { regionText } from '@/features/addresses/records'
import { isPrescribed } from '@/features/shop/records'
import {
  dealStates,
  isGivenUp,
  isPaid,
  isPayable,
  isUnpaid,
  lacksPrescription,
  refundStates,
  type CancelInfo,
  type DealState,
  type Delivery,
  type OrderRow,
  type ReserveLine,
  type ReserveOrder,
  type ReserveOrderDetail,
} from './records'

// What the codes of the shop's orders mean, for buyers and pharmacists alike.

export type Side = 'buyer' | 'pharmacist'

export const numberOf = ({ reserveOrderCode, reverseOrderCode }: Partial<ReserveOrder>) => reserveOrderCode ?? reverseOrderCode ?? ''

/** An order in a few words: a list may hold two alike. */
export const subjectOf = (order: ReserveOrder & Partial<Pick<OrderRow, 'drugName'>>) =>
  [order.drugName, order.patientName && `用药人 ${order.patientName}`, `订单号 ${numberOf(order)}`].filter(Boolean).join('　')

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

/** Its buyer can pay it in the app. */
export const paysOnline = (order: ReserveOrder) => isPayable(order) && order.payMethod !== 'OFFLINE_PAYMENT'
export function getStateImg(order: ReserveOrder) {
  const name = lacksPrescription(order) ? 'icon_mark' : dealStates[order.dealState]?.picture
  return name && `/static/imgs/online-shop/${name}@2x.png`
}

/** What whoever takes the drugs of an order is asked about. */
export const prescribedIn = (info?: CancelInfo) => rowsOf(info?.reserveDrugInfoVos).flatMap(({ otcType, drugName }) => (isPrescribed(otcType) ? [drugName] : []))

// --- money ------------------------------------------------------------------------------------------

const DAY = 86_400_000

/** Until when an order can be paid, in ms. A phone whose clock is behind never promises more than the day. */
export const payDeadline = (waitPayTime?: number) => (waitPayTime ? Math.min(waitPayTime, now().getTime()) + DAY : 0)

/** What keeps an order from being paid: its time, or that it was given up. */
export const payEnd = (order: ReserveOrder, waitPayTime?: number) => ({
  until: isUnpaid(order) ? payDeadline(waitPayTime) : 0,
  ended: isGivenUp(order) ? '订单已取消' : undefined,
})

/** The freight before its relief; nothing when there was none. */
export const usualPostage = ({ beforePostage = 0, postage = 0 }: Pick<ReserveOrder, 'beforePostage' | 'postage'>) =>
  cents(beforePostage) > cents(postage) ? beforePostage : undefined

/** What an order costs, and what of it is due, paid or paid back: nothing where it was cancelled in time. */
export const sumsOf = (order: ReserveOrder) => ({
  ...((!isGivenUp(order) || isPaid(order)) && {
    [isUnpaid(order) ? '应付款' : order.refundState === 'SUCCESS' ? '已退款' : '实付款']: order.receipts,
  }),
  总计: order.receipts,
})

/** What became of the money of an order, in short. Not every list tells how far its refund is. */
export const refundOf = (order: ReserveOrder) => (order.refundState ? (refundStates[order.refundState]?.text ?? '') : isGivenUp(order) && isPaid(order) ? '已申请退款' : '')

/** An order as its own page reads it, where its refund comes beside it. */
export const orderIn = ({ reserveOrderMst: order, refundRequest: refund }: ReserveOrderDetail): ReserveOrder => ({
  ...order,
  refundState: refund?.refundState ?? order.refundState,
})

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
