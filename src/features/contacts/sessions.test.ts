/*
 * Checks the time limits of sessions and whose ids a newly saved session carries. A fake transport
 * answers by endpoint address and collects what would be saved, while the tests answer the dialogs
 * through notices.
 */
import { createPinia, setActivePinia } from 'pinia'
import { expect, test, vi } from 'vitest'
import { setTransport } from '@/common/api'
import { notices } from '@/platform/notices'
import { useUser } from '@/store/user'
import { getImTempByGroup, getSingleAssLatestImTemp, getTempSessionOutTimeLength, saveImTempSessionAss } from './sessionApi'
import { isLive, reStartTempChatSession, sessionLength, startTempChatSession } from './sessions'

// Hoisted above the imports, so that localStorage exists if a module reads it while loading.
vi.hoisted(() => vi.stubGlobal('localStorage', { getItem: () => null, setItem: () => {} }))

test('a session lasts until its last second, and says how long', () => {
  const session = { sessionEndTimeStamp: 5000, doctorUserId: '', cloudUserId: '' }
  // The current time is cut to whole seconds: 4999 becomes 4000, below the end of 5000, but 5999
  // becomes 5000 and no longer is.
  expect([4999, 5000, 5999].map(now => isLive(session, now))).toEqual([true, false, false])
  expect([30, 59, 60, 90, 1440].map(sessionLength)).toEqual(['30分钟', '59分钟', '1.00小时', '1.50小时', '24.00小时'])
})

test.each([
  { who: 'a doctor', userId: '2001' },
  { who: 'an assistant after another doctor of the team has spoken', userId: '2003', assistantRoleFlag: '1' as const },
])("a group's new session names the group and its assistant: $who", async ({ userId, assistantRoleFlag }) => {
  setActivePinia(createPinia())
  useUser().$patch({ loginInfo: { userId, defaultRole: { id: 'DOCTOR' } }, assistantRoleFlag })
  const saved: unknown[] = []
  setTransport(async ({ address }, param) => {
    if (address === getTempSessionOutTimeLength.address) return 30
    // The last speaker, 2005, differs from the chat's doctor, 2001, so the expected 2001 shows
    // that the last session doesn't decide. It names no assistant either, which leaves the chat's
    // assistId.
    if (address === getImTempByGroup.address) return { cloudUserId: '1001', doctorUserId: '2005', groupId: 'g1', sessionEndTimeStamp: 0 }
    if (address === saveImTempSessionAss.address) saved.push(param)
    return null
  })
  const restarted = reStartTempChatSession({ cloudUserId: '1001', doctorUserId: '2001', isGroup: true, assistId: '2003', groupId: 'g1' })
  // The restart stays pending until the modal is answered, so it can't be awaited first. Until a
  // modal exists the callback throws and waitFor tries again.
  await vi.waitFor(() => notices.modals[0].answer('confirm'))
  await restarted
  expect(saved).toEqual([{ cloudUserId: '1001', doctorUserId: '2001', enterpriseId: '1', assistantUserId: '2003', isGroup: '1', groupId: 'g1' }])
})

test('an assistant who turns to a patient for one doctor speaks in no session of another', async () => {
  setActivePinia(createPinia())
  useUser().$patch({ loginInfo: { userId: '2003', defaultRole: { id: 'DOCTOR' } }, assistantRoleFlag: '1' })
  const saved: unknown[] = []
  setTransport(async ({ address }, param) => {
    // Still live for a minute, but for doctor 2001: being live isn't enough to reuse it for 2002.
    if (address === getSingleAssLatestImTemp.address) return { cloudUserId: '1001', doctorUserId: '2001', assistantUserId: '2003', sessionEndTimeStamp: Date.now() + 60_000 }
    if (address === getTempSessionOutTimeLength.address) return 30
    if (address === saveImTempSessionAss.address) saved.push(param)
    return null
  })
  const started = startTempChatSession({ cloudUserId: '1001', doctorUserId: '2002' })
  // Index 1 is the second choice, chatting with the patient directly, hence isGroup "0" below.
  await vi.waitFor(() => notices.sheets[0].answer(1))
  await vi.waitFor(() => notices.modals[0].answer('confirm'))
  await started
  expect(saved).toMatchObject([{ doctorUserId: '2002', isGroup: '0' }])
})
