import type { WebSocket } from 'ws'
import type { Command } from '@/common/agreed'
import type { PushCode, PushContent } from '@/common/push'
import type { ChatEvent, ChatServer } from '@/platform/chat/records'
import type { Person } from '../tables/people'
import { refuse, result } from './answer'
import { count, listOf, record, text } from './fields'
import { sendFrame } from './frames'
import { isTold } from './plain'
import { onConnect } from './sockets'

// The one way by which something reaches a user's phones without being asked for. What the chat sends and reads goes over it too.

/** What a phone asks comes as it was sent: each answer reads it. */
type ChatAnswers = { [Name in keyof ChatServer]: (caller: Person, asked: unknown) => ReturnType<ChatServer[Name]> }

const phones = new Map<string, Set<WebSocket>>()
let answers: ChatAnswers

export const answerChat = (handlers: ChatAnswers) => void (answers = handlers)

const question = record({ call: count, name: text, args: listOf(asked => asked, 1) })

/** How long a phone may be away, for a reload or in a tunnel, before nobody counts on its user. */
const PATIENCE = 60_000
const farewells = new Map<string, NodeJS.Timeout>()
const gone = new Set<string>()
const followers: ((userId: string) => unknown)[] = []

/** Whether somebody's phone answers, or did a moment ago. */
export const isInReach = (userId: string) => !gone.has(userId)
/** Hears who can't be reached any more, or can again. */
export const followReach = (hear: (userId: string) => unknown) => void followers.push(hear)
const tellOfReach = (userId: string) => followers.forEach(hear => hear(userId))

function leave(userId: string) {
  gone.add(userId)
  tellOfReach(userId)
}

/** With what a user signs in to the chat. */
export const signatureFor = (userId: string) => `sig-${userId}`

onConnect(
  '/im',
  (socket, person) => {
    const open = phones.get(person.id) ?? new Set()
    phones.set(person.id, open.add(socket))
    clearTimeout(farewells.get(person.id))
    if (gone.delete(person.id)) tellOfReach(person.id)
    socket.on('close', () => {
      open.delete(socket)
      if (!open.size) farewells.set(person.id, setTimeout(leave, PATIENCE, person.id).unref())
    })
    return async frame => {
      const {
        call,
        name,
        args: [asked],
      } = question(frame)
      const { resultCode, resultMessage, data } = await result(() => {
        const answer = Object.hasOwn(answers, name) ? answers[name as keyof ChatServer] : refuse('不支持的请求')
        return answer(person, asked)
      })
      socket.send(JSON.stringify({ answer: call, data, error: resultCode ? resultMessage : undefined }))
    }
  },
  (person, named) => named.get('userId') === person.id && named.get('sig') === signatureFor(person.id),
)

export function send(userId: string, event: ChatEvent) {
  for (const socket of phones.get(userId) ?? []) socket.send(JSON.stringify(event))
}

export function sendCommand(userId: string, templateType: Command, custom: unknown = {}) {
  if (isTold(templateType)) send(userId, { type: 'command', templateType, custom: JSON.stringify(custom) })
}

/** Lets the phones of these people read again what has changed. */
export const sendCommandTo = (userIds: Iterable<string | undefined>, templateType: Command) => {
  for (const userId of new Set(userIds)) if (userId) sendCommand(userId, templateType)
}

/** What somebody has read on one phone is read on their others. */
export const tellOfReading = (reader: string) => {
  if ((phones.get(reader)?.size ?? 0) > 1) sendCommand(reader, 'CMD_MESSAGES_READ')
}

/** Sends a push message of the remote consultation. */
export function push(userId: string, cmd: PushCode, content: PushContent = {}) {
  const message = JSON.stringify({ cmd: String(cmd), content })
  sendCommand(userId, 'CMD_MVRX_MSG', { txt: message })
  sendFrame(userId, { cmd: 5, content: message })
}
