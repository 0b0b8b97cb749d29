import { openSocket, type Socket, type SocketState } from '../socket'
import { UserError } from '../userError'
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
const calls = new Map<number, { frame: object; end: (error?: Error, data?: unknown) => void }>()

/** Connects to the chat server as the signed-in user; the connection comes back by itself. */
export function userLogin({ onEvent, onState }: Listener) {
  socket?.close()
  socket = openSocket<ChatEvent | Answer>('/im', {
    heartbeat: true,
    onMessage(message) {
      if (!('answer' in message)) return onEvent(message)
      const { answer, error, data } = message
      calls.get(answer)?.end(error === undefined ? undefined : new UserError(error), data)
    },
    onState(state) {
      if (state === 'open') calls.forEach(({ frame }) => socket?.send(frame))
      onState(state)
    },
  })
}

/** Why a call has no answer: its user has left. */
export class SignedOut extends Error {}

/** What still waits for an answer goes with its user, never out in the name of the next one. */
export function userLogout() {
  socket?.close()
  socket = undefined
  calls.forEach(({ end }) => end(new SignedOut('已退出登录')))
}

/** Asks the chat server for something; without a connection the call waits a while for it. */
export function ask<Name extends keyof ChatServer>(name: Name, ...args: Parameters<ChatServer[Name]>) {
  const call = ++lastCall
  const frame = { call, name, args }
  return new Promise<ReturnType<ChatServer[Name]>>((resolve, reject) => {
    const timer = setTimeout(() => end(new UserError('网络不可用，请稍后重试')), PATIENCE)
    function end(error?: Error, data?: unknown) {
      clearTimeout(timer)
      calls.delete(call)
      if (error) reject(error)
      else resolve(data as ReturnType<ChatServer[Name]>)
    }
    calls.set(call, { frame, end })
    socket?.send(frame)
  })
}
