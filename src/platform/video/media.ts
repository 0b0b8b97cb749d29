/** Camera and microphone, or what of them there is and may be used. */
export async function openMedia(video: MediaTrackConstraints = { facingMode: 'user' }) {
  for (const wanted of [{ audio: true, video }, { video }, { audio: true }]) {
    try {
      return await navigator.mediaDevices.getUserMedia(wanted)
    } catch {
      // The next best serves.
    }
  }
  return new MediaStream()
}

/** Puts the phone's other camera in the place of the present one; answers its picture. */
export async function otherCamera(own: MediaStream) {
  const [present] = own.getVideoTracks()
  if (!present) return undefined
  const facingMode = present.getSettings().facingMode === 'environment' ? 'user' : 'environment'
  // Many phones open one camera at a time.
  present.stop()
  own.removeTrack(present)
  const [next] = (await navigator.mediaDevices.getUserMedia({ video: { facingMode } })).getVideoTracks()
  own.addTrack(next)
  return next
}

export const stopMedia = (own: MediaStream) => own.getTracks().forEach(track => track.stop())
