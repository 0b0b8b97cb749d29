import { requestPayment } from '@/platform/payment'
import type { PayParams } from './records'

/** Asks the user to pay in WeChat. Answers whether WeChat says so; whether the money arrived only the server knows. */
export const payByWeChat = ({ appId, partnerid, prepayid, packageStr, nonceStr, timeStamp, appPaySign }: PayParams) =>
  requestPayment('wxpay', { appid: appId, partnerid, prepayid, package: packageStr, noncestr: nonceStr, timestamp: timeStamp, sign: appPaySign })
