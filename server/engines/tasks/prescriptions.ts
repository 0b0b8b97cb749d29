import { OUTDATED, type Reviewing } from '@/common/agreed'
import { timeStamp } from '@/common/dates'
import { type Health, patientOf, prescHealth, taskHealth, together } from '@/common/health'
import { MessageType as codes } from '@/common/push'
import { TAKEN_OVER, UNREAD_LINES } from '@/features/counter/api'
import { faultOf, MOST_DRUGS, TOO_MANY_DRUGS, type PrescFile, type RemotePresc } from '@/features/prescription/records'
import { personOf, type Person } from '../../tables/people'
import { refuse } from '../../wiring/answer'
import { count, json, listOf, record, text } from '../../wiring/fields'
import { keepFile } from '../../wiring/files'
import { push } from '../../wiring/push'
import * as health from '../health'
import { isOpen, obstacles } from './kinds'
import { unreadFor } from './lines'
import { allows, isInReview, patientIn, take, type Task, taskAs, taskInHand, taskOf } from './steps'

// What a doctor hands in, and what a pharmacist says of it.

const pushedDraft = json(
  record({ cmd: text, content: record({ cid: text, message: record({ diagnosisName: text, drugs: listOf(record({ drugName: text, drugNum: count, packageUnits: text })) }) }) }),
)

/** Passes on the draft, and nothing else: to the shop of the doctor's own task. */
export function relayDraft(caller: Person, message: string, toUserId: string) {
  const { cmd, content } = pushedDraft(message)
  if (cmd !== String(codes.patient_draft)) refuse('不支持的消息')
  const task = taskInHand(caller, content.cid)
  if (task.requestCloudUserId !== toUserId) refuse('接收人不正确')
  if (content.message.drugs.length > MOST_DRUGS) refuse(TOO_MANY_DRUGS)
  push(toUserId, codes.patient_draft, { cid: task.id, message: content.message })
}

function keepPdf(task: Task, files: PrescFile[] | undefined, fileType: PrescFile['fileType']) {
  const base64 = files?.find(file => file.fileType === fileType)?.base64 ?? refuse('缺少已签章的处方文件')
  const content = Buffer.from(base64, 'base64')
  if (content.subarray(0, 5).toString() !== '%PDF-') refuse('处方文件无法识别')
  const { realAccessUrl: url } = keepFile(content, 'application/pdf')
  task.files = [...task.files.filter(file => file.fileType !== fileType), { fileType, url }]
}

/** The newest PDF of the task's prescription. */
export const pdfOf = (task: Task) => task.files.at(-1)?.url ?? refuse('处方文件不存在')

/** What the doctor writes; whom it is for stands in the task. */
export type WrittenPresc = Pick<
  RemotePresc,
  'taskId' | 'diagnosisName' | 'medicalHistory' | 'patientAllergy' | 'patientSaid' | 'dtlList' | 'totalPrice' | 'prescCode' | 'prescDate' | 'dataList'
>

export function submitPresc(caller: Person, presc: WrittenPresc) {
  const task = taskAs('doctorId', presc.taskId, caller.id)
  // Once it has ended nobody treats the patient in it, and why it can't be taken matters more.
  checkStep(task)
  // Perhaps it says what the patient can't bear.
  if (unreadFor(caller.id, task)) refuse(UNREAD_LINES)
  handIn(health.takerFor(caller, patientOf(task)), task, presc)
}
/** The partner hospital prescribes after a written consultation. */
export const prescribeByPartner = (task: Task, presc: WrittenPresc) => handIn(health.takerOutside(patientOf(task)), task, presc)

/** Refuses what may not be prescribed, whatever the phone let pass. */
export function checkPresc({ kind }: Task, presc: Parameters<typeof faultOf>[0]) {
  const fault = faultOf(presc, kind === 'outpatient')
  if (fault) refuse(fault)
}

/** What a prescription says of its patient's health: what was told when it was asked for, and what the doctor writes. */
export const healthOnPaper = (task: Task, written: Health) => health.onPaper(patientOf(task), together(taskHealth.read(task), written))

function checkStep(task: Task) {
  const step = task.stage === 'refused' ? 'mend' : 'prescribe'
  return allows(task, step) ? step : refuse(obstacles[task.stage])
}

function handIn(taker: health.Taker, task: Task, { dataList, ...presc }: WrittenPresc) {
  const step = checkStep(task)
  checkPresc(task, presc)
  keepPdf(task, dataList, 'DOCTOR_SUBMIT_PRESC')
  const written = prescHealth.read(presc)
  task.patientSaid = presc.patientSaid || task.patientSaid
  task.diagnosisName = presc.diagnosisName
  task.prescId = task.presc?.id ?? `p${task.id}`
  health.write(task.prescId, taker, written, { begun: taskHealth.read(task) })
  task.presc = {
    ...presc,
    ...patientIn(task),
    ...prescHealth.write(healthOnPaper(task, written)),
    id: task.prescId,
    doctorId: task.doctorId,
    patientSaid: task.patientSaid,
    pharmacistAuthStatus: '',
    pharmacistAuthRemarks: '',
  }
  take(task, step)
}

export interface Verdict extends Reviewing {
  passed: boolean
  reason?: string
  files?: PrescFile[]
}

export function review(caller: Person, id: string, { passed, reason = '', files, prescCode }: Verdict) {
  const task = taskOf(id)
  if (task.pharmacistId !== caller.id) refuse(task.pharmacistId ? TAKEN_OVER : isInReview(task) ? '该处方已回到待审列表，请返回工作台重新审方' : '您无权处理该任务')
  const step = passed ? 'pass' : 'refuse'
  if (!task.presc || !allows(task, step)) return refuse(isOpen(task.stage) ? '没有待审核的处方' : obstacles[task.stage])
  if (prescCode && prescCode !== task.presc.prescCode) refuse('医生已重新提交处方，请重新审方', Number(OUTDATED))
  if (passed && !task.presc.dtlList.length && !task.presc.dataList?.length) refuse('没有处方可供审核')
  if (passed) {
    health.checkReader(caller, patientOf(task))
    keepPdf(task, files, 'PHARMACIST_SUBMIT_PRESC')
  } else if (!reason) refuse('请输入不通过原因')
  task.presc.pharmacistAuthRemarks = reason
  task.reviews.push({ pharmacistId: caller.id, passed, at: timeStamp() })
  take(task, step, { flag: passed ? '1' : '0', reason })
  // Nobody is there to mend it.
  if (!passed && personOf(task.doctorId)?.isClosed) take(task, 'decline')
}
