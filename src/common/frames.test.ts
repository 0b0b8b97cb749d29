/*
 * Plays the server against openFrames with a fake WebSocket, which keeps what the client sends and
 * lets a test speak as the other end. Opening is fired by hand, and the log-in goes out in answer
 * to it. Push messages land in one shared array, emptied in place before each test.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { openFrames } from './frames'
import type { CmdMessage } from './push'

/** The server's end of the connection. */
class Line {
  static OPEN = 1
  static last: Line
  readyState = 1
  sent: Record<string, unknown>[] = []
  onopen?: () => void
  onmessage?: (event: { data: string }) => void
  constructor() {
    Line.last = this
  }
  send = (text: string) => void this.sent.push(JSON.parse(text))
  close() {}
  says = (frame: unknown) => this.onmessage?.({ data: typeof frame === 'string' ? frame : JSON.stringify(frame) })
}

vi.stubGlobal('WebSocket', Line)
vi.stubGlobal('location', { href: 'http://app.example/' })
vi.stubGlobal('navigator', { userAgent: 'Mozilla/5.0 (Phone; Android 13) Mobile' })
vi.stubGlobal('document', { body: {}, addEventListener() {} })
for (const name of ['addEventListener', 'removeEventListener', 'innerHeight', 'devicePixelRatio']) vi.stubGlobal(name, () => {})
// Answers any key with the JSON text "T1", from which the log-in frames get their deviceId.
vi.stubGlobal('localStorage', { getItem: () => '"T1"' })

const heard: CmdMessage[] = []
beforeEach(() => void heard.splice(0))

function connect(kind: 'doctor' | 'app') {
  openFrames(kind, '2001', message => heard.push(message))
  Line.last.onopen!()
  return Line.last
}

test('each socket logs in with the fields and the spelling of its own', () => {
  expect(connect('doctor').sent).toEqual([{ msgtype: 1, cmd: 1, token: '2001', sender: '2001', deviceId: 'T1' }])
  // Model and system are joined without a gap, so "Phone; Android 13" and "13" end in 1313.
  expect(connect('app').sent).toEqual([{ msgType: 1, cmd: 1, flag: 1, token: '2001', sender: '2001', deviceId: 'T1', platform: 'Phone; Android 1313', platformversion: '13' }])
})

test('heartbeats are answered, a doctor logs in again when a peer comes, and only push messages are heard', () => {
  const line = connect('doctor')
  // The text '2' is a heartbeat as well, because a doctor's command is turned into a number.
  // Neither the 4 nor the two unreadable frames lead to an answer or a message.
  for (const frame of [{ cmd: 2 }, { cmd: '2' }, { cmd: 3, sender: '9' }, { cmd: 4, sender: '9' }, 'no JSON', { cmd: 5, content: '{' }]) line.says(frame)
  expect(line.sent.map(({ cmd, msgtype }) => [cmd, msgtype])).toEqual([
    [1, 1],
    [2, 4],
    [2, 4],
    [1, 1],
  ])
  line.says({ cmd: 5, content: '{"cmd":"230","content":{"cid":"t1"}}' })
  expect(heard).toEqual([{ cmd: '230', content: { cid: 't1' } }])
})
