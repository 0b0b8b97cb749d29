import { pages } from '@/platform/pages'

export default pages({
  'pages/online-medicine/main': { title: '在线找药' },
  'pages/online-medicine/index': { title: '在线找药' },
  'pages/online-medicine/map': { title: '门店地图', screen: () => import('@/features/shop/pharmacies/ShopMap.vue') },
  'pages/online-medicine/search': {},
  'pages/online-medicine/address/index': { title: '我的收货地址' },
  'pages/online-medicine/address/add': { title: '添加收货地址' },
  'pages/online-medicine/demand/submit': { title: '加入愿望单' },
  'pages/online-medicine/demand/index': { title: '愿望清单' },
  'pages/online-medicine/demand/nearShop': { title: '药房信息' },
  'pages/online-medicine/demand/detail': { title: '愿望详情' },
  'pages/online-medicine/drug/detail': { title: '药品详情', buttons: [{ glyph: 'fenxiang' }, { glyph: 'shoucang1' }] },
  'pages/online-medicine/help/index': { title: '常见问题' },
  'pages/online-medicine/help/detail': { title: '问题详情' },
  'pages/online-medicine/shop/index': { title: '药房信息' },
  'pages/online-medicine/shop/nearShop': { title: '附近药房', screen: () => import('@/features/shop/pharmacies/Shops.vue'), props: { near: true } },
  'pages/online-medicine/shop/callBuyDrug': { title: '电话购药', screen: () => import('@/features/shop/pharmacies/PhoneOrder.vue') },
  'pages/online-medicine/shop/share': { title: '分享' },
  'pages/online-medicine/shop/detail': { title: '门店详情', buttons: [{ glyph: 'fenxiang', text: '分享' }, { glyph: 'shoucang1', text: '收藏' }], screen: () => import('@/features/shop/pharmacies/ShopPage.vue') },
})
