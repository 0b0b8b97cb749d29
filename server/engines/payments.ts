import type { Buying } from '@/common/agreed'
import { billText } from '@/common/money'
import type { PayParams } from '@/features/payments/records'
import { newId } from '../tables/ids'
import { personOf, type Person } from '../tables/people'
import { gone, refuse } from '../wiring/answer'
import { devSection } from '../wiring/dev'
import { filled, record } from '../wiring/fields'
import { answeredWhile } from '../wiring/once'
import { receiveOutside } from '../wiring/outside'

// What users pay, for orders of every kind. The payment app reports what was paid; an order learns it here alone.

declare const isRead: unique symbol
/** A sum that was compared with what its payer has read: no other can be asked for. */
type ReadSum = number & { readonly [isRead]: true }

const CHANGED = '价格或运费有变动，请核对后重新提交'

/** Nobody orders other things than they have read, or at another price. What others put together for them they read before they pay. */
export function asRead({ readBill }: Buying, goods: Parameters<typeof billText>[0], sum: number) {
  if (readBill && readBill !== billText(goods, sum)) refuse(CHANGED)
  return sum as ReadSum
}

interface Payment {
  id: string
  payerId: string
  title: string
  /** In yuan. */
  amount: ReadSum
  /** Until when it can be paid, in ms. */
  until: number
  state: 'OPEN' | 'PAID' | 'CLOSED' | 'REFUNDED'
  prepayId: string
  sign: string
  /** Why nobody can pay it any more. */
  endedFor?: string
  paid: () => void
}

const payments: Payment[] = []

/** Opens a payment and answers its id. `paid` runs once, as soon as the money is there. Nobody can pay for what a corrected request takes back. */
export function openPayment(content: Pick<Payment, 'payerId' | 'title' | 'amount' | 'until' | 'paid'>) {
  const id = `pay${newId()}`
  const payment: Payment = { ...content, id, state: 'OPEN', prepayId: `wx${newId()}`, sign: crypto.randomUUID() }
  payments.unshift(payment)
  answeredWhile(
    () => payment.state,
    () => endPayment(id),
  )
  return id
}

/** No money is taken any more, and what was taken is given back. */
export function endPayment(id?: string, endedFor?: string) {
  const payment = payments.find(payment => payment.id === id)
  if (payment) Object.assign(payment, { state: payment.state === 'PAID' ? 'REFUNDED' : 'CLOSED', endedFor })
}
/** What was ordered costs something else by now: its payer reads that first. */
export const outdatePayment = (id?: string) => endPayment(id, CHANGED)

const isOpen = ({ state, until }: Payment) => state === 'OPEN' && until > Date.now()

const ownPayment = (caller: Person, id: string) => payments.find(payment => payment.id === id && payment.payerId === caller.id) ?? gone('支付单不存在')

/** What the payment app needs to ask the payer for the money. */
export function payParams(caller: Person, payMstId: string): PayParams {
  const payment = ownPayment(caller, payMstId)
  if (payment.state === 'PAID') refuse('该订单已支付')
  if (!isOpen(payment)) refuse(payment.endedFor ?? '支付时间到期')
  const { prepayId, sign } = payment
  return {
    payMstId,
    appId: 'wx0000000000000001',
    partnerid: '1000000001',
    prepayid: prepayId,
    packageStr: 'Sign=WXPay',
    nonceStr: prepayId,
    timeStamp: String(Math.floor(Date.now() / 1000)),
    appPaySign: sign,
  }
}

export const isPaid = (caller: Person, payMstId: string) => ownPayment(caller, payMstId).state === 'PAID'

function settle(payment: Payment) {
  if (!isOpen(payment)) return false
  payment.state = 'PAID'
  payment.paid()
  return true
}

/** The money for a payment arrives. */
export const settlePayment = (id?: string) => payments.filter(payment => payment.id === id).some(settle)

const order = record({ prepayid: filled, sign: filled })
receiveOutside('/weixin/pay', body => {
  const { prepayid, sign } = order(body)
  const payment = payments.find(({ prepayId }) => prepayId === prepayid)
  return !!payment && payment.sign === sign && settle(payment)
})

devSection('待支付', () =>
  payments.filter(isOpen).map(payment => ({ text: `${personOf(payment.payerId)?.userName}　${payment.title}　${payment.amount}元`, moves: { 已支付: () => settle(payment) } })),
)
