/*
 * Ties page paths to titles and to screens that are imported when their `screen` function is
 * called. One screen can serve two paths: `props` then tells it which case it shows, as
 * `ofPartner` does for `PrescDetail.vue`.
 */
import { pages } from '@/platform/pages'

/**
 * Shared by both history paths below, so a change here reaches both. The pharmacist's entry
 * spreads it and adds `reviewed`; the other uses it as it is.
 */
const history = { title: '处方记录', signIn: true, screen: () => import('./History.vue') }

export default pages({
  'pages/remotePresc/components/storeDtl': { title: '门店详情', screen: () => import('./ShopPage.vue') },
  'pages/remotePresc/historyPresc/selectHistoryPresc': { title: '远程问诊-选择历史处方', signIn: true, screen: () => import('./VisitChoice.vue') },
  'pages/remotePresc/historyPresc/addOtherHistoryPresc': { title: '远程问诊-添加其他历史处方', signIn: true, screen: () => import('./VisitForm.vue') },
  'pages/remotePresc/presc/index': { title: '问诊记录', signIn: true, screen: () => import('./PatientRecords.vue') },
  'pages/remotePresc/presc/billingPackage': { title: '门店套餐', signIn: true, screen: () => import('./ShopPackage.vue') },
  'pages/remotePresc/presc/detail': { title: '问诊详情', signIn: true, screen: () => import('./PrescDetail.vue') },
  'pages/remotePresc/presc/thirdPresc': { title: '三方处方记录', signIn: true, screen: () => import('./PartnerPrescs.vue') },
  'pages/remotePresc/presc/thirdDetail': { title: '问诊详情', signIn: true, screen: () => import('./PrescDetail.vue'), props: { ofPartner: true } },
  'pages/remotePresc/presc/recordPresc': { title: '问诊记录', signIn: true, screen: () => import('./ShopRecords.vue') },
  'pages/video-diagnose/pharmacist/history': { ...history, props: { reviewed: true } },
  'pages/video-diagnose/presc/history': history,
})
