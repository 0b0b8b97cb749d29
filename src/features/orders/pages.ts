/*
 * Gives the online shop's order, refund, delivery and payment pages their titles by path, for the
 * doctor's and the patient's side. The entries hold a title alone, without a screen, buttons or a
 * sign-in mark.
 */
import { pages } from '@/platform/pages'

/**
 * The path is the key, so titles may repeat: `pay/index` and `pay/result` both show 提交订单.
 */
export default pages({
  'pages/online-shop/doctor/demand/OrderManagement': { title: '订单管理' },
  'pages/online-shop/doctor/demand/refundProgress': { title: '退款详情' },
  'pages/online-shop/doctor/demand/orderDetail': { title: '订单详情' },
  'pages/online-shop/doctor/demand/progressDetail': { title: '物流详情' },
  'pages/online-shop/doctor/demand/prescription': { title: '用药信息' },
  'pages/online-shop/patient/order/list': { title: '全部订单' },
  'pages/online-shop/patient/order/index': { title: '订单确认' },
  'pages/online-shop/patient/order/orderDetail': { title: '订单详情' },
  'pages/online-shop/patient/order/prescription': { title: '处方信息' },
  'pages/online-shop/patient/order/medicalRecord': { title: '问诊开方' },
  'pages/online-shop/patient/order/refund': { title: '申请退款' },
  'pages/online-shop/patient/order/refundProgress': { title: '退款进度' },
  'pages/online-shop/patient/order/progressDetail': { title: '物流详情' },
  'pages/online-shop/patient/pay/index': { title: '提交订单' },
  'pages/online-shop/patient/pay/result': { title: '提交订单' },
})
