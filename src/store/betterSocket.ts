import { defineStore } from 'pinia'
import { nextTick, shallowRef, watch } from 'vue'
import { emit } from '@/common/bus'
import { openFrames } from '@/common/frames'
import { MessageType, type CmdMessage, type PushContent } from '@/common/push'
import type { Socket, SocketState } from '@/platform/socket'
import { useDiagnoseDoctor } from './diagnoseDoctor'
import { useUser } from './user'

// The websockets of the signal server. The chat brings the same push messages, so that no page depends on these.

declare module '@/common/bus' {
  interface AppEvents {
    /** The patient of a task gave up. */
    doctor_patientCancel: PushContent
    /** A pharmacist's verdict on the doctor's prescription. */
    doctor_pharmacistFinishAccept: PushContent
  }
}

/** Within this time a burst of messages counts as one, in ms. */
const BURST = 300

let waiting: CmdMessage[] = []
let timer: ReturnType<typeof setTimeout> | undefined

function queue(message: CmdMessage) {
  waiting.push(message)
  timer ??= setTimeout(handleWaiting, BURST)
}

function handleWaiting() {
  const messages = waiting
  waiting = []
  timer = undefined
  if (messages.some(({ cmd }) => Number(cmd) === MessageType.doctor_queueCntChange)) void useDiagnoseDoctor().catchUp()
  for (const { cmd, content } of messages) {
    if (Number(cmd) === MessageType.doctor_patientCancel) emit('doctor_patientCancel', content)
    if (Number(cmd) === MessageType.doctor_pharmacistFinishAccept) emit('doctor_pharmacistFinishAccept', content)
  }
}

interface Line {
  /** Whose it is; nobody's while it is closed. */
  holder: () => string
  hear: (message: CmdMessage) => void
  onState?: (state: SocketState) => void
  socket?: Socket
}

/** The sign-in for which somebody started the line of everybody but doctors. */
const started = shallowRef<object>()

/** A doctor's line stands while they are on duty, and until a consultation in hand is over. That of all others waits to be started. */
const lines: Record<'doctor' | 'app', Line> = {
  doctor: {
    holder() {
      const [user, desk] = [useUser(), useDiagnoseDoctor()]
      return !user.isPharmacist && (desk.isOnline || (lines.doctor.socket && desk.inHand)) ? user.userId : ''
    },
    hear: queue,
  },
  app: {
    holder: () => (started.value && started.value === useUser().loginInfo && useUser().role !== 'DOCTOR' ? useUser().userId : ''),
    hear: message => emit('vzWebScoketUpdate', message),
    onState: state => (useWebscoket().readyState = readyStates[state]),
  },
}

const followed = new Set<Line>()

/** Opens and closes a line as its holder changes. */
function follow(kind: keyof typeof lines) {
  const line = lines[kind]
  if (followed.has(line)) return
  followed.add(line)
  watch(
    line.holder,
    userId => {
      line.socket?.close()
      line.onState?.('lost')
      line.socket = userId ? openFrames(kind, userId, line.hear, line.onState) : undefined
    },
    { immediate: true },
  )
}

export const followDuty = () => follow('doctor')

const readyStates: Record<SocketState, number> = { connecting: 0, open: 1, lost: 3 }

/** The line of patients, shop staff and representatives. The chat brings them the same messages, so that nothing starts it by itself. */
export const useWebscoket = defineStore('webscoket', {
  state: () => ({
    /** 0 connecting, 1 open, 3 closed; empty before the first connection. */
    readyState: '' as number | '',
  }),
  actions: {
    /** Connects the signed-in user until they leave; a connection that stands is replaced only by force. */
    async $initWebScoket(force = false) {
      follow('app')
      if (force) started.value = undefined
      await nextTick()
      started.value = useUser().loginInfo
    },
  },
})
