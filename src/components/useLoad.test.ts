import { expect, test, vi } from 'vitest'
import { existing } from '@/common/request'
import { useLoad } from './useLoad'

const toast = vi.hoisted(() => vi.fn())
vi.mock('@/platform/notices', () => ({ $simpleToast: toast, loading: () => () => {}, alert: vi.fn() }))

test('an answer without its record is no failure', async () => {
  const answers = [{ name: '订单' }, null]
  const order = useLoad(async () => existing(answers.shift() as { name: string }).name)
  await order.reload()
  expect(order).toMatchObject({ data: '订单', error: '' })
  await order.reload()
  expect(order).toMatchObject({ data: null, error: '', busy: false })
  expect(toast).not.toHaveBeenCalled()
})

test('what the user has just changed isn’t undone by an answer that was on its way', async () => {
  let answer = (_: string[]) => {}
  const history = useLoad(() => new Promise<string[]>(resolve => (answer = resolve)))
  const asked = history.reload()
  history.put([])
  answer(['二甲双胍'])
  await asked
  expect(history).toMatchObject({ data: [], busy: false })
})
