import { endAttempts } from '@/common/once'
import { existing, isRefused } from '@/common/request'
import { whileHere, type OwnPage } from '@/platform/page'
import { pause } from '@/platform/pause'
import { requestPayment } from '@/platform/payment'
import { UserError } from '@/platform/userError'
import { prePay } from './api'
import type { PayParams, PayResult } from './records'

/**
 * Asks the user to pay in WeChat, with what the server prepares for it; whoever has gone on meanwhile isn't asked. Answers whether
 * WeChat says that it was done: whether the money arrived only the server knows.
 */
async function payByWeChat<Params extends Omit<PayParams, 'payMstId'>>(prepare: () => Promise<Params>, isHere: () => boolean) {
  const params = await prepare()
  if (!isHere()) return undefined
  const { appId, partnerid, prepayid, packageStr, nonceStr, timeStamp, appPaySign } = params
  endAttempts('consultations', 'advisedDrugs', 'shopOrders')
  const isDone = await requestPayment('wxpay', { appid: appId, partnerid, prepayid, package: packageStr, noncestr: nonceStr, timestamp: timeStamp, sign: appPaySign })
  return { ...params, isDone }
}

/**
 * Pays an order of the online shop in WeChat. Answers whether the money is there: where WeChat doesn't say so, its answer may
 * have been lost, and the server knows.
 */
export async function payInMall(order: { reserveOrderCode: string } | { reqOrderCode: string }, ask: () => Promise<PayResult>) {
  const payment = await payByWeChat(async () => {
    const { partnerId: partnerid, prepayId: prepayid, packageValue: packageStr, sign: appPaySign, ...params } = await prePay({ ...order, tradeType: 'APP' })
    return { ...params, partnerid, prepayid, packageStr, appPaySign }
  }, whileHere())
  if (!payment || payment.isDone) return !!payment
  return isPaid(ask).catch(() => {
    throw new UserError('暂时查不到支付结果，已支付的款项不会丢失')
  })
}

/** Shows what came of a payment, in the place of the page that paid. */
export type ShowResult = (payMstId: string) => unknown

/** Pays in WeChat. Whatever that says, the result page asks the server what came of it. Answers whether the user was still there to be asked. */
export async function payAndAsk(page: OwnPage, prepare: () => Promise<PayParams>, showResult: ShowResult) {
  const payment = await payByWeChat(prepare, () => page.visible)
  if (payment) await showResult(payment.payMstId)
  return !!payment
}

/** Whether the money is there. What was paid just now may reach the server a moment later, so it is asked a second time. */
export async function isPaid(ask: () => Promise<PayResult>) {
  const hasArrived = () =>
    ask().then(
      result => existing(result).payStatus === 'PAY_SUCCESS',
      error => {
        if (isRefused(error)) return false
        throw error
      },
    )
  if (await hasArrived()) return true
  await pause(2000)
  return hasArrived()
}
