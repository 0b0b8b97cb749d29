import { expect, test, vi } from 'vitest'
import { $request, messageOf, RequestError } from './request'

vi.mock('@/platform/http', () => ({ http: async () => ({ status: 200, body: { resultCode: 0, data: { rows: [{ id: 'a', note: null, files: [{ size: null }] }], total: 0 } } }) }))
vi.mock('./storage', () => ({ $storage: { getData: () => null } }))

test('what a server leaves empty is missing to the app', async () => {
  const { rows } = await $request<{ rows: { note?: string[]; files: { size?: number }[] }[] }>('/list')
  const [{ note = ['none'], files: [{ size = 1 }] }] = rows
  expect([note, size]).toEqual([['none'], 1])
})

test('users read what servers and the app say to them, and no program’s errors', () => {
  const failure = () => (undefined as unknown as { drug: string }).drug
  let broken: unknown
  try { failure() } catch (error) { broken = error }
  expect([new RequestError('库存不足', '7'), new Error('支付未完成'), broken, 'text'].map(error => messageOf(error))).toEqual(['库存不足', '支付未完成', '出错了', '出错了'])
})
