/*
 * Checks how typed numbers are read and why a number is refused; reading gives undefined where
 * objectionTo gives a message.
 */
import { expect, test } from 'vitest'
import { doseRange, objectionTo, ranges, readNumber } from './numbers'

test.each([
  ['12', 12],
  [' 0.5 ', 0.5],
  ['0,5', 0.5],
  ['0，5', 0.5],
  ['0。5', 0.5],
  ['０．５', 0.5],
  ['１８，５', 18.5],
  ['.5', 0.5],
  ['2.', 2],
  ['0,125', 0.125],
  ['-4,5', -4.5],
  ['－4', -4],
  ['', undefined],
  ['.', undefined],
  ['1/2', undefined],
  ['½', undefined],
  ['12a', undefined],
  ['5mg', undefined],
  ['1 2', undefined],
  ['1.2.3', undefined],
  ['1e3', undefined],
  ['10²', undefined],
  // 1200, or 1.2.
  ['1,200', undefined],
])('"%s" says %s', (text, number) => expect(readNumber(text)).toBe(number))

// The sum 0.1 + 0.2 is 0.30000000000000004, which differs from its two-decimal form. A dose of 500
// passes in mg, whose limit is far above the 200 for tablets.
test.each([
  [18.5, ranges.weight, ''],
  [1850, ranges.weight, '不能大于400'],
  [-1, ranges.money, '不能小于0'],
  [12.345, ranges.money, '最多2位小数'],
  [0.1 + 0.2, ranges.money, '最多2位小数'],
  [2.5, ranges.count, '只能填写整数'],
  [undefined, ranges.count, '只能填写整数'],
  [undefined, ranges.money, '只能填写数字和小数点'],
  [500, doseRange('片'), '不能大于200'],
  [500, doseRange('mg'), ''],
  [1000, doseRange('g'), '不能大于200'],
])('%s of %o: "%s"', (number, range, objection) => expect(objectionTo(number, range)).toBe(objection))
