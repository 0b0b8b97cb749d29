/*
 * Ties the sales, stock and product paths to their titles, header buttons and screens.
 */
import { pages } from '@/platform/pages'

/**
 * The import runs when this function is called, not when the table is built.
 */
const board = () => import('./SalesBoard.vue')

/**
 * The keys have no leading slash, whereas `openBatches` navigates to '/pages/inventory/detailList'
 * with one. Renaming a key means changing such calls too, since they hold the path as plain text.
 */
export default pages({
  'pages/inventory/detailList': { title: '库存明细', signIn: true, screen: () => import('./StockBatches.vue') },
  'pages/inventory/index': { title: '库存管理', buttons: [{ text: '更多' }], signIn: true, screen: () => import('./StockList.vue') },
  'pages/product/index': { title: '产品管理', signIn: true, screen: () => import('./ProductsAndShops.vue') },
  'pages/sales/product': { title: '产品选择', signIn: true, screen: () => import('./ProductChoice.vue') },
  'pages/sales/index': { title: '销售管理', ownHeader: true, signIn: true, screen: board },
  'pages/sales/test': { title: '销售管理(TEST)', ownHeader: true, signIn: true, screen: () => import('./StackedBoard.vue') },
  'pages/sales/choosedrug': { title: '选择药品', signIn: true, buttons: [{ text: '完成' }], screen: () => import('./DrugChoice.vue') },
  'pages/sales/apply': { title: '申请下载', signIn: true, screen: () => import('./DownloadForm.vue') },
  'pages/sales/download': { title: '下载明细', signIn: true, buttons: [{ text: '申请' }], screen: () => import('./Downloads.vue') },
  'pages/sales/saledrug': { title: '销售明细', signIn: true, screen: () => import('./SalesDetails.vue') },
})
