import { expect, test, vi } from 'vitest'
import { openSocket, PING, PONG } from './socket'

test('a connection that died without a word is replaced, one that answers stays', () => {
  vi.useFakeTimers()
  let answers = true
  const opened: FakeSocket[] = []
  class FakeSocket {
    static OPEN = 1
    readyState = 1
    onopen?: () => void
    onmessage?: (event: { data: string }) => void
    onclose?: () => void
    constructor() {
      opened.push(this)
    }
    send(text: string) {
      if (answers && text === PING) this.onmessage?.({ data: PONG })
    }
    close() {
      this.readyState = 3
      this.onclose?.()
    }
  }
  vi.stubGlobal('WebSocket', FakeSocket)
  vi.stubGlobal('location', { href: 'http://phone.localhost/' })
  vi.stubGlobal('addEventListener', () => {})
  vi.stubGlobal('removeEventListener', () => {})

  const onMessage = vi.fn()
  const socket = openSocket('/im', { heartbeat: true, onMessage })
  vi.advanceTimersByTime(60_000)
  expect(opened.length).toBe(1)
  answers = false
  vi.advanceTimersByTime(21_000)
  expect(opened.length).toBe(2)
  expect(onMessage).not.toHaveBeenCalled()

  socket.close()
  vi.advanceTimersByTime(60_000)
  expect(opened.length).toBe(2)
  vi.useRealTimers()
  vi.unstubAllGlobals()
})
