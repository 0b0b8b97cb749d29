/*
 * Maps the addresses of the drug finder to their titles, options and screens. The screens are
 * dynamic imports wrapped in functions, so a component is fetched only when its function is
 * called. Several entries borrow components from the shop and address features, and props adapt a
 * borrowed screen to its entry.
 */
import { pages } from '@/platform/pages'

/**
 * The index and the search address open this same screen with equal options, so nothing in the
 * table tells them apart.
 */
const find = () => import('./FindDrugs.vue')
/**
 * Three addresses share this list and differ by props: demand/nearShop passes chosen, both shop
 * addresses pass finder, and shop/nearShop adds map.
 */
const shops = () => import('@/features/shop/pharmacies/Shops.vue')
const marks = [
  { glyph: 'fenxiang', text: '分享' },
  { glyph: 'shoucang1', text: '收藏' },
]

/**
 * findPage looks a path up here as it stands, so a key needs the full path without a leading
 * slash.
 */
export default pages({
  'pages/online-medicine/main': { title: '在线找药', signIn: true, screen: () => import('./FinderHome.vue') },
  'pages/online-medicine/index': { title: '在线找药', signIn: true, screen: find },
  'pages/online-medicine/search': { title: '在线找药', signIn: true, screen: find },
  'pages/online-medicine/map': { title: '门店地图', screen: () => import('@/features/shop/pharmacies/ShopMap.vue') },
  'pages/online-medicine/address/index': { title: '我的收货地址', signIn: true, screen: () => import('@/features/addresses/AddressList.vue') },
  'pages/online-medicine/address/add': { title: '添加收货地址', signIn: true, screen: () => import('@/features/addresses/AddressForm.vue') },
  'pages/online-medicine/demand/submit': { title: '加入愿望单', signIn: true, screen: () => import('./RequirementForm.vue') },
  'pages/online-medicine/demand/index': { title: '愿望清单', signIn: true, screen: () => import('./WishCart.vue') },
  'pages/online-medicine/demand/nearShop': { title: '药房信息', screen: shops, props: { near: true, chosen: true } },
  'pages/online-medicine/demand/detail': { title: '愿望详情', signIn: true, screen: () => import('./RequirementPage.vue') },
  'pages/online-medicine/drug/detail': { title: '药品详情', buttons: marks, signIn: true, screen: () => import('./DrugPage.vue') },
  'pages/online-medicine/help/index': { title: '常见问题', screen: () => import('./HelpList.vue') },
  'pages/online-medicine/help/detail': { title: '问题详情', screen: () => import('./HelpAnswer.vue') },
  'pages/online-medicine/shop/index': { title: '药房信息', screen: shops, props: { near: true, finder: true } },
  'pages/online-medicine/shop/nearShop': { title: '附近药房', screen: shops, props: { near: true, map: true, finder: true } },
  'pages/online-medicine/shop/callBuyDrug': { title: '电话购药', props: { hotline: '药事热线' }, screen: () => import('@/features/shop/pharmacies/PhoneOrder.vue') },
  'pages/online-medicine/shop/share': { title: '分享', screen: () => import('./SharePictures.vue') },
  'pages/online-medicine/shop/detail': { title: '门店详情', buttons: marks, screen: () => import('@/features/shop/pharmacies/ShopPage.vue'), props: { finder: true } },
})
