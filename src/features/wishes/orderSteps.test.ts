/*
 * Checks which steps `stepsOf` offers for a finished wish whose order waits to be shipped,
 * depending on `inquiry`, the inquiry status and the reader.
 */
import { expect, test } from 'vitest'
import { stepsOf } from './orderSteps'
import type { WishOrder } from './records'

// The first two columns only fill the test's name. The last tells whether the customer is asked in
// the list.
test.each([
  ['the shop', 'while nobody has told it', false, '0', true],
  ['the partner hospital', 'while nobody has told it', true, '0', true],
  ['the partner hospital', 'not while its doctor is at it', true, '1', false],
  ['the partner hospital', 'not after it has refused', true, '99', false],
  ['the shop', 'after the hospital has refused', false, '99', true],
])('who takes the drugs of a wish is asked for %s, %s', (_, _when, inquiry, divuduInquiryStatus, isAsked) => {
  const order = { id: 'o', dealState: 'WAIT_SHIP', otcFlag: true, divuduInquiryStatus }
  const wish = { dealState: 'FINISH', reserveOrderMstResp: order, inquiry } as WishOrder & { inquiry: boolean }
  expect(stepsOf(wish, 'customer', 'list').includes('完善信息')).toBe(isAsked)
  // What the hospital has refused is settled by the pharmacist, or given up.
  const isRefused = inquiry && divuduInquiryStatus === '99'
  // True only for the third row: '99' without `inquiry`, as in the last, doesn't count as refused.
  expect([stepsOf(wish, 'pharmacist', 'page').includes('完善信息'), stepsOf(wish, 'customer', 'page').includes('申请退款')]).toEqual([isRefused, isRefused])
})
