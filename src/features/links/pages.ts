import { pages } from '@/platform/pages'

export default pages({
  'pages/middle/index': { title: '澄禾健康', ownHeader: true },
  'pages/web-view/webindex': { title: '预约挂号' },
  'pages/web-view/newweb': { ownHeader: true },
  'pages/web-view/yst': {},
  'pages/web-view/follow': {},
  'pages/web-view/index': { buttons: [{ glyph: 'fenxiang' }] },
  'pages/web-view/remotePresc': { title: '远程问诊' },
  'pages/web-view/live': { title: '名医直播' },
})
