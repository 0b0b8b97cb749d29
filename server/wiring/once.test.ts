import { expect, test } from 'vitest'
import { answeredWhile, once } from './once'

test('a request that is sent again gets its first answer until what it made has gone on', async () => {
  const orders: { state: string }[] = []
  const place = () =>
    once({ address: 'place', userId: '1' }, { requestKey: 'k' }, async () => {
      const order = { state: 'new' }
      orders.push(order)
      answeredWhile(() => order.state)
      // Some orders need no payment, and go on within their own request.
      order.state = 'unpaid'
      return orders.length
    })
  expect(await Promise.all([place(), place()])).toEqual([1, 1])
  expect(await place()).toBe(1)
  orders[0].state = 'paid'
  expect([await place(), await place()]).toEqual([2, 2])
})
