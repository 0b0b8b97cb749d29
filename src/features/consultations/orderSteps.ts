import type { ConsultOrder, ConsultOrderStatus } from './records'

/** Who looks at an order: its patient, its doctor, or the doctor who goes through one patient's history. */
export type OrderSide = 'patient' | 'doctor' | 'history'

export type OrderStep = '取消订单' | '去支付' | '咨询医生' | '再次购买' | '取消接诊' | '立即接诊' | '结束服务' | '继续服务' | '查看聊天记录'

type StepsByState = Partial<Record<ConsultOrderStatus, OrderStep[]>>

const ofDoctor = {
  ORDER_PAID: ['取消接诊', '立即接诊'],
  ORDER_PROCESSING: ['结束服务', '继续服务'],
  ORDER_FINISH: ['查看聊天记录'],
  ORDER_CLOSE: ['查看聊天记录'],
} satisfies StepsByState

/** What can be done with an order in each state. */
const steps: Record<OrderSide | 'guest', StepsByState> = {
  patient: {
    ORDER_SUBMIT: ['取消订单', '去支付'],
    ORDER_PAID: ['咨询医生'],
    ORDER_PROCESSING: ['咨询医生'],
    ORDER_FINISH: ['查看聊天记录', '再次购买'],
    ORDER_CLOSE: ['再次购买'],
  },
  // A doctor on the patient's page neither pays nor buys in the patient's name.
  guest: { ORDER_PROCESSING: ['咨询医生'], ORDER_FINISH: ['查看聊天记录'] },
  doctor: { ORDER_SUBMIT: ['取消接诊'], ...ofDoctor },
  history: ofDoctor,
}

export function stepsOf({ orderStatus, buyerUserId }: ConsultOrder, side: OrderSide, userId: string) {
  const reader = side === 'patient' && buyerUserId !== userId ? 'guest' : side
  return steps[reader][orderStatus] ?? []
}

export interface OrderTab {
  label: string
  /** None stands for all. */
  states: ConsultOrderStatus[]
}

/** How each side's orders are sorted. */
export const orderTabs: Record<'patient' | 'doctor', OrderTab[]> = {
  patient: [
    { label: '全部', states: [] },
    { label: '待付款', states: ['ORDER_SUBMIT'] },
    { label: '进行中', states: ['ORDER_PAID', 'ORDER_PROCESSING'] },
    { label: '已完成', states: ['ORDER_FINISH'] },
    { label: '已取消', states: ['ORDER_CLOSE'] },
  ],
  doctor: [
    { label: '待接诊', states: ['ORDER_PAID'] },
    { label: '接诊中', states: ['ORDER_PROCESSING'] },
    { label: '已完成', states: ['ORDER_FINISH'] },
    { label: '全部', states: [] },
  ],
}
