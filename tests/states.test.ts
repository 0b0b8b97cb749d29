/*
 * Hands one order in a state the app has no entry for to the state predicates of six record
 * modules and to three step lists, and expects no predicate to hold and no step to be offered.
 */
import { expect, test } from 'vitest'
import * as advice from '@/features/advisedDrugs/records'
import { stepsOf as adviceSteps } from '@/features/advisedDrugs/orderSteps'
import * as consultations from '@/features/consultations/records'
import { stepsOf as consultSteps } from '@/features/consultations/orderSteps'
import * as deliveries from '@/features/delivery/records'
import { stepsOf as shopSteps, stateOf } from '@/features/shopOrders/orderSteps'
import * as shopOrders from '@/features/shopOrders/records'
import * as stockings from '@/features/stocking/records'
import * as wishes from '@/features/wishes/records'

/**
 * One object carries the state under four field names, so it can be put to each kind of order; `as
 * never` is assignable to every parameter type.
 */
const NEWER = { orderStatus: 'PAUSED', dealState: 'PAUSED', state: 'PAUSED', sellFlag: 'PAUSED' } as never

test('of an order whose state only a newer server knows nothing is taken for granted, and nothing can be done', () => {
  // Exported functions without a `states` property yield an empty array, which flatMap drops.
  const asked = [advice, consultations, deliveries, shopOrders, stockings, wishes].flatMap(kind =>
    Object.entries(kind).flatMap(([name, is]) => (typeof is === 'function' && 'states' in is ? [[name, (is as (order: object) => boolean)(NEWER)]] : [])),
  )
  // Without this floor the next check would also pass on an empty list, for instance if `states`
  // were renamed.
  expect(asked.length).toBeGreaterThan(30)
  expect(asked.filter(([, holds]) => holds)).toEqual([])
  expect([stateOf(NEWER).text, stockings.sellState('paused').text]).toEqual(['', '未知'])
  expect([...adviceSteps(NEWER, 'list'), ...consultSteps(NEWER, 'doctor', ''), ...shopSteps(NEWER, 'buyer')]).toEqual([])
})
