import { onNetworkChange, onWake, tellOfDeadLine } from './network'

export type SocketState = 'open' | 'connecting' | 'lost'

interface Options<T> {
  onMessage: (message: T) => void
  onState?: (state: SocketState) => void
  /** The server answers heartbeats, so that a silent connection can be asked whether it still lives. */
  heartbeat?: boolean
}

export const PING = 'ping'
export const PONG = 'pong'
const HEARTBEAT_EVERY = 10_000

/** How long a connection may take to stand, and then for its answers, in ms: usually, and while somebody has just come back to the app. */
const TO_CONNECT = 20_000
const TO_ANSWER = 10_000
const TO_WAKE = 5000
/** Where the server alone asks, it does so more often than this. */
const LONGEST_SILENCE = 60_000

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

/**
 * A connection that carries JSON and comes back by itself: after pauses that grow, or at once when the network or the user returns.
 * One that died without a word, as while the phone slept, is replaced as soon as an answer is overdue. The browser itself would close
 * it only minutes later.
 */
export function openSocket<T>(address: string, { onMessage, onState, heartbeat }: Options<T>) {
  let socket: WebSocket | undefined
  let pause = FIRST_PAUSE
  let nextTry: ReturnType<typeof setTimeout> | undefined
  /** Runs out unless something is heard before. */
  let patience: ReturnType<typeof setTimeout> | undefined
  let lastHeard = 0
  let closed = false

  function listen(time: number) {
    clearTimeout(patience)
    patience = setTimeout(replace, time)
    if (heartbeat && socket?.readyState === WebSocket.OPEN) socket.send(PING)
  }
  function hear() {
    lastHeard = Date.now()
    clearTimeout(patience)
    patience = undefined
  }
  const askForLife = () => void (socket && !patience && listen(TO_ANSWER))

  /** Lets go of the connection. What may still come of it counts no more. */
  function drop() {
    clearTimeout(patience)
    if (!socket) return
    socket.onopen = socket.onmessage = socket.onclose = null
    socket.close()
    socket = undefined
  }

  function lose() {
    drop()
    onState?.('lost')
    nextTry = setTimeout(connect, pause)
    pause = Math.min(pause * 2, LONGEST_PAUSE)
  }

  function replace() {
    if (socket?.readyState === WebSocket.OPEN) tellOfDeadLine()
    lose()
    connect()
  }

  function connect() {
    clearTimeout(nextTry)
    if (closed || socket) return
    onState?.('connecting')
    socket = new WebSocket(new URL(address, location.href.replace(/^http/, 'ws')))
    listen(TO_CONNECT)
    socket.onopen = () => {
      pause = FIRST_PAUSE
      hear()
      onState?.('open')
    }
    socket.onmessage = ({ data }) => {
      hear()
      const message = readJson<T>(data)
      if (message) onMessage(message)
    }
    socket.onclose = lose
  }

  /** The phone may have slept since the last word, and its clocks with it. */
  function wake() {
    pause = FIRST_PAUSE
    if (!socket) connect()
    else if (heartbeat || patience || Date.now() - lastHeard > LONGEST_SILENCE) listen(TO_WAKE)
  }

  const stopWatching = [onNetworkChange(connected => (connected ? wake() : socket && lose())), onWake(wake)]
  const heartbeats = heartbeat ? setInterval(askForLife, HEARTBEAT_EVERY) : undefined
  connect()

  return {
    /** Answers whether the message could go. */
    send(message: unknown) {
      const open = socket?.readyState === WebSocket.OPEN
      if (open) socket!.send(JSON.stringify(message))
      // It may have gone nowhere.
      if (heartbeat) askForLife()
      return open
    },
    close() {
      closed = true
      clearTimeout(nextTry)
      clearInterval(heartbeats)
      stopWatching.forEach(stop => stop())
      drop()
    },
  }
}

export type Socket = ReturnType<typeof openSocket>
