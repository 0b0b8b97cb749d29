import { watch } from 'vue'
import { emit } from '@/common/bus'
import { openFrames } from '@/common/frames'
import { MessageType, type CmdMessage, type PushContent } from '@/common/push'
import type { Socket } from '@/platform/socket'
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

/** Of several counts of waiting patients only the last is true. */
function handleWaiting() {
  const messages = waiting
  waiting = []
  timer = undefined
  const count = messages.findLast(({ cmd }) => Number(cmd) === MessageType.doctor_queueCntChange)
  if (count) {
    const desk = useDiagnoseDoctor()
    desk.followQueue(count)
    void desk.initWatingTasks().catch(() => {})
  }
  for (const { cmd, content } of messages) {
    if (Number(cmd) === MessageType.doctor_patientCancel) emit('doctor_patientCancel', content)
    if (Number(cmd) === MessageType.doctor_pharmacistFinishAccept) emit('doctor_pharmacistFinishAccept', content)
  }
}

let started = false

/** Holds the doctors' socket while the signed-in doctor is on duty, and until a consultation in hand is over. */
export function followDuty() {
  if (started) return
  started = true
  const user = useUser()
  const desk = useDiagnoseDoctor()
  let socket: Socket | undefined
  const holder = () => (!user.isPharmacist && (desk.isOnline || (socket && desk.isDiagnosing)) ? user.userId : '')
  watch(holder, userId => {
    socket?.close()
    socket = userId ? openFrames('doctor', userId, queue) : undefined
  })
}
