import { defineStore } from 'pinia'
import { watch } from 'vue'
import { post } from '@/common/api'
import { on } from '@/common/bus'
import * as mvrx from '@/common/endpoints/mvrx'
import { newest } from '@/common/newest'
import { MessageType, type CmdMessage } from '@/common/push'
import { isSet, type Flag } from '@/common/records'
import { $storage } from '@/common/storage'
import { getCommunicationById, getPrescRep } from '@/features/counter/api'
import { doctorCancelInterrogation } from '@/features/desk/api'
import { standingOf, type PrescFrom, type Stood } from '@/features/prescription/records'
import { localNotice, playSound } from '@/platform/device'
import { toast } from '@/platform/notices'
import { untilAnswered } from '@/platform/patience'
import { currentCall } from '@/platform/video'
import { isStillHere, useUser } from './user'

type OwnId = { id: string }

/** A patient who waits at a desk, or whose consultation is under way. */
export interface WaitingTask extends Stood {
  id: string
  patientId: string
  patientName: string
  shopName: string
  createDate: string
  communicationType: 'VIDEO' | 'RICHTEXT'
  pharmacistAuthRemarks?: string
}

export interface CurrentTask extends WaitingTask {
  /** On the pharmacist's desk. */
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

export const getUserOnlineStatus = post<OwnId, { onlineStatusDb: Flag }>(mvrx.getUserOnlineStatus)

type OnDuty = OwnId & { appId: 'APP' }

/** What differs between the two desks. A duty is the person's, on whichever phone they go on with it. */
export const duties = {
  doctor: {
    goOn: post<OnDuty, true>(mvrx.userLineOnByDoctor),
    goOff: post<OwnId, null>(mvrx.userLineOffByDoctor),
    queryWaiting: post<OwnId, WaitingTask[]>(mvrx.queryDoctorWaitingList),
    queueCntChange: MessageType.doctor_queueCntChange,
  },
  pharmacist: {
    goOn: post<OnDuty, true>(mvrx.userLineOnByPharmacist),
    goOff: post<OwnId, null>(mvrx.userLineOffByPharmacist),
    queryWaiting: post<OwnId, WaitingTask[]>(mvrx.queryPharmacistWaitingList),
    queueCntChange: MessageType.pharmacist_queueCntChange,
  },
}

interface State {
  currentStatus: 'doctorOnRest' | 'doctorOnLine'
  sealStatus: SealStatus
  watingTasks: WaitingTask[]
  waitNum: number
  /** The consultation or review in hand. */
  currentTask?: CurrentTask
  /** The reminder rings for those who wait. */
  reminder: boolean
}

const CURRENT_TASK = 'diagnosingTask'
/** Who went on duty on this phone, and is so still. */
const ON_DUTY_HERE = 'onDutyHere'

/** Whether a message tells that its task is over for the doctor or pharmacist who has it in hand. */
const endsTask = ({ cmd, content }: CmdMessage) =>
  [MessageType.doctor_patientCancel, MessageType.pharmacist_patientCancel, MessageType.pharmacist_doctorCancel].some(code => code === Number(cmd)) ||
  (Number(cmd) === MessageType.doctor_pharmacistFinishAccept && String(content.flag) !== '0')

const isAbout = ({ content: { cid } }: CmdMessage, task?: CurrentTask) => !!task && String(cid) === String(task.id)

/** A pharmacist has refused a prescription: its doctor has to mend it. */
const isRefusal = ({ cmd, content }: CmdMessage) => Number(cmd) === MessageType.doctor_pharmacistFinishAccept && String(content.flag) === '0'

/** The call of this phone ends with it. While a pharmacist reviews its prescription it needs no doctor. */
async function endTask(id: string) {
  const [task, verdict] = await Promise.all([getCommunicationById({ id }), getPrescRep({ id })]).catch(() => [])
  if (standingOf({ ...task, ...verdict }) !== 'reviewing') await doctorCancelInterrogation({ id }).catch(() => {})
}

let started = false

/** Asks some times, as long as the same person is here; the next connection is another chance. */
async function patiently(ask: () => Promise<unknown>) {
  const { who } = useUser()
  await untilAnswered(ask, () => isStillHere(who), 3)
}

const askQueue = newest()
const askDuty = newest()

/** The doctor or pharmacist on duty, for the desks, the consultation pages, the home tab and the log-out. */
export const useDiagnoseDoctor = defineStore('diagnoseDoctor', {
  state: (): State => ({
    currentStatus: 'doctorOnRest',
    sealStatus: { canUse: false, reason: '未能获取电子签章信息' },
    watingTasks: [],
    waitNum: 0,
    currentTask: undefined,
    reminder: false,
  }),
  getters: {
    isOnline: state => state.currentStatus === 'doctorOnLine',
    isDiagnosing: state => !!state.currentTask,
    duty: () => duties[useUser().isPharmacist ? 'pharmacist' : 'doctor'],
  },
  actions: {
    /** Once somebody signed in: takes up the task in hand, and follows the queue from every page. */
    start() {
      const kept = $storage.getData<{ userId: string; task: CurrentTask }>(CURRENT_TASK)
      if (kept?.userId === useUser().userId) this.currentTask ??= kept.task
      void this.catchUp()
      if (started) return
      started = true
      on('pushRestored', () => useUser().role === 'DOCTOR' && void this.catchUp())
      on('vzWebScoketUpdate', message => {
        if (endsTask(message) && isAbout(message, this.currentTask)) {
          this.setCurrentTask()
          this.remind()
        } else if (isRefusal(message) && !isAbout(message, this.currentTask)) {
          void localNotice('有处方未通过审核，请到工作台修改')
          toast('有处方未通过审核，请到工作台修改', { duration: 4000 })
        }
        this.followQueue(message)
      })
      let silence: (() => void) | undefined
      watch(
        () => this.reminder,
        rings => {
          silence = rings ? playSound('/static/audio/reminder.mp3', { loop: true }) : void silence?.()
          if (rings && document.hidden) void localNotice('您有一个新的患者等待接诊')
        },
      )
    },

    followQueue({ cmd, content: { cnt = 0 } }: CmdMessage) {
      if (Number(cmd) !== this.duty.queueCntChange) return
      this.waitNum = cnt
      this.remind()
    },

    /** Rings for those who wait, unless a task is in hand. */
    remind() {
      this.reminder = this.waitNum > 0 && !this.isDiagnosing
    },

    /** Reads duty and queue again, and rings for those who came unheard. */
    async catchUp() {
      const known = this.waitNum
      await Promise.all([this.readDuty(), patiently(this.initWatingTasks)])
      if (this.isOnline && this.waitNum > known) this.remind()
    },

    async initWatingTasks(): Promise<WaitingTask[]> {
      const { who } = useUser()
      const isNews = askQueue()
      const tasks = (await this.duty.queryWaiting({ id: who.id })) ?? []
      if (!isStillHere(who) || !isNews()) return this.watingTasks
      this.watingTasks = tasks
      // A doctor has nothing to do for a prescription that is reviewed.
      const isIdle = (task: WaitingTask) => this.duty === duties.doctor && standingOf(task) === 'reviewing'
      this.waitNum = tasks.filter(task => task.id !== this.currentTask?.id && !isIdle(task)).length
      this.reminder &&= this.waitNum > 0
      return tasks
    },

    /** Whoever is on duty must not read that they aren't, only because an answer was lost. */
    readDuty(): Promise<void> {
      return patiently(this.initReconnections)
    },

    /** What the server knows of the duty; it outlives the app. */
    async initReconnections() {
      const { who } = useUser()
      const isNews = askDuty()
      const { onlineStatusDb } = await getUserOnlineStatus({ id: who.id })
      if (!isStillHere(who) || !isNews()) return
      this.currentStatus = isSet(onlineStatusDb) ? 'doctorOnLine' : 'doctorOnRest'
      if (this.isOnline || !$storage.get(ON_DUTY_HERE)) return
      $storage.clear(ON_DUTY_HERE)
      toast('您已离线，需要继续接诊请重新上线', { duration: 5000 })
    },

    async setDoctorStatus(online: boolean) {
      const id = useUser().userId
      if (!online) {
        await this.duty.goOff({ id })
        askDuty()()
        $storage.clear(ON_DUTY_HERE)
        this.currentStatus = 'doctorOnRest'
        this.reminder = false
        // Another pharmacist may take the review.
        if (useUser().isPharmacist) this.setCurrentTask()
        return
      }
      await this.duty.goOn({ id, appId: 'APP' })
      askDuty()()
      $storage.set(ON_DUTY_HERE, id)
      this.currentStatus = 'doctorOnLine'
    },

    /** The person leaves the phone, and ends what they began there: on another one they may be on duty with patients waiting. */
    leave() {
      const id = useUser().userId
      if ($storage.get(ON_DUTY_HERE) === id) this.duty.goOff({ id }).catch(() => {})
      $storage.clear(ON_DUTY_HERE)
      if (currentCall.value && this.currentTask) void endTask(this.currentTask.id)
      this.setCurrentTask()
    },

    /** The phone keeps the task through a restart, for the same person. */
    setCurrentTask(task?: CurrentTask) {
      this.currentTask = task
      if (task) $storage.set(CURRENT_TASK, { userId: useUser().userId, task })
      else $storage.clear(CURRENT_TASK)
      this.reminder = false
    },
  },
})
