/*
 * Checks what `useLoad` leaves in its record when a later answer is empty, fails or comes too
 * late. Each test hands in its own fetch function, which fixes the order of the answers. Notices
 * are mocked, so the first test can tell that no toast was shown.
 */
import { expect, test, vi } from 'vitest'
import { FORBIDDEN, GONE } from '@/common/agreed'
import { existing, RequestError } from '@/common/request'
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

test.each([
  ['stays while the server is out of reach', undefined, { data: '张三', isGone: false }],
  ['stays where the server can’t tell it now', '500', { data: '张三', isGone: false }],
  ['goes once it was deleted', GONE, { data: undefined, isGone: true }],
  ['goes once it isn’t the user’s to read any more', FORBIDDEN, { data: undefined, isGone: true }],
])('a record that was read before %s', async (_, code, expected) => {
  // The first reload pops the only name; the second finds the array empty and rejects with the
  // code of its table row.
  const answers = ['张三']
  const person = useLoad(async () => answers.pop() ?? Promise.reject(new RequestError('就诊人不存在', code)))
  await person.reload()
  await person.reload()
  expect(person).toMatchObject({ ...expected, error: '就诊人不存在' })
})

test('what the user has just changed isn’t undone by an answer that was on its way', async () => {
  let answer = (_: string[]) => {}
  const history = useLoad(() => new Promise<string[]>(resolve => (answer = resolve)))
  const asked = history.reload()
  // `put` raises the generation, so the answer to the earlier request no longer matches and is
  // dropped. `put` also clears `busy`, which that request then leaves alone.
  history.put([])
  answer(['二甲双胍'])
  await asked
  expect(history).toMatchObject({ data: [], busy: false })
})
