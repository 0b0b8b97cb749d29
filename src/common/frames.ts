import { systemInfo } from '@/platform/device'
import { openSocket, readJson, type SocketState } from '@/platform/socket'
import type { CmdMessage } from './push'
import { webScoketUrl } from './settings'
import { $storage } from './storage'

/** What travels on the signal server's websocket, a push message among others. */
export interface SocketFrame {
  /** 1 logs in, 4 is everything else. The doctors' socket spells the key in lower case. */
  msgType?: 1 | 4
  msgtype?: 1 | 4
  /** 1 log-in, 2 heartbeat, 3 and 4 the sender came or went, 5 data. The server also writes it as text. */
  cmd: number | string
  sender?: string
  token?: string
  flag?: 1
  /** The push message as JSON text. */
  content?: string
  deviceId?: string
  platform?: string
  platformversion?: string
}

const LOG_IN = 1
const HEARTBEAT = 2
const CAME = 3
const WENT = 4

/** Opens the websocket of the doctors on duty, or that of everybody else, and hears its push messages. */
export function openFrames(kind: 'doctor' | 'app', userId: string, onPush: (message: CmdMessage) => void, onState?: (state: SocketState) => void) {
  const forDoctor = kind === 'doctor'

  function send(type: 1 | 4, cmd: number, more?: Partial<SocketFrame>) {
    const who = { cmd, sender: userId, token: userId, deviceId: String($storage.get('terminalId') ?? '') }
    const { model, system } = systemInfo()
    socket.send(forDoctor ? { msgtype: type, ...who } : { msgType: type, ...who, platform: model + system, platformversion: system, ...more })
  }
  const logIn = () => send(1, LOG_IN, { flag: 1 })

  function receive({ cmd, content }: SocketFrame) {
    // Only doctors are also told the command as a text.
    const command = forDoctor ? Number(cmd) : cmd
    if (command === HEARTBEAT) return send(4, HEARTBEAT)
    if (command === CAME && forDoctor) return logIn()
    if (command === CAME || command === WENT) return
    const message = readJson<CmdMessage>(content)
    if (message) onPush(message)
  }

  const socket = openSocket<SocketFrame>(webScoketUrl, {
    onMessage: receive,
    onState(state) {
      if (state === 'open') logIn()
      onState?.(state)
    },
  })
  return socket
}
