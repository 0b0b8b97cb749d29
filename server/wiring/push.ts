import type { WebSocket } from 'ws'
import type { PushCode, PushContent } from '@/common/push'
import type { ChatEvent, ChatServer } from '@/platform/chat/records'
import type { Person } from '../tables/people'
import { refuse, result } from './answer'
import { count, listOf, record, text } from './fields'
import { sendFrame } from './frames'
import { once } from './once'
import { onConnect } from './sockets'

// The one way by which something reaches a user's phones without being asked for. The chat asks its server over it too.

/** What a phone asks comes as it was sent: each answer reads it. */
type ChatAnswers = { [Name in keyof ChatServer]: (caller: Person, asked: unknown) => ReturnType<ChatServer[Name]> }

const phones = new Map<string, Set<WebSocket>>()
let answers: ChatAnswers

export const answerChat = (handlers: ChatAnswers) => void (answers = handlers)

const question = record({ call: count, name: text, args: listOf(asked => asked, 1) })

onConnect('/im', (socket, person) => {
  const open = phones.get(person.id) ?? new Set()
  phones.set(person.id, open.add(socket))
  socket.on('close', () => open.delete(socket))
  return async frame => {
    const { call, name, args: [asked] } = question(frame)
    const { resultCode, resultMessage, data } = await result(() => {
      const answer = Object.hasOwn(answers, name) ? answers[name as keyof ChatServer] : refuse('不支持的请求')
      return once({ address: name, userId: person.id }, asked, async () => answer(person, asked))
    })
    socket.send(JSON.stringify({ answer: call, data, error: resultCode ? resultMessage : undefined }))
  }
})

export const isOnline = (userId: string) => !!phones.get(userId)?.size

export function send(userId: string, event: ChatEvent) {
  for (const socket of phones.get(userId) ?? []) socket.send(JSON.stringify(event))
}

export const sendCommand = (userId: string, templateType: string, custom: unknown = {}) =>
  send(userId, { type: 'command', templateType, custom: JSON.stringify(custom) })

/** Sends a push message of the remote consultation. */
export function push(userId: string, cmd: PushCode, content: PushContent = {}) {
  const message = JSON.stringify({ cmd: String(cmd), content })
  sendCommand(userId, 'CMD_MVRX_MSG', { txt: message })
  sendFrame(userId, { cmd: 5, content: message })
}
