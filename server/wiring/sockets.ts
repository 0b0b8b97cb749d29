import type { IncomingMessage, Server } from 'node:http'
import type { Duplex } from 'node:stream'
import { WebSocketServer, type WebSocket } from 'ws'
import { PING, PONG, readJson } from '@/platform/socket'
import type { Person } from '../tables/people'
import { addressOf, callerOf, MAX_BODY } from './answer'
import { guarded } from './guard'
import { checkFiles, tellOfFiles } from './readers'
import { endSessions, Session } from './sessions'

/** Hears each frame of a connection. One that it refuses ends the connection. */
type Hear = (frame: unknown) => unknown
type Accept = (socket: WebSocket, person: Person, request: IncomingMessage) => Hear | void
/** What a connection's address has to say of its user, where it says anything. */
type Fits = (person: Person, named: URLSearchParams) => boolean

const accepts = new Map<string, { accept: Accept; fits: Fits }>()

const HEARTBEAT_EVERY = 15_000

/** Ends the connection of a phone that is gone without a word, or whose user has signed out. */
function keepAlive(socket: WebSocket, request: IncomingMessage) {
  let alive = true
  const heartbeat = setInterval(() => {
    if (!alive || !callerOf(request)) return socket.terminate()
    alive = false
    socket.ping()
  }, HEARTBEAT_EVERY)
  socket.on('pong', () => (alive = true))
  socket.on('close', () => clearInterval(heartbeat))
}

/** Takes the websocket connections of signed-in users under a path. */
export const onConnect = (path: string, accept: Accept, fits: Fits = () => true) => void accepts.set(path, { accept, fits })

const connections = new Map<WebSocket, { userId: string; phone: string }>()
/** Phones that were there and have gone, by the names that their sessions give them. */
const gone = new Set<string>()
export const isGone = (phone = '') => gone.has(phone)

/** Signs an account out on every phone. */
export function signOutEverywhere(userId: string) {
  endSessions(userId)
  for (const [socket, connection] of connections) if (connection.userId === userId) socket.close()
}

export function connectSocket(server: Server) {
  const sockets = new WebSocketServer({ noServer: true, maxPayload: MAX_BODY, perMessageDeflate: { threshold: 1000 } })

  function upgrade(request: IncomingMessage, stream: Duplex, head: Buffer) {
    const { pathname, search, searchParams } = addressOf(request)
    const known = accepts.get(pathname)
    if (!known && server.listenerCount('upgrade') > 1) {
      // Vite's own connection, in development. It can't read every address.
      request.url = pathname + search
      return
    }
    const person = callerOf(request)
    if (!known || !person || !known.fits(person, searchParams)) return void stream.end(`HTTP/1.1 ${known ? '401 Unauthorized' : '404 Not Found'}\r\n\r\n`)
    sockets.handleUpgrade(request, stream, head, socket => {
      const { phone } = new Session(request)
      connections.set(socket, { userId: person.id, phone })
      gone.delete(phone)
      socket.on('error', () => socket.terminate())
      socket.on('close', () => {
        connections.delete(socket)
        if (![...connections.values()].some(connection => connection.phone === phone)) gone.add(phone)
      })
      keepAlive(socket, request)
      const send = socket.send.bind(socket)
      socket.send = (text: string) => {
        tellOfFiles(text, person.id)
        send(text)
      }
      const hear = known.accept(socket, person, request)
      const receive = (text: string) => {
        if (text === PING) return socket.send(PONG)
        const frame = readJson(text)
        checkFiles(frame, person.id)
        return hear?.(frame)
      }
      socket.on('message', data =>
        guarded(
          () => receive(String(data)),
          () => socket.terminate(),
        ),
      )
    })
  }

  server.prependListener('upgrade', (request, stream, head) => {
    // A phone may be gone before it is answered.
    stream.on('error', () => stream.destroy())
    void guarded(
      () => upgrade(request, stream, head),
      () => stream.destroy(),
    )
  })
}
