import { expect, test, vi } from 'vitest'
import { ask, userLogin, userLogout } from './client'

const sent = vi.hoisted(() => [] as unknown[])
const connection = vi.hoisted(() => ({ open: () => {} }))
vi.mock('../socket', () => ({
  openSocket: (_: string, { onState }: { onState: (state: string) => void }) => {
    connection.open = () => onState('open')
    return { send: (frame: unknown) => sent.push(frame), close: () => {} }
  },
}))

test('what waits for an answer survives a new connection, but never goes out in the name of the next user', async () => {
  const connect = () => userLogin({ onEvent: () => {}, onState: () => {} })
  connect()
  const deletion = ask('deleteConversation', 'C2C2001')
  connect()
  connection.open()
  expect(sent).toHaveLength(2)

  userLogout()
  await expect(deletion).rejects.toThrow('已退出登录')
  connect()
  connection.open()
  expect(sent).toHaveLength(2)
})
