import { pages } from '@/platform/pages'

export default pages({
  'pages/drug-remind/drugTime': { title: '用药时间', ownHeader: true },
  'pages/drug-remind/drugFreq': { title: '用药频次', ownHeader: true },
  'pages/drug-remind/drugCycle': { title: '用药周期', ownHeader: true },
  'pages/drug-remind/add': { title: '添加用药计划', ownHeader: true },
  'pages/drug-remind/detail': { title: '用药计划详情' },
  'pages/drug-remind/index': { title: '用药提醒', ownHeader: true },
  'pages/drug-remind/drug/index': { title: '选择药品', ownHeader: true },
  'pages/drug-remind/eva/list': { title: '用药评价', ownHeader: true },
  'pages/drug-remind/eva/add': { title: '用药评价', ownHeader: true },
  'pages/drug-remind/patient/index': { title: '选择患者', ownHeader: true },
})
