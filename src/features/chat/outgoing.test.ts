import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { setTransport } from '@/common/api'
import { emit } from '@/common/bus'
import { RequestError } from '@/common/request'
import type { MessageBody } from '@/platform/chat/records'
import type { NewLeaveMessage } from '@/store/boardApi'
import { useOutgoing } from '@/store/outgoing'
import { useUser } from '@/store/user'
import { add, resume, sendAgain } from './outgoing'

// The queue calls `addEventListener` while it is being loaded, so the stub must exist before the
// imports run.
vi.hoisted(() => {
  vi.stubGlobal('addEventListener', () => {})
  vi.stubGlobal('navigator', { onLine: true })
})
/**
 * Read at each upload, so a test can let the network recover midway.
 */
const files = vi.hoisted(() => ({ isPoor: false }))
vi.mock('@/components/upload', () => ({
  async upload() {
    if (files.isPoor) throw new RequestError('上传失败，请检查网络')
    return { realAccessUrl: '/files/1' }
  },
}))
vi.mock('@/platform/http', () => ({ downloadFile: async () => new Blob() }))
vi.mock('@/platform/storage', async original => ({ ...(await original<object>()), keepFile: async () => {}, keptFile: async () => {}, dropFile: async () => {} }))

/** What arrived, and how the server answers just now. */
const server = { arrived: [] as string[], answer: (_: string) => {} }
// The answer comes first: when it throws, the message is not recorded as arrived.
setTransport(async (_, param) => {
  const { msgJson } = param as NewLeaveMessage
  server.answer(msgJson)
  server.arrived.push(msgJson)
  return null
})
const lose = () => {
  throw new RequestError('请求失败')
}

const text = (content: string): MessageBody => ({ type: 'TEXT', content })
/**
 * The queue is named after both ids, as in "2101 2101", so another `toUserId` means a separate
 * queue.
 */
const write = (body: MessageBody, toUserId = '2101') => add({ fromUserId: '1001', toUserId, doctorId: toUserId }, body)
const failures = () => useOutgoing().items.map(({ failure, isRefused = false }) => [failure, isRefused])
const signIn = (userId: string) => (useUser().loginInfo = { userId })

// The store must be renewed before the sign-in, which writes into it.
beforeEach(() => {
  setActivePinia(createPinia())
  signIn('1001')
  Object.assign(server, { arrived: [], answer: () => {} })
  files.isPoor = false
})

test('what found no way goes before what is written later, once there is one', async () => {
  server.answer = lose
  for (const words of ['一', '二']) await write(text(words))
  await expect.poll(failures).toEqual([
    ['请求失败', false],
    ['请求失败', false],
  ])
  server.answer = () => {}
  await write(text('三'))
  await expect.poll(() => server.arrived).toEqual(['一', '二', '三'])
  expect(useOutgoing().items).toEqual([])
})

// A refused message keeps its failure through `resume`, so the queue steps over it; `sendAgain`
// clears it.
test('what was refused holds up nothing, and goes again only when its writer says so', async () => {
  server.answer = words => {
    if (words === '一') throw new RequestError('对方已注销账号', '1')
  }
  for (const words of ['一', '二']) await write(text(words))
  await expect.poll(() => server.arrived).toEqual(['二'])
  await expect.poll(failures).toEqual([['对方已注销账号', true]])
  server.answer = () => {}
  emit('pushRestored')
  await write(text('三'))
  await expect.poll(() => server.arrived).toEqual(['二', '三'])
  sendAgain(useOutgoing().items[0])
  await expect.poll(() => server.arrived).toEqual(['二', '三', '一'])
})

test('a picture too large for the network holds up no words, and one receiver no other', async () => {
  files.isPoor = true
  await write({ type: 'IMAGE', content: { url: 'blob:1' } })
  await write(text('看看这个'))
  await write(text('在吗'), '2102')
  // Sorted, because the two receivers are served side by side and either may come first.
  await expect.poll(() => server.arrived.toSorted()).toEqual(['在吗', '看看这个'])
  files.isPoor = false
  emit('pushRestored')
  await expect.poll(() => server.arrived.at(-1)).toBe('/files/1')
})

test('nothing goes out in the name of the next one on the phone', async () => {
  server.answer = lose
  await write(text('我的血糖'))
  await expect.poll(failures).toEqual([['请求失败', false]])
  server.answer = () => {}
  signIn('1002')
  resume()
  // Polling for an empty list would succeed at once, so a fixed wait gives a wrongly sent message
  // time to arrive.
  await new Promise(resolve => setTimeout(resolve, 50))
  expect([server.arrived, useOutgoing().items]).toEqual([[], []])
})
