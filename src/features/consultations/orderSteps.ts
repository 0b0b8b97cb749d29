import { openSteps, type StepRules } from '@/common/orders'
import { isCancelled, isFinished, isOpen, isTreated, isUnpaid, isWaiting, type ConsultOrder, type ConsultOrderStatus } from './records'
import { isUnsent, lacksRecord } from './unsentWorks'

// What can be done with a consultation order.

/** Who looks at an order: its patient, its doctor, or the doctor who goes through one patient's history. */
export type OrderSide = 'patient' | 'doctor' | 'history'

export type ConsultStep = '取消订单' | '去支付' | '咨询医生' | '再次购买' | '取消接诊' | '立即接诊' | '结束服务' | '继续服务' | '查看聊天记录' | '病历' | '用药建议'

type Rules = Record<ConsultOrderStatus, StepRules<ConsultOrder, ConsultStep>>

const ofDoctor: Rules = {
  ORDER_SUBMIT: {},
  ORDER_PAID: { 取消接诊: true, 立即接诊: true },
  ORDER_PROCESSING: { 结束服务: true, 继续服务: true },
  ORDER_FINISH: { 查看聊天记录: true, 用药建议: isUnsent('用药建议'), 病历: lacksRecord },
  ORDER_CLOSE: { 查看聊天记录: true },
}

const steps: Record<OrderSide | 'guest', Rules> = {
  patient: {
    ORDER_SUBMIT: { 取消订单: true, 去支付: true },
    ORDER_PAID: { 咨询医生: true },
    ORDER_PROCESSING: { 咨询医生: true },
    ORDER_FINISH: { 查看聊天记录: true, 再次购买: true },
    ORDER_CLOSE: { 再次购买: true },
  },
  // A doctor on the patient's page neither pays nor buys in the patient's name.
  guest: { ORDER_SUBMIT: {}, ORDER_PAID: {}, ORDER_PROCESSING: { 咨询医生: true }, ORDER_FINISH: { 查看聊天记录: true }, ORDER_CLOSE: {} },
  doctor: { ...ofDoctor, ORDER_SUBMIT: { 取消接诊: true } },
  history: ofDoctor,
}

/** A doctor who consults a colleague is the patient there, on whichever page she reads it. */
export function stepsOf(order: ConsultOrder, side: OrderSide, userId: string) {
  const isOwn = order.buyerUserId === userId
  const reader = isOwn ? 'patient' : side === 'patient' ? 'guest' : side
  return openSteps(order, steps[reader][order.orderStatus])
}

export interface OrderTab {
  label: string
  /** None stands for all. */
  states: ConsultOrderStatus[]
  /** How many there are stands beside it. */
  counted?: true
}

/** How each side's orders are sorted. */
export const orderTabs: Record<'patient' | 'doctor', OrderTab[]> = {
  patient: [
    { label: '全部', states: [] },
    { label: '待付款', states: isUnpaid.states },
    { label: '进行中', states: isOpen.states },
    { label: '已完成', states: isFinished.states },
    { label: '已取消', states: isCancelled.states },
  ],
  doctor: [
    { label: '待接诊', states: isWaiting.states, counted: true },
    { label: '接诊中', states: isTreated.states },
    { label: '已完成', states: isFinished.states },
    { label: '全部', states: [] },
  ],
}
