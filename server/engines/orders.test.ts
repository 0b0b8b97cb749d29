/*
 * Checks that a request sent twice because its answer was lost takes effect once, and that it can
 * be made again after a refusal. Three setups bring an order to the point where something can be
 * asked, and return functions bound to that one order. The shared test sends the request through
 * `once`, with the same key each time, and reads the order's state in between.
 */
import { expect, test, vi } from 'vitest'
import { payMethods } from '@/features/advisedDrugs/records'
import '../seeds/addresses'
import '../seeds/delivery'
import { personOf } from '../tables/people'
import { once } from '../wiring/once'
import { addressesOf } from './addresses'
import { advisedDrugs, bookAdvice, cancelAdvice, issueAdvice } from './advisedDrugs'
import { answerExchange, deliveries, handOver } from './delivery'
import { takerOutside } from './health'
import { settlePayment } from './payments'
import { checkout, giveUp, settle, shopOrders } from './shopOrders'

vi.mock('../wiring/push', async original => ({ ...(await original<object>()), sendCommand: () => {}, sendCommandTo: () => {} }))

const [buyer, doctor, clerk, manager] = ['1001', '2001', '3001', '3003'].map(id => personOf(id)!)
const [{ id: addressId }] = addressesOf(buyer)

interface Asked {
  ask: () => unknown
  /** What others answer to it. */
  refuse: () => unknown
  /**
   * True from the request until its answer, so it has to read the order afresh at each call.
   */
  isAsked: () => boolean
}

function shopRefund(): Asked {
  const order = checkout(buyer, { addressId, payable: 57, postage: 6, wanted: [{ dimDrugId: 'g02', drugNum: 2 }] })
  settle(order)
  return {
    ask: () => giveUp(buyer, order, '3', ''),
    refuse: () => shopOrders.movesOf(order).退款驳回(),
    isAsked: () => order.refund?.refundRequest.refundState === 'WAIT_AUDIT',
  }
}

function adviceRefund(): Asked {
  const lines = [{ drugId: 'g02', drugNum: 1, drugMethod: '口服', dosage: 1, dosageUnit: '片', frequency: '每日一次' }]
  const order = issueAdvice(takerOutside({ id: 'up1' }), { buyerUserId: buyer.id, doctorId: doctor.id, diagnosisName: '2型糖尿病', svcFee: 5, lines })
  settlePayment(bookAdvice(buyer, order, { deliveryType: 'DELIVERY_MAIL', payMethod: payMethods.online, addressId, assignShopId: 's1' }).payMstId)
  return {
    ask: () => cancelAdvice(buyer, order, { cancelReason: 'DIAG_DRUG_BUYER_CANCEL_REASON_01' }),
    refuse: () => advisedDrugs.movesOf(order).拒绝退款(),
    isAsked: () => order.applyCanncelStatus === 'INIT',
  }
}

function exchange(): Asked {
  // Passes over deliveries that have an exchangeStatus already, so isAsked can't be true before
  // ask has run.
  const order = deliveries.of(clerk, 'sender').find(({ state, exchangeStatus }) => state === 'ORDER_WAIT_SELLER_SEND_GOODS' && !exchangeStatus)!
  return {
    ask: () => handOver(clerk, order.id, { toUserId: manager.id, shopId: '' }),
    refuse: () => answerExchange(manager, order.id, false),
    isAsked: () => order.exchangeStatus === 'EXCHANGING',
  }
}

test.each([
  ['a refund of the online shop', shopRefund],
  ['a refund of advised drugs', adviceRefund],
  ['a delivery that a colleague shall take', exchange],
])('%s is asked for once while the answer is lost, and anew once it was refused', async (name, begin) => {
  const { ask, refuse, isAsked } = begin()
  // The spy still runs ask, and counts how often `once` lets it through.
  const steps = vi.fn(ask)
  // The name of the case serves as the address, which keeps the three apart although user and key
  // are equal.
  const send = () => once({ address: name, userId: '1' }, { requestKey: 'k' }, async () => void steps())
  await send()
  await send()
  expect([steps.mock.calls.length, isAsked()]).toEqual([1, true])
  refuse()
  expect(isAsked()).toBe(false)
  // The key is the same as before, yet the step has to run again, or a refused request could never
  // be repeated.
  await send()
  expect(isAsked()).toBe(true)
})
