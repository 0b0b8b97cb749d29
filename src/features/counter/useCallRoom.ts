import type { Ref } from 'vue'
import { useQuestions } from '@/platform/ownQuestions'
import { usePage } from '@/platform/page'
import type { PrescDraft } from '@/platform/video'
import type { RemoteConsultTask } from './records'

/** How the two sides see and hear each other. */
export interface CallMedia {
  /** Enters the room, once; rejects when there is no way in. `onHangup`: the user wants to end the call from its window; `onLost`: the room is closed to this phone. */
  join: (room: { roomId: number; taskId: string; onHangup: () => void; onLost: () => void }) => Promise<void>
  leave: () => void
  showPresc: (draft: PrescDraft) => void
  /** The prescription is with the pharmacists, in these words; without any it is no more. */
  showReview: (words: string) => void
}

interface Options {
  /** Who answers, in the app's words. */
  who: string
  signal: AbortSignal
  onHangup: () => void
  onLost: () => void
  /** There is no way in: answers whether the request was taken back. */
  cancel: () => Promise<unknown>
}

/** The room in which a task is talked about, once there is one and the page is seen. */
export function useCallRoom(task: Ref<RemoteConsultTask | undefined>, media: CallMedia, { who, signal, onHangup, onLost, cancel }: Options) {
  const { alert, confirm } = useQuestions()
  const page = usePage()
  let entered = 0
  /** For which room the user was called back to this page. */
  let called = 0

  async function enter() {
    const { id: taskId = '', videoRoomId } = task.value ?? {}
    const roomId = Number(videoRoomId)
    if (!roomId || roomId === entered || signal.aborted) return
    if (!page.visible) return void callBack(roomId)
    entered = roomId
    try {
      await media.join({ roomId, taskId, onHangup, onLost })
    } catch {
      if (entered !== roomId) return
      await alert('网络连接错误，请重新发起问诊', { title: '错误', signal })
      if (!signal.aborted && !(await cancel())) entered = 0
    }
  }

  /** Whoever has accepted waits, while the user reads on another page. */
  async function callBack(roomId: number) {
    if (called === roomId) return
    called = roomId
    const text = `${who}已接诊${task.value?.patientName ?? ''}，正在等待您`
    if (await confirm(text, { title: '问诊进展', confirmText: '进入视频', cancelText: '稍后', signal, isOver: () => page.visible })) await page.uncover()
  }

  function leave() {
    media.leave()
    entered = 0
  }

  return { enter, leave }
}
