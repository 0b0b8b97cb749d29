import { computed, onUnmounted, ref, watch } from 'vue'
import { newest } from '@/common/newest'
import { MessageType as codes, type PushContent } from '@/common/push'
import { messageOf } from '@/common/request'
import { $simpleToast } from '@/common/ui'
import { usePush } from '@/components/usePush'
import { useSubmit } from '@/components/useSubmit'
import { isClosed, isDone, isTalking, standingOf } from '@/features/prescription/records'
import { keepScreenOn, playSound } from '@/platform/device'
import { actionSheet, alert, confirm } from '@/platform/notices'
import { onHide, onShow, onUserBack, useDraft, usePage } from '@/platform/page'
import type { PrescDraft } from '@/platform/video'
import { useAwaited } from './awaited'
import { endTask, getPrescRep, getWaitingInfo, NOT_QUEUED, shopCancelInterrogation, shopCancelInterrogationConnected, taskOf, UNKNOWN_TASK } from './api'
import { useIntakes } from './intake'
import { type RemoteConsultTask } from './records'
import { useReviewers } from './useReviewers'
import { useWayBack } from './useWayBack'

/** How the two sides see and hear each other. */
export interface CallMedia {
  /** Enters the room, once; rejects when there is no way in. `onHangup`: the user wants to end the call from its window. */
  join: (room: { roomId: number; taskId: string; onHangup: () => void }) => Promise<void>
  leave: () => void
  showPresc: (draft: PrescDraft) => void
  /** The prescription is with the pharmacists, in these words; without any it is no more. */
  showReview: (words: string) => void
}

type Step = 'accepted' | 'reloaded' | 'drafted' | 'finished' | 'reviewed'

interface CallKind {
  question: string
  /** What the answer does that ends the call. */
  stop: string
  /** Who answers, and whom the shop rates in the end. */
  who: string
  rated: 'doctor' | 'ph'
  /** Without a room nobody sees each other. */
  silent?: boolean
  steps: Record<number, Step>
  /** What ends the call from outside, in words for the shop. */
  endings: Record<number, string>
}

/** This user has asked again on another phone. */
const replaced: CallKind['endings'] = { [codes.patient_otherTerminalCancel]: '门店其它终端强制取消' }

const withDoctor: CallKind = {
  question: '确定要取消问诊吗?',
  stop: '取消问诊',
  who: '医生',
  rated: 'doctor',
  steps: {
    [codes.patient_doctorAccept]: 'accepted',
    [codes.patient_doctorReload]: 'reloaded',
    [codes.patient_draft]: 'drafted',
    [codes.patient_doctorFinish]: 'finished',
    [codes.patient_doctorFinishAgain]: 'finished',
    [codes.patient_reviewed]: 'reviewed',
  },
  endings: {
    ...replaced,
    [codes.patient_doctorCancel]: '医生取消问诊',
    [codes.patient_doctorOffline]: '医生离线,请重新发起',
    [codes.patient_pharmacistOffline]: '药师离线,请重新发起',
    [codes.patient_brokenOff]: '问诊已异常中断,确认退出',
  },
}

const withPharmacist: CallKind = {
  question: '确定要取消审方吗?',
  stop: '取消审方',
  who: '药师',
  rated: 'ph',
  steps: {
    [codes.patient_pharmacistAccept]: 'accepted',
    [codes.patient_pharmacistReload]: 'reloaded',
    [codes.patient_pharmacistFinish]: 'finished',
  },
  endings: {
    ...replaced,
    [codes.patient_pharmacistCancel]: '药师取消审方,请重新发起',
    [codes.patient_pharmacistOffline]: '药师离线,请重新发起',
  },
}

const kinds = { doctor: withDoctor, regDoctor: withDoctor, ph: withPharmacist, third: { ...withPharmacist, silent: true } }
export type KindName = keyof typeof kinds

const ROOM_DELAY = 500

/** The shop's side of a consultation, from the queue to the evaluation. `asked` is the task of the request: another may take its place. */
export function useTaskCall(kind: KindName, asked: string, media: CallMedia) {
  const { question, stop, who, rated, silent, steps, endings }: CallKind = kinds[kind]
  const broken = `你的${stop.slice(2)}异常取消`
  const page = usePage()
  const taskId = useDraft('taskId', asked)
  const task = ref<RemoteConsultTask>()
  const waitCnt = ref<number | undefined>(0)
  const talking = computed(() => isTalking(task.value?.connectState))
  const wayBack = useWayBack()
  const awaited = useAwaited()
  watch(
    taskId,
    (id, former) => {
      if (former) awaited.forget(former)
      awaited.know(id, 'waiting')
    },
    { immediate: true },
  )
  /** Aborted once the consultation is over for this page: open questions close, and nothing acts any more. */
  const life = new AbortController()
  const { signal } = life

  // The record and the queue, read again whenever pushes may have been missed.

  const askTask = newest()
  const askQueue = newest()

  async function readTask() {
    const id = taskId.value
    const isNews = askTask()
    let record: RemoteConsultTask
    try {
      record = await taskOf(id)
    } catch (error) {
      return messageOf(error) === UNKNOWN_TASK && !signal.aborted ? leave(broken) : undefined
    }
    if (signal.aborted || id !== taskId.value || !isNews()) return
    const wasTalking = talking.value
    task.value = record
    if (isClosed(record.connectState)) return cancel.busy.value || leave(broken)
    if (isDone(record.connectState) && record.requestType !== 'REGISTER') await finish()
    else if (talking.value) {
      if (!record.videoRoomId && !silent) readSoon()
      await enterRoom()
      if (rated === 'doctor') await resumeReview()
    } else if (wasTalking) await waitAgain()
  }

  let soon: ReturnType<typeof setTimeout> | undefined
  /** A doctor may have accepted a moment before there is a room. */
  function readSoon() {
    clearTimeout(soon)
    if (!signal.aborted) soon = setTimeout(readTask, ROOM_DELAY)
  }
  signal.addEventListener('abort', () => clearTimeout(soon))

  async function readQueue() {
    const isNews = askQueue()
    try {
      const queue = await getWaitingInfo({ id: taskId.value, userId: '' })
      if (isNews()) waitCnt.value = queue?.waitCnt
    } catch (error) {
      if (messageOf(error) !== NOT_QUEUED && !talking.value) $simpleToast(messageOf(error))
    }
  }

  /** Whoever was at it has left it to the others. */
  function waitAgain() {
    $simpleToast(`${who}已离线，正在等待其他${who}`)
    media.leave()
    entered = 0
    return readQueue()
  }

  const read = () => Promise.all([readTask(), talking.value || readQueue()])

  /** Waits on with another task, given in the place of the former one. */
  function takeOver(id: string) {
    media.leave()
    entered = 0
    taskId.value = id
    task.value = waitCnt.value = undefined
    return read()
  }

  // The room.

  let entered = 0

  async function enterRoom() {
    const roomId = Number(task.value?.videoRoomId)
    if (!roomId || roomId === entered || !page.visible || signal.aborted) return
    entered = roomId
    try {
      await media.join({ roomId, taskId: taskId.value, onHangup: () => askCancel(rated === 'doctor' ? '是否取消问诊' : question) })
    } catch {
      if (entered !== roomId) return
      await alert('网络连接错误，请重新发起问诊', { title: '错误', signal })
      if (!signal.aborted && !(await cancel())) entered = 0
    }
  }

  // The doctor's prescription with the pharmacists.

  const review = ref<'' | 'reviewing' | 'refused'>('')
  const nobodyReviews = useReviewers(() => (review.value === 'reviewing' ? task.value?.shopId : undefined))
  const reviewWords = computed(() => {
    if (review.value === 'refused') return '处方未通过审核，医生正在修改…'
    if (!review.value) return ''
    return nobodyReviews.value ? '暂无药师在线，药师上线后即审核处方。您可以先挂断，稍后在问诊记录中查看' : '药师正在审核处方，请耐心等待......'
  })
  watch(reviewWords, media.showReview)

  /** A record that was asked for before the last news still tells of the time before. */
  const askReview = newest()

  /** After a reload, or a loss of the connection, the shop goes on waiting for the pharmacist. */
  async function resumeReview() {
    if (!task.value?.prescId || signal.aborted) return
    const isNews = askReview()
    const presc = await getPrescRep({ id: taskId.value }).catch(() => undefined)
    // Without an answer the task still tells that there is a prescription, which nobody gives up unasked.
    if (!isNews() || (!presc && review.value)) return
    const standing = standingOf({ ...task.value, ...presc })
    review.value = standing === 'reviewing' || standing === 'refused' ? standing : ''
  }

  function reviewBecomes(state: typeof review.value) {
    askReview()()
    review.value = state
  }

  // What the other side does.

  const take: Record<Step, (content: PushContent) => unknown> = {
    accepted({ roomId }) {
      if (!page.visible || document.hidden) setTimeout(playSound('/static/audio/reminder.mp3', { loop: true }), 2000)
      if (!task.value || !roomId) return readSoon()
      askTask()()
      Object.assign(task.value, { connectState: 'SUCCESS', videoRoomId: roomId })
      return enterRoom()
    },
    reloaded() {
      $simpleToast(`${who}刷新了页面`)
      return readTask()
    },
    drafted: ({ message }) => message && media.showPresc(message),
    async finished() {
      const { remoteAuthFlag } = task.value ?? {}
      if (rated === 'doctor' && String(remoteAuthFlag) === '1') return reviewBecomes('reviewing')
      await finish()
      // A server that doesn't tell whether there is a review may still bring a verdict.
      if (rated === 'doctor' && !remoteAuthFlag) awaited.know(taskId.value, 'reviewing')
    },
    async reviewed({ flag, reason }) {
      const isRefused = String(flag) === '0'
      reviewBecomes(isRefused ? 'refused' : '')
      if (!isRefused) await finish()
      else await alert(`药师审核未通过${reason ? `,未通过原因：${reason}` : ''}`, { title: '提示', signal })
    },
  }

  const outcomes = Object.entries(endings).map(([code, ending]) => [code, () => leave(ending)])
  usePush(
    { ...Object.fromEntries(Object.entries(steps).map(([code, step]) => [code, take[step]])), ...Object.fromEntries(outcomes) },
    { taskId: () => (signal.aborted ? '' : taskId.value), onRestored: () => signal.aborted || read() },
  )
  // The queue concerns everybody in it; a registered patient goes on with a task of another id.
  usePush({
    [codes.patient_queueCntChange]: () => (talking.value ? readTask() : readQueue()),
    [codes.patient_registered]: ({ cid }) => cid && String(cid) !== String(taskId.value) && takeOver(cid),
  })

  // The end.

  function end() {
    awaited.forget(taskId.value)
    life.abort()
    media.leave()
  }

  async function leave(text: string) {
    end()
    await alert(text, { title: '提示' })
    await wayBack('forms')
  }

  /** The evaluation takes the place of the call, so that no way leads back into it. */
  async function finish() {
    end()
    if (task.value) useIntakes().close(task.value.shopId, task.value.patientId)
    await page.replace('/pages/remotePresc/eva', { taskId: taskId.value, type: silent ? 'third' : rated, patientName: task.value?.patientName })
  }

  const cancel = useSubmit(
    async () => {
      const request = talking.value ? shopCancelInterrogationConnected : shopCancelInterrogation
      await endTask(taskId.value, request({ id: taskId.value, userId: taskId.value }))
      // The other side may have hung up at the same moment.
      if (signal.aborted) return
      end()
      await wayBack('patients')
    },
    { busyText: '取消中' },
  )

  async function askCancel(text = question) {
    if (review.value) return askInReview()
    const cancelText = talking.value ? '继续通话' : '继续等待'
    if (await confirm(text, { title: '提示', confirmText: stop, confirmColor: 'var(--danger)', cancelText, signal })) await cancel()
  }

  /** Nobody needs to stand by while a prescription is reviewed or mended. */
  async function askInReview() {
    const choice = await actionSheet(['先挂断，稍后查看结果', '取消问诊，处方作废'], review.value === 'refused' ? '医生正在修改处方' : '处方还在审核中', {
      closeText: '继续等待',
      signal,
    })
    if (choice === '取消问诊，处方作废') await cancel()
    if (choice !== '先挂断，稍后查看结果' || signal.aborted) return
    end()
    if (review.value) awaited.know(taskId.value, review.value)
    await wayBack('advisers')
  }

  onUserBack(() => {
    // Nothing holds the user here once the call is over, should the next page not open.
    if (signal.aborted) return true
    void askCancel()
    return false
  })

  let releaseScreen = () => {}
  onShow(() => {
    if (signal.aborted) return void page.close()
    releaseScreen = keepScreenOn()
    void enterRoom()
  })
  onHide(() => releaseScreen())
  onUnmounted(() => {
    releaseScreen()
    life.abort()
  })
  void read()

  return { taskId, task, waitCnt, talking, signal, readTask, takeOver, askCancel }
}

export type TaskCall = ReturnType<typeof useTaskCall>
