import { createPinia, setActivePinia } from 'pinia'
import { expect, test, vi } from 'vitest'
import { setTransport } from '@/common/api'
import { notices } from '@/platform/notices'
import { useUser } from '@/store/user'
import { $linkPhIM } from './serviceLinks'

vi.hoisted(() => vi.stubGlobal('localStorage', { getItem: () => null, setItem: () => {} }))

test("a late answer opens nobody's pharmacist for the next one on the phone", async () => {
  setActivePinia(createPinia())
  const user = useUser()
  let answer = (_: unknown) => {}
  setTransport(() => new Promise(resolve => (answer = resolve)))
  const show = vi.fn(async () => true)
  user.setLoginInfo({ userId: '1001' })
  for (const reply of [{ id: 'b1', doctorUserId: '2101' }, null]) {
    const opened = $linkPhIM(show)
    user.setLoginInfo({ userId: user.userId === '1001' ? '1002' : '1001' })
    answer(reply)
    expect(await opened).toBe(false)
  }
  expect([show.mock.calls, user.phInfo, notices.toast]).toEqual([[], null, undefined])

  const opened = $linkPhIM(show)
  answer({ id: 'b2', doctorUserId: '2102' })
  expect([await opened, user.phInfo?.doctorUserId]).toEqual([true, '2102'])
})
