/*
 * Checks the wording of durations, limits and prices, mostly at the edges: zero, missing values,
 * oversold services and free offers.
 */
import { expect, test } from 'vitest'
import type { DoctorService } from './records'
import { durationText, limitText, priceText } from './serviceTexts'

// 1500 minutes are 1 day (1440) and 60 left, so 1 hour; the 0 minutes are dropped. Undefined
// counts as 0, which leaves no part.
test.each([
  [0, ''],
  [61, '1小时1分钟'],
  [120, '2小时'],
  [1500, '1天1小时'],
  [undefined, ''],
])('%s minutes last "%s"', (minutes, text) => {
  expect(durationText(minutes)).toBe(text)
})

test('what is left of a service is never less than nothing', () => {
  expect(limitText({ limitNum: 10, usedLimitNum: 12 })).toBe('限量：10人次（余量：0人次）')
  expect(limitText({ limitNum: -1, usedLimitNum: 12 })).toBe('')
})

const service = (prices: Partial<DoctorService>) => ({ price: 50, ...prices }) as DoctorService

// A price of 0 is an offer, while a missing one is none: so a first price of 0 beats 30 and reads
// as free.
test.each([
  ['the first order is free', { firstPreferentialPrice: 0, preferentialPrice: 30 }, {}, { first: true, now: '免费', usual: '原价:¥50.00' }],
  ['a later order has the better price', { firstPreferentialPrice: 0, preferentialPrice: 30 }, { firstOrder: false }, { first: false, now: '优惠价¥30.00', usual: '原价:¥50.00' }],
  ['the user has had the first order', { firstPreferentialPrice: 9, isUseFirstPreferential: '0' }, {}, { now: '¥50.00/次' }],
  ['a later order has no better price', { firstPreferentialPrice: 0 }, { firstOrder: false }, { now: '¥50.00/次' }],
  ['free for all', { price: 0 }, {}, { now: '免费' }],
] as const)('price: %s', (_, prices, offer, text) => {
  expect(priceText(service(prices), offer)).toEqual(text)
})
