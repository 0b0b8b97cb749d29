/*
 * Registers the article and charity pages by path, each with a title, a screen that is imported
 * when it is asked for and, for the detail pages, buttons.
 */
import { pages } from '@/platform/pages'

/**
 * Serves written articles and videos alike; `video: true` tells the screen which it shows.
 */
const article = () => import('./ArticlePage.vue')
const share = { glyph: 'fenxiang', text: '分享' }
const favourite = { glyph: 'shoucang1', text: '收藏' }

export default pages({
  'pages/normal/article/index': { title: '热门资讯', screen: () => import('./Articles.vue') },
  'pages/normal/article/detail': { title: '资讯详情', buttons: [share, favourite], screen: article },
  'pages/normal/article/detail-video': { title: '视频详情', buttons: [favourite], screen: article, props: { video: true } },
  'pages/normal/article/detail-web-view': { title: '资讯详情', buttons: [share, favourite], screen: () => import('./OutsideArticle.vue') },
  'pages/normal/charity/index': { title: '慈善援助', screen: () => import('./CharityAid.vue') },
  'pages/normal/charity/detail': { title: '援助药品详情', buttons: [share], screen: () => import('./CharityDrug.vue') },
})
