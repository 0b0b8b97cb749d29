/*
 * Maps the paths of the doctor's and the pharmacist's desks and task pages to screens that load on
 * demand, all behind a sign-in. Some paths share a component and differ by props. The paths must
 * agree with those that taskPage and useDesk spell out.
 */
import { pages } from '@/platform/pages'

export default pages({
  'pages/mvrxDoctor/main': { title: '视频接诊', ownHeader: true, signIn: true, screen: () => import('./Desk.vue') },
  'pages/mvrxDoctor/presc/index': { title: '视频接诊', signIn: true, screen: () => import('./VideoTask.vue') },
  'pages/mvrxDoctor/presc/richtext': { title: '图文接诊', signIn: true, screen: () => import('./WrittenTask.vue') },
  'pages/mvrxPh/main': { title: '视频审方', ownHeader: true, signIn: true, screen: () => import('./Desk.vue'), props: { kind: 'pharmacist' } },
  'pages/mvrxPh/presc/shop': { title: '门店审方', signIn: true, screen: () => import('./ShopPrescReview.vue') },
  'pages/mvrxPh/presc/doctor': { title: '药师审方', signIn: true, screen: () => import('./DoctorPrescReview.vue') },
  'pages/mvrxPh/presc/richtext': { title: '药师审方', signIn: true, screen: () => import('./DoctorPrescReview.vue'), props: { written: true } },
  'pages/video-diagnose/doctor/index': {
    title: '医生接诊',
    ownHeader: true,
    signIn: true,
    // The doctor's desk again, with its wording passed in; returnToDesk tries this path second,
    // after pages/mvrxDoctor/main.
    screen: () => import('./Desk.vue'),
    props: { named: { title: '医生接诊', waiting: '待接诊', none: '暂无待接诊患者', onDuty: '上线接诊', offDuty: '离线休息' } },
  },
  'pages/video-diagnose/doctor/presc': { title: '选药', signIn: true, screen: () => import('./VideoTask.vue') },
})
