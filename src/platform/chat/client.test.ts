/*
 * Follows one unanswered call through a new connection and a sign-out, with a socket that records
 * frames and opens on demand.
 */
import { expect, test, vi } from 'vitest'
import { readMessages, userLogin, userLogout } from './client'

const sent = vi.hoisted(() => [] as unknown[])
const connection = vi.hoisted(() => ({ open: () => {} }))
vi.mock('../socket', () => ({
  openSocket: (_: string, { onState }: { onState: (state: string) => void }) => {
    connection.open = () => onState('open')
    return { send: (frame: unknown) => sent.push(frame), close: () => {} }
  },
}))

test('what waits for an answer survives a new connection, but never goes out in the name of the next user', async () => {
  const connect = () => userLogin({ sdkappid: 1, userId: '2001', sig: 'sig' }, { address: '/im', onEvent: () => {}, onState: () => {} })
  connect()
  const question = readMessages({ chatId: '1001' })
  connect()
  connection.open()
  // One frame from the call itself, one repeated when the second connection opens.
  expect(sent).toHaveLength(2)

  userLogout()
  await expect(question).rejects.toThrow('已退出登录')
  connect()
  connection.open()
  // Still two: signing out has rejected the call and dropped it from those to repeat.
  expect(sent).toHaveLength(2)
})
