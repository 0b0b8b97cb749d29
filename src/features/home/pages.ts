/*
 * Maps the addresses of the home pages to titles and screens that load on demand. home/index and
 * transferPage lead to the same screen with equal options.
 */
import { pages } from '@/platform/pages'

export default pages({
  'pages/home/index': { title: '首页', ownHeader: true, screen: () => import('./Home.vue') },
  'pages/main/transferPage': { title: '首页', ownHeader: true, screen: () => import('./Home.vue') },
  'pages/main/components/store/all': { title: '推荐药房', screen: () => import('./AllStores.vue') },
  'pages/shopping/index': { title: '商城', ownHeader: true, screen: () => import('./Mall.vue') },
  'pages/tabbar/doctor': { title: '首页', ownHeader: true, screen: () => import('./DoctorTab.vue') },
})
