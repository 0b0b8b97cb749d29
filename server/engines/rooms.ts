import type { WebSocket } from 'ws'
import type { RoomMessage } from '@/platform/video/call'
import { addressOf } from '../wiring/answer'
import { count, oneOf, optional, record, text, textUpTo } from '../wiring/fields'
import { onConnect } from '../wiring/sockets'
import { mayEnterRoom, type Task, tellDeskOf } from './tasks/steps'

// Who is in which video room. The pictures go from phone to phone; here pass only the words with which they find a way.

/** How long a lost phone may take to come back before the others hear that it left: a reload is no leaving. */
const RETURN_TIME = 20_000

interface Member {
  /** Absent once they have left: the room still knows that they were there. */
  socket?: WebSocket
  goodbye?: NodeJS.Timeout
  /** Came back, and found the other gone. */
  rings?: boolean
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

const say = (socket: WebSocket | undefined, message: RoomMessage) => socket?.send(JSON.stringify(message))

/** Whether the shop is back in the room of its talk, and waits there for whoever it was talking with. */
export const ringsForDesk = ({ videoRoomId, requestCloudUserId }: Task) => !!rooms.get(Number(videoRoomId))?.get(requestCloudUserId)?.rings

onConnect('/room', (socket, { id }, request) => {
  const roomId = Number(addressOf(request).searchParams.get('id'))
  if (!mayEnterRoom(id, roomId)) {
    say(socket, { type: 'refused' })
    return socket.close()
  }
  const members = rooms.get(roomId) ?? new Map<string, Member>()
  rooms.set(roomId, members)
  const others = () => [...members].flatMap(([other, member]) => (other === id ? [] : member))
  const tellOthers = (message: RoomMessage) => others().forEach(other => say(other.socket, message))

  const former = members.get(id)
  clearTimeout(former?.goodbye)
  say(former?.socket, { type: 'refused' })
  const peerHere = others().some(other => other.socket)
  const member: Member = { socket, rings: !peerHere && (former?.socket ? former.rings : !!former && !!others().length) }
  members.set(id, member)
  if (member.rings || others().some(other => other.rings)) tellDeskOf(roomId)
  others().forEach(other => (other.rings = false))

  function leave() {
    if (members.get(id) !== member || !member.socket) return
    member.socket = undefined
    if (member.rings) tellDeskOf(roomId)
    member.rings = false
    tellOthers({ type: 'left' })
  }

  say(socket, { type: 'entered', peerHere, iceServers })
  tellOthers({ type: 'joined' })

  socket.on('close', () => {
    if (members.get(id) !== member || !member.socket) return
    tellOthers({ type: 'away' })
    member.goodbye = setTimeout(leave, RETURN_TIME)
  })
  return frame => {
    const { type, ...message } = signal(frame)
    if (type === 'leave') leave()
    else tellOthers({ type, ...message })
  }
})
