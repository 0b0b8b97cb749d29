/*
 * Drives the line of everybody but doctors through a fake `openFrames`, with no network. Sign-ins
 * go through the real user store, whose changes the watcher behind `$initWebScoket` follows. The
 * lines it opens land in `lines`, where the test reads their holders and speaks as the server.
 * Each step builds on the state the former one left.
 */
import { createPinia, setActivePinia } from 'pinia'
import { nextTick } from 'vue'
import { expect, test, vi } from 'vitest'
import { on } from '@/common/bus'
import type { openFrames } from '@/common/frames'
import type { CmdMessage } from '@/common/push'
import { useWebscoket } from './betterSocket'
import type { Role } from './records'
import { useUser } from './user'

vi.stubGlobal('localStorage', { getItem: () => null, setItem() {}, removeItem() {} })
/**
 * Closed lines stay listed, so the length counts openings while `open` gives those that stand.
 */
const { lines } = vi.hoisted(() => ({ lines: [] as { userId: string; closed?: boolean; hear: (message: CmdMessage) => void }[] }))
vi.mock('@/common/frames', () => ({
  openFrames: ((_kind, userId, hear, onState) => {
    const line: (typeof lines)[number] = { userId, hear }
    lines.push(line)
    onState?.('open')
    return { readyState: 1, send: () => true, close: () => void (line.closed = true) }
  }) as typeof openFrames,
}))

setActivePinia(createPinia())

async function signIn(userId: string, role: Role = 'NORMAL') {
  useUser().setLoginInfo(userId ? { userId, defaultRole: { id: role } } : {})
  await nextTick()
}
const open = () => lines.filter(({ closed }) => !closed).map(({ userId }) => userId)

test('the line of everybody but doctors waits to be started, and ends with its user', async () => {
  const start = async (force?: boolean) => {
    await useWebscoket().$initWebScoket(force)
    await nextTick()
  }
  await start()
  await signIn('2001', 'DOCTOR')
  await start()
  expect(lines).toEqual([])

  // The earlier starts were for another `loginInfo`, so they open nothing for this user.
  await signIn('1001')
  expect(open()).toEqual([])
  await start()
  await start()
  expect([open(), lines.length, useWebscoket().readyState]).toEqual([['1001'], 1, 1])
  // Force clears `started` for a tick: the watcher closes the first line, then opens a second.
  await start(true)
  expect([open(), lines.length]).toEqual([['1001'], 2])

  const heard: CmdMessage[] = []
  on('vzWebScoketUpdate', message => heard.push(message))
  const message = { cmd: '101', content: {} }
  lines[1].hear(message)
  expect(heard).toEqual([message])

  await signIn('')
  expect([open(), useWebscoket().readyState]).toEqual([[], 3])
  await signIn('3001', 'SENDER')
  expect(open()).toEqual([])
})
