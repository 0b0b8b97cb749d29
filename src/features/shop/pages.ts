/*
 * Ties the paths of the shop's pages to their titles, header options and screens, and hands the
 * table to `pages`. Each screen is a function around a dynamic import, so its component is
 * requested when the function is called, not when this table loads.
 */
import { pages } from '@/platform/pages'

/**
 * The keys are what `$navigateTo` is given, less the leading slash: `$openLocation` leads to the
 * map and `openDrug` to the product detail, so a renamed key has to change there too. Titles can't
 * tell pages apart, as four entries share "在线找药".
 */
export default pages({
  'pages/online-shop/map': { title: '门店地图', screen: () => import('./pharmacies/ShopMap.vue') },
  'pages/online-shop/classify/index': { title: '分类中心', ownHeader: true, screen: () => import('./search/DrugClasses.vue') },
  'pages/online-shop/drug/index': { title: '药品列表', screen: () => import('./lists/DrugsByName.vue') },
  'pages/online-shop/patient/main': { title: '在线找药', ownHeader: true, screen: () => import('./home/ShopHome.vue') },
  'pages/online-shop/patient/index': { title: '在线找药', screen: () => import('./lists/OlderHome.vue') },
  'pages/online-shop/patient/phCode': {
    title: '专属药师',
    buttons: [{ glyph: 'diandiandian', text: '保存或分享' }],
    signIn: true,
    // Just this entry and the favourites set `signIn`.
    screen: () => import('./customer/PharmacistCard.vue'),
  },
  'pages/online-shop/patient/product/index': { title: '品牌故事', screen: () => import('./lists/BrandStory.vue') },
  'pages/online-shop/patient/product/detail': { title: '商品详情', buttons: [{ glyph: 'fenxiang', text: '分享' }], transparent: true, screen: () => import('./drug/DrugPage.vue') },
  'pages/online-shop/patient/product/list': { title: '药品列表', screen: () => import('./lists/ProductList.vue') },
  'pages/online-shop/patient/product/expandDetail': { title: '详情', screen: () => import('./drug/Leaflet.vue') },
  'pages/online-shop/patient/search/index': { title: '在线找药', screen: () => import('./search/SearchEntry.vue') },
  'pages/online-shop/patient/search/result': { title: '在线找药', screen: () => import('./search/SearchResult.vue') },
  'pages/online-shop/personalCenter/index': { title: '个人中心', ownHeader: true, screen: () => import('./customer/PersonalCentre.vue') },
  'pages/online-shop/personalCenter/wxAccount': { title: '微信公众号', screen: () => import('./customer/WeChatAccount.vue') },
  'pages/online-shop/personalCenter/collection/index': { title: '我的收藏', signIn: true, screen: () => import('./customer/FavouriteDrugs.vue') },
  'pages/online-shop/shop/callBuyDrug': { title: '电话购药', screen: () => import('./pharmacies/PhoneOrder.vue') },
  'pages/online-shop/shop/index': { title: '门店', screen: () => import('./pharmacies/Shops.vue') },
  'pages/online-shop/shop/nearShop': { title: '附近药房', screen: () => import('./pharmacies/Shops.vue'), props: { near: true } },
  'pages/online-shop/shop/detail': {
    title: '门店详情',
    buttons: [
      { glyph: 'fenxiang', text: '分享' },
      { glyph: 'shoucang1', text: '收藏' },
    ],
    // A pharmacy's page has a component of its own, whereas the two entries before it share
    // `Shops.vue` and differ by title and the `near` prop; a change to that component reaches
    // both.
    screen: () => import('./pharmacies/ShopPage.vue'),
  },
  'pages/online-shop/shop/list': { title: '门店', needs: ['shops'], screen: () => import('./pharmacies/DrugShops.vue') },
  'pages/online-shop/shop/choiceShop': { title: '选择门店', screen: () => import('./pharmacies/ShopChoice.vue') },
})
