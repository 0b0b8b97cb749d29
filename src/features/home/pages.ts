import { pages } from '@/platform/pages'

export default pages({
  'pages/home/index': { ownHeader: true },
  'pages/main/transferPage': { ownHeader: true },
  'pages/main/components/store/all': { title: '推荐药房' },
  'pages/shopping/index': { ownHeader: true },
  'pages/tabbar/doctor': { ownHeader: true },
})
