import { pages } from './pages'

/** The phone's own screens, which pages open like others. */
export default pages({
  'phone/scanner': { title: '扫一扫', screen: () => import('./Scanner.vue') },
  'phone/document': { title: '查看文件', needs: ['address'], screen: () => import('./DocumentViewer.vue') },
})
