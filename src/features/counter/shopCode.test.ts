/*
 * Runs readShopCode over codes that it must read and texts that it must refuse, at a fixed time
 * instead of the clock's.
 */
import { expect, test } from 'vitest'
import { readShopCode } from './shopCode'

const code = (payload: object) => btoa(JSON.stringify(payload))
const now = 1_000_000

// A code whose expTime equals the given time is still good, and a numeric shop comes back as a
// string.
test.each([
  ['the payload alone', code({ shopId: 's1', expTime: now }), 's1'],
  ['an address around it', `https://x/?qrcode=${code({ shopId: 7 })}`, '7'],
  ['two marks: the part between them', `a?qrcode=${code({ shopId: 's2' })}qrcode=zzz`, 's2'],
  ['line breaks in the code', code({ shopId: 's1' }).replace(/(.{4})/g, '$1\r\n'), 's1'],
])('reads %s', (_, text, shop) => expect(readShopCode(text, now)).toBe(shop))

// Expiry is judged before the shop: 999999 without any shopId gives 二维码过期.
test.each([
  ['an expired code, also without a shop', code({ expTime: now - 1 }), '二维码过期'],
  ['a code without a shop', code({}), '不是门店的二维码'],
  ['any other text', '今天天气不错', '不是门店的二维码'],
])('refuses %s', (_, text, reason) => expect(() => readShopCode(text, now)).toThrow(reason))
