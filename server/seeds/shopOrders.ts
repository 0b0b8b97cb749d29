/*
 * Places five orders and registers two wishes for one customer by calling the engines and then
 * changing the results. Each order is created as a new one, then dated back and given its later
 * state; parcels and the refund are added after that. The pharmacist answers one wish with an
 * offer, and the other stays open.
 */
import { timeStamp } from '@/common/dates'
import type { ReserveLine } from '@/features/shopOrders/records'
import { addressesOf } from '../engines/addresses'
import { endPayment } from '../engines/payments'
import { freightFor, goodsOf, lineOf, place, type StoredOrder } from '../engines/shopOrders'
import { answerWith, prepare, register } from '../engines/wishes'
import { drugs } from '../tables/drugs'
import { personOf } from '../tables/people'
import './addresses'
import './people'

// What the first visitors of the shop have ordered and wished for.

const [customer, pharmacist] = ['1001', '2101'].map(id => personOf(id)!)
const hoursAgo = (hours: number) => Date.now() - hours * 3_600_000
/**
 * Places count from 1 here, so drugAt(1) is drugs[0].
 */
const drugAt = (place: number) => drugs[place - 1]

const [home] = addressesOf(customer)
/**
 * id and defaultFlag are taken out so that spreading receiver doesn't carry them into an order or
 * an offer.
 */
const { id: addressId, defaultFlag, ...receiver } = home

type Wanted = [place: number, count: number]

/**
 * Places an order and then overwrites its fields, with state last so that it wins over the dates
 * set here. The payment is ended only when state has a dealState; the order without one is left
 * waiting to be paid. wanted holds pairs: [15, 2] is two of drugs[14].
 */
export function ordered(hours: number, wanted: Wanted[], state: Partial<StoredOrder> = {}) {
  const lines = wanted.map(([place, count]) => lineOf(drugAt(place), count))
  const order = place({
    ...receiver,
    cloudUserId: customer.id,
    contactPhone: receiver.receivePhone,
    addressId,
    payMethod: 'ONLINE_PAYMENT',
    deliveryType: 'DELIVERY_MAIL',
    lines,
    freight: freightFor(receiver.provinceName, goodsOf(lines)),
  })
  if (state.dealState) endPayment(order.payOrderId)
  return Object.assign(order, { createDate: timeStamp(hoursAgo(hours)), waitPayTime: hoursAgo(hours) }, state)
}

export const paid = (hours: number): Partial<StoredOrder> => ({ payState: 'FINISH_PAYMENT', payOrderDate: timeStamp(hoursAgo(hours)) })
const sent = ({ dtlList }: StoredOrder, hours: number, parcel: Partial<ReserveLine>) =>
  dtlList.forEach(line => Object.assign(line, { logisticsTime: timeStamp(hoursAgo(hours)), ...parcel }))

const returned = ordered(400, [[36, 1]], { ...paid(399), dealState: 'CANCELLED', closedFor: '买错了' })
const state = (refundRequestState: 'WAIT_AUDIT' | 'AUDITED' | 'SUCCESS', hours: number) => ({ refundRequestState, createTime: timeStamp(hoursAgo(hours)) })
// The whole receipts are refunded. The histories run from the newest to the oldest: asked 396
// hours ago, audited at 380 and paid back at 360.
returned.refund = {
  refundRequest: {
    reserveOrderCode: returned.reserveOrderCode,
    refundState: 'SUCCESS',
    reason: '3',
    refundAmount: returned.receipts,
    refundSuccessTime: timeStamp(hoursAgo(360)).replace(' ', 'T'),
  },
  estimateTime: timeStamp(hoursAgo(350)).slice(0, 10),
  refundRequestHistories: [state('SUCCESS', 360), state('AUDITED', 380), state('WAIT_AUDIT', 396)],
}
sent(ordered(300, [[37, 1]], { ...paid(299), dealState: 'FINISH' }), 290, { logisticsType: '0', shopShipAddress: '澄江市人民路128号' })
sent(
  ordered(
    50,
    [
      [15, 2],
      [16, 1],
    ],
    { ...paid(49), dealState: 'SHIPPED' },
  ),
  30,
  { logisticsType: '1', courierNumber: 'SF1029384756' },
)
ordered(20, [[1, 2]], { ...paid(20), dealState: 'WAIT_SHIP' })
ordered(2, [[31, 1]])

const strips = Object.assign(register(customer, { contactPhone: customer.mobilePhone, reqDesc: '想找一款进口的血糖试纸，50片装', wanted: [] }), {
  id: 'w1',
  submitDate: timeStamp(hoursAgo(20)),
})
const sale = { responseState: 'COMMON_SALE', responseDesc: '已为您调货，确认后即可发货' }
/**
 * strips already has its fixed id when the offer is prepared from it. answerWith then needs this
 * offer, together with the same sale.
 */
const offer = prepare(pharmacist, strips, sale, {
  ...receiver,
  deliveryType: 'DELIVERY_MAIL',
  payMethod: 'ONLINE_PAYMENT',
  postage: 0,
  lines: [{ dimDrugId: drugAt(46).id, drugNum: 1, sellPrice: 82, shopId: 's1' }],
})
answerWith(pharmacist, strips, sale, offer)
register(customer, { contactPhone: customer.mobilePhone, reqDesc: '家里老人咳嗽，想买一瓶', wanted: [{ drugId: drugAt(44).id, drugNum: 1 }] })
