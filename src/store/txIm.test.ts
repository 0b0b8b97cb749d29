/*
 * Runs the chat store against a fake client that records each signature and hands over the state
 * callback, through which the test opens and loses the connection.
 */
import { createPinia, setActivePinia } from 'pinia'
import { expect, test, vi } from 'vitest'
import type { SocketState } from '@/platform/socket'
import { useTxIm } from './txIm'

/**
 * Hoisted, because the mock factories below are moved above ordinary variables.
 */
const chat = vi.hoisted(() => ({ signatures: [] as string[], tell: (_: SocketState) => {} }))
vi.mock('@/platform/chat/client', () => ({
  userLogin({ sig }: { sig: string }, { onState }: { onState: typeof chat.tell }) {
    chat.signatures.push(sig)
    chat.tell = onState
  },
}))
vi.mock('@/platform/network', () => ({ onNetworkChange: () => () => {}, onDeadLine: () => {} }))
vi.mock('./user', () => ({ isStillHere: () => true }))
let issued = 0
vi.mock('./api', () => ({ getTencentImSig: async () => ({ userId: '1001', sig: `${++issued}` }) }))

test('a living connection is kept, and a lost one signs in anew with a signature that holds', async () => {
  setActivePinia(createPinia())
  const txIm = useTxIm()
  const signIn = () => txIm.initTxSig({ id: '1001', role: 'NORMAL' })
  await signIn()
  chat.tell('open')
  await signIn()
  expect(chat.signatures).toEqual(['1'])

  chat.tell('lost')
  await signIn()
  expect(chat.signatures).toHaveLength(2)
  // The second sign-in fetched 2 but kept the connection; the loss itself asks for 3, so this
  // log-in carries 4.
  expect(Number(chat.signatures[1])).toBeGreaterThan(2)
})
