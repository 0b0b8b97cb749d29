/*
 * Declares the address list and its form, both with `signIn` and imported on demand.
 */
import { pages } from '@/platform/pages'

export default pages({
  'pages/online-shop/address/index': { title: '地址管理', signIn: true, screen: () => import('./AddressList.vue') },
  'pages/online-shop/address/add': { title: '编辑收货地址', signIn: true, screen: () => import('./AddressForm.vue') },
})
