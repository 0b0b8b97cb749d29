/*
 * Ties the addresses of the wish screens to a title and a screen that is imported on demand, for
 * the doctor's and the patient's side. The same list and detail screens serve both sides: the
 * pharmacist's entries pass `side`, the patient's pass no props. Each entry but the doctor's
 * `demand/response` sets `signIn`.
 */
import { pages } from '@/platform/pages'

/**
 * These three loaders are each used under two addresses below, so a change to one of the screens
 * reaches both of its pages.
 */
const list = () => import('./WishList.vue')
const detail = () => import('./WishDetail.vue')
const form = () => import('./WishForm.vue')

export default pages({
  'pages/online-shop/doctor/demand/response': { title: '响应情况', screen: () => import('./WishResponse.vue') },
  'pages/online-shop/doctor/demand/index': { title: '愿望单', signIn: true, screen: list, props: { side: 'pharmacist' } },
  'pages/online-shop/doctor/demand/submit': { title: '代客下单', signIn: true, screen: () => import('./AgentOrder.vue') },
  'pages/online-shop/doctor/demand/detail': { title: '愿望单详情', signIn: true, screen: detail, props: { side: 'pharmacist' } },
  'pages/online-shop/doctor/drug/index': { title: '在线找药', buttons: [{ text: '确认' }], signIn: true, screen: () => import('./DrugFinder.vue') },
  'pages/online-shop/doctor/drug/bindPhone': { title: '绑定用户', buttons: [{ text: '确认' }], signIn: true, screen: () => import('./CustomerSearch.vue') },
  'pages/online-shop/patient/demand/middle': { title: '愿望登记', signIn: true, screen: () => import('./OpenWish.vue') },
  'pages/online-shop/patient/demand/photo': { title: '愿望登记', signIn: true, screen: form },
  'pages/online-shop/patient/demand/firstSubmit': { title: '愿望登记', signIn: true, screen: form },
  'pages/online-shop/patient/demand/editor': { title: '预约信息确认', signIn: true, screen: () => import('./ConfirmOrder.vue') },
  'pages/online-shop/patient/demand/index': { title: '愿望单', buttons: [{ glyph: 'tianjia', text: '添加' }], signIn: true, screen: list },
  'pages/online-shop/patient/demand/detail': { title: '愿望单详情', signIn: true, screen: detail },
})
