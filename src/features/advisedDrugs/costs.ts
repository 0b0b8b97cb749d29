import { sumOf } from '@/common/money'
import type { DrugAdviceOrder } from './records'

/** What an order's total consists of. */
export const costsOf = ({ amountSum, svcFee, expressAmount, deliveryType }: DrugAdviceOrder) => ({
  药品金额: amountSum,
  ...(svcFee > 0 && { 平台服务费: svcFee }),
  ...(deliveryType === 'DELIVERY_MAIL' && { 运费: expressAmount }),
})

export const totalOf = ({ orderMoney, amountSum, svcFee }: DrugAdviceOrder) => orderMoney || sumOf(amountSum, svcFee)
