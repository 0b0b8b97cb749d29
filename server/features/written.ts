/*
 * Answers the calls by which the two sides of a written consultation read and write. Each call
 * first finds its task through taskConcerning for the caller; reads then return one page of lines,
 * while writes pass through writtenBy before a line goes anywhere. Lines come from two places:
 * taskLog serves the calls that carry a requestId, partnerWritten those that carry an outOrderId.
 * The last answer tells whom a consultation is about.
 */
import * as api from '@/features/chat/api'
import * as partnerWritten from '../engines/partnerWritten'
import { taskConcerning } from '../engines/prescRecords'
import { isOpen } from '../engines/tasks/kinds'
import * as taskLog from '../engines/tasks/lines'
import type { Task } from '../engines/tasks/steps'
import type { Person } from '../tables/people'
import { answer, pageOf, refuse } from '../wiring/answer'
import { filled, json, oneOf, paging, record, text, textUpTo } from '../wiring/fields'
import { filePath } from '../wiring/files'

// Written consultations: their messages, and whom they are about.

for (const query of [api.queryMsgList, api.queryDoctorMsgList]) {
  answer(query, { requestId: text, ...paging }, ({ requestId, ...page }, caller) => {
    const task = taskConcerning(caller, requestId)
    // A missing pageNo counts as page 1. Fetching page 2 or later marks nothing as seen.
    if ((page.pageNo ?? 1) === 1) taskLog.see(caller.id, task)
    return pageOf(taskLog.linesOf(task.id), page)
  })
}
answer(api.getDivuduImChatLog, { outOrderId: text, ...paging }, ({ outOrderId, ...page }, caller) => {
  const task = taskConcerning(caller, outOrderId)
  if ((page.pageNo ?? 1) === 1) partnerWritten.see(caller.id, task)
  // This call answers with the bare list, an empty one if need be, where the two above return the
  // whole page.
  return pageOf(partnerWritten.linesOf(task.id), page).dataList ?? []
})

/** Only the two who have the consultation write in it, as long as it runs. */
function writtenBy(caller: Person, id: string, side: 'requestCloudUserId' | 'doctorId'): Task {
  const task = taskConcerning(caller, id)
  // side names the task's field that must hold the caller's id, so a doctor cannot write through
  // the patient's call, nor the patient through the doctor's.
  if (task.communicationType !== 'RICHTEXT' || task[side] !== caller.id) refuse('您无权在该问诊中发言')
  return isOpen(task.stage) ? task : refuse('该问诊已结束')
}

/**
 * The body arrives as JSON text with the message under content.
 */
const said = json(record({ content: record({ msgType: oneOf('txt', 'image'), msgContent: filled }) }))
const sides = [
  [api.sendMsg, 'requestCloudUserId'],
  [api.sendDoctorMsg, 'doctorId'],
] as const
for (const [send, side] of sides) {
  answer(send, { requestId: text, body: textUpTo(5000), key: text }, ({ requestId, body, key }, caller) => {
    const { content } = said(body)
    if (content.msgType === 'image') filePath(content.msgContent)
    // writtenBy runs as an argument, so a refusal comes before writeLine is entered.
    taskLog.writeLine(writtenBy(caller, requestId, side), caller.id, content, key)
  })
}
answer(
  api.sendMsgToDoctor,
  { outOrderId: text, msgType: oneOf('LEAVE_MSG_TYPE_TXT', 'LEAVE_MSG_TYPE_IMG'), msgContent: filled, key: text },
  ({ outOrderId, ...message }, caller) => {
    const task = writtenBy(caller, outOrderId, 'requestCloudUserId')
    // Asked on top of writtenBy, which looks at neither the kind of task nor this particular
    // stage.
    if (task.kind !== 'partnerWritten' || task.stage === 'waiting') refuse('医生还未接诊')
    if (message.msgType === 'LEAVE_MSG_TYPE_IMG') filePath(message.msgContent)
    partnerWritten.writeToPartner(task, message)
  },
)

answer(api.getCommunicationInfo, { id: text }, ({ id }, caller) => {
  // The list holds one prescription or none.
  const { patientName, patientSex, patientAge, presc } = taskConcerning(caller, id)
  return {
    patientName,
    patientSex,
    patientAge,
    prescList: presc ? [{ id: presc.id, prescCode: presc.prescCode, diagnosisName: presc.diagnosisName, formatTime: presc.prescDate ?? '' }] : [],
  }
})
