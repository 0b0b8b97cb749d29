import { timeStamp } from '@/common/dates'
import { MessageType as codes } from '@/common/push'
import { ALREADY_TALKING, ALREADY_WAITING, UNKNOWN_TASK } from '@/features/counter/api'
import { isClosed, isOver, type RemoteConsultTask } from '@/features/counter/records'
import type { PrescFile, PrescFrom, RemotePresc, StoredPresc } from '@/features/prescription/records'
import { newId } from '../tables/ids'
import { everybody, personOf, type Person } from '../tables/people'
import { shops } from '../tables/shops'
import { refuse } from '../wiring/answer'
import { count, json, listOf, record, text } from '../wiring/fields'
import { keepFile } from '../wiring/files'
import { answeredWhile } from '../wiring/once'
import { push } from '../wiring/push'
import { noteStep } from './consultLog'

// The remote consultation, from the shop's request to the reviewed prescription. Every step that the state does not
// allow is refused, and only the people of a task may take one.

/** Where a prescription stands between doctor and pharmacist. */
type Review = 'none' | 'waiting' | 'refused' | 'passed'

export interface Task extends RemoteConsultTask {
  /** Where a pharmacist's task comes from; a doctor's consultation unless told. */
  prescFrom?: PrescFrom
  doctorId: string
  pharmacistId?: string
  review: Review
  presc?: StoredPresc
  reviewedAt?: string
  files: (PrescFile & { url: string })[]
  recorded?: boolean
  ratings: Partial<Record<'DOCTOR' | 'PHARMACIST', number>>
}

export type Duty = 'DOCTOR' | 'PHARMACIST'

const tasks = new Map<string, Task>()
const onDuty: Record<Duty, Set<string>> = { DOCTOR: new Set(), PHARMACIST: new Set() }

let nextRoom = 100_000

/** One that was done before this server knew of it. */
export const recall = (task: Task) => void tasks.set(task.id, task)
export const allTasks = () => [...tasks.values()]
const isWritten = ({ communicationType }: Task) => communicationType === 'RICHTEXT'
export const taskOf = (id: string) => tasks.get(id) ?? refuse(UNKNOWN_TASK)

/** The task of a prescription: a partner's may have been reviewed in vain before. */
export const newestTaskOf = (prescId: string) => allTasks().findLast(task => task.prescId === prescId) ?? refuse('处方不存在')

/** The task, for one of its people. */
export function taskFor(id: string, { id: userId, doctorServiceType }: Person) {
  const task = taskOf(id)
  const mine = [task.requestCloudUserId, task.doctorId, task.pharmacistId].includes(userId)
  const reviewable = doctorServiceType === 'PHARMACIST' && task.review === 'waiting' && !task.pharmacistId
  return mine || reviewable ? task : refuse('您无权查看该任务')
}

/** The task as its people read it, without what the server keeps for itself. */
export const recordOf = ({ doctorId, pharmacistId, review, presc, reviewedAt, files, recorded, ratings, prescFrom, ...record }: Task): RemoteConsultTask => record

function taskAs(role: 'requestCloudUserId' | 'doctorId' | 'pharmacistId', id: string, userId: string) {
  const task = taskOf(id)
  return task[role] === userId ? task : refuse('您无权处理该任务')
}

// --- queues and duty --------------------------------------------------------------------------------

const tasksIn = (state: RemoteConsultTask['connectState'], doctorId: string) => allTasks().filter(task => task.doctorId === doctorId && task.connectState === state)
/** Those who stand in a shop and wait for the call. Whoever wrote comes after them, and needs no doctor on duty. */
export const waitingForDoctor = (doctorId: string) => tasksIn('WAIT_CONNECT', doctorId).filter(task => !isWritten(task))
/** The doctor's list: consultations under way come first, to be found again on another phone. A written one needs nobody while it is reviewed. */
export const tasksOfDoctor = (doctorId: string) => [...tasksIn('SUCCESS', doctorId).filter(task => !isWritten(task) || task.review !== 'waiting'), ...waitingForDoctor(doctorId), ...tasksIn('WAIT_CONNECT', doctorId).filter(isWritten)]
/** Those whom the doctor has not taken, and before them the one in hand. */
export const waitingForPharmacist = (pharmacistId: string) =>
  allTasks().filter(task => task.review === 'waiting' && !isOver(task.connectState) && (!task.pharmacistId || task.pharmacistId === pharmacistId))

export const queueBefore = (task: Task) =>
  (task.prescFrom ? waitingForPharmacist(task.pharmacistId ?? '').filter(({ connectState }) => connectState === 'WAIT_CONNECT') : waitingForDoctor(task.doctorId)).indexOf(task)
export const isOnDuty = (duty: Duty, userId: string) => onDuty[duty].has(userId)

function tellDoctor(doctorId: string) {
  push(doctorId, codes.doctor_queueCntChange, { cnt: waitingForDoctor(doctorId).length })
  for (const task of waitingForDoctor(doctorId)) push(task.requestCloudUserId, codes.patient_queueCntChange)
}

function tellPharmacists() {
  for (const id of onDuty.PHARMACIST) push(id, codes.pharmacist_queueCntChange, { cnt: waitingForPharmacist(id).length })
  for (const task of allTasks()) if (task.prescFrom && task.connectState === 'WAIT_CONNECT') push(task.requestCloudUserId, codes.patient_queueCntChange)
}

const tellShops = (code: typeof codes.doctorListChange | typeof codes.pharmacistListChange) =>
  everybody().filter(({ roles }) => roles.some(({ id }) => id === 'SENDER')).forEach(({ id }) => push(id, code))

export function goOnDuty(duty: Duty, userId: string) {
  onDuty[duty].add(userId)
  tellShops(duty === 'DOCTOR' ? codes.doctorListChange : codes.pharmacistListChange)
}

/** Who goes off duty leaves nobody waiting in vain: a doctor's queue ends, a pharmacist's reviews go back to the others. What a doctor has begun goes on, on whichever phone. */
export function goOffDuty(duty: Duty, userId: string) {
  if (!onDuty[duty].delete(userId)) return
  tellShops(duty === 'DOCTOR' ? codes.doctorListChange : codes.pharmacistListChange)
  if (duty === 'DOCTOR') {
    for (const task of waitingForDoctor(userId)) {
      task.connectState = 'SERVICE_CANCEL'
      push(task.requestCloudUserId, codes.patient_doctorOffline, { cid: task.id })
    }
    tellDoctor(userId)
  } else {
    for (const task of allTasks()) {
      if (task.pharmacistId !== userId || isOver(task.connectState)) continue
      // A shop chose this pharmacist, and has to choose another.
      if (task.prescFrom) endReview(task, codes.patient_pharmacistOffline)
      else task.pharmacistId = undefined
    }
    tellPharmacists()
    // The person's other phones hear of it too.
    push(userId, codes.pharmacist_queueCntChange, { cnt: 0 })
  }
}

// --- the shop ---------------------------------------------------------------------------------------

export type TaskRequest = Pick<
  RemoteConsultTask,
  'patientId' | 'patientName' | 'patientPhone' | 'patientSaid' | 'shopId' | 'wantDrugList' | 'diagnosisName' | 'familyHistory' | 'medicalHistory' | 'patientAllergy' | 'liverStatus' | 'kidneyStatus'
> &
  Partial<Pick<RemoteConsultTask, 'historyPrescUrl' | 'patientIdcard' | 'patientSex' | 'patientAge' | 'cashHistoryResp' | 'requestType' | 'registerRequestId' | 'communicationType'>> & { doctorId: string }

const openTaskOf = (userId: string) =>
  allTasks().find(task => task.requestCloudUserId === userId && task.communicationType === 'VIDEO' && !isOver(task.connectState))

/** A shop user has one request at a time; `replace` closes the older one, wherever it is open. */
export function requestDoctor(caller: Person, request: TaskRequest, replace: boolean) {
  if (!isOnDuty('DOCTOR', request.doctorId)) refuse('医生已离线，请选择其他医生')
  const older = openTaskOf(caller.id)
  if (older && !replace) refuse('您有未结束的问诊', Number(older.connectState === 'WAIT_CONNECT' ? ALREADY_WAITING : ALREADY_TALKING))
  if (older) replaceTask(older)
  return addTask(caller.id, request)
}

function replaceTask(older: Task) {
  endByShop(older)
  push(older.requestCloudUserId, codes.patient_otherTerminalCancel, { cid: older.id })
}

function addTask(shopUserId: string, request: TaskRequest) {
  const { shopName } = shops.find(({ id }) => id === request.shopId) ?? refuse('门店不存在')
  const task: Task = {
    requestType: 'DOCTOR',
    communicationType: 'VIDEO',
    ...request,
    id: `t${newId()}`,
    shopName,
    shopUserId,
    requestCloudUserId: shopUserId,
    createDate: timeStamp(),
    connectState: 'WAIT_CONNECT',
    // These come about on the way, whatever the request or the task before it holds.
    videoRoomId: undefined,
    pharmacistId: undefined,
    prescId: undefined,
    presc: undefined,
    reviewedAt: undefined,
    // The hospital has reviewed what its outpatients are prescribed.
    remoteAuthFlag: request.registerRequestId ? '0' : '1',
    review: 'none',
    files: [],
    ratings: {},
  }
  tasks.set(task.id, task)
  answeredWhile(() => !isClosed(task.connectState))
  tellDoctor(task.doctorId)
  return task
}

type ReviewRequest = Pick<TaskRequest, 'patientId' | 'patientName' | 'patientPhone' | 'patientIdcard' | 'shopId'> & {
  prescFrom: PrescFrom
  /** Whom the shop chose; else any takes it. */
  pharmacistId?: string
  /** What a partner's system wrote, or what the photo shows. */
  presc: Partial<StoredPresc>
}

/** A pharmacist reviews a prescription that the shop holds already. An older request of this user ends. */
export function requestReview(caller: Person, { pharmacistId, presc, prescFrom, ...request }: ReviewRequest) {
  if (pharmacistId && !isOnDuty('PHARMACIST', pharmacistId)) refuse('药师已离线，请选择其他药师')
  const older = openTaskOf(caller.id)
  if (older) replaceTask(older)
  const task = addTask(caller.id, { ...request, doctorId: '', requestType: 'PHARMACIST', patientSaid: '', diagnosisName: '', wantDrugList: [] })
  const { id: taskId, patientId, patientName, patientPhone, patientIdcard, shopId, shopUserId } = task
  task.prescId = presc.id ?? `p${taskId}`
  task.presc = {
    id: task.prescId, taskId, doctorId: '', diagnosisName: '', dtlList: [], patientId, patientName, patientPhone, patientIdcard, shopId, shopUserId,
    pharmacistAuthStatus: '', pharmacistAuthRemarks: '', ...presc,
  }
  Object.assign(task, { pharmacistId, prescFrom, review: 'waiting' })
  tellPharmacists()
  return task
}

/** A written inquiry goes to the partner hospital, where none of the chain's doctors sees it. */
export const askPartner = (caller: Person, request: Omit<TaskRequest, 'doctorId'>) => addTask(caller.id, { ...request, doctorId: '', communicationType: 'RICHTEXT' })

/** The partner hospital has looked at an inquiry. */
export function answerInquiry(task: Task, accepted: boolean) {
  task.connectState = accepted ? 'SUCCESS' : 'SERVICE_CANCEL'
  if (accepted) push(task.requestCloudUserId, codes.partnerAccepted, { mvrxCommunicationId: task.id })
  else push(task.requestCloudUserId, codes.patient_doctorCancel, { cid: task.id })
}

function endByShop(task: Task) {
  task.connectState = task.connectState === 'WAIT_CONNECT' ? 'REQUEST_CANCEL' : 'CONNECTED_OFF'
  noteStep(task, codes.written_cancel, { msgType: 'txt', msgContent: '门店已取消问诊' })
  push(task.doctorId, codes.doctor_patientCancel, { cid: task.id })
  tellDoctor(task.doctorId)
  if (task.pharmacistId) push(task.pharmacistId, codes.pharmacist_patientCancel, { cid: task.id })
  if (task.review === 'waiting') tellPharmacists()
}

/** Taking back a request that has ended meanwhile, or that nobody knows any more, is no fault. */
export function cancelByShop(caller: Person, id: string) {
  if (!tasks.has(id)) return
  const task = taskAs('requestCloudUserId', id, caller.id)
  if (!isOver(task.connectState)) endByShop(task)
}

/** Puts a waiting patient into another doctor's queue. */
export function changeDoctor(caller: Person, id: string, doctorId: string) {
  const task = taskAs('requestCloudUserId', id, caller.id)
  if (task.prescFrom) refuse('审方任务不能切换医生')
  if (task.connectState !== 'WAIT_CONNECT') refuse('医生已接诊，不能切换')
  if (!isOnDuty('DOCTOR', doctorId)) refuse('该医生不在线')
  endByShop(task)
  return requestDoctor(caller, { ...task, doctorId }, false)
}

export function rate(caller: Person, id: string, who: Duty, appraise: number) {
  const task = taskAs('requestCloudUserId', id, caller.id)
  if (task.connectState !== 'FINISH') refuse('问诊还未结束')
  task.ratings[who] = appraise
}

// --- the doctor -------------------------------------------------------------------------------------

/** Takes a waiting patient; asked again, it gives the same room, and the shop comes back into it. */
export function accept(caller: Person, id: string) {
  const task = taskAs('doctorId', id, caller.id)
  if (isOver(task.connectState)) refuse('该问诊已结束')
  if (task.connectState === 'SUCCESS') {
    push(task.requestCloudUserId, codes.patient_doctorReload, { cid: id })
    return task
  }
  if (allTasks().some(other => other.doctorId === caller.id && other.connectState === 'SUCCESS' && other.review !== 'waiting')) refuse('请先结束当前问诊')
  task.connectState = 'SUCCESS'
  if (isWritten(task)) {
    noteStep(task, codes.written_doctorAccept, { msgType: 'txt', msgContent: '医生已接诊' })
  } else {
    task.videoRoomId = nextRoom++
    push(task.requestCloudUserId, codes.patient_doctorAccept, { cid: id, roomId: task.videoRoomId })
  }
  tellDoctor(caller.id)
  return task
}

const talking = (task: Task) => (task.connectState === 'SUCCESS' ? task : refuse('问诊未在进行中'))
/** The task that this doctor is talking about. */
export const consultationOf = (doctor: Person, id: string) => talking(taskAs('doctorId', id, doctor.id))

const pushedDraft = json(
  record({ cmd: text, content: record({ cid: text, message: record({ diagnosisName: text, drugs: listOf(record({ drugName: text, drugNum: count, packageUnits: text })) }) }) }),
)

/** Passes on the draft, and nothing else: to the shop of the doctor's own task. */
export function relayDraft(caller: Person, message: string, toUserId: string) {
  const { cmd, content } = pushedDraft(message)
  if (cmd !== String(codes.patient_draft)) refuse('不支持的消息')
  const task = consultationOf(caller, content.cid)
  if (task.requestCloudUserId !== toUserId) refuse('接收人不正确')
  push(toUserId, codes.patient_draft, { cid: task.id, message: content.message })
}

export function cancelByDoctor(caller: Person, id: string) {
  const task = taskAs('doctorId', id, caller.id)
  if (isOver(task.connectState)) return
  task.connectState = 'SERVICE_CANCEL'
  noteStep(task, codes.written_cancel, { msgType: 'txt', msgContent: '医生已结束问诊' })
  push(task.requestCloudUserId, codes.patient_doctorCancel, { cid: id })
  if (task.pharmacistId) push(task.pharmacistId, codes.pharmacist_doctorCancel, { cid: id })
  if (task.review === 'waiting') tellPharmacists()
  tellDoctor(caller.id)
}

/** The registration clerk books the patient with an outpatient doctor, for whom the shop goes on waiting. */
export function registerPatient(clerk: Person, id: string, doctorId: string) {
  const task = consultationOf(clerk, id)
  if (task.requestType !== 'REGISTER') refuse('该问诊不能挂号')
  if (!isOnDuty('DOCTOR', doctorId)) refuse('该医生不在线')
  task.connectState = 'FINISH'
  const next = addTask(task.requestCloudUserId, { ...task, doctorId, requestType: 'DOCTOR', registerRequestId: id })
  push(task.requestCloudUserId, codes.patient_registered, { cid: next.id })
}

/** A shop that still reads the registered task has missed the news that its patient waits on in another. */
export function repeatRegistration(task: Task) {
  const next = allTasks().find(({ registerRequestId, connectState }) => registerRequestId === task.id && !isOver(connectState))
  if (next) push(task.requestCloudUserId, codes.patient_registered, { cid: next.id })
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
export type WrittenPresc = Pick<RemotePresc, 'taskId' | 'diagnosisName' | 'medicalHistory' | 'patientAllergy' | 'patientSaid' | 'dtlList' | 'totalPrice' | 'prescCode' | 'prescDate' | 'dataList'>

export const submitPresc = (caller: Person, presc: WrittenPresc) => handIn(consultationOf(caller, presc.taskId), presc)
/** The partner hospital prescribes after a written inquiry. */
export const prescribeByPartner = (task: Task, presc: WrittenPresc) => handIn(talking(task), presc)

function handIn(task: Task, { dataList, ...presc }: WrittenPresc) {
  if (task.review === 'waiting') refuse('处方正在审核中')
  // An outpatient's prescription was written at the hospital; here it may have no drugs.
  if (!presc.diagnosisName || !presc.prescCode || !(presc.dtlList?.length || task.registerRequestId)) refuse('处方不完整')
  const again = task.review === 'refused'
  keepPdf(task, dataList, 'DOCTOR_SUBMIT_PRESC')
  const { patientId, patientIdcard, patientName, patientPhone, patientSex, patientAge, liverStatus, kidneyStatus, shopId, shopUserId } = task
  const patient = { patientId, patientIdcard, patientName, patientPhone, patientSex, patientAge, liverStatus, kidneyStatus }
  task.prescId = task.presc?.id ?? `p${task.id}`
  task.presc = { ...presc, ...patient, id: task.prescId, doctorId: task.doctorId, shopId, shopUserId, pharmacistAuthStatus: '', pharmacistAuthRemarks: '' }
  task.diagnosisName = presc.diagnosisName
  if (task.remoteAuthFlag === '0') {
    task.connectState = 'FINISH'
  } else {
    task.review = 'waiting'
    if (again && task.pharmacistId) push(task.pharmacistId, codes.pharmacist_doctorFinishAgain, { cid: task.id })
    tellPharmacists()
  }
  noteStep(task, codes.written_doctorFinish, { msgType: 'presc' })
  push(task.requestCloudUserId, again ? codes.patient_doctorFinishAgain : codes.patient_doctorFinish, { cid: task.id })
  tellDoctor(task.doctorId)
}

// --- the pharmacist ---------------------------------------------------------------------------------

export function takeReview(caller: Person, id: string) {
  const task = taskOf(id)
  if (!isOnDuty('PHARMACIST', caller.id)) refuse('请先上线')
  if (task.review !== 'waiting' || isOver(task.connectState)) refuse('该处方已不在待审列表中')
  if (task.pharmacistId && task.pharmacistId !== caller.id) refuse('该处方正由其他药师审核')
  task.pharmacistId = caller.id
  if (task.prescFrom) {
    push(task.requestCloudUserId, task.connectState === 'SUCCESS' ? codes.patient_pharmacistReload : codes.patient_pharmacistAccept, { cid: id })
    task.connectState = 'SUCCESS'
    if (task.prescFrom === 'SHOP') task.videoRoomId ??= nextRoom++
  }
  tellPharmacists()
  return task
}

function endReview(task: Task, code: typeof codes.patient_pharmacistCancel | typeof codes.patient_pharmacistOffline) {
  task.connectState = 'SERVICE_CANCEL'
  push(task.requestCloudUserId, code, { cid: task.id })
}

export function cancelByPharmacist(caller: Person, id: string) {
  const task = taskAs('pharmacistId', id, caller.id)
  if (!task.prescFrom || isOver(task.connectState)) return
  endReview(task, codes.patient_pharmacistCancel)
  tellPharmacists()
}

export interface Verdict {
  passed: boolean
  reason?: string
  files?: PrescFile[]
}

export function review(caller: Person, id: string, { passed, reason = '', files }: Verdict) {
  const task = talking(taskAs('pharmacistId', id, caller.id))
  if (task.review !== 'waiting' || !task.presc) refuse('没有待审核的处方')
  if (passed) keepPdf(task, files, 'PHARMACIST_SUBMIT_PRESC')
  else if (!reason) refuse('请输入不通过原因')
  Object.assign(task.presc!, { pharmacistAuthStatus: passed ? '1' : '0', pharmacistAuthRemarks: reason })
  task.review = passed ? 'passed' : 'refused'
  task.reviewedAt = timeStamp()
  // Nobody mends what stands on paper.
  if (passed || task.prescFrom) task.connectState = 'FINISH'
  if (task.prescFrom) {
    push(task.requestCloudUserId, codes.patient_pharmacistFinish, { cid: id })
    return tellPharmacists()
  }
  noteStep(task, codes.written_reviewed, { msgType: 'txt', msgContent: passed ? '药师审核已通过' : `药师审核未通过：${reason}` })
  const verdict = { cid: id, flag: passed ? '1' : '0', reason }
  push(task.requestCloudUserId, codes.patient_reviewed, verdict)
  push(task.doctorId, codes.doctor_pharmacistFinishAccept, verdict)
  if (isWritten(task)) tellDoctor(task.doctorId)
  tellPharmacists()
}

// --- rooms ------------------------------------------------------------------------------------------

/** Whether this person belongs into a video room: the shop's user and whom they asked, as long as they talk. */
export const mayEnterRoom = (userId: string, roomId: number) =>
  allTasks().some(task => task.videoRoomId === roomId && task.connectState === 'SUCCESS' && [task.requestCloudUserId, task.prescFrom ? task.pharmacistId : task.doctorId].includes(userId))

export const doctorName = (task: Task) => personOf(task.doctorId)?.userName ?? ''
