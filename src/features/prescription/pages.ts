import { pages } from '@/platform/pages'

export default pages({
  'pages/drug/pick': { title: '选药', search: { placeholder: '搜索药品' } },
  'pages/drug/use': { title: '用法用量' },
  'pages/mvrxDoctor/drug/pick': { title: '选择药品', screen: () => import('./DrugPick.vue') },
  'pages/mvrxDoctor/drug/use': { title: '用法用量', needs: ['drug'], screen: () => import('./DrugUse.vue') },
  'pages/mvrxDoctor/presc/instructions': { title: '药品说明书', needs: ['drug'], screen: () => import('./DrugInstructions.vue') },
  'pages/remotePresc/historyPresc/selectHistoryPresc': { title: '远程问诊-选择历史处方' },
  'pages/remotePresc/historyPresc/addOtherHistoryPresc': { title: '远程问诊-添加其他历史处方' },
  'pages/remotePresc/presc/index': { title: '问诊记录', ownHeader: true },
  'pages/remotePresc/presc/billingPackage': { title: '门店套餐', ownHeader: true },
  'pages/remotePresc/presc/detail': { title: '问诊详情', ownHeader: true },
  'pages/remotePresc/presc/thirdPresc': { title: '三方处方记录' },
  'pages/remotePresc/presc/thirdDetail': { title: '处方详情', ownHeader: true },
  'pages/remotePresc/presc/recordPresc': { title: '问诊记录' },
  'pages/video-diagnose/pharmacist/history': { title: '处方记录' },
  'pages/video-diagnose/presc/history': { title: '处方记录' },
})
