/*
 * Ties the addresses of the online shop's order pages to their titles and screens, those of buyers
 * under `patient` and those of pharmacists under `doctor`. Screens are given as functions that
 * import them, so a component is loaded only when its function is called. Each page asks for a
 * sign-in.
 */
import { pages } from '@/platform/pages'

/**
 * The five named loaders each serve two addresses, one per side. Whoever changes such a component
 * changes it for buyers and pharmacists alike.
 */
const list = () => import('./OrderList.vue')
const detail = () => import('./OrderDetail.vue')
const prescription = () => import('./PrescriptionForm.vue')
const refundProgress = () => import('./RefundProgress.vue')
const parcelProgress = () => import('./ParcelProgress.vue')
/**
 * Only the pharmacist's list, order and prescription pages get this. The buyer's addresses pass no
 * side, so the shared components have to manage without one.
 */
const pharmacist = { side: 'pharmacist' }

/**
 * Other code navigates by these keys with a slash in front, as `DETAIL` in openOrder.ts does, so a
 * renamed key has to be changed there too. The two parcel pages also name `orderInfo` as something
 * they need.
 */
export default pages({
  'pages/online-shop/doctor/demand/OrderManagement': { title: '订单管理', signIn: true, screen: list, props: pharmacist },
  'pages/online-shop/doctor/demand/refundProgress': { title: '退款详情', signIn: true, screen: refundProgress },
  'pages/online-shop/doctor/demand/orderDetail': { title: '订单详情', signIn: true, screen: detail, props: pharmacist },
  'pages/online-shop/doctor/demand/progressDetail': { title: '物流详情', signIn: true, needs: ['orderInfo'], screen: parcelProgress },
  'pages/online-shop/doctor/demand/prescription': { title: '用药信息', signIn: true, screen: prescription, props: pharmacist },
  'pages/online-shop/patient/order/list': { title: '全部订单', signIn: true, screen: list },
  'pages/online-shop/patient/order/index': { title: '订单确认', signIn: true, screen: () => import('./Checkout.vue') },
  'pages/online-shop/patient/order/orderDetail': { title: '订单详情', signIn: true, screen: detail },
  'pages/online-shop/patient/order/prescription': { title: '处方信息', signIn: true, screen: prescription },
  'pages/online-shop/patient/order/medicalRecord': { title: '问诊开方', signIn: true, screen: () => import('./MedicationUser.vue') },
  'pages/online-shop/patient/order/refund': { title: '申请退款', signIn: true, screen: () => import('./RefundForm.vue') },
  'pages/online-shop/patient/order/refundProgress': { title: '退款进度', signIn: true, screen: refundProgress },
  'pages/online-shop/patient/order/progressDetail': { title: '物流详情', signIn: true, needs: ['orderInfo'], screen: parcelProgress },
  'pages/online-shop/patient/pay/index': { title: '提交订单', signIn: true, screen: () => import('./PreparedPay.vue') },
  'pages/online-shop/patient/pay/result': { title: '提交订单', signIn: true, screen: () => import('./PreparedResult.vue') },
})
