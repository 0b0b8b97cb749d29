/*
 * Exercises the message store against a replaced transport: the grouping and counting of board
 * rows, the rule that an answer is dropped once somebody else has signed in, and the sum of unread
 * chats. The tests that need a store activate a fresh Pinia and patch the user store first, since
 * the loaders take the person from there.
 */
import { createPinia, setActivePinia } from 'pinia'
import { expect, test, vi } from 'vitest'
import { setTransport } from '@/common/api'
import type { LeaveMessage } from './boardApi'
import { summaryOf, useMessages } from './messages'
import { useUser } from './user'

// Hoisted above the imports, so modules that touch localStorage while they load already find it.
// Nothing set here can be read back.
vi.hoisted(() => vi.stubGlobal('localStorage', { getItem: () => null, setItem: () => {} }))

const row = (id: string, doctorUserId: string, unReadCnt: number, time: string) =>
  ({ id, doctorUserId, doctorName: '赵明华', unReadCnt, sendTime: `2026-01-01 ${time}:00` }) as LeaveMessage

test('the summary counts unread messages, by owner and not by name', () => {
  const { unReadNum, list, lastMessage } = summaryOf([row('a', '1', 1, '10:00'), row('b', '2', 2, '12:00'), row('c', '1', 3, '12:00'), row('d', '2', 0, '13:00')])
  expect(unReadNum).toBe(6)
  expect(list.map(({ messageList }) => messageList.map(({ id }) => id))).toEqual([
    ['a', 'c'],
    ['b', 'd'],
  ])
  // Row d is the latest at 13:00 but has nothing unread, so it drops out. Of b and c, both at
  // 12:00, the earlier in the list stays.
  expect(lastMessage?.id).toBe('b')
  expect(summaryOf([row('a', '1', 0, '10:00')]).lastMessage).toBeNull()
})

test('the messages of who has left the phone never reach the next one', async () => {
  setActivePinia(createPinia())
  const signIn = (userId: string) => useUser().$patch({ loginInfo: { userId, defaultRole: { id: 'NORMAL' } } })
  let answer = (_: unknown) => {}
  setTransport(() => new Promise(resolve => (answer = resolve)))
  signIn('1001')
  const asked = useMessages().loadBoards()
  signIn('1002')
  // Called without a wait, so the request must have reached the transport synchronously. Otherwise
  // this would still be the empty function and `asked` would never settle.
  answer({ dataList: [row('a', '2101', 1, '10:00')] })
  await asked
  expect(useMessages().boards).toEqual([])
})

test('the tab counts what its rows show', async () => {
  setActivePinia(createPinia())
  useUser().$patch({ loginInfo: { userId: '1001', defaultRole: { id: 'NORMAL' } } })
  // Powers of ten give 1, 10, 100 and 1000, so a total of 1111 proves that each row counts exactly
  // once, also the one without a status.
  setTransport(async () => ['ORDER_PROCESSING', 'ORDER_FINISH', 'ORDER_CLOSE', undefined].map((orderStatus, index) => ({ orderStatus, unreadCount: 10 ** index })))
  await useMessages().countChats()
  expect(useMessages().unread).toBe(1111)
})
