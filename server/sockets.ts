/*
 * Routes websocket upgrades to handlers by path. onConnect keeps one handler for a path, a later
 * one replacing it; on an upgrade the handler is looked up, then the caller, and only then is the
 * handshake completed and the socket handed over.
 */
import type { IncomingMessage, Server } from 'node:http'
import { WebSocketServer, type WebSocket } from 'ws'
import { callerOf } from './answer'
import type { Person } from './people'

type Accept = (socket: WebSocket, person: Person, request: IncomingMessage) => void

const accepts = new Map<string, Accept>()

/** Takes the websocket connections of signed-in users under a path. */
export const onConnect = (path: string, accept: Accept) => void accepts.set(path, accept)

export function connectSocket(server: Server) {
  const sockets = new WebSocketServer({ noServer: true })
  server.on('upgrade', (request, stream, head) => {
    // Only the path counts, not the query. The base is needed because request.url is relative.
    const accept = accepts.get(new URL(request.url ?? '/', 'http://local').pathname)
    if (!accept) return // Vite's own connection, in development
    const person = callerOf(request)
    // An upgrade comes without a response object, so the refusal is written to the stream by hand.
    if (!person) return void stream.end('HTTP/1.1 401 Unauthorized\r\n\r\n')
    sockets.handleUpgrade(request, stream, head, socket => accept(socket, person, request))
  })
}
