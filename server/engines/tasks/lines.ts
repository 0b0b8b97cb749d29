/*
 * Keeps the lines of each written consultation in memory, by task id, and tells both sides of
 * every line added. Chat lines come in through `writeLine`; the others follow from the task's own
 * steps, through the callback given to `followSteps` when the module loads. Both ways end in
 * `addLine`, which stores first and pushes afterwards. Unread counts are worked out from the same
 * log.
 */
import { MessageType as codes, type PushCode, type PushContent } from '@/common/push'
import type { TaskLine } from '@/features/chat/records'
import { consultDoctorOf } from '../../tables/doctors'
import { newId } from '../../tables/ids'
import { personOf } from '../../tables/people'
import { push } from '../../wiring/push'
import { callToWork } from '../notify'
import type { StepName } from './kinds'
import { readingOf } from './reading'
import { followSteps, type Task } from './steps'

// What stands in a written consultation between a shop and a doctor: what they write, and what becomes of it.

const logs = new Map<string, TaskLine[]>()
/**
 * Newest first, as a copy: the stored array stays in the order of writing, which `addLine` relies
 * on to append.
 */
export const linesOf = (taskId: string) => (logs.get(taskId) ?? []).toReversed()
/**
 * Only chat lines yield a sender here; a step's line yields undefined, though it is stored with
 * the doctor's id.
 */
const reading = readingOf(linesOf, ({ msgType, sendUserId }) => (msgType === String(codes.chatLine) ? sendUserId : undefined))
export const unreadFor = reading.countFor

/** Somebody has the talk before them. The doctor's desk marks what is unread, on every phone. */
export function see(userId: string, talk: Writers) {
  if (reading.see(userId, talk) && userId === talk.doctorId) push(userId, codes.doctor_queueCntChange)
}

type Writers = Pick<Task, 'id' | 'requestCloudUserId' | 'doctorId'>
interface Said {
  msgType: 'txt' | 'image' | 'presc'
  msgContent?: string
}

/** Adds a line, of which both sides hear at once. */
function addLine({ id: cid, requestCloudUserId, doctorId }: Writers, code: PushCode, said: Said, sendUserId: string, key?: string) {
  const lines = logs.get(cid) ?? []
  // The same key from the same sender is stored and pushed once. Lines without a key, such as
  // those of the steps, are always added.
  if (key && lines.some(line => line.key === key && line.sendUserId === sendUserId)) return
  const fromUserHeadUrl = consultDoctorOf(sendUserId)?.headImgUrl ?? personOf(sendUserId)?.headImgUrl
  const body = JSON.stringify({ cmd: String(code), content: { ...said, cid }, time: Date.now() })
  logs.set(cid, [...lines, { id: String(newId()), msgType: String(code), body, sendUserId, fromUserHeadUrl, key }])
  // The push carries only the task id; the words stay in the log.
  for (const userId of [requestCloudUserId, doctorId]) push(userId, code, { cid })
}

export function writeLine(task: Writers & Pick<Task, 'patientName'>, senderId: string, said: Said, key?: string) {
  addLine(task, codes.chatLine, said, senderId, key)
  if (senderId === task.doctorId) return
  push(task.doctorId, codes.doctor_queueCntChange)
  const doctor = personOf(task.doctorId)
  if (doctor) callToWork(doctor, `门店在${task.patientName}的图文问诊中发来消息，请切换角色后回复`)
}

/**
 * A step that is missing here, such as `putBack`, leaves no line.
 */
const steps: Partial<Record<StepName, [code: PushCode, said: (verdict: PushContent) => Said]>> = {
  accept: [codes.written_doctorAccept, () => ({ msgType: 'txt', msgContent: '医生已接诊' })],
  prescribe: [codes.written_doctorFinish, () => ({ msgType: 'presc' })],
  mend: [codes.written_doctorFinish, () => ({ msgType: 'presc' })],
  pass: [codes.written_reviewed, () => ({ msgType: 'txt', msgContent: '药师审核已通过' })],
  refuse: [codes.written_reviewed, ({ reason }) => ({ msgType: 'txt', msgContent: `药师审核未通过：${reason}` })],
  withdraw: [codes.written_cancel, () => ({ msgType: 'txt', msgContent: '门店已取消问诊' })],
  hangUp: [codes.written_cancel, () => ({ msgType: 'txt', msgContent: '门店已取消问诊' })],
  decline: [codes.written_cancel, () => ({ msgType: 'txt', msgContent: '医生已结束问诊' })],
}
followSteps((task, step, content) => {
  // For other kinds, `partnerWritten` among them, both come out undefined and nothing is added.
  const [code, said] = (task.kind === 'written' && steps[step]) || []
  if (code && said) addLine(task, code, said(content), task.doctorId)
})
