import { onNetworkChange } from './network'

export type SocketState = 'open' | 'connecting' | 'lost'

interface Options<T> {
  onMessage: (message: T) => void
  onState?: (state: SocketState) => void
  /** The server answers heartbeats: a connection that died without a word, as when the phone slept, is found out and replaced. */
  heartbeat?: boolean
}

export const PING = 'ping'
export const PONG = 'pong'
const HEARTBEAT_EVERY = 10_000

const FIRST_PAUSE = 500
const LONGEST_PAUSE = 30_000

/** What a text from outside holds; nothing when it is no JSON. */
export function readJson<T>(text = ''): T | undefined {
  try {
    return JSON.parse(text)
  } catch {
    return undefined
  }
}

/** A connection that carries JSON and comes back by itself, after pauses that grow, or at once when the network returns. */
export function openSocket<T>(address: string, { onMessage, onState, heartbeat }: Options<T>) {
  let socket: WebSocket | undefined
  let pause = FIRST_PAUSE
  let timer: ReturnType<typeof setTimeout> | undefined
  let closed = false
  /** Something was heard since the last heartbeat. */
  let heard = true

  function checkLife() {
    if (socket?.readyState !== WebSocket.OPEN) return
    if (!heard) return socket.close()
    heard = false
    socket.send(PING)
  }

  function connect() {
    clearTimeout(timer)
    if (closed || (socket && socket.readyState <= WebSocket.OPEN)) return
    onState?.('connecting')
    const current = (socket = new WebSocket(new URL(address, location.href.replace(/^http/, 'ws'))))
    current.onopen = () => {
      pause = FIRST_PAUSE
      heard = true
      onState?.('open')
    }
    current.onmessage = ({ data }) => {
      heard = true
      const message = readJson<T>(data)
      if (message) onMessage(message)
    }
    current.onclose = () => {
      if (closed || current !== socket) return
      onState?.('lost')
      timer = setTimeout(connect, pause)
      pause = Math.min(pause * 2, LONGEST_PAUSE)
    }
  }

  const stopWatching = onNetworkChange(connected => {
    if (connected) connect()
    else socket?.close()
  })
  const heartbeats = heartbeat ? setInterval(checkLife, HEARTBEAT_EVERY) : undefined
  connect()

  return {
    /** Answers whether the message could go. */
    send(message: unknown) {
      const open = socket?.readyState === WebSocket.OPEN
      if (open) socket!.send(JSON.stringify(message))
      return open
    },
    close() {
      closed = true
      clearTimeout(timer)
      clearInterval(heartbeats)
      stopWatching()
      socket?.close()
    },
  }
}

export type Socket = ReturnType<typeof openSocket>
