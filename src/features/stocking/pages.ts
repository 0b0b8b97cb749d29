/*
 * Describes the screens of the stocking orders by path: title, header buttons, what a page needs,
 * and a function that imports its component when called. Some paths share one entry. The usage
 * page borrows its screen from the prescription feature and is the only one here without `signIn`.
 * `useCancelNews` and `useSettledNews` lead back to 'pages/stocking/detail' by its literal path,
 * so a new key there has to reach them, too.
 */
import { pages } from '@/platform/pages'

/**
 * Stands under both the index and the result path, so a change here reaches both.
 */
const search = { title: '搜索', signIn: true, screen: () => import('./StockingSearch.vue') }
/**
 * 'drug/newAdd' takes this entry as it is; 'drug/add' spreads it into a new object with
 * `ofCompany`, so that prop doesn't leak into the other path.
 */
const drugs = { title: '选择药品', signIn: true, screen: () => import('./DrugChoice.vue') }

export default pages({
  'pages/stocking/index': {
    title: '备货',
    buttons: [
      { glyph: 'sousuo', text: '搜索' },
      { glyph: 'jia_', text: '添加' },
    ],
    signIn: true,
    screen: () => import('./StockingList.vue'),
  },
  'pages/stocking/add': { title: '添加备货通知', signIn: true, screen: () => import('./StockingForm.vue') },
  'pages/stocking/detail': { title: '备货', signIn: true, screen: () => import('./StockingDetail.vue') },
  'pages/stocking/cancel': { title: '取消原因', signIn: true, screen: () => import('./CancelStocking.vue') },
  'pages/stocking/components/order-result/success': { title: '登记配送订单', signIn: true, screen: () => import('./SalesRegistered.vue') },
  'pages/stocking/dispatch/index': { title: '登记配送订单', signIn: true, screen: () => import('./SaleChoice.vue') },
  'pages/stocking/dispatch/confirm': { title: '登记配送订单', needs: ['sales'], signIn: true, screen: () => import('./RegisterSales.vue') },
  'pages/stocking/doctor/index': { title: '科室医生', signIn: true, screen: () => import('./DoctorChoice.vue') },
  'pages/stocking/drug/newAdd': drugs,
  'pages/stocking/drug/add': { ...drugs, props: { ofCompany: true } },
  'pages/stocking/drug/usage': { title: '用法用量', needs: ['drug'], screen: () => import('../prescription/DrugUse.vue') },
  'pages/stocking/order/sell': { title: '订单销售', signIn: true, screen: () => import('./StockingSales.vue') },
  'pages/stocking/patient/detail': { title: '患者详情', buttons: [{ glyph: 'fenxiang', text: '分享' }], signIn: true, screen: () => import('./PatientDetail.vue') },
  'pages/stocking/patient/index': { title: '患者管理', buttons: [{ glyph: 'jia_', text: '添加' }], signIn: true, screen: () => import('./PatientList.vue') },
  'pages/stocking/patient/add': { title: '添加新患者', signIn: true, screen: () => import('./NewPatient.vue') },
  'pages/stocking/search/index': search,
  'pages/stocking/search/result': search,
  'pages/stocking/shop/index': { title: '厂家门店', signIn: true, screen: () => import('./ShopChoice.vue') },
})
