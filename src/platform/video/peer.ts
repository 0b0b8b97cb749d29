/** What the two sides tell each other to find a way between them. A new round takes the place of the former one. */
export interface Signal {
  type: 'signal'
  round: string
  description?: RTCSessionDescriptionInit
  candidate?: RTCIceCandidateInit
}

interface Options {
  iceServers: RTCIceServer[]
  own: MediaStream
  send: (signal: Signal) => void
  onRemote: (remote: MediaStream) => void
}

/** Carries pictures and sound between two phones. The side that was in the room first makes the offer. */
export function connectPeer({ iceServers, own, send, onRemote }: Options) {
  let connection: RTCPeerConnection | undefined
  let round = ''

  function begin(name: string) {
    connection?.close()
    round = name
    const current = (connection = new RTCPeerConnection({ iceServers }))
    const remote = new MediaStream()
    current.ontrack = ({ track }) => {
      remote.addTrack(track)
      onRemote(remote)
    }
    current.onicecandidate = ({ candidate }) => candidate && send({ type: 'signal', round: name, candidate: candidate.toJSON() })
    for (const track of own.getTracks()) current.addTrack(track, own)
    return current
  }

  async function describe(current: RTCPeerConnection) {
    await current.setLocalDescription()
    send({ type: 'signal', round, description: current.localDescription!.toJSON() })
  }

  async function offer() {
    const current = begin(String(Math.random()))
    for (const kind of ['audio', 'video']) if (!own.getTracks().some(track => track.kind === kind)) current.addTransceiver(kind, { direction: 'recvonly' })
    // The call may end while the new offer is made.
    current.onconnectionstatechange = () => current.connectionState === 'failed' && void offer().catch(error => console.warn('video', error))
    await describe(current)
  }

  async function receive({ round: name, description, candidate }: Signal) {
    if (description?.type === 'offer') {
      const current = begin(name)
      await current.setRemoteDescription(description)
      await describe(current)
    } else if (connection && name === round) {
      await (description ? connection.setRemoteDescription(description) : connection.addIceCandidate(candidate))
    }
  }

  return {
    offer,
    receive,
    showCamera: (camera: MediaStreamTrack) =>
      connection
        ?.getSenders()
        .find(({ track }) => track?.kind === 'video')
        ?.replaceTrack(camera),
    close: () => connection?.close(),
  }
}
