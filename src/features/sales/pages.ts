import { pages } from '@/platform/pages'

export default pages({
  'pages/inventory/detailList': { title: '库存明细' },
  'pages/inventory/index': { title: '库存管理', buttons: [{ text: '更多' }] },
  'pages/product/index': { title: '产品管理' },
  'pages/sales/product': { title: '产品选择' },
  'pages/sales/index': { title: '销售管理', ownHeader: true },
  'pages/sales/test': { title: '销售管理(TEST)', ownHeader: true },
  'pages/sales/choosedrug': { title: '选择药品', ownHeader: true },
  'pages/sales/apply': { title: '申请下载' },
  'pages/sales/download': { title: '下载明细', ownHeader: true },
  'pages/sales/saledrug': { title: '销售明细' },
})
