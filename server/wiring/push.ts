import type { WebSocket } from 'ws'
import type { PushCode, PushContent } from '@/common/push'
import type { ChatEvent, ChatServer } from '@/platform/chat/records'
import { readJson } from '@/platform/socket'
import { result } from './answer'
import { sendFrame } from './frames'
import type { Person } from './people'
import { onConnect } from './sockets'

// The one way by which something reaches a user's phones without being asked for. The chat asks its server over it too.

type ChatAnswers = { [Name in keyof ChatServer]: (caller: Person, ...args: Parameters<ChatServer[Name]>) => ReturnType<ChatServer[Name]> }

const phones = new Map<string, Set<WebSocket>>()
let answers: ChatAnswers

export const answerChat = (handlers: ChatAnswers) => void (answers = handlers)

onConnect('/im', (socket, person) => {
  const open = phones.get(person.id) ?? new Set()
  phones.set(person.id, open.add(socket))
  socket.on('close', () => open.delete(socket))
  socket.on('message', async frame => {
    const question = readJson<{ call: number; name: keyof ChatServer; args: [never] }>(String(frame))
    if (!question || !Object.hasOwn(answers, question.name)) return
    const { call, name, args } = question
    const { resultCode, resultMessage, data } = await result(() => answers[name](person, ...args))
    socket.send(JSON.stringify({ answer: call, data, error: resultCode ? resultMessage : undefined }))
  })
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
