import type { IncomingMessage, Server } from 'node:http'
import { WebSocketServer, type WebSocket } from 'ws'
import { PING, PONG } from '@/platform/socket'
import { addressOf, callerOf, MAX_BODY } from './answer'
import type { Person } from './people'

type Accept = (socket: WebSocket, person: Person, request: IncomingMessage) => void

const accepts = new Map<string, Accept>()

const HEARTBEAT_EVERY = 15_000

/** Answers the phone's heartbeats, and ends the connection of a phone that is gone without a word. */
function keepAlive(socket: WebSocket) {
  let alive = true
  const heartbeat = setInterval(() => {
    if (!alive) return socket.terminate()
    alive = false
    socket.ping()
  }, HEARTBEAT_EVERY)
  socket.on('pong', () => (alive = true))
  socket.on('message', text => String(text) === PING && socket.send(PONG))
  socket.on('close', () => clearInterval(heartbeat))
}

/** Takes the websocket connections of signed-in users under a path. */
export const onConnect = (path: string, accept: Accept) => void accepts.set(path, accept)

const connections = new Map<WebSocket, string>()

/** Ends what an account still has open, on every phone. */
export function disconnect(userId: string) {
  for (const [socket, id] of connections) if (id === userId) socket.close()
}

export function connectSocket(server: Server) {
  const sockets = new WebSocketServer({ noServer: true, maxPayload: MAX_BODY })
  server.on('upgrade', (request, stream, head) => {
    // A phone may be gone before it is answered, or talk nonsense later. Either ends its connection, and no other.
    stream.on('error', () => stream.destroy())
    const accept = accepts.get(addressOf(request).pathname)
    if (!accept) return // Vite's own connection, in development
    const person = callerOf(request)
    if (!person) return void stream.end('HTTP/1.1 401 Unauthorized\r\n\r\n')
    sockets.handleUpgrade(request, stream, head, socket => {
      connections.set(socket, person.id)
      socket.on('error', () => socket.terminate())
      socket.on('close', () => connections.delete(socket))
      keepAlive(socket)
      accept(socket, person, request)
    })
  })
}
