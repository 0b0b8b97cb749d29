/*
 * Registers the consultation payment page and its result page, both requiring sign-in.
 */
import { pages } from '@/platform/pages'

export default pages({
  'pages/patientIM/pay/index': { title: '提交订单', signIn: true, screen: () => import('./ConsultationPay.vue') },
  'pages/patientIM/pay/result': { title: '提交订单', signIn: true, screen: () => import('./Result.vue') },
})
