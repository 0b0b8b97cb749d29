import { patientText } from '@/common/identity'
import { isPickUp, notReady, openSteps, type OrderState, type StepRules } from '@/common/orders'
import { isSet } from '@/common/records'
import { hasStopped, nameOf } from '@/features/advice/records'
import { awaitsPayment, isBooked, isPrepared, isUnbooked, payMethods, pickupStates, refundOf, waitsFor, type AdviceOrderStatus, type DrugAdviceOrder } from './records'

// How an order of advised drugs stands, and what can be done with it: one table for all pages that show orders.

export const isPaid = ({ payStatus, realPayMoney }: Pick<DrugAdviceOrder, 'payStatus' | 'realPayMoney'>) => payStatus === 'PAY_SUCCESS' && Number(realPayMoney) > 0
/** For whom it is: a family may have the same drugs twice, and a doctor two patients of one name. */
export const takerOf = ({ userName: patientName, sex: patientSex, age: patientAge, idCard: patientIdcard }: DrugAdviceOrder) =>
  patientText({ patientName, patientSex, patientAge, patientIdcard })

/** The same in a line, with the drugs. */
export const subjectOf = ({ userName, dtList }: DrugAdviceOrder) => [userName, dtList?.map(nameOf).join('、')].filter(Boolean).join('　')

/** No pharmacy prepares it before somebody has told. */
const lacksUser = (order: DrugAdviceOrder) => waitsFor(order) === 'user'

/** `usual` is how orders of its status stand. What is fetched at a shop stands as its prescription does, where that is known. */
export function stateOf(order: DrugAdviceOrder, usual: OrderState): OrderState {
  const refund = refundOf(order)
  if (refund === '退款中' || refund === '退款成功') return { text: refund, tone: refund === '退款中' ? 'running' : 'over' }
  if (lacksUser(order)) return notReady
  return order.pickup ? pickupStates[order.pickup.prescStatus] : usual
}

/** The reason that comes with the patient's own words. */
export const OWN_WORDS = 'DIAG_DRUG_BUYER_CANCEL_REASON_04'

/** Who has ended an order without a reason: its doctor, or else nobody but the time, by what was still to be done. */
export function endedBy({ cancelUserId, payMethod }: DrugAdviceOrder) {
  if (cancelUserId) return '医生取消'
  if (!payMethod) return '超时未预约'
  return Number(payMethod) === payMethods.atShop ? '超时未取药' : '超时未支付'
}

export type AdviceOrderStep = '用药建议' | '取消' | '去付款' | '去支付' | '完善信息' | '取消并退款' | '联系客服' | '查看物流' | '确认收货' | '售后提示'

type Rules = StepRules<DrugAdviceOrder, AdviceOrderStep>

/** Nothing of it can be had any more. */
export const isGone = ({ dtList }: DrugAdviceOrder) => !!dtList?.length && dtList.every(hasStopped)

/** What its patient has to do next, and until when; nothing where that takes no time. Who pays at the shop pays when they fetch the drugs. */
export function dueOf(order: DrugAdviceOrder) {
  const { orderPayExpTime, orderPickExpTime, payMethod } = order
  if (isUnbooked(order)) return isGone(order) ? '' : `请${orderPayExpTime ? `在${orderPayExpTime}前` : '尽快'}完成${awaitsPayment(order) ? '支付' : '预约'}，逾期自动取消`
  if (!isPrepared(order) || !isPickUp(order) || refundOf(order) === '退款中') return ''
  if (Number(payMethod) === payMethods.atShop)
    return `请${lacksUser(order) ? '完善用药人信息，并' : ''}${orderPickExpTime ? `在${orderPickExpTime}内` : '尽快'}完成取药，逾期自动取消`
  return lacksUser(order) ? '' : '请尽快到店取药'
}

/** What it means for an advice that waits to be booked that some of its drugs have stopped, or all. */
export function stopNoteOf(order: DrugAdviceOrder) {
  if (!isUnbooked(order) || !order.dtList?.some(hasStopped)) return ''
  return isGone(order) ? '药品已停用，不能预约，可由医生调整用药' : '已停用的药品不能预约，未计入合计，可由医生调整用药'
}

/** Where its patient goes on from an advice: to book the drugs, or to what was booked. */
export function wayOn(order: DrugAdviceOrder) {
  if (isSet(order.orderDrugFlag)) return isGone(order) ? undefined : ({ text: '预约药品', page: 'submit' } as const)
  return isBooked(order) ? ({ text: '查看药品预约单', page: 'detail' } as const) : undefined
}

const isSent = (order: DrugAdviceOrder) => !isPickUp(order)
const isUnpaid = (order: DrugAdviceOrder) => !isPaid(order)
const asksForMoney = ({ applyCanncelStatus }: DrugAdviceOrder) => !!applyCanncelStatus
const waitsForWord = (order: DrugAdviceOrder) => asksForMoney(order) && !order.drawbackStatus
const canAskForMoney = (order: DrugAdviceOrder) => isPaid(order) && !asksForMoney(order)

/** Where a patient sees an order: in the list, or on its own page. */
export type OrderPlace = 'list' | 'page'

const steps: Record<OrderPlace, Record<AdviceOrderStatus, Rules>> = {
  list: {
    DIAG_DRUG_ORDER_SUBMIT: { 取消: true, 用药建议: true, 去付款: order => !isGone(order) },
    DIAG_DRUG_ORDER_PAID: { 取消: isUnpaid, 取消并退款: canAskForMoney, 联系客服: asksForMoney, 用药建议: true, 完善信息: lacksUser },
    DIAG_DRUG_ORDER_PROCESSING: { 用药建议: true, 查看物流: isSent, 确认收货: isSent },
    DIAG_DRUG_ORDER_FINISH: { 售后提示: true, 查看物流: isSent, 用药建议: true },
    DIAG_DRUG_ORDER_CLOSE: {},
  },
  page: {
    DIAG_DRUG_ORDER_SUBMIT: { 去支付: order => !isGone(order) },
    DIAG_DRUG_ORDER_PAID: { 取消: isUnpaid, 取消并退款: canAskForMoney, 联系客服: waitsForWord },
    DIAG_DRUG_ORDER_PROCESSING: { 确认收货: isSent },
    DIAG_DRUG_ORDER_FINISH: {},
    DIAG_DRUG_ORDER_CLOSE: {},
  },
}

export const stepsOf = (order: DrugAdviceOrder, place: OrderPlace) => openSteps(order, steps[place][order.orderStatus])
/** What patients should know before they cancel. */
export const CANCEL_NOTE = '预约单取消后，用药建议将失效，无法发起支付'
/** Its doctor takes back what nobody has booked yet. */
export const doctorStepsOf = (order: DrugAdviceOrder): '取消'[] => (isUnbooked(order) ? ['取消'] : [])
