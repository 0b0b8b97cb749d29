import type { WebSocket } from 'ws'
import type { PushCode, PushContent } from '@/common/push'
import type { ImEvent } from '@/store/txIm'
import { onConnect } from './sockets'

// The one way by which something reaches a user's phones without being asked for.

const phones = new Map<string, Set<WebSocket>>()

onConnect('/im', (socket, { id }) => {
  const open = phones.get(id) ?? new Set()
  phones.set(id, open.add(socket))
  socket.on('close', () => open.delete(socket))
})

export const isOnline = (userId: string) => !!phones.get(userId)?.size

export function send(userId: string, event: ImEvent) {
  for (const socket of phones.get(userId) ?? []) socket.send(JSON.stringify(event))
}

export const sendCommand = (userId: string, templateType: string, custom: unknown = {}) =>
  send(userId, { type: 'command', templateType, custom: JSON.stringify(custom) })

/** Sends a push message of the remote consultation. */
export const push = (userId: string, cmd: PushCode, content: PushContent = {}) =>
  sendCommand(userId, 'CMD_MVRX_MSG', { txt: JSON.stringify({ cmd: String(cmd), content }) })
