import { defineStore } from 'pinia'
import { watch } from 'vue'
import type { CalledBack, Unread } from '@/common/agreed'
import { post } from '@/common/api'
import { on } from '@/common/bus'
import * as mvrx from '@/common/endpoints/mvrx'
import { newest } from '@/common/newest'
import { MessageType, type CmdMessage } from '@/common/push'
import { isSet, type Flag } from '@/common/records'
import { gathered } from '@/common/gathered'
import { renewal } from '@/common/renewal'
import { isUnanswered, RequestError } from '@/common/request'
import { getPrescRep, taskOf } from '@/features/counter/api'
import { doctorCancelInterrogation } from '@/features/desk/api'
import { standingOf, type PrescFrom, type Standing, type Stood } from '@/features/prescription/records'
import { localNotice, playSound } from '@/platform/device'
import { $simpleToast } from '@/platform/notices'
import { openPages } from '@/platform/stack'
import { UserError } from '@/platform/userError'
import { currentCall } from '@/platform/video'
import { dropDrafts } from './drafts'
import { isStillHere, useUser } from './user'

type OwnId = { id: string }

/** A patient who waits at a desk, or whose consultation or prescription is under way there. Some servers tell only who it is. */
export interface DeskTask extends Stood, CalledBack, Unread {
  id: string
  patientId: string
  patientName: string
  shopName: string
  createDate: string
  communicationType: 'VIDEO' | 'RICHTEXT'
  pharmacistAuthRemarks?: string
  /** Who has its review in hand; empty for nobody. */
  reviewerId?: string
  /** Where a pharmacist's task comes from, once it was taken. */
  type?: PrescFrom
}

/** Whether the electronic seal can sign, and why not. `isLoading` is absent until its start-up has begun. */
export interface SealStatus {
  canUse: boolean
  isLoading?: boolean
  /** Nothing was learnt for lack of an answer: it may well be usable. */
  isUnsure?: boolean
  reason: string
}

export const getUserOnlineStatus = post<OwnId, { onlineStatusDb: Flag } | null>(mvrx.getUserOnlineStatus)

type OnDuty = OwnId & { appId: 'APP' }

/** What differs between the two desks. A duty is the person's, on whichever phone they go on with it. */
export const duties = {
  doctor: {
    /** Answers `true` where the duty is now this phone's. */
    goOn: post<OnDuty, boolean>(mvrx.userLineOnByDoctor),
    goOff: post<OwnId, null>(mvrx.userLineOffByDoctor),
    queryWaiting: post<OwnId, DeskTask[]>(mvrx.queryDoctorWaitingList),
    queueCntChange: MessageType.doctor_queueCntChange,
    /** What becomes of whoever waits when it ends. */
    end: '排队中的患者需要另选医生',
  },
  pharmacist: {
    goOn: post<OnDuty, boolean | null>(mvrx.userLineOnByPharmacist),
    goOff: post<OwnId, null>(mvrx.userLineOffByPharmacist),
    queryWaiting: post<OwnId, DeskTask[]>(mvrx.queryPharmacistWaitingList),
    queueCntChange: MessageType.pharmacist_queueCntChange,
    end: '未完成的审方将转给其他在线药师，没有时门店需重新发起',
  },
}

/** What a task asks of whoever sits at the desk: to begin with it, to go on, to mend its prescription, to read what the shop wrote, or to wait for the others. */
export type Turn = 'begin' | 'goOn' | 'mend' | 'read' | 'wait'

const turns: Record<'doctor' | 'pharmacist', Partial<Record<Standing, Turn>>> = {
  doctor: { waiting: 'begin', talking: 'goOn', reviewing: 'wait', refused: 'mend' },
  pharmacist: { waiting: 'begin', talking: 'goOn', reviewing: 'goOn' },
}

interface State {
  /** Empty until the server has told. */
  currentStatus: '' | 'doctorOnRest' | 'doctorOnLine'
  sealStatus: SealStatus
  /** Everything at this desk, as it stands on the server. */
  tasks: DeskTask[]
  /** What was taken on this phone. */
  begun: DeskTask[]
  /** What the person has seen of the calls: who it is, and what for. See `useCallers`. */
  heard: string[]
}

/** Whether this person went on duty on this phone, and is so still: also after they had to sign in again. */
const useDutyHere = defineStore('dutyHere', { of: 'person', kept: 'state', state: () => ({ isHere: false }) })

const isVideo = ({ communicationType }: DeskTask) => communicationType !== 'RICHTEXT'
const isSame = (one: DeskTask) => (other: DeskTask) => other.id === one.id

/** The task as it stands now; as it was known where nobody answers, and nothing once it is none of this person's business. */
async function renewed(task: DeskTask): Promise<DeskTask | undefined> {
  const { id } = task
  try {
    const { connectState, remoteAuthFlag, prescId, unReadCnt } = await taskOf(id)
    return { ...task, connectState, remoteAuthFlag, prescId, unReadCnt, ...(prescId && (await getPrescRep({ id }))) }
  } catch (error) {
    const isAnswer = error instanceof RequestError ? error.isRefusal : error instanceof UserError
    return isAnswer ? undefined : task
  }
}

/** The call of this phone ends with it. What has been prescribed by then needs no doctor, or can be mended on another phone. */
async function endTalk(task: DeskTask) {
  const now = await renewed(task)
  if (now && standingOf(now) === 'talking') await doctorCancelInterrogation({ id: task.id }).catch(() => {})
}

const unreadIn = (task?: DeskTask) => task?.unReadCnt ?? 0

/** The page of a task tells of it itself, and so does its talk. */
const isOpened = (taskId?: string) => openPages().some(({ query: { taskId: shown, id = shown } }) => [shown, id].map(String).includes(String(taskId)))

function tell(text: string) {
  void localNotice(text)
  $simpleToast(text, 'bottom', 4000)
}

/** The first digit of a code tells who hears it. */
const isForDesk = ({ cmd }: CmdMessage) => useUser().role === 'DOCTOR' && String(cmd).startsWith(useUser().isPharmacist ? '3' : '2')
/** A pharmacist has refused a prescription: its doctor has to mend it. */
const isRefusal = ({ cmd, content }: CmdMessage) => Number(cmd) === MessageType.doctor_pharmacistFinishAccept && String(content.flag) === '0'

export const SHOP_IS_BACK = '门店已回到视频，正在等待您'
const notices = { begin: '您有一个新的患者等待接诊', review: '您有一张新的处方等待审核', mend: '有处方未通过审核，请到工作台修改' }

let started = false

const isDoctorHere = () => useUser().role === 'DOCTOR'
const renewTasks = renewal(() => useDiagnoseDoctor().readTasks(), isDoctorHere)
const renewDuty = renewal(() => useDiagnoseDoctor().initReconnections(), isDoctorHere)

const askTasks = newest()
const askDuty = newest()
/** The person goes on duty on this phone, and has no answer yet. */
let isBeginning = false

/** The doctor or pharmacist on duty, for the desks, the consultation pages, the home tab and the log-out. */
export const useDiagnoseDoctor = defineStore('diagnoseDoctor', {
  kept: { begun: 'begunTasks' },
  state: (): State => ({
    currentStatus: '',
    sealStatus: { canUse: false, reason: '未能获取电子签章信息' },
    tasks: [],
    begun: [],
    heard: [],
  }),
  getters: {
    isOnline: state => state.currentStatus === 'doctorOnLine',
    duty: () => duties[useUser().isPharmacist ? 'pharmacist' : 'doctor'],
    /** Whether the duty ends when the person leaves this phone. */
    isHere: () => useDutyHere().isHere,
    /** Nothing for a task that is over, or with somebody else. */
    turnOf:
      ({ begun }) =>
      (task: DeskTask): Turn | undefined => {
        const { isPharmacist, userId } = useUser()
        const isTaken = task.reviewerId === undefined ? begun.some(isSame(task)) : task.reviewerId === userId
        if (isPharmacist && !isTaken) return 'begin'
        return turns[isPharmacist ? 'pharmacist' : 'doctor'][standingOf(task) ?? 'waiting'] ?? (task.unReadCnt ? 'read' : undefined)
      },
    /** The shop was cut off from the talk in hand, and is there again. */
    isBack(): (task: DeskTask) => boolean {
      return task => !!task.isBack && this.turnOf(task) === 'goOn'
    },
    /** Whoever waits for this person, and the prescriptions that are to be mended. */
    calls(): DeskTask[] {
      return this.tasks.filter(task => ['begin', 'mend'].includes(this.turnOf(task)!) || this.isBack(task))
    },
    waitNum(): number {
      return this.tasks.filter(task => task.unReadCnt || this.calls.includes(task)).length
    },
    /** The consultation or review in hand. Whoever wrote keeps nobody at a counter waiting. */
    inHand(): DeskTask | undefined {
      const isTurn = (turn: Turn) => this.tasks.find(task => isVideo(task) && this.turnOf(task) === turn)
      return isTurn('goOn') ?? isTurn('mend')
    },
    callOf(): (task: DeskTask) => string {
      return task => `${this.turnOf(task)} ${task.id}`
    },
    /** Those whom the person hasn't seen yet. */
    unseen(): DeskTask[] {
      return this.calls.filter(task => !this.heard.includes(this.callOf(task)))
    },
    /** The reminder rings for them, unless something is in hand. */
    reminder(): boolean {
      const { inHand, unseen } = this
      // Off duty, too, a talk goes on.
      return unseen.some(this.isBack) || (this.isOnline && !!unseen.length && (!inHand || unseen.includes(inHand)))
    },
  },
  actions: {
    /** Once somebody signed in: follows the desk from every page. */
    start() {
      void this.catchUp()
      if (started) return
      started = true
      const follow = gathered(renewTasks)
      on('pushRestored', () => isDoctorHere() && void this.catchUp())
      on('vzWebScoketUpdate', message => {
        if (!isForDesk(message)) return
        void follow()
        if (isRefusal(message) && !isOpened(message.content.cid)) tell(notices.mend)
      })
      watch(
        () => this.tasks,
        (now, before) => {
          const written = now.find(task => unreadIn(task) > unreadIn(before.find(isSame(task))) && (document.hidden || !isOpened(task.id)))
          if (written) tell(`${written.patientName}的问诊有新消息`)
        },
      )
      let silence: (() => void) | undefined
      watch(
        () => this.reminder,
        rings => {
          silence = rings ? playSound('/static/audio/reminder.mp3', { loop: true }) : void silence?.()
          if (!rings || !document.hidden) return
          const turn = this.turnOf(this.unseen.find(this.isBack) ?? this.unseen[0])
          void localNotice(turn === 'goOn' ? SHOP_IS_BACK : turn === 'mend' ? notices.mend : useUser().isPharmacist ? notices.review : notices.begin)
        },
      )
    },

    /** Reads duty and desk again: somebody may have come unheard. */
    async catchUp() {
      await Promise.all([renewDuty(), renewTasks()])
    },

    async readTasks(): Promise<DeskTask[]> {
      const { who } = useUser()
      const isNews = askTasks()
      const listed = (await this.duty.queryWaiting({ id: who.id })) ?? []
      // Some servers list only those who wait, or don't tell how they stand.
      const untold = await Promise.all(this.begun.filter(task => !listed.some(row => row.id === task.id && row.connectState)).map(renewed))
      if (!isStillHere(who) || !isNews()) return this.tasks
      const told = untold.filter(task => task && this.turnOf(task)) as DeskTask[]
      this.tasks = [...told, ...listed.filter(row => !told.some(isSame(row)))]
      for (const over of this.begun.filter(task => !this.tasks.some(isSame(task)))) dropDrafts(over.id)
      this.begun = this.begun.filter(task => this.tasks.some(isSame(task)))
      this.heard = this.heard.filter(call => this.calls.map(this.callOf).includes(call))
      return this.tasks
    },

    /** The person takes up a task on this phone. */
    take(task: DeskTask) {
      // A list from before may still come, and call it waiting.
      this.see(task.id)
      // Who stands at a counter calls once more when this is done.
      const again = this.calls.filter(other => other.id !== task.id && isVideo(other)).map(this.callOf)
      this.heard = this.heard.filter(call => !again.includes(call))
      const taken: DeskTask = { ...task, connectState: 'SUCCESS', reviewerId: useUser().isPharmacist ? useUser().userId : undefined, isBack: false }
      this.begun = [taken, ...this.begun.filter(other => other.id !== task.id)]
      this.tasks = this.tasks.map(other => (other.id === task.id ? taken : other))
    },

    /** The person sees who calls, or one of them: the reminder has done its work. */
    see(seen?: string) {
      this.heard.push(...this.unseen.filter(({ id }) => !seen || id === seen).map(this.callOf))
    },

    /** Whoever is on duty must not read that they aren't, only because an answer was lost. */
    readDuty(): Promise<void> {
      return renewDuty()
    },

    /** What the server knows of the duty; it outlives the app. */
    async initReconnections() {
      const { who } = useUser()
      const isNews = askDuty()
      const status = await getUserOnlineStatus({ id: who.id }).catch(error => {
        // Where the server won't tell, the person can still go on duty.
        if (!isUnanswered(error) && isStillHere(who)) this.currentStatus ||= 'doctorOnRest'
        throw error
      })
      if (!isStillHere(who) || !isNews()) return
      this.currentStatus = isSet(status?.onlineStatusDb) ? 'doctorOnLine' : 'doctorOnRest'
      if (this.isOnline || !useDutyHere().isHere) return
      useDutyHere().isHere = false
      $simpleToast('您已离线，需要继续接诊请重新上线', 'bottom', 5000)
    },

    async setDoctorStatus(online: boolean) {
      const { userId: id, isPharmacist, who } = useUser()
      isBeginning = online
      const isHeld = await (online ? this.duty.goOn({ id, appId: 'APP' }) : this.duty.goOff({ id })).finally(() => (isBeginning = false))
      if (!isStillHere(who)) return
      if (online && !isPharmacist && isHeld !== true) throw new UserError('当前已在其它客户端上线，你将无法进行视频问诊')
      askDuty.outdate()
      useDutyHere().isHere = online
      this.currentStatus = online ? 'doctorOnLine' : 'doctorOnRest'
      // The shop waits for another pharmacist.
      if (!online && useUser().isPharmacist) currentCall.value?.hangup()
    },

    /**
     * The person leaves the phone, and ends what they began there: on another one they may be on duty with patients waiting. Whose
     * sign-in has ended says so the next time.
     */
    leave() {
      const duty = useDutyHere()
      if (duty.isHere || isBeginning)
        this.duty.goOff({ id: useUser().userId }).then(
          () => (duty.isHere = false),
          () => {},
        )
      const talk = currentCall.value && this.begun.find(task => isVideo(task) && this.turnOf(task) === 'goOn')
      if (talk) void endTalk(talk)
    },
  },
})
