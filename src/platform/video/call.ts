import { shallowReactive } from 'vue'
import { $simpleToast } from '../notices'
import { openSocket } from '../socket'
import { UserError } from '../userError'
import { currentCall, type CallButton, type CallEvents, type PrescDraft, type RoomEntry } from '.'
import { openMedia, otherCamera, stopMedia } from './media'
import { connectPeer, type Signal } from './peer'

/** What the server tells of the room. */
export type RoomMessage = { type: 'entered'; peerHere: boolean; iceServers: RTCIceServer[] } | { type: 'refused' | 'joined' | 'away' | 'left' } | Signal

/** The other side: not in the room yet, no longer in it, in it, or just now without a connection. */
type Peer = 'awaited' | 'gone' | 'here' | 'away'
const isOut = (peer: Peer) => peer === 'awaited' || peer === 'gone'

interface Pictures {
  peer: Peer
  own?: MediaStream
  remote?: MediaStream
  small: boolean
  /** This phone has lost the room for now. */
  cutOff: boolean
  draft?: PrescDraft
  inReview: string
}

/** One call, with its media, its connections and its timers. It ends the call before it. */
export function startCall(room: RoomEntry) {
  currentCall.value?.hangup()
  let over = false
  let isIn = false
  let saysGoodbye = false
  let page: CallEvents | undefined
  let peer: ReturnType<typeof connectPeer> | undefined
  let settle: { enter: () => void; refuse: (reason: Error) => void }
  const entered = new Promise<void>((enter, refuse) => (settle = { enter, refuse }))

  const media = openMedia()
  /** Signals wait for the own pictures, and then for each other. */
  let turn: Promise<unknown> = media.then(own => (over ? stopMedia(own) : void (call.own = own)))
  const inTurn = (step: () => unknown) => (turn = turn.then(() => over || step()).catch(error => console.warn('video', error)))

  const socket = openSocket<RoomMessage>(`/room?id=${room.roomId}`, { heartbeat: true, onMessage: hear, onState: state => void (isIn && (call.cutOff = state !== 'open')) })

  function hear(message: RoomMessage) {
    switch (message.type) {
      case 'entered':
        inTurn(async () => {
          peer ??= connectPeer({ iceServers: message.iceServers, own: await media, send: socket.send, onRemote: remote => (call.remote = remote) })
        })
        isIn = true
        settle.enter()
        return follow(message.peerHere ? 'here' : call.peer === 'awaited' ? 'awaited' : 'gone')
      case 'joined':
        inTurn(() => peer!.offer())
        return follow('here')
      case 'away':
        return follow('away')
      case 'left':
        return follow('gone')
      case 'signal':
        return void inTurn(() => peer!.receive(message))
      case 'refused':
        end()
        if (isIn) page?.ended?.()
        else settle.refuse(new UserError('不能打开视频，请检查APP安装和使用授权'))
    }
  }

  function follow(state: Peer) {
    const before = call.peer
    call.peer = state
    if (isOut(state)) call.remote = undefined
    if (isOut(before) && state === 'here') page?.peerJoined?.()
    if (isOut(before) || !isOut(state)) return
    if (page && !saysGoodbye) page.peerLeft?.()
    else end()
  }

  function end() {
    if (over) return
    over = true
    socket.send({ type: 'leave' })
    socket.close()
    peer?.close()
    void media.then(stopMedia)
    if (currentCall.value === call) currentCall.value = undefined
  }

  async function switchCamera() {
    const own = await media
    try {
      const camera = await otherCamera(own)
      if (camera) await peer?.showCamera(camera)
    } catch {
      $simpleToast('无法切换摄像头')
    }
    // WebKit shows no more of a stream that was without a picture for a moment.
    call.own = new MediaStream(own.getTracks())
  }

  const call = shallowReactive({
    ...({ peer: 'awaited', small: !!room.startsSmall, cutOff: false, inReview: '' } as Pictures),
    room,
    entered,
    /** Tells a page what happens from now on; without one the call goes on until either side hangs up. */
    listen: (events?: CallEvents) => void (page = events),
    /** After a while both sides have said goodbye, unless the other has gone before. */
    hangup(after = 0) {
      saysGoodbye = after > 0
      if (!saysGoodbye) return end()
      call.resize(true)
      setTimeout(end, after)
    },
    /** Shows the draft over the pictures; without one the panel closes. */
    showPresc: (draft?: PrescDraft) => void (call.draft = draft),
    /** Tells that the prescription is with the pharmacists, in these words; without any it is no more. */
    showWaitPhCheck: (words = '') => void (call.inReview = words),
    resize: (small: boolean) => void (call.small = small && room.isChangeSize),
    tap(button: CallButton) {
      if (button === 'switchCamera') return void switchCamera()
      call.resize(true)
      if (page) page.button?.(button)
      else if (button === 'hangup') end()
    },
  })
  currentCall.value = call
  return call
}

export type Call = ReturnType<typeof startCall>
