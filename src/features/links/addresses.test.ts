import { expect, test, vi } from 'vitest'
import { webAddress } from '@/platform/address'
import { bookingAddress, drugAddress, followUpAddress, IMUrl, liveAddress, siteTitle } from './addresses'

vi.stubGlobal('location', { origin: 'https://app.example' })

const user = { id: '1001', userName: '王 & 秀兰', mobilePhone: '13800000001' }
const LIVE = '/weixinH5/vzk-mkbs/index.html'
const FOLLOW_UP = '/hug-web/c/user/chenghe/1003'

test.each([
  [
    'a broadcast',
    liveAddress({ id: '42', businessSysCode: 'ABC' }, user),
    `${LIVE}#/pages/mkbs/live?id=42&C=ABC&visitSource=HEALTH_APP&userId=1001&userName=%E7%8E%8B%20%26%20%E7%A7%80%E5%85%B0&mobilePhone=13800000001&iso=1`,
  ],
  ['the broadcasts, for nobody', liveAddress({}, null), `${LIVE}?C=MYZB&visitSource=HEALTH_APP`],
  ['a booking without a phone number', bookingAddress(null), '/Vitanest/api/app/yuxinlink/toYuxinGuahao?mobilePhone='],
  ['the follow-up', followUpAddress('13800000001'), `${FOLLOW_UP}?urlType=7&mobileNo=13800000001`],
  ['a pharmacist, without a drug', IMUrl({ mobileNo: '13800000001' }), `${FOLLOW_UP}?urlType=8&mobileNo=13800000001&msgTitle=&msgUrl=`],
  [
    'a pharmacist, about a drug',
    IMUrl({ drugName: '维生素C&D', drugUrl: drugAddress('d1') }),
    `${FOLLOW_UP}?urlType=8&mobileNo=&msgTitle=%E7%BB%B4%E7%94%9F%E7%B4%A0C%26D&msgUrl=https%3A%2F%2Fapp.example%2FweixinH5%2Fshare%2FimDrug%2Findex.html%23%2F%3Fid%3Dd1`,
  ],
])('%s', (_, address, expected) => expect(address).toBe(expected))

test('a page is named by what it is, and one from elsewhere by its host, whose end counts', () => {
  expect([followUpAddress(), IMUrl({}), liveAddress({}, null), '/mobile/x.html'].map(address => siteTitle(address))).toEqual(['用药随访', '药师咨询', '名医讲堂', '澄禾健康'])
  expect(siteTitle('/mobile/privacy.html', '隐私政策')).toBe('隐私政策')
  expect(siteTitle('https://shop.example/x')).toBe('外部网页 shop.example')
  expect(siteTitle('https://app.example.account.log-in.elsewhere.example/')).toBe('外部网页 …in.elsewhere.example')
})

test('only web pages have an address', () => {
  expect(webAddress('http://a.example/x?y=1')).toBe('http://a.example/x?y=1')
  expect(webAddress('/mobile/privacy.html')).toBe('https://app.example/mobile/privacy.html')
  for (const text of ['', 'javascript:alert(1)', ' javascript://x', 'data:text/html,x', 'file:///etc/passwd', 'pages/me/index', 'http://']) expect(webAddress(text), text).toBe('')
})
