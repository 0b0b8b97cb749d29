/*
 * Checks the sentence that usageText joins from a drug's fields, and how amountText reads single
 * amounts.
 */
import { expect, test } from 'vitest'
import { amountText, usageText } from './usage'

// A "1" as unit or frequency counts as unsaid, so the third row keeps the method alone. 50 without
// a unit drops out, but "适量", being no number, needs none.
test.each([
  ['饭后口服，一次0.5片，每日两次，首剂量加倍', { drugMethod: '饭后口服', dosage: '.5', dosageUnit: '片', frequency: '每日两次', firstDoubleFlag: '1' }],
  ['外用', { drugMethod: '外用', dosage: '', dosageUnit: '支', firstDoubleFlag: '0' }],
  ['饭后口服', { drugMethod: '饭后口服', dosage: '2', dosageUnit: '1', frequency: '1' }],
  ['饭后口服，每日两次', { drugMethod: '饭后口服', dosage: '50', frequency: '每日两次' }],
  ['一次适量', { dosage: '适量' }],
  ['一次1片，备注：第一周每次半片', { dosage: 1, dosageUnit: '片', freqDetail: ' 第一周每次半片 ' }],
  ['一次1片', { dosage: 1, dosageUnit: '片' }],
  ['', { dosage: 0, dosageUnit: '片' }],
  ['', {}],
] as const)('a usage tells what is known of it: %s', (text, usage) => expect(usageText(usage)).toBe(text))

test('amounts are read as they were meant, however a server writes them', () => {
  expect(['.5', '1.0', 2, '0', null, '适量'].map(amountText)).toEqual(['0.5', '1', '2', '0', '', '适量'])
})
