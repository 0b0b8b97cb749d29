import { formatAddress } from '../address'
import { openSocket, type Socket, type SocketState } from '../socket'
import { NoAnswer, Refusal } from '../userError'
import type { ChatEvent, ChatServer, ChatSignature, MessageQuery, NewMessage } from './records'

// What carries the chat: signing in, sending, reading back, and what arrives by itself. Another provider's client takes this
// file's place; what the chain alone knows of a chat, such as who of its members is the doctor, is asked of the chain.

interface Listener {
  /** Where the chat server is. */
  address: string
  onEvent: (event: ChatEvent) => void
  onState: (state: SocketState) => void
}

type Answer = { answer: number; data?: unknown; error?: string }

const PATIENCE = 15_000

let socket: Socket | undefined
let lastCall = 0
/** Calls without an answer yet. They are sent again when the connection comes back. */
const calls = new Map<number, { frame: object; end: (error?: Error, data?: unknown) => void }>()

/** Connects a user to the chat server; the connection comes back by itself. */
export function userLogin({ userId, sig }: ChatSignature, { address, onEvent, onState }: Listener) {
  socket?.close()
  socket = openSocket<ChatEvent | Answer>(formatAddress(address, { userId, sig }), {
    heartbeat: true,
    onMessage(message) {
      if (!('answer' in message)) return onEvent(message)
      const { answer, error, data } = message
      calls.get(answer)?.end(error === undefined ? undefined : new Refusal(error), data)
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
function ask<Name extends keyof ChatServer>(name: Name, ...args: Parameters<ChatServer[Name]>) {
  const call = ++lastCall
  const frame = { call, name, args }
  return new Promise<ReturnType<ChatServer[Name]>>((resolve, reject) => {
    const timer = setTimeout(() => end(new NoAnswer()), PATIENCE)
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

export const sendMessage = (message: NewMessage) => ask('send', message)
export const readMessages = (query: MessageQuery) => ask('messages', query)
