/*
 * Maps the paths of the advised-drug pages, for doctors and patients, to their titles, options and
 * screens. Each screen is a function around a dynamic import, so its component loads only when
 * that function is called. Every entry sets `signIn`, since these pages deal with one person's
 * orders and advice.
 */
import { pages } from '@/platform/pages'

/**
 * The keys are what other code navigates to, there with a leading slash: `leadOn` replaces the
 * form with `drugRemind/submit` while a payment is open, so renaming a key means changing its
 * callers too. `drugRedmind` and `drugRemind` are different keys. Two paths share
 * `DrugAdvice.vue`: `remindDetail` passes it `issued: true`, `jiezhen/drugRedmind` passes no props
 * and names the chat as opener.
 */
export default pages({
  'pages/doctorIM/drugRedmind/list': { title: '用药建议单', signIn: true, screen: () => import('./IssuedOrders.vue') },
  'pages/doctorIM/drugRedmind/prescribeDrugs': { title: '开药', signIn: true, screen: () => import('./Prescribe.vue') },
  'pages/doctorIM/me/drugRemind': { title: '用药建议', signIn: true, screen: () => import('./IssuedAdvice.vue') },
  'pages/doctorIM/me/remindDetail': { title: '用药建议详情', signIn: true, screen: () => import('./DrugAdvice.vue'), props: { issued: true } },
  'pages/doctorImPublic/jiezhen/drugRedmind': { title: '用药建议详情', opener: 'chat', signIn: true, screen: () => import('./DrugAdvice.vue') },
  'pages/patientIM/drugRemind/cancel': { title: '取消预约单', signIn: true, screen: () => import('./CancelOrder.vue') },
  'pages/patientIM/drugRemind/detail': { title: '预约单详情', signIn: true, screen: () => import('./OrderDetail.vue') },
  'pages/patientIM/drugRemind/drugbag': { title: '物流信息', signIn: true, screen: () => import('./Parcels.vue') },
  'pages/patientIM/drugRemind/index': { title: '预约订单', signIn: true, screen: () => import('./OrderList.vue') },
  'pages/patientIM/drugRemind/patientInfo': { title: '完善信息', signIn: true, screen: () => import('./DrugUser.vue') },
  'pages/patientIM/drugRemind/presc': { title: '详情', signIn: true, screen: () => import('./AdviceSheet.vue') },
  'pages/patientIM/drugRemind/remind': { title: '确认预约单', signIn: true, screen: () => import('./PackageBooking.vue') },
  'pages/patientIM/drugRemind/remindedit': { title: '确认预约单', signIn: true, screen: () => import('./RenewOrder.vue') },
  'pages/patientIM/drugRemind/remindhistory': { title: '申请用药', signIn: true, screen: () => import('./AskForDrugs.vue') },
  'pages/patientIM/drugRemind/selectDrugs': { title: '添加方案', signIn: true, screen: () => import('./RenewalDrugs.vue') },
  'pages/patientIM/drugRemind/selectShop': { title: '选择取药店', signIn: true, screen: () => import('./ShopChoice.vue') },
  'pages/patientIM/drugRemind/submit': { title: '填写预约单', signIn: true, screen: () => import('./AdviceBooking.vue') },
  'pages/patientIM/drugRemind/wuliu': { title: '物流信息', signIn: true, screen: () => import('./ParcelDetail.vue') },
})
