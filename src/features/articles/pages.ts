import { pages } from '@/platform/pages'

export default pages({
  'pages/normal/article/index': { title: '热门资讯' },
  'pages/normal/article/detail': { title: '资讯详情', buttons: [{ glyph: 'fenxiang' }, { glyph: 'shoucang1' }] },
  'pages/normal/article/detail-video': { title: '视频详情', buttons: [{ glyph: 'shoucang1' }] },
  'pages/normal/article/detail-web-view': { title: '资讯详情', buttons: [{ glyph: 'fenxiang' }, { glyph: 'shoucang1' }] },
  'pages/normal/charity/index': { title: '慈善援助' },
  'pages/normal/charity/detail': { title: '援助药品详情', buttons: [{ glyph: 'fenxiang' }] },
})
