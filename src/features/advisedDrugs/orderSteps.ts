import type { AdviceOrderStatus, DrugAdviceOrder } from './records'

// How an order of advised drugs stands, and what can be done with it: one table for all pages that show orders.

export const isPickUp = ({ deliveryType }: Pick<DrugAdviceOrder, 'deliveryType'>) => deliveryType === 'SELF_RAISE'
export const isPaid = ({ payStatus, realPayMoney }: Pick<DrugAdviceOrder, 'payStatus' | 'realPayMoney'>) => payStatus === 'PAY_SUCCESS' && Number(realPayMoney) > 0
/** Nobody knows yet who takes the drugs: the pharmacy waits. */
export const lacksUser = ({ ihospUserPatientId, idCard }: Pick<DrugAdviceOrder, 'ihospUserPatientId' | 'idCard'>) => !!ihospUserPatientId && !idCard

export type AdviceOrderStep = '用药建议' | '取消' | '去付款' | '去支付' | '完善信息' | '取消并退款' | '联系客服' | '查看物流' | '确认收货' | '售后提示'

/** Steps that the patient should take now. */
export const urgentSteps: AdviceOrderStep[] = ['去付款', '去支付', '完善信息', '确认收货']

type Rules = Partial<Record<AdviceOrderStep, (order: DrugAdviceOrder) => boolean>>

const always = () => true
const isSent = (order: DrugAdviceOrder) => !isPickUp(order)
const isUnpaid = (order: DrugAdviceOrder) => !isPaid(order)
const asksForMoney = ({ applyCanncelStatus }: DrugAdviceOrder) => !!applyCanncelStatus
const waitsForWord = (order: DrugAdviceOrder) => asksForMoney(order) && !order.drawbackStatus
const canAskForMoney = (order: DrugAdviceOrder) => isPaid(order) && !asksForMoney(order)

/** Who looks at an order, and where: its patient in the list or on its own page, or its doctor. */
export type OrderPlace = 'list' | 'detail' | 'doctor'

const steps: Record<OrderPlace, Partial<Record<AdviceOrderStatus, Rules>>> = {
  list: {
    DIAG_DRUG_ORDER_SUBMIT: { 用药建议: always, 取消: always, 去付款: always },
    DIAG_DRUG_ORDER_PAID: { 用药建议: always, 取消: isUnpaid, 完善信息: lacksUser, 取消并退款: canAskForMoney, 联系客服: asksForMoney },
    DIAG_DRUG_ORDER_PROCESSING: { 用药建议: always, 查看物流: isSent, 确认收货: isSent },
    DIAG_DRUG_ORDER_FINISH: { 用药建议: always, 查看物流: isSent, 售后提示: always },
  },
  detail: {
    DIAG_DRUG_ORDER_SUBMIT: { 去支付: always },
    DIAG_DRUG_ORDER_PAID: { 取消: isUnpaid, 取消并退款: canAskForMoney, 联系客服: waitsForWord },
    DIAG_DRUG_ORDER_PROCESSING: { 确认收货: isSent },
  },
  doctor: { DIAG_DRUG_ORDER_SUBMIT: { 取消: always } },
}

/** The buttons of an order, in their order. */
export const stepsOf = (order: DrugAdviceOrder, place: OrderPlace) =>
  Object.entries(steps[place][order.orderStatus] ?? {}).flatMap(([step, isOpen]) => (isOpen(order) ? [step as AdviceOrderStep] : []))

// --- money that goes back ---------------------------------------------------------------------------

/** How a refund stands; nothing where none was asked for. */
export function refundOf({ orderStatus, drawbackStatus, applyCanncelStatus }: DrugAdviceOrder) {
  if (drawbackStatus) return drawbackStatus === 'DRAWBACK_FINISH' ? '退款成功' : '退款中'
  if (orderStatus !== 'DIAG_DRUG_ORDER_PAID' || !applyCanncelStatus) return undefined
  return applyCanncelStatus === 'INIT' ? '退款中' : '退款驳回'
}
