/*
 * Runs `once` with small steps that count or list what they make, which tells a repeated answer
 * from a second run. The calls share the module's one map of requests, so each test has its own
 * address. Within the first two tests each call builds on what the earlier ones left.
 */
import { setFlagsFromString } from 'node:v8'
import { runInNewContext } from 'node:vm'
import { expect, test } from 'vitest'
import { refuse } from './refusal'
import { addNew, answeredWhile, once } from './once'

test('a request that is sent again makes another only once what it made is no more', async () => {
  const orders: { state: string }[] = []
  const place = () =>
    once({ address: 'place', userId: '1' }, { requestKey: 'k' }, async () => {
      const order = { state: 'new' }
      orders.push(order)
      // The state is first read when the step has finished, so 'unpaid' is what later calls
      // compare with, not 'new'.
      answeredWhile(
        () => order.state,
        undefined,
        () => order.state !== 'cancelled',
      )
      // Some orders need no payment, and go on within their own request.
      order.state = 'unpaid'
      return orders.length
    })
  expect(await Promise.all([place(), place()])).toEqual([1, 1])
  expect(await place()).toBe(1)
  // On another phone.
  orders[0].state = 'paid'
  await expect(place()).rejects.toThrow('已经提交成功')
  orders[0].state = 'cancelled'
  // 'cancelled' is neither the state as it was left nor one that has gone on: the step runs again
  // and counts 2, which the repeat then gets.
  expect([await place(), await place()]).toEqual([2, 2])
})

test('a correction waits for whose sign-in has run out, and leaves what is there until then', async () => {
  const addresses: string[] = []
  const save = (text: string, userId?: string) =>
    once({ address: 'save', userId }, { requestKey: 'k', text } as object, async () => (userId ? addNew(addresses, text) : refuse('请先登录')))
  await save('人民路1号', '1')
  await expect(save('人民路2号')).rejects.toThrow('请先登录')
  expect(addresses).toEqual(['人民路1号'])
  await save('人民路2号', '1')
  expect(addresses).toEqual(['人民路2号'])
})

test('nothing of what strangers send stays with the server', async () => {
  setFlagsFromString('--expose-gc')
  // Only a context created after the flag was set has `gc` among its globals.
  const collect = runInNewContext('gc') as () => void
  const sent = await Promise.all(
    [undefined, 'k'].map(async requestKey => {
      const large = { text: 'x'.repeat(1000) }
      await once({ address: 'register' }, { requestKey, large } as object, async () => 'done')
      return new WeakRef(large)
    }),
  )
  // A WeakRef holds its target until the current job ends, so collecting has to be tried again in
  // later turns.
  await expect.poll(() => (collect(), sent.filter(ref => ref.deref()).length)).toBe(0)
})
