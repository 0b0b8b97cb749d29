/*
 * Checks until when a payment can be paid and what a corrected request does to an earlier one. The
 * first test opens a payment on a fake clock, lets time pass or ends it, and compares what the app
 * is told with what arriving money does.
 */
import { expect, test, vi } from 'vitest'
import '../seeds/people'
import { personOf } from '../tables/people'
import { once } from '../wiring/once'
import { asRead, endPayment, isPaid, openPayment, payParams, settlePayment } from './payments'

vi.hoisted(() => vi.useFakeTimers({ now: new Date('2026-03-05T09:00+08:00') }))
vi.mock('../wiring/push', () => ({ sendCommand: () => {} }))

const MINUTE = 60_000
const payer = personOf('1001')!

// A payment is open only while `until > Date.now()`, so 1 ms before the 30 minutes it can be paid
// and at exactly 30 it can't.
test.each([
  ['in time', () => vi.advanceTimersByTime(30 * MINUTE - 1), ''],
  ['at its deadline', () => vi.advanceTimersByTime(30 * MINUTE), '支付时间到期'],
  ['after its order was cancelled', endPayment, '支付时间到期'],
])('a payment %s', (_, wait, refusal) => {
  const paid = vi.fn()
  const id = openPayment({ payerId: payer.id, title: '在线购药', amount: asRead({}, [], 63), until: Date.now() + 30 * MINUTE, paid })
  wait(id)
  if (refusal) expect(() => payParams(payer, id)).toThrow(refusal)
  else expect(payParams(payer, id).payMstId).toBe(id)
  // The money may come whatever the app was told, and more than once.
  expect([settlePayment(id), settlePayment(id)]).toEqual([!refusal, false])
  expect([isPaid(payer, id), paid.mock.calls.length]).toEqual([!refusal, refusal ? 0 : 1])
})

test('nobody pays for what a correction has replaced, and what is paid is replaced by none', async () => {
  // The key stays the same while the amount changes, so a second call corrects the first and ends
  // its payment.
  const place = (amount: number) =>
    once({ address: 'place', userId: payer.id }, { requestKey: 'k', amount } as object, async () =>
      openPayment({ payerId: payer.id, title: '在线购药', amount: asRead({}, [], amount), until: Date.now() + MINUTE, paid: () => {} }),
    )
  const [first, corrected] = [await place(63), await place(32)]
  expect([settlePayment(first), settlePayment(corrected)]).toEqual([false, true])
  await expect(place(40)).rejects.toThrow('已经提交成功')
})
