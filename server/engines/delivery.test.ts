/*
 * Plays hand-overs between seeded clerks and checks who may open an order, who is told of it, and
 * where orders end up when an account closes. Pushing is replaced by a stub that collects user
 * ids. The tests share one set of orders and run in turn, so they pick orders by their present
 * state and not by fixed ids.
 */
import { expect, test, vi } from 'vitest'
import '../seeds/delivery'
import { personOf } from '../tables/people'
import { answerExchange, deliveries, deliveryFor, exchangesOf, handOver, leaveDeliveries } from './delivery'
import { userMessages } from './notify'

/**
 * vi.mock is lifted above the imports, so the array that its stub fills has to exist that early
 * too.
 */
const told = vi.hoisted((): string[] => [])
vi.mock('../wiring/push', () => ({ sendCommandTo: (ids: Iterable<string>) => told.push(...ids), sendCommand: () => {}, push: () => {}, whenGone: () => {}, isInReach: () => true }))

const [clerk, manager, alone] = ['3001', '3003', '3002'].map(id => personOf(id)!)
const toSend = () => deliveries.of(clerk, 'sender').find(({ state, exchangeStatus }) => state === 'ORDER_WAIT_SELLER_SEND_GOODS' && !exchangeStatus)!
const newest = (userId: string) => userMessages.find(message => message.userId === userId)?.msgContent

test('of several clerks who were asked to take an order over, the others learn who has answered', () => {
  const [giver, stranger] = ['3002', '2001'].map(id => personOf(id)!)
  const { id } = deliveries.of(giver, 'sender').find(({ exchangeStatus }) => exchangeStatus)!
  expect(deliveryFor(clerk, id).id).toBe(id)
  answerExchange(manager, id, true)
  expect(() => deliveryFor(clerk, id)).toThrow('冯丽已接单')
  expect(() => answerExchange(clerk, id, true)).toThrow('冯丽已接单')
  expect(() => deliveryFor(stranger, id)).toThrow('配送单不存在')
  // The giver is no longer the sender, and still finds the order through the exchange that names
  // them as giver.
  expect([deliveryFor(manager, id).senderId, deliveryFor(giver, id).id]).toEqual(['3003', id])
})

test('who is handed a delivery learns of it, and who handed it over learns the answer', () => {
  const order = toSend()
  // Emptied in place, because the stub writes to this very array; ids from the test before could
  // otherwise satisfy the check below.
  told.length = 0
  handOver(clerk, order.id, { toUserId: manager.id, shopId: '' })
  expect(told).toEqual(expect.arrayContaining([clerk.id, manager.id]))
  expect(newest(manager.id)).toContain('转给您')
  answerExchange(manager, order.id, true)
  expect([order.senderId, newest(clerk.id)]).toEqual([manager.id, expect.stringContaining('已接下')])
})

test('a closed account leaves no delivery behind', () => {
  const offered = deliveries.of(manager, 'sender').find(({ state }) => state === 'ORDER_WAIT_SELLER_SEND_GOODS')!
  handOver(manager, offered.id, { toUserId: clerk.id, shopId: '' })
  const open = deliveries.of(clerk, 'sender').filter(({ state }) => /WAIT/.test(state))
  leaveDeliveries(clerk)
  // Offers to the whole shop may stay open, since a colleague can still answer them.
  expect(exchangesOf(clerk, 'EXCHANGE_IN').filter(({ inUserId }) => inUserId)).toEqual([])
  expect([offered, ...open].map(({ senderId }) => senderId)).toEqual([offered, ...open].map(() => manager.id))
  expect(offered.exchangeStatus).toBeUndefined()
})

test('the only clerk of a shop leaves nothing behind there either', () => {
  const [taken, offered] = deliveries.of(manager, 'sender').filter(({ state, exchangeStatus }) => state === 'ORDER_WAIT_SELLER_SEND_GOODS' && !exchangeStatus)
  for (const { id } of [taken, offered]) handOver(manager, id, { toUserId: '', shopId: alone.shopId! })
  answerExchange(alone, taken.id, true)
  // On its way back when its clerk leaves.
  handOver(alone, taken.id, { toUserId: '', shopId: manager.shopId! })
  leaveDeliveries(alone)
  // The first is on offer to the manager's shop, so it is accepted for the manager; the second was
  // never answered, so it is declined and keeps its sender.
  expect([taken, offered].map(({ senderId, exchangeStatus }) => [senderId, exchangeStatus])).toEqual([
    [manager.id, undefined],
    [manager.id, undefined],
  ])
})
