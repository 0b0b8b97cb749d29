/*
 * Registers the delivery pages by path; each requires signing in and loads its screen on demand.
 */
import { pages } from '@/platform/pages'

export default pages({
  'pages/shop/order/index': { title: '配送订单', signIn: true, screen: () => import('./Deliveries.vue') },
  'pages/shop/order/detail': { title: '订单详情', signIn: true, screen: () => import('./DeliveryDetail.vue') },
  'pages/shop/order/turnOrder': { title: '配送转单', signIn: true, screen: () => import('./Exchanges.vue') },
})
