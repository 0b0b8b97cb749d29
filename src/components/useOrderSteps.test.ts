/*
 * Checks which buttons `useOrderSteps` gives an order, how it sorts them, and what a double tap
 * sends.
 */
import { expect, test, vi } from 'vitest'
import { openSteps } from '@/common/orders'
import { useOrderSteps } from './useOrderSteps'

type Step = '查看物流' | '取消订单' | '确认收货'
interface Order {
  isSent: boolean
}

test('what takes an order back stands first and never stands out; the likeliest step runs once, and the orders are read again', async () => {
  const [send, reload] = [vi.fn(() => Promise.resolve()), vi.fn()]
  const steps = useOrderSteps<Order, Step>({
    open: order => openSteps<Order, Step>(order, { 查看物流: ({ isSent }) => isSent, 取消订单: true, 确认收货: ({ isSent }) => isSent }),
    reload,
    steps: { 查看物流: () => {}, 取消订单: () => {}, 确认收货: { ask: async () => true, send, busyText: '' } },
  })
  const shown = (order: Order) => steps(order).map(({ text, isMain }) => `${text}${isMain ? '!' : ''}`)
  // Being last makes a step the main one, except where it takes something back: 取消订单 alone gets no
  // mark.
  expect(shown({ isSent: false })).toEqual(['取消订单'])
  expect(shown({ isSent: true })).toEqual(['取消订单', '查看物流', '确认收货!'])

  const receive = steps({ isSent: true })[2]
  // The first tap sets `isTaken` before it waits for `ask`, so the second returns without sending.
  await Promise.all([receive.take(), receive.take()])
  expect([send.mock.calls.length, reload.mock.calls.length]).toEqual([1, 1])
})
