/*
 * Checks which sums `sumsOf` names for an order, by laying each row's state over one shared order
 * of 50, less 20, with 30 to pay.
 */
import { expect, test } from 'vitest'
import { sumsOf } from './bill'
import type { ConsultOrder } from './records'

// Closed without a `payDate`, the order shows no third sum, although its `realPayMoney` is still
// 30.
test.each<[string, Partial<ConsultOrder>, object]>([
  ['is to be paid', { orderStatus: 'ORDER_SUBMIT' }, { 应付: 30 }],
  ['was paid', { orderStatus: 'ORDER_PROCESSING', payDate: 'today' }, { 实付: 30 }],
  ['goes back', { orderStatus: 'ORDER_CLOSE', payDate: 'today' }, { 退款: 30 }],
  ['was cancelled in time', { orderStatus: 'ORDER_CLOSE' }, {}],
  ['cost nothing, and was declined', { orderStatus: 'ORDER_CLOSE', payDate: 'today', realPayMoney: 0 }, {}],
])('an order that %s', (_, order, sums) => {
  expect(sumsOf({ id: '1', buyerUserId: '1001', orderMoney: 50, reductionMoney: 20, realPayMoney: 30, ...order } as ConsultOrder)).toEqual({ 总价: 50, 优惠: 20, ...sums })
})
