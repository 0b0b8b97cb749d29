import { now } from '@/common/clock'
import type { Bill } from '@/features/payments/records'
import { isCancelled, isSold, isUnpaid, type ConsultOrder } from './records'

/** What an order costs, and what of it is due, paid or paid back: nothing where it was cancelled in time. Not every list tells more than the price. */
export function sumsOf(order: ConsultOrder) {
  const { orderMoney, reductionMoney, realPayMoney, payDate } = order
  const name = isUnpaid(order) ? '应付' : isCancelled(order) ? '退款' : '实付'
  const isDue = realPayMoney !== undefined && (!isCancelled(order) || !!payDate)
  return { 总价: orderMoney, ...(Number(reductionMoney) && { 优惠: reductionMoney }), ...(isDue && { [name]: realPayMoney }) }
}

/** What a consultation asks to be paid. One that was closed has no time left. */
export function billOf(order: ConsultOrder): Bill {
  const { orderMoney = 0, reductionMoney = 0, realPayMoney, payCountdown = 0, orderSvcDetail } = order
  return {
    // Of a closed order nothing was paid.
    amount: realPayMoney || orderMoney - reductionMoney,
    usual: orderMoney,
    title: orderSvcDetail && `${orderSvcDetail.doctorName}医生:${orderSvcDetail.svcName ?? ''}`,
    patientName: order.userName ?? orderSvcDetail?.userName,
    until: isSold(order) ? undefined : now().getTime() + payCountdown,
  }
}
