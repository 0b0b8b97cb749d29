import type { WebSocket } from 'ws'
import type { SocketFrame } from '@/common/frames'
import { readJson } from '@/platform/socket'
import { onConnect } from './sockets'

// The signal server's websocket. A phone hears its push messages once it has logged in, as long as it answers heartbeats.

const HEARTBEAT_EVERY = 30_000

const loggedIn = new Map<WebSocket, string>()

onConnect('/ws', (socket, { id }) => {
  let answered = true
  const heartbeat = setInterval(() => {
    if (!answered) return socket.terminate()
    answered = false
    socket.send(JSON.stringify({ cmd: 2 }))
  }, HEARTBEAT_EVERY)
  socket.on('message', text => {
    answered = true
    const frame = readJson<SocketFrame>(String(text))
    if (frame?.cmd === 1 && frame.sender === id) loggedIn.set(socket, id)
  })
  socket.on('close', () => {
    clearInterval(heartbeat)
    loggedIn.delete(socket)
  })
})

export function sendFrame(userId: string, frame: SocketFrame) {
  for (const [socket, id] of loggedIn) if (id === userId) socket.send(JSON.stringify(frame))
}
