import { MessageType as codes, type PushCode } from '@/common/push'
import type { ConsultLine } from '@/features/chat/records'
import { consultDoctorOf } from '../tables/doctors'
import { newId } from '../tables/ids'
import { personOf } from '../tables/people'
import { push } from '../wiring/push'
import type { Task } from './tasks'

// What stands in a written consultation between a shop and a doctor: what they write, and what becomes of it.

const logs = new Map<string, ConsultLine[]>()
export const linesOf = (taskId: string) => (logs.get(taskId) ?? []).toReversed()

type Writers = Pick<Task, 'id' | 'requestCloudUserId' | 'doctorId'>
interface Said {
  msgType: 'txt' | 'image' | 'presc'
  msgContent?: string
}

/** Adds a line, of which both sides hear at once. */
function addLine({ id: cid, requestCloudUserId, doctorId }: Writers, code: PushCode, said: Said, sendUserId: string, key?: string) {
  const lines = logs.get(cid) ?? []
  if (key && lines.some(line => line.key === key && line.sendUserId === sendUserId)) return
  const fromUserHeadUrl = consultDoctorOf(sendUserId)?.headImgUrl ?? personOf(sendUserId)?.headImgUrl
  const body = JSON.stringify({ cmd: String(code), content: { ...said, cid }, time: Date.now() })
  logs.set(cid, [...lines, { id: String(newId()), msgType: String(code), body, sendUserId, fromUserHeadUrl, key }])
  for (const userId of [requestCloudUserId, doctorId]) push(userId, code, { cid })
}

export const writeLine = (task: Writers, senderId: string, said: Said, key?: string) => addLine(task, codes.chatLine, said, senderId, key)

/** Video consultations and inquiries at the partner hospital have no such log. */
export function noteStep(task: Task, code: PushCode, said: Said) {
  if (task.communicationType === 'RICHTEXT' && task.doctorId) addLine(task, code, said, task.doctorId)
}
