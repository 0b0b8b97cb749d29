import { createPinia, setActivePinia } from 'pinia'
import { expect, test, vi } from 'vitest'
import { setTransport } from '@/common/api'
import { notices } from '@/platform/notices'
import type { LeaveMessage } from './imApi'
import { summaryOf, useTxIm } from './txIm'
import { getTempSessionOutTimeLength, saveImTempSessionAss } from './tempSessionApi'
import { isLive, sessionLength, useTxImTempSession } from './txImTempSession'
import { useUser } from './user'

vi.hoisted(() => vi.stubGlobal('localStorage', { getItem: () => null, setItem: () => {} }))

const row = (id: string, doctorUserId: string, unReadCnt: number, time: string) =>
  ({ id, doctorUserId, doctorName: '赵明华', unReadCnt, sendTime: `2026-01-01 ${time}:00` }) as LeaveMessage

test('the summary counts unread messages, by owner and not by name', () => {
  const { unReadNum, list, lastMessage } = summaryOf([row('a', '1', 1, '10:00'), row('b', '2', 2, '12:00'), row('c', '1', 3, '12:00'), row('d', '2', 0, '13:00')])
  expect(unReadNum).toBe(6)
  expect(list.map(({ messageList }) => messageList.map(({ id }) => id))).toEqual([['a', 'c'], ['b', 'd']])
  expect(lastMessage?.id).toBe('b')
  expect(summaryOf([row('a', '1', 0, '10:00')]).lastMessage).toBeNull()
})

test('a session lasts until its last second, and says how long', () => {
  const session = { sessionEndTimeStamp: 5000, doctorUserId: '', cloudUserId: '' }
  expect([4999, 5000, 5999].map(now => isLive(session, now))).toEqual([true, false, false])
  expect([30, 59, 60, 90, 1440].map(sessionLength)).toEqual(['30分钟', '59分钟', '1.00小时', '1.50小时', '24.00小时'])
})

test('without an open order the server may answer nothing', async () => {
  setActivePinia(createPinia())
  setTransport(async () => null)
  expect([await useTxIm().getOrders({ doctorId: '2001', buyerUserId: '1001' }), await useTxIm().getService('2001')]).toEqual([[], []])
})

test("a group's new session names the assistant of the group", async () => {
  setActivePinia(createPinia())
  useUser().$patch({ loginInfo: { userId: '2001', defaultRole: { id: 'DOCTOR' } } })
  const saved: unknown[] = []
  setTransport(async ({ address }, param) => {
    if (address === getTempSessionOutTimeLength.address) return 30
    if (address === saveImTempSessionAss.address) saved.push(param)
    return null
  })
  const restarted = useTxImTempSession().reStartTempChatSession({ cloudUserId: '1001', doctorUserId: '2001', isGroup: true, assistId: '2003', groupId: 'g1' })
  await vi.waitFor(() => notices.modals[0].answer('confirm'))
  await restarted
  expect(saved).toEqual([{ cloudUserId: '1001', doctorUserId: '2001', enterpriseId: '1', assistantUserId: '2003', isGroup: '1' }])
})

test('the messages of who has left the phone never reach the next one', async () => {
  setActivePinia(createPinia())
  const signIn = (userId: string) => useUser().$patch({ loginInfo: { userId, defaultRole: { id: 'NORMAL' } } })
  let answer = (_: unknown) => {}
  setTransport(() => new Promise(resolve => (answer = resolve)))
  signIn('1001')
  const asked = useTxIm().getLeaveMessageList()
  signIn('1002')
  answer({ dataList: [row('a', '2101', 1, '10:00')] })
  await asked
  expect(useTxIm().leaveMsg.list).toEqual([])
})
