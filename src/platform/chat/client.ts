import { openSocket, type Socket, type SocketState } from '../socket'
import type { ChatEvent, ChatServer } from './records'

interface Listener {
  onEvent: (event: ChatEvent) => void
  onState: (state: SocketState) => void
}

type Answer = { answer: number; data?: unknown; error?: string }

const PATIENCE = 15_000

let socket: Socket | undefined
let lastCall = 0
/** Calls without an answer yet. They are sent again when the connection comes back. */
const calls = new Map<number, { frame: object; settle: (answer: Answer) => void }>()

/** Connects to the chat server as the signed-in user; the connection comes back by itself. */
export function userLogin({ onEvent, onState }: Listener) {
  socket?.close()
  socket = openSocket<ChatEvent | Answer>('/im', {
    heartbeat: true,
    onMessage: message => ('answer' in message ? calls.get(message.answer)?.settle(message) : onEvent(message)),
    onState(state) {
      if (state === 'open') calls.forEach(({ frame }) => socket?.send(frame))
      onState(state)
    },
  })
}

/** What still waits for an answer goes with its user, never out in the name of the next one. */
export function userLogout() {
  socket?.close()
  socket = undefined
  calls.forEach(({ settle }, call) => settle({ answer: call, error: '已退出登录' }))
}

/** Asks the chat server for something; without a connection the call waits a while for it. */
export function ask<Name extends keyof ChatServer>(name: Name, ...args: Parameters<ChatServer[Name]>) {
  const call = ++lastCall
  const frame = { call, name, args }
  return new Promise<ReturnType<ChatServer[Name]>>((resolve, reject) => {
    const timer = setTimeout(() => settle({ answer: call, error: '网络不可用，请稍后重试' }), PATIENCE)
    function settle({ data, error }: Answer) {
      clearTimeout(timer)
      calls.delete(call)
      if (error === undefined) resolve(data as ReturnType<ChatServer[Name]>)
      else reject(new Error(error))
    }
    calls.set(call, { frame, settle })
    socket?.send(frame)
  })
}
