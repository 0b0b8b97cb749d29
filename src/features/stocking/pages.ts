import { pages } from '@/platform/pages'

export default pages({
  'pages/stocking/index': { ownHeader: true },
  'pages/stocking/add': { ownHeader: true },
  'pages/stocking/detail': { ownHeader: true },
  'pages/stocking/cancel': { ownHeader: true },
  'pages/stocking/components/order-result/success': { ownHeader: true },
  'pages/stocking/dispatch/index': { ownHeader: true },
  'pages/stocking/dispatch/confirm': { ownHeader: true },
  'pages/stocking/doctor/index': { ownHeader: true },
  'pages/stocking/drug/newAdd': { ownHeader: true },
  'pages/stocking/drug/add': { ownHeader: true },
  'pages/stocking/drug/usage': { ownHeader: true },
  'pages/stocking/order/sell': { ownHeader: true },
  'pages/stocking/patient/detail': { buttons: [{ glyph: 'fenxiang' }] },
  'pages/stocking/patient/index': { ownHeader: true },
  'pages/stocking/patient/add': { ownHeader: true },
  'pages/stocking/search/index': { ownHeader: true },
  'pages/stocking/search/result': { ownHeader: true },
  'pages/stocking/shop/index': { ownHeader: true },
})
