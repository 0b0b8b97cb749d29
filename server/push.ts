/*
 * Keeps every user's open sockets, sends events over them and answers the calls that the chat
 * makes on the same sockets. A connection to /im joins its person's set and leaves it on closing.
 * push wraps its content for sendCommand, which hands it to send. answerChat has to supply the
 * handlers before the first call comes in.
 */
import type { WebSocket } from 'ws'
import type { PushCode, PushContent } from '@/common/push'
import type { ChatEvent, ChatServer } from '@/platform/chat/records'
import { result } from './answer'
import type { Person } from './people'
import { onConnect } from './sockets'

// The one way by which something reaches a user's phones without being asked for. The chat asks its server over it too.

type ChatAnswers = { [Name in keyof ChatServer]: (caller: Person, ...args: Parameters<ChatServer[Name]>) => ReturnType<ChatServer[Name]> }

/**
 * A set stays here after its last socket has closed, so isOnline asks for its size and not for its
 * presence.
 */
const phones = new Map<string, Set<WebSocket>>()
let answers: ChatAnswers

export const answerChat = (handlers: ChatAnswers) => void (answers = handlers)

onConnect('/im', (socket, person) => {
  const open = phones.get(person.id) ?? new Set()
  phones.set(person.id, open.add(socket))
  socket.on('close', () => open.delete(socket))
  socket.on('message', async frame => {
    const { call, name, args } = JSON.parse(String(frame)) as { call: number; name: keyof ChatServer; args: [never] }
    // Own names only, so an inherited one such as toString is not taken for a handler. An unknown
    // name gets no reply.
    if (!Object.hasOwn(answers, name)) return
    const { resultCode, resultMessage, data } = await result(() => answers[name](person, ...args))
    // Several calls may be under way at once; the number sent back tells which one this answers.
    socket.send(JSON.stringify({ answer: call, data, error: resultCode ? resultMessage : undefined }))
  })
})

export const isOnline = (userId: string) => !!phones.get(userId)?.size

export function send(userId: string, event: ChatEvent) {
  // For a user without an open socket the event is dropped, not kept.
  for (const socket of phones.get(userId) ?? []) socket.send(JSON.stringify(event))
}

export const sendCommand = (userId: string, templateType: string, custom: unknown = {}) =>
  send(userId, { type: 'command', templateType, custom: JSON.stringify(custom) })

/** Sends a push message of the remote consultation. */
export const push = (userId: string, cmd: PushCode, content: PushContent = {}) =>
  sendCommand(userId, 'CMD_MVRX_MSG', { txt: JSON.stringify({ cmd: String(cmd), content }) })
