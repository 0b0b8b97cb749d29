import type { WebSocket } from 'ws'
import type { SocketFrame } from '@/common/frames'
import { count, record, text } from './fields'
import { onConnect } from './sockets'

// The signal server's websocket. A phone hears its push messages once it has logged in, as long as it answers heartbeats.

const HEARTBEAT_EVERY = 30_000
const logIn = record({ cmd: count, sender: text })

const loggedIn = new Map<WebSocket, string>()

onConnect('/ws', (socket, { id }) => {
  let answered = true
  const heartbeat = setInterval(() => {
    if (!answered) return socket.terminate()
    answered = false
    socket.send(JSON.stringify({ cmd: 2 }))
  }, HEARTBEAT_EVERY)
  socket.on('close', () => {
    clearInterval(heartbeat)
    loggedIn.delete(socket)
  })
  return frame => {
    answered = true
    const { cmd, sender } = logIn(frame)
    if (cmd === 1 && sender === id) loggedIn.set(socket, id)
  }
})

export function sendFrame(userId: string, frame: SocketFrame) {
  for (const [socket, id] of loggedIn) if (id === userId) socket.send(JSON.stringify(frame))
}
