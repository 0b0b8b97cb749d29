/*
 * Answers the payment calls for orders, registering one handler under two names each for paying
 * and for asking the result, so both kinds behave alike.
 */
import * as api from '@/features/payments/api'
import { isPaid, payParams } from '../engines/payments'
import { orderNumbered } from '../engines/shopOrders'
import { answer, refuse } from '../wiring/answer'
import { filled, text } from '../wiring/fields'

for (const pay of [api.payOrder, api.drugPayOrder]) answer(pay, { id: filled }, ({ id }, caller) => payParams(caller, id))
for (const getResult of [api.getOrderPayResult, api.getDrugOrderPayResult]) {
  answer(getResult, { id: filled }, ({ id }, caller) => ({ payStatus: isPaid(caller, id) ? 'PAY_SUCCESS' : 'PAY_WAIT' }))
}

answer(api.prePay, { reserveOrderCode: text, reqOrderCode: text }, ({ reserveOrderCode, reqOrderCode }, caller) => {
  // The reserve code wins if both are given.
  const order = orderNumbered(caller, reserveOrderCode || reqOrderCode)
  // An order without a payOrderId is refused before payParams runs. payMstId is dropped, and the
  // others are renamed to the keys the app expects.
  const { payMstId, partnerid, prepayid, packageStr, appPaySign, ...params } = payParams(caller, order.payOrderId ?? refuse('请联系药师支付'))
  return { ...params, partnerId: partnerid, prepayId: prepayid, packageValue: packageStr, sign: appPaySign }
})
