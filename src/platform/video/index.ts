import { onUnmounted, shallowRef } from 'vue'
import { load, NOT_OPENED } from '../load'
import { usePage } from '../page'
import { UserError } from '../userError'
import type { Call } from './call'

// Video rooms between two phones. The window floats above all pages; its code is loaded when a call begins.

/** What a button of the window asks of the page. */
type PageButton = 'hangup' | 'chufang' | 'kaifang'
export type CallButton = PageButton | 'switchCamera'

export interface RoomEntry {
  roomId: number
  roomTitle: string
  operationButtons: CallButton[]
  /** The user may make the window small and use the pages under it. The call then outlives its page, which finds it again. */
  isChangeSize: boolean
  /** There is something to read beside it. */
  startsSmall?: boolean
}

/** What a call tells its page, as long as the page lives. */
export interface CallEvents {
  /** The other side is in the room. A short loss of its connection, as in a reload, is no leaving. */
  peerJoined?: () => void
  peerLeft?: () => void
  /** A tap on a button of the window. It switches the camera by itself, and makes room for the page where it can. */
  button?: (type: PageButton) => void
  /** The call ended without the page's doing: the task is over, or the person entered the room on another phone. */
  ended?: () => void
}

/** The doctor's draft, as the shop sees it. */
export interface PrescDraft {
  diagnosisName: string
  drugs: { drugName?: string; drugNum: number; packageUnits?: string }[]
}

/** The one call of this phone. */
export const currentCall = shallowRef<Call>()

/** The call of a page, which hears of it as long as it lives. */
export function useVideoRoom(events: CallEvents) {
  const page = usePage()
  let call: Call | undefined
  /** The page may leave, or want another room, while the call's code is still on its way. */
  let wanted: RoomEntry | undefined

  /** Ends the call, after a while when both sides are to say goodbye: it may outlive its page by this time. */
  function hangup(after = 0) {
    call?.hangup(after)
    wanted = call = undefined
  }

  onUnmounted(() => {
    wanted = undefined
    call?.listen()
    if (!call?.room.isChangeSize) hangup()
  })

  return {
    /** Rejects, in words for the user, when the room can't be entered. Who is in it already stays. */
    async enterVideoRoom(room: RoomEntry) {
      // Nobody would be left to close its window.
      if (page.closed) return
      wanted = room
      const calls = await load(() => import('./call'))
      if (!calls) throw new UserError(NOT_OPENED)
      if (wanted !== room) return
      const running = currentCall.value
      call = running?.room.roomId === room.roomId ? running : calls.startCall(room)
      call.listen(events)
      await call.entered
    },
    hangup,
    showPresc: (draft?: PrescDraft) => call?.showPresc(draft),
    showWaitPhCheck: (words?: string) => call?.showWaitPhCheck(words),
  }
}
