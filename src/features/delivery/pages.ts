import { pages } from '@/platform/pages'

export default pages({
  'pages/shop/order/index': { title: '我的配送', ownHeader: true },
  'pages/shop/order/detail': { title: '订单详情', ownHeader: true },
  'pages/shop/order/turnOrder': { title: '转单', ownHeader: true },
})
