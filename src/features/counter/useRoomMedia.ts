/*
 * Takes a consultation into its video room: join gets the signature, enters and logs both steps,
 * and the room's buttons and its end go to the callbacks of the latest join. The draft and the
 * words of the review are kept here, so that what arrives before the room is open can still be
 * shown in it. leave and unmounting clear `wanted`, which stops a join that is waiting for its
 * signature.
 */
import { onUnmounted } from 'vue'
import { UserError } from '@/platform/userError'
import { useVideoRoom, type PrescDraft } from '@/platform/video'
import { useUser } from '@/store/user'
import { shopCallVideoLog } from './api'
import { keepRoomSign } from './roomSign'
import type { CallMedia } from './useCallRoom'

/** A consultation in a video room, or the talk about a prescription that is there already. */
export function useRoomMedia(isReview = false): CallMedia {
  let draft: PrescDraft = { diagnosisName: '', drugs: [] }
  /** Also known before the room is entered. */
  let inReview = ''
  let events: Parameters<CallMedia['join']>[0]
  /** The call may end while its signature is still on the way. */
  let wanted = 0

  onUnmounted(() => (wanted = 0))

  const room = useVideoRoom({
    button: type => (type === 'chufang' ? room.showPresc(draft) : events.onHangup()),
    ended: () => events.onLost(),
  })

  return {
    async join(entered) {
      const { roomId, taskId } = (events = entered)
      wanted = roomId
      const isWanted = () => wanted === roomId
      const isSigned = await keepRoomSign(isWanted)
      // The call was left meanwhile: join resolves without entering, so its caller sees no
      // failure.
      if (!isWanted()) return
      if (!isSigned) throw new UserError('没有视频签名')
      // The log gets the rest of the signature record without `sig`.
      const { sig: _, ...signature } = useUser().txSign
      const log = (result: object) =>
        shopCallVideoLog({
          id: taskId,
          callJson: JSON.stringify({ userId: signature.user, roomId, sdkAppId: signature.sdkappid }),
          resultJson: JSON.stringify(result),
        }).catch(() => {})
      void log(signature)
      await room.enterVideoRoom({
        roomId,
        roomTitle: isReview ? '视频审方' : '视频问诊',
        operationButtons: ['switchCamera', 'hangup', ...(isReview ? [] : ['chufang' as const])],
        isChangeSize: false,
      })
      room.showWaitPhCheck(inReview)
      void log({ code: 0 })
    },
    leave() {
      wanted = 0
      room.hangup()
    },
    showPresc: message => room.showPresc((draft = message)),
    showReview(words) {
      // Runs only on the change from no words to some; new words during the same review skip it.
      if (words && !inReview) room.showPresc()
      inReview = words
      room.showWaitPhCheck(words)
    },
  }
}
