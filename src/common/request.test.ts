/*
 * Drives the request functions against a mocked `http`, whose reply each test sets before it
 * calls. What is checked is therefore what `send` makes of a status and a body: data in the app's
 * own forms, null, or an error of the right kind. The mock is shared and keeps its last reply, so
 * a test that needs another must set it first.
 */
import { expect, test, vi } from 'vitest'
import { UserError } from '@/platform/userError'
import { on } from './bus'
import { setCaller } from './caller'
import { queryKnownHealth } from './agreed'
import { $request, fullUrlRequest, ifThere, messageOf, RequestError } from './request'

const http = vi.hoisted(() => vi.fn())
vi.mock('@/platform/http', () => ({ http }))
// request.ts reads the clock from storage while it loads, so `getData` must exist by then; null
// lets the clock start from 0.
vi.mock('./storage', () => ({ $storage: { getData: () => null } }))

test('what a server leaves empty is missing to the app', async () => {
  // Defaults in destructuring apply to undefined but not to null, so `note` and `size` get theirs
  // only if nulls are replaced at every depth.
  http.mockResolvedValue({ status: 200, body: { resultCode: 0, data: { rows: [{ id: 'a', note: null, files: [{ size: null }] }], total: 0 } } })
  const { rows } = await $request<{ rows: { note?: string[]; files: { size?: number }[] }[] }>('/list')
  const [
    {
      note = ['none'],
      files: [{ size = 1 }],
    },
  ] = rows
  expect([note, size]).toEqual([['none'], 1])
  http.mockResolvedValue({ status: 200, body: { resultCode: 0 } })
  expect(await $request('/record')).toBeNull()
})

test('codes and ids are texts and counts are numbers, however a server writes them', async () => {
  const data = {
    id: 7,
    roles: [{ assistantRoleFlag: 1, orderStatus: 2, drugNum: '3', unReadCnt: '0', ifShelves: 1, batchNum: '012' }],
    otcFlag: 1,
    prescriptionFlag: 0,
    videoRoomId: 100,
    sex: 2,
  }
  http.mockResolvedValue({ status: 200, body: { resultCode: 0, data } })
  expect(await $request('/record')).toEqual({
    id: '7',
    roles: [{ assistantRoleFlag: '1', orderStatus: '2', drugNum: 3, unReadCnt: 0, ifShelves: '1', batchNum: '012' }],
    otcFlag: true,
    prescriptionFlag: false,
    videoRoomId: 100,
    sex: '2',
  })
})

test('a server says in many ways that it has no such address, and a refusal or a failure is none of them', async () => {
  const answers = async (address: string, status: number, body: unknown = '') => {
    http.mockResolvedValue({ status, body })
    // An unknown address gives null and any other failure a text with its code, so one comparison
    // tells them apart; 'failed ' with nothing after it is a failure without a code.
    return ifThere(fullUrlRequest(address)).catch(({ code }: RequestError) => `failed ${code ?? ''}`)
  }
  for (const status of [404, 405, 501]) for (const address of [queryKnownHealth, '/orders']) expect(await answers(address, status)).toBeNull()
  // All of these come with status 200, so the body must tell. The last two leave `send` with an
  // empty code, which counts as a missing address for this key.
  for (const body of [{ code: 10404, message: 'no route' }, { code: 405 }, { status: 404, error: 'Not Found' }, '<!doctype html>'])
    expect(await answers(queryKnownHealth, 200, body)).toBeNull()
  for (const code of [1, 403, 500]) expect(await answers(queryKnownHealth, 200, { resultCode: code })).toBe(`failed ${code}`)
  for (const status of [500, 503]) expect(await answers(queryKnownHealth, status)).toBe('failed ')
  // The chain's own addresses have codes of their own.
  expect(await answers('/orders', 200, { resultCode: 3001 })).toBe('failed 3001')
})

test('what a GET asks with stands in its address alone', async () => {
  http.mockClear()
  http.mockResolvedValue({ status: 200, body: { resultCode: 0 } })
  await $request('/orders?state=PAID', {}, 'get')
  const [address, { method, body }] = http.mock.lastCall!
  expect([address, method, body]).toEqual(['/orders?state=PAID', 'GET', undefined])
})

test('users read what servers and the app say to them, and no program’s errors', () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const failure = () => (undefined as unknown as { drug: string }).drug
  let broken: unknown
  try {
    failure()
  } catch (error) {
    broken = error
  }
  expect([new RequestError('库存不足', '7'), new UserError('支付未完成'), new Error('Not a PDF'), broken, 'text'].map(error => messageOf(error))).toEqual([
    '库存不足',
    '支付未完成',
    '出错了',
    '出错了',
    '出错了',
  ])
  // The plain Error, the TypeError and the bare text are logged; the two UserErrors are not.
  expect(console.error).toHaveBeenCalledTimes(3)
})

test('a session that ended before the last log-in ends no other', async () => {
  const ended = vi.fn()
  on('sessionEnded', ended)
  for (const [isAnother, times] of [
    [true, 0],
    [false, 1],
  ] as const) {
    let signIn = {}
    setCaller(() => ({ userId: '1001', recordId: '1001', signIn }))
    http.mockImplementation(async () => {
      // Sign-ins are compared by identity: a new object while the request is under way stands for
      // a new log-in. The request still rejects, but `sessionEnded` is not emitted.
      if (isAnother) signIn = {}
      return { status: 200, body: { resultCode: 401 } }
    })
    await expect($request('/orders')).rejects.toThrow('登录已过期')
    expect(ended).toHaveBeenCalledTimes(times)
  }
})
