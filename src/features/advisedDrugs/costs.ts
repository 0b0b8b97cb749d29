import { sumOf } from '@/common/money'
import { isPaid } from './orderSteps'
import { refundOf, type DrugAdviceOrder } from './records'

/** What an order's total consists of. */
export const costsOf = ({ amountSum, svcFee, expressAmount, deliveryType }: DrugAdviceOrder) => ({
  药品金额: amountSum,
  ...(svcFee > 0 && { 平台服务费: svcFee }),
  ...(deliveryType === 'DELIVERY_MAIL' && { 运费: expressAmount }),
})

/** What was paid of it, unless that went back. */
export const paidOf = (order: DrugAdviceOrder) => {
  const { realPayMoney, drawbackMoney } = order
  if (!isPaid(order)) return {}
  return refundOf(order) === '退款成功' ? { 已退款: drawbackMoney || realPayMoney } : { 已支付: realPayMoney }
}

export const totalOf = ({ orderMoney, amountSum, svcFee }: DrugAdviceOrder) => orderMoney || sumOf(amountSum, svcFee)
