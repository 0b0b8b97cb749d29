/*
 * Keeps a log for each written consultation between a shop and the partner hospital.
 * consultPartner opens it with the patient's card, followSteps turns later steps of the task into
 * notices and doctor's lines, and `reply` lets the doctor ask on. Every line goes through addLine,
 * which also sends the push command to the person who made the request.
 */
import type { Command } from '@/common/agreed'
import type { PushContent } from '@/common/push'
import { usageText } from '@/common/usage'
import type { PartnerLine } from '@/features/chat/records'
import { newId } from '../tables/ids'
import { personOf, type Person } from '../tables/people'
import { sendCommand } from '../wiring/push'
import type { StepName } from './tasks/kinds'
import { readingOf } from './tasks/reading'
import { askPartner } from './tasks/requests'
import { followSteps, type Task } from './tasks/steps'

// The written consultations of shops with the partner hospital: what they write to each other.

const logs = new Map<string, PartnerLine[]>()
/**
 * Logs are stored oldest first and handed out newest first, as a copy; a task without a log gives
 * an empty list.
 */
export const linesOf = (taskId: string) => (logs.get(taskId) ?? []).toReversed()
/**
 * Lines are told apart by fromUserId, which notices don't have.
 */
export const { countFor: unreadFor, see } = readingOf(linesOf, ({ fromUserId }) => fromUserId)

function addLine({ id, requestCloudUserId }: Task, line: Omit<PartnerLine, 'id'>, command: Command = 'CMD_MVRX_DIVUDU') {
  const lines = logs.get(id) ?? []
  // A line whose key is already in this log is dropped without a push, so sending it again is
  // harmless. Lines without a key aren't compared.
  if (line.key && lines.some(({ key }) => key === line.key)) return
  logs.set(id, [...lines, { id: String(newId()), ...line }])
  sendCommand(requestCloudUserId, command)
}

/** Who answers there. */
export const partnerDoctor = { doctorName: '顾清扬', hospitalName: '澄江互联网医院', deptName: '全科' }
/**
 * `reply` counts the doctor's lines by this fromUserId, so whatever the doctor says has to carry
 * it.
 */
const doctor = {
  templateType: 'DIVUDU_HOSPITAL_CHAT',
  fromUserId: 'partner-1',
  senderName: `${partnerDoctor.doctorName}医生`,
  senderHeadUrl: '/static/imgs/doctorIM/doctormoren.png',
} as const
/**
 * Statuses used below: 0 declined or cancelled, 1 accepted, 3 prescribed, 4 passed by the
 * pharmacist, 5 refused by the pharmacist.
 */
const notice = (status: number, msgContent: string) => ({ templateType: 'DIVUDU_HOSPITAL_NOTICE', noticeStatus: String(status), msgContent }) as const

/**
 * Writes in the name of whoever made the request, who must exist among the people.
 */
export function writeToPartner(task: Task, line: Pick<PartnerLine, 'msgType' | 'msgContent' | 'key'>) {
  const { id: fromUserId, userName: senderName, headImgUrl: senderHeadUrl } = personOf(task.requestCloudUserId)!
  addLine(task, { templateType: 'DIVUDU_HOSPITAL_CHAT', fromUserId, senderName, senderHeadUrl, ...line })
}

const patientInfo = ({ patientName: name, patientSex: sex, patientAge: age }: Task) => ({ name, sex, age })

/** The shop's request opens the talk. */
export function consultPartner(caller: Person, request: Parameters<typeof askPartner>[1]) {
  // The task has to exist first, since its id is the key of the log.
  const task = askPartner(caller, request)
  const dtList = task.wantDrugList.map(({ drugName, spec, drugNum: count }) => ({ drugName, spec, count }))
  const card = {
    templateType: 'DIVUDU_PATIENT_INFO',
    bussTitle: '问诊信息',
    bussContent: { patientInfo: patientInfo(task), patientSaid: task.patientSaid, patientAllergy: task.patientAllergy, dtList },
  }
  writeToPartner(task, { msgType: 'LEAVE_MSG_TYPE_IMGTXT', msgContent: JSON.stringify(card) })
  return task
}

/** What becomes of one stands in its log. */
const steps: Partial<Record<StepName, (task: Task, verdict: PushContent) => unknown>> = {
  // The greeting is the doctor's first line, and `reply` relies on it.
  accept(task) {
    addLine(task, notice(1, '医生已接诊'))
    addLine(task, { ...doctor, msgType: 'LEAVE_MSG_TYPE_TXT', msgContent: '您好，已收到患者的资料。请问目前还有哪些不适？' })
  },
  decline: task => addLine(task, notice(0, '问诊请求审核不通过')),
  withdraw: task => addLine(task, notice(0, '门店已取消问诊')),
  hangUp: task => addLine(task, notice(0, '门店已取消问诊')),
  prescribe: tellPresc,
  mend: tellPresc,
  pass: task => addLine(task, notice(4, '药师审核已通过')),
  refuse: (task, { reason }) => addLine(task, notice(5, `药师审核未通过：${reason}`)),
}
// Steps of other kinds of task arrive here too, hence the check; steps without an entry leave no
// line.
followSteps((task, step, content) => task.kind === 'partnerWritten' && steps[step]?.(task, content))

const replies = ['请问这些药品服用多久了，有没有不良反应？', '最近一次检查是什么时候？方便的话请拍照上传。', '好的，情况已了解，我为患者开具处方。']
export function reply(task: Task) {
  // The greeting is taken off the count: after it alone, 1 - 1 = 0 picks the first reply, and the
  // fourth starts over as 3 % 3 = 0. Without a greeting the index would be -1 and give no text.
  const said = linesOf(task.id).filter(({ fromUserId }) => fromUserId === doctor.fromUserId).length - 1
  addLine(task, { ...doctor, msgType: 'LEAVE_MSG_TYPE_TXT', msgContent: replies[said % replies.length] })
}

/** Shows the shop what was prescribed; a pharmacist has yet to pass it. */
function tellPresc(task: Task) {
  // Needs task.presc to be set. A mended prescription adds a new card, and the earlier one stays
  // in the log.
  const { diagnosisName, prescDate: orderDate, dtlList } = task.presc!
  const drugs = dtlList.map(({ drugName: comName, drugNum: count, drugSpec: spec, drugMethod: usage, frequency, dosage, dosageUnit }) => ({
    comName,
    count,
    spec,
    usage,
    frequency,
    instructions: usageText({ dosage, dosageUnit }),
  }))
  // dtList is turned into JSON by itself and again with the card, so readers parse twice; the card
  // in consultPartner holds a plain list.
  const card = { templateType: 'DIVUDU_FINISH', bussTitle: '电子处方', bussContent: { patientInfo: patientInfo(task), diagnosisName, orderDate, dtList: JSON.stringify(drugs) } }
  addLine(task, { ...doctor, msgType: 'LEAVE_MSG_TYPE_IMGTXT', msgContent: JSON.stringify(card) })
  // Follows the card, so the prescription is in the log by the time the finishing command goes
  // out.
  addLine(task, notice(3, '医生已开具处方，药师审核通过后生效'), 'CMD_MVRX_DIVUDU_FINISH')
}
