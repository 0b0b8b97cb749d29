/*
 * Checks which of a refund's three steps are reached, when, and how the last one reads, for
 * histories that include refusals, failures and second attempts.
 */
import { expect, test } from 'vitest'
import type { RefundState } from './records'
import { refundSteps } from './refunds'

// The newest entry stands first.
const progress = (...states: RefundState[]) => refundSteps(states.map((refundRequestState, place) => ({ refundRequestState, createTime: String(states.length - place) })))

// Each row holds the states with the newest first, the time expected for each step, and a piece of
// the last step's text. Times count up from the oldest entry: in the second attempt SUCCESS is
// '4', and replaces the '3' that FAIL had left.
test.each<[string, RefundState[], string[], RegExp]>([
  ['waits for the shop', ['WAIT_AUDIT'], ['1', '1', ''], /审核通过/],
  ['is approved', ['AUDITED', 'WAIT_AUDIT'], ['1', '2', ''], /审核通过/],
  ['is paid', ['SUCCESS', 'AUDITED', 'WAIT_AUDIT'], ['1', '2', '3'], /审核通过/],
  ['is paid at the second attempt', ['SUCCESS', 'FAIL', 'AUDITED', 'WAIT_AUDIT'], ['1', '2', '4'], /审核通过/],
  ['hasn’t arrived', ['FAIL', 'AUDITED', 'WAIT_AUDIT'], ['1', '2', '3'], /未能到账/],
  ['is asked for again after a refusal', ['WAIT_AUDIT', 'REJECTED', 'WAIT_AUDIT'], ['3', '3', ''], /审核通过/],
  ['is refused', ['REJECTED', 'WAIT_AUDIT'], ['1', '1', '2'], /已被驳回/],
  ['has no history', [], ['', '', ''], /审核通过/],
])('a refund that %s', (_, states, times, outcome) => {
  const steps = progress(...states)
  expect(steps.map(({ time }) => time)).toEqual(times)
  // A step without a time must not count as reached.
  expect(steps.map(({ idea }) => idea)).toEqual(times.map(Boolean))
  expect(steps[2].name).toMatch(outcome)
})
