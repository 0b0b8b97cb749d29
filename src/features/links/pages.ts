import { pages } from '@/platform/pages'

const webPage = () => import('./WebPage.vue')

export default pages({
  'pages/middle/index': { title: '澄禾健康', screen: () => import('./MiddlePage.vue') },
  'pages/web-view/webindex': { title: '预约挂号', screen: webPage, props: { site: 'booking' } },
  'pages/web-view/newweb': { screen: webPage },
  'pages/web-view/yst': { screen: webPage },
  'pages/web-view/follow': { title: '用药随访', screen: webPage, props: { site: 'followUp' } },
  'pages/web-view/index': { buttons: [{ glyph: 'fenxiang', text: '分享' }], screen: () => import('./WebArticle.vue') },
  'pages/web-view/remotePresc': { title: '远程问诊', signIn: true, screen: () => import('./RemotePresc.vue') },
  'pages/web-view/live': { title: '名医直播', screen: webPage, props: { site: 'live' } },
})
