import type { WebSocket } from 'ws'
import type { RoomMessage } from '@/platform/video/call'
import { addressOf } from '../wiring/answer'
import { count, oneOf, optional, record, text, textUpTo } from '../wiring/fields'
import { onConnect } from '../wiring/sockets'
import { mayEnterRoom } from './tasks/steps'

// Who is in which video room. The pictures go from phone to phone; here pass only the words with which they find a way.

/** How long a lost phone may take to come back before the others hear that it left: a reload is no leaving. */
const RETURN_TIME = 20_000

interface Member {
  socket: WebSocket
  goodbye?: NodeJS.Timeout
}

const rooms = new Map<number, Map<string, Member>>()

/** Servers that help phones behind firewalls to reach each other, as JSON; none is asked by default. */
const iceServers: RTCIceServer[] = JSON.parse(process.env.ICE_SERVERS || '[]')

/** What phones tell each other through the room. */
const signal = record({
  type: oneOf('signal', 'leave'),
  round: text,
  description: optional(record({ type: oneOf('offer', 'answer'), sdp: textUpTo(100_000) })),
  candidate: optional(record({ candidate: text, sdpMid: optional(text), sdpMLineIndex: optional(count), usernameFragment: optional(text) })),
})

const say = (socket: WebSocket, message: RoomMessage) => socket.send(JSON.stringify(message))

onConnect('/room', (socket, { id }, request) => {
  const roomId = Number(addressOf(request).searchParams.get('id'))
  if (!mayEnterRoom(id, roomId)) {
    say(socket, { type: 'refused' })
    return socket.close()
  }
  const members = rooms.get(roomId) ?? new Map<string, Member>()
  rooms.set(roomId, members)
  const tellOthers = (message: RoomMessage) => members.forEach((member, other) => other !== id && say(member.socket, message))

  const former = members.get(id)
  clearTimeout(former?.goodbye)
  if (former) say(former.socket, { type: 'refused' })
  const member: Member = { socket }
  members.set(id, member)

  function leave() {
    if (members.get(id) !== member) return
    members.delete(id)
    if (!members.size) rooms.delete(roomId)
    tellOthers({ type: 'left' })
  }

  say(socket, { type: 'entered', peerHere: members.size > 1, iceServers })
  tellOthers({ type: 'joined' })

  socket.on('close', () => {
    if (members.get(id) !== member) return
    tellOthers({ type: 'away' })
    member.goodbye = setTimeout(leave, RETURN_TIME)
  })
  return frame => {
    const { type, ...message } = signal(frame)
    if (type === 'leave') leave()
    else tellOthers({ type, ...message })
  }
})
