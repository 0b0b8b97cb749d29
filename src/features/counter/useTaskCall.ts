import { computed, onUnmounted, ref, watch } from 'vue'
import { newest } from '@/common/newest'
import { MessageType as codes, type PushContent } from '@/common/push'
import { renewal } from '@/common/renewal'
import { isUnanswered, messageOf } from '@/common/request'
import { $simpleToast } from '@/common/ui'
import { usePush } from '@/components/usePush'
import { useSubmit } from '@/components/useSubmit'
import { isClosed, isDone, isTalking } from '@/features/prescription/records'
import { keepScreenOn, localNotice, playSound } from '@/platform/device'
import { useQuestions } from '@/platform/ownQuestions'
import { onHide, onShow, onUserBack, useDraft, usePage } from '@/platform/page'
import { useAwaited } from './awaited'
import { changeCommunicationDoctor, endTask, shopCancelInterrogation, shopCancelInterrogationConnected, taskOf, UNKNOWN_TASK } from './api'
import { isNobodyThere, kinds, type CallKind, type KindName, type Step } from './callKinds'
import { useIntakes } from './intake'
import { type RemoteConsultTask } from './records'
import { useCallReview } from './useCallReview'
import { useCallRoom, type CallMedia } from './useCallRoom'
import { useQueue } from './useQueue'
import { useWayBack } from './useWayBack'

const ROOM_DELAY = 500

/** The shop's side of a consultation, from the queue to the evaluation. `asked` is the task of the request: another may take its place. */
export function useTaskCall(kind: KindName, asked: string, media: CallMedia) {
  const { alert, confirmEnd } = useQuestions()
  const { question, stop, who, rated, silent, steps, endings }: CallKind = kinds[kind]
  const broken = `你的${stop.slice(2)}异常取消`
  const page = usePage()
  const taskId = useDraft('taskId', asked)
  const task = ref<RemoteConsultTask>()
  const talking = computed(() => isTalking(task.value?.connectState))
  const wayBack = useWayBack()
  const awaited = useAwaited()
  watch(
    taskId,
    (id, former) => {
      if (former) {
        awaited.forget(former)
        useIntakes().follow(former, id)
      }
      awaited.know(id, 'waiting')
    },
    { immediate: true },
  )
  /** Aborted once the consultation is over for this page: open questions close, and nothing acts any more. */
  const life = new AbortController()
  const { signal } = life
  /** The doctor's prescription with the pharmacists. */
  const review = useCallReview(task, { show: media.showReview, signal })
  const room = useCallRoom(task, media, {
    who,
    signal,
    onHangup: () => askCancel(rated === 'doctor' ? '是否取消问诊' : question),
    onLost: () => leaveToOther(),
    cancel: () => cancel(),
  })

  // The record and the queue, read again whenever pushes may have been missed.

  const ask = newest()
  const isOpen = () => !signal.aborted
  const { waitCnt, readQueue } = useQueue(taskId, { isWaiting: () => !talking.value, isOpen })
  const readTask = renewal(async () => {
    const id = taskId.value
    const isNews = ask()
    let record: RemoteConsultTask
    try {
      record = await taskOf(id)
    } catch (error) {
      if (messageOf(error) === UNKNOWN_TASK && !signal.aborted) return leave(broken)
      throw error
    }
    if (signal.aborted || id !== taskId.value || !isNews()) return
    const wasTalking = talking.value
    task.value = record
    if (isClosed(record.connectState)) {
      if (cancel.busy.value || change.busy.value) return
      if (await isHandedOn()) return
      return leave(broken, record.connectState === 'SERVICE_CANCEL' && !wasTalking)
    }
    handedTo = ''
    if (isDone(record.connectState) && record.requestType !== 'REGISTER') await finish()
    else if (talking.value) {
      if (!record.videoRoomId && !silent) readSoon()
      await room.enter()
      if (rated === 'doctor') await review.resume()
    } else if (wasTalking) await waitAgain()
  }, isOpen)

  let soon: ReturnType<typeof setTimeout> | undefined
  /** A doctor may have accepted a moment before there is a room. */
  function readSoon() {
    clearTimeout(soon)
    if (!signal.aborted) soon = setTimeout(readTask, ROOM_DELAY)
  }
  signal.addEventListener('abort', () => clearTimeout(soon))

  /** Whoever was at it has left it to the others. */
  function waitAgain() {
    $simpleToast(`${who}已离线，正在等待其他${who}`)
    room.leave()
    return readQueue()
  }

  const read = () => Promise.all([readTask(), talking.value || readQueue()])

  /** Waits on with another task, given in the place of the former one. */
  function takeOver(id: string) {
    room.leave()
    taskId.value = id
    task.value = waitCnt.value = undefined
    return read()
  }

  // Another doctor.

  /** To whom the patient was handed on without an answer: they may wait there already. */
  let handedTo = ''

  async function handOn(dealId: string) {
    const next = await changeCommunicationDoctor({ taskId: taskId.value, dealId })
    handedTo = ''
    if (!next) return
    $simpleToast('切换成功')
    await takeOver(next)
  }

  const change = useSubmit(
    (dealId: string) =>
      handOn(dealId).catch(error => {
        if (isUnanswered(error)) handedTo = dealId
        void readTask()
        throw error
      }),
    { busyText: '切换中' },
  )

  /** The same request once more answers where they wait, if they do. */
  async function isHandedOn() {
    const former = taskId.value
    try {
      if (handedTo) await handOn(handedTo)
    } catch (error) {
      if (isUnanswered(error)) throw error
    }
    return taskId.value !== former
  }

  // What the other side does.

  /** It may stand above the talk about another patient. */
  const notice = () => ({ title: '提示', about: task.value?.patientName })

  /** Where nothing is said above the page, who doesn't see it finds the news among the phone's notices. */
  const tellWhenAway = (text: string) => document.hidden && void localNotice(text)

  const take: Record<Step, (content: PushContent) => unknown> = {
    accepted({ roomId }) {
      if (!page.visible || document.hidden) setTimeout(playSound('/static/audio/reminder.mp3', { loop: true }), 2000)
      if (page.visible) tellWhenAway(`${who}已接诊，正在等待您`)
      if (!task.value || !roomId) return readSoon()
      ask.outdate()
      Object.assign(task.value, { connectState: 'SUCCESS', videoRoomId: roomId })
      return room.enter()
    },
    reloaded() {
      $simpleToast(`${who}刷新了页面`)
      return readTask()
    },
    drafted: ({ message }) => message && media.showPresc(message),
    async finished() {
      const { remoteAuthFlag } = task.value ?? {}
      if (rated === 'doctor' && String(remoteAuthFlag) === '1') return review.becomes('reviewing')
      await finish()
      // A server that doesn't tell whether there is a review may still bring a verdict.
      if (rated === 'doctor' && !remoteAuthFlag) awaited.know(taskId.value, 'reviewing')
    },
    async reviewed({ flag, reason }) {
      const isRefused = String(flag) === '0'
      review.becomes(isRefused ? 'refused' : '')
      if (!isRefused) await finish()
      else await alert(`药师审核未通过${reason ? `,未通过原因：${reason}` : ''}`, { ...notice(), signal })
    },
  }

  /** Who has gone on to another page has asked for the next patient there, and on no other phone. */
  const isReplacedHere = (code: string) => Number(code) === codes.patient_otherTerminalCancel && !page.visible
  const outcomes = Object.entries(endings).map(([code, ending]) => [
    code,
    () => leave(isReplacedHere(code) ? `您已发起新的请求，该${stop.slice(2)}已取消` : ending, isNobodyThere(code)),
  ])
  usePush(
    { ...Object.fromEntries(Object.entries(steps).map(([code, step]) => [code, take[step]])), ...Object.fromEntries(outcomes) },
    { taskId: () => (signal.aborted ? '' : taskId.value), onRestored: () => signal.aborted || read() },
  )
  // The queue concerns everybody in it; a registered patient goes on with a task of another id.
  usePush({
    [codes.patient_queueCntChange]: () => (talking.value ? readTask() : readQueue()),
    [codes.patient_registered]({ cid }) {
      if (!cid || String(cid) === String(taskId.value)) return
      $simpleToast('挂号成功，请等待门诊医生接诊')
      return takeOver(cid)
    },
  })

  // The end.

  function end() {
    awaited.forget(taskId.value)
    life.abort()
    room.leave()
  }

  /** Where nobody is there to answer, the shop asks another with the same forms. */
  async function leave(text: string, asksAnother = false) {
    end()
    await alert(text, notice())
    await wayBack(asksAnother ? 'call' : 'forms')
  }

  /** The same user has entered the room on another phone, unless the call is over: that news comes by itself. */
  async function leaveToOther() {
    const now = await taskOf(taskId.value).catch(() => undefined)
    if (!signal.aborted && isTalking(now?.connectState)) await leave(`${stop.slice(2)}已在您的其他设备上继续`)
  }

  /** The evaluation takes the place of the call, so that no way leads back into it. */
  async function finish() {
    end()
    const done = `${task.value?.patientName ?? ''}的${stop.slice(2)}已完成`
    tellWhenAway(done)
    if (!page.visible) $simpleToast(done, 'bottom', 4000)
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
    if (review.state.value) return askInReview()
    const cancelText = talking.value ? '继续通话' : '继续等待'
    if (await confirmEnd(task.value?.patientName ?? '', text, stop, { cancelText, signal })) await cancel()
  }

  async function askInReview() {
    const choice = await review.ask()
    if (choice === 'cancel') await cancel()
    if (choice !== 'leave' || signal.aborted) return
    end()
    if (review.state.value) awaited.know(taskId.value, review.state.value)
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
    void room.enter()
  })
  onHide(() => releaseScreen())
  onUnmounted(() => {
    releaseScreen()
    life.abort()
  })
  void read()

  return { taskId, task, waitCnt, talking, signal, readTask, change, askCancel }
}

export type TaskCall = ReturnType<typeof useTaskCall>
