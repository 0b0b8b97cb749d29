import { ref } from 'vue'
import { http } from './http'
import { actionSheet } from './notices'
import { outsideCalls } from './outside'

/** What a payment in WeChat's app is asked for with. */
export interface WeChatPayment {
  appid: string
  partnerid: string
  prepayid: string
  package: string
  noncestr: string
  timestamp: string
  sign: string
}

/** Whether a payment is under way. */
export const isPaying = ref(false)

/**
 * Hands a payment to the phone's payment app; answers whether that reports a success. A browser has none: the user says how
 * the payment ends, and the app's own server hears it as it would from the phone.
 */
export async function requestPayment(provider: 'wxpay', order: WeChatPayment): Promise<boolean> {
  outsideCalls.push({ kind: 'pay', detail: { provider, ...order } })
  isPaying.value = true
  try {
    const choice = await actionSheet(['支付', '支付失败'], `微信支付　单号 ${order.prepayid}`)
    if (choice !== '支付') return false
    const { prepayid, sign } = order
    return await http('/weixin/pay', { body: { prepayid, sign } }).then(
      ({ body }) => body === true,
      () => false,
    )
  } finally {
    isPaying.value = false
  }
}
