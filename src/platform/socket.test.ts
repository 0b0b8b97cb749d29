/*
 * Drives `openSocket` through silent and never-standing connections on fake clocks and measures
 * when it opens the next one. FakeSocket takes the place of the global WebSocket and records its
 * instances, so a longer `opened` list means a replacement. Events sent through `phone` play the
 * returning user or network.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { openSocket, PING, PONG } from './socket'

/** One whose server may fall silent. Like a browser's, it takes its time to close such a connection. */
class FakeSocket {
  static OPEN = 1
  static opened: FakeSocket[] = []
  static stands = true
  static answers = true
  readyState = 0
  sent: string[] = []
  onopen?: (() => void) | null
  onmessage?: ((event: { data: string }) => void) | null
  onclose?: (() => void) | null
  constructor() {
    FakeSocket.opened.push(this)
    if (FakeSocket.stands) setTimeout(() => this.open(), 100)
  }
  open() {
    this.readyState = 1
    this.onopen?.()
  }
  send(text: string) {
    this.sent.push(text)
    // The switch is read when the ping goes out, so one sent just before the silence still gets
    // its pong.
    if (FakeSocket.answers && text === PING) setTimeout(() => this.onmessage?.({ data: PONG }), 100)
  }
  close() {
    this.readyState = 2
    // So late that a replacement within seconds can't have waited for `onclose`.
    setTimeout(() => this.onclose?.(), 60_000)
  }
}

const phone = new EventTarget()
const happens = (event: string) => phone.dispatchEvent(Object.assign(new Event(event), { persisted: true }))
const opened = () => FakeSocket.opened.length
/** Lets the time pass until another connection is asked for; answers how long it took, in seconds. */
function untilReplaced() {
  const before = opened()
  let seconds = 0
  // The limit ends the loop when nothing is replaced, so 200 means that no new connection came.
  for (; opened() === before && seconds < 200; seconds++) vi.advanceTimersByTime(1000)
  return seconds
}

beforeEach(() => {
  vi.useFakeTimers()
  Object.assign(FakeSocket, { opened: [], stands: true, answers: true })
  vi.stubGlobal('WebSocket', FakeSocket)
  vi.stubGlobal('location', { href: 'http://phone.localhost/' })
  const { addEventListener, removeEventListener } = { addEventListener: phone.addEventListener.bind(phone), removeEventListener: phone.removeEventListener.bind(phone) }
  vi.stubGlobal('addEventListener', addEventListener)
  vi.stubGlobal('removeEventListener', removeEventListener)
  vi.stubGlobal('document', { visibilityState: 'visible', addEventListener, removeEventListener })
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

test('a connection that died without a word is replaced at once, one that answers stays', () => {
  const [onMessage, onState] = [vi.fn(), vi.fn()]
  const socket = openSocket('/im', { heartbeat: true, onMessage, onState })
  vi.advanceTimersByTime(65_000)
  happens('visibilitychange')
  happens('online')
  vi.advanceTimersByTime(65_000)
  expect(opened()).toBe(1)

  FakeSocket.answers = false
  // Pings go out every 10 s and wait 10 s for an answer: silent from 130 s, asked at 140 s,
  // replaced at 150 s.
  expect(untilReplaced()).toBeLessThanOrEqual(20)
  vi.advanceTimersByTime(200)
  expect(onState.mock.calls.flat()).toEqual(['connecting', 'open', 'lost', 'connecting', 'open'])
  // What the dead one says after all is of no more use.
  FakeSocket.opened[0].onmessage?.({ data: '{"type":"refused"}' })
  expect(onMessage).not.toHaveBeenCalled()

  socket.close()
  happens('online')
  vi.advanceTimersByTime(200_000)
  expect(opened()).toBe(2)
})

test.each<[string, seconds: number, () => void]>([
  ['the user comes back to the app', 5, () => happens('visibilitychange')],
  ['the browser brings the page back', 5, () => happens('pageshow')],
  ['the network returns', 5, () => happens('online')],
  ['something was sent', 10, () => void 0],
])('it is found out sooner when %s', (_, seconds, event) => {
  const socket = openSocket('/im', { heartbeat: true, onMessage() {} })
  // The ping of 10 s is answered by 10.1 s. Left alone, the next one at 20 s would run out at 30
  // s, 19 s from here, so 5 and 10 are truly sooner.
  vi.advanceTimersByTime(11_000)
  FakeSocket.answers = false
  event()
  socket.send({})
  expect(untilReplaced()).toBeLessThanOrEqual(seconds)
  socket.close()
})

test('one that never comes to stand is tried again', () => {
  FakeSocket.stands = false
  const socket = openSocket('/im', { onMessage() {} })
  // The whole time allowed to connect; coming back then cuts the next attempt's to 5 s, even
  // without heartbeats.
  expect(untilReplaced()).toBe(20)
  happens('visibilitychange')
  expect(untilReplaced()).toBe(5)
  socket.close()
})

test('one that can’t be asked is replaced for whoever comes back after a long silence, and only then', () => {
  const socket = openSocket('/ws', { onMessage() {} })
  vi.advanceTimersByTime(30_000)
  happens('visibilitychange')
  // After 29.9 s of silence, below the limit of 60 s, coming back starts no timer. By the second
  // return 230 s have passed, so the connection gets 5 s to be heard.
  expect(untilReplaced()).toBe(200)
  happens('visibilitychange')
  expect(untilReplaced()).toBe(5)
  expect(FakeSocket.opened[0].sent).toEqual([])
  socket.close()
})
