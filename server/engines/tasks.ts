import { OUTDATED, type Reviewing } from '@/common/agreed'
import { timeStamp } from '@/common/dates'
import { type Health, patientOf, prescHealth, taskHealth, together } from '@/common/health'
import { MessageType as codes, type PushContent } from '@/common/push'
import { ALREADY_TALKING, ALREADY_WAITING, TAKEN_OVER, UNKNOWN_TASK } from '@/features/counter/api'
import type { ConsultPatient, RemoteConsultTask } from '@/features/counter/records'
import { faultOf, isDone, isTalking, MOST_DRUGS, TOO_MANY_DRUGS, type PrescFile, type RemotePresc, type StoredPresc } from '@/features/prescription/records'
import { newId } from '../tables/ids'
import { everybody, personOf, type Person } from '../tables/people'
import { shops } from '../tables/shops'
import { refuse } from '../wiring/answer'
import { count, json, listOf, record, text } from '../wiring/fields'
import { keepFile } from '../wiring/files'
import { answeredWhile } from '../wiring/once'
import { followReach, isInReach, push } from '../wiring/push'
import { isGone } from '../wiring/sockets'
import * as health from './health'
import { hasBegun, isOpen, type KindName, kindOf, obstacles, readings, type Side, type Stage, type StepName, taskKinds } from './taskKinds'

// The remote consultation, from the shop's request to the reviewed prescription. Every step that a task's table does not allow is
// refused, and only the people of a task may take one.

export interface Task extends RemoteConsultTask {
  kind: KindName
  stage: Stage
  doctorId: string
  /** Whom the shop chose, who has the prescription in hand, or who refused it last: it comes back to her first. */
  pharmacistId?: string
  presc?: StoredPresc
  /** All verdicts on the prescription, the newest last. */
  reviews: { pharmacistId: string; passed: boolean; at: string }[]
  files: (PrescFile & { url: string })[]
  recorded?: boolean
  ratings: Partial<Record<'DOCTOR' | 'PHARMACIST', number>>
  /** What its request had of the patient's health before anybody wrote there. */
  formerHealth?: Health
}

const duties = ['DOCTOR', 'PHARMACIST'] as const
export type Duty = (typeof duties)[number]

const tasks = new Map<string, Task>()
/** Who is on duty, and the phone on which they went on with it. */
const onDuty: Record<Duty, Map<string, string>> = { DOCTOR: new Map(), PHARMACIST: new Map() }

let nextRoom = 100_000

/** Lets a task be where it is, on every phone that reads it. */
function enter(task: Task, stage: Stage) {
  const { connectState, pharmacistAuthStatus } = readings[stage]
  task.stage = stage
  task.connectState = connectState
  if (task.presc && pharmacistAuthStatus !== undefined) task.presc.pharmacistAuthStatus = pharmacistAuthStatus
}

/** One that was done before this server knew of it. */
export function recall(task: Omit<Task, 'connectState' | keyof ReturnType<typeof toldOf>>) {
  const recalled = { ...task, ...toldOf(task.kind), connectState: readings[task.stage].connectState }
  writeHealth(recalled)
  enter(recalled, task.stage)
  tasks.set(task.id, recalled)
}
export const allTasks = () => [...tasks.values()]
const taskOf = (id: string) => tasks.get(id) ?? refuse(UNKNOWN_TASK)
const toldOf = (kind: KindName) => taskKinds[kind].told
export const prescFromOf = (task: Task) => kindOf(task).prescFrom

/** Whether the shop holds the prescription already, and asks a pharmacist alone. */
export const isForPharmacist = (task: Task) => kindOf(task).asks === 'pharmacist'
const isInReview = (task: Task) => (isForPharmacist(task) ? isOpen(task.stage) : readings[task.stage].isInReview)

/** The task of a prescription: a partner's may have been reviewed in vain before. */
export const newestTaskOf = (prescId: string) => allTasks().findLast(task => task.prescId === prescId) ?? refuse('处方不存在')

/** The task, for one of its people. */
export function taskFor(id: string, person: Person) {
  const task = taskOf(id)
  const mine = [task.requestCloudUserId, task.doctorId, task.pharmacistId].includes(person.id)
  if (mine || mayReview(person, task)) return task
  return refuse(person.doctorServiceType === 'PHARMACIST' && task.pharmacistId ? TAKEN_OVER : '您无权查看该任务')
}

/** The task as its people read it, without what the server keeps for itself. */
export const recordOf = ({ kind, stage, doctorId, pharmacistId, presc, reviews, files, recorded, ratings, formerHealth, ...record }: Task): RemoteConsultTask => record

function taskAs(role: 'requestCloudUserId' | 'doctorId' | 'pharmacistId', id: string, userId: string) {
  const task = taskOf(id)
  return task[role] === userId ? task : refuse('您无权处理该任务')
}

// --- steps ------------------------------------------------------------------------------------------

type Follower = (task: Task, step: StepName, content: PushContent) => unknown
const followers: Follower[] = []
/** Hears of every step that a task takes. */
export const followSteps = (follower: Follower) => void followers.push(follower)

const allows = (task: Task, step: StepName) => !!kindOf(task).steps[step]?.from.includes(task.stage)
const personAs: Record<Side, (task: Task) => string | undefined> = { shop: task => task.requestCloudUserId, doctor: task => task.doctorId, pharmacist: task => task.pharmacistId }

/** Takes a task on, where its table allows the step, and lets everybody know whom it concerns. */
function take(task: Task, step: StepName, content: PushContent = {}) {
  if (!allows(task, step)) refuse(obstacles[task.stage])
  const { to, news = {} } = kindOf(task).steps[step]!
  const { doctorId } = task
  const wasInReview = isInReview(task)
  if (to) enter(task, to)
  // A request that led to nothing tells nothing of its patient, who may have been taken for another.
  if (!isOpen(task.stage) && !isDone(task.connectState) && !task.presc?.prescCode) health.takeBack(task.id)
  for (const [side, code] of Object.entries(news)) {
    const userId = personAs[side as Side](task)
    if (userId) push(userId, code, { cid: task.id, ...content })
  }
  for (const follow of followers) follow(task, step, content)
  if (doctorId) tellDoctor(doctorId)
  if (wasInReview || isInReview(task)) tellPharmacists()
}

// --- queues and duty --------------------------------------------------------------------------------

const tasksAt = (doctorId: string, ...stages: Stage[]) => allTasks().filter(task => task.doctorId === doctorId && stages.includes(task.stage))
/** Those who stand in a shop and wait for the call. Whoever wrote comes after them, and needs no doctor on duty. */
export const waitingForDoctor = (doctorId: string) => tasksAt(doctorId, 'waiting').filter(task => kindOf(task).inRoom)
/** The doctor's list: what is under way comes first, to be found again on another phone. A written one needs nobody while it is reviewed. */
export const tasksOfDoctor = (doctorId: string) => [
  ...allTasks().filter(task => task.doctorId === doctorId && hasBegun(task.stage) && (kindOf(task).inRoom || !isInReview(task))),
  ...waitingForDoctor(doctorId),
  ...tasksAt(doctorId, 'waiting').filter(task => !kindOf(task).inRoom),
]

/** A shop talks with its pharmacist: nobody else takes part in it. */
const isTalk = (task: Task) => isForPharmacist(task) && !!kindOf(task).inRoom
/** Who has a review in hand, if anybody does. */
export const reviewerOf = (task: Task) => (task.stage === (isForPharmacist(task) ? 'talking' : 'taken') && task.pharmacistId) || ''
const reviewsInHand = (pharmacistId: string) => allTasks().filter(task => reviewerOf(task) === pharmacistId)

const isPatient = (person: Person | undefined, { patientIdcard }: { patientIdcard?: string }) => !!person?.idCard && person.idCard === patientIdcard
/** Nobody reviews what they asked for, or prescribed, or shall take. */
const isOwn = (person: Person, task: Task) => [task.requestCloudUserId, task.doctorId].includes(person.id) || isPatient(person, task)

/** A review is its pharmacist's as long as she can be reached and has no other in hand. A shop's talk with her is hers while she is on duty. */
const isTaken = (task: Task) => {
  const { pharmacistId } = task
  if (!pharmacistId || isTalk(task)) return !!pharmacistId
  return isOnDuty('PHARMACIST', pharmacistId) && (reviewerOf(task) === pharmacistId || !reviewsInHand(pharmacistId).length)
}

const mayReview = (person: Person, task: Task) =>
  person.doctorServiceType === 'PHARMACIST' && isInReview(task) && !isOwn(person, task) && (task.pharmacistId === person.id || !isTaken(task))

/** What a pharmacist may review. */
export function waitingForPharmacist(pharmacistId: string) {
  const pharmacist = personOf(pharmacistId)
  return pharmacist ? allTasks().filter(task => mayReview(pharmacist, task)) : []
}

const pharmacists = () => everybody().filter(({ doctorServiceType }) => doctorServiceType === 'PHARMACIST')
const pharmacistsOnDuty = () => pharmacists().filter(({ id }) => isOnDuty('PHARMACIST', id))

/** How many come before a task that waits; -1 where it doesn't. One that any pharmacist may take has its place in the shortest queue. */
export function queueBefore(task: Task) {
  if (!isForPharmacist(task)) return waitingForDoctor(task.doctorId).indexOf(task)
  const queueOf = (id: string) => waitingForPharmacist(id).filter(task => !reviewerOf(task))
  const onDuty = pharmacistsOnDuty()
  const asked = task.pharmacistId ? [task.pharmacistId] : (onDuty.length ? onDuty : pharmacists()).map(({ id }) => id)
  const places = asked.map(id => queueOf(id).indexOf(task)).filter(place => place >= 0)
  return places.length ? Math.min(...places) : -1
}
export const hasDuty = (duty: Duty, userId: string) => onDuty[duty].has(userId)
/** Whether others may count on somebody's duty. */
export const isOnDuty = (duty: Duty, userId: string) => hasDuty(duty, userId) && isInReach(userId)

function tellDoctor(doctorId: string) {
  push(doctorId, codes.doctor_queueCntChange)
  for (const task of waitingForDoctor(doctorId)) push(task.requestCloudUserId, codes.patient_queueCntChange)
}

function tellPharmacists() {
  for (const { id } of pharmacists()) push(id, codes.pharmacist_queueCntChange)
  for (const task of allTasks()) if (isForPharmacist(task) && task.stage === 'waiting') push(task.requestCloudUserId, codes.patient_queueCntChange)
}

/** So long somebody who can't be reached keeps their duty and those who wait, in ms: nobody new is sent to them. */
const GRACE = 2 * 60_000

followReach(userId => {
  // What they had in hand waits for the others.
  if (reviewsInHand(userId).length) tellPharmacists()
  for (const duty of duties) if (hasDuty(duty, userId)) tellOfDuty(duty)
  if (!isInReach(userId)) setTimeout(() => isInReach(userId) || endDuties(userId), GRACE).unref()
})

/** Whoever chooses an adviser sees who is on duty; and whoever waits for a review, whether anybody is. */
function tellOfDuty(duty: Duty) {
  for (const { id } of everybody()) push(id, duty === 'DOCTOR' ? codes.doctorListChange : codes.pharmacistListChange)
}

/** The person's other phones hear of their duty, too. */
const tellDesk = (duty: Duty, userId: string) => (duty === 'DOCTOR' ? tellDoctor(userId) : tellPharmacists())

export function goOnDuty(duty: Duty, userId: string, phone = '') {
  onDuty[duty].set(userId, phone)
  tellOfDuty(duty)
  tellDesk(duty, userId)
}

/** Who goes off duty leaves nobody waiting in vain: a doctor's queue ends, a pharmacist's reviews go back to the others. What a doctor has begun goes on, on whichever phone. */
export function goOffDuty(duty: Duty, userId: string) {
  if (!onDuty[duty].delete(userId)) return
  tellOfDuty(duty)
  if (duty === 'DOCTOR') {
    for (const task of waitingForDoctor(userId)) take(task, 'lapse')
  } else {
    for (const task of allTasks()) if (task.pharmacistId === userId && isInReview(task)) leaveToOthers(task)
  }
  tellDesk(duty, userId)
}

/** What a pharmacist had in hand, or was asked for, waits for the others. A shop that would wait in vain hears of it. */
function leaveToOthers(task: Task) {
  task.pharmacistId = undefined
  if (isForPharmacist(task) && !pharmacistsOnDuty().some(person => mayReview(person, task))) return take(task, 'lapse')
  if (isTalk(task)) task.videoRoomId = undefined
  if (allows(task, 'putBack')) take(task, 'putBack')
}

/** Ends what somebody has begun on a phone that they leave, or on all of them: also what was left behind on one that is gone. */
export function endDuties(userId: string, phone?: string) {
  for (const duty of duties) {
    const begunOn = onDuty[duty].get(userId)
    if (phone === undefined || begunOn === phone || isGone(begunOn)) goOffDuty(duty, userId)
  }
}

/**
 * Nobody waits for who has left, or works for them. What a doctor has signed is still reviewed, and sold by the colleagues of the
 * clerk who asked for it.
 */
export function leaveTasks({ id, shopId }: Person) {
  endDuties(id)
  for (const task of allTasks().filter(({ stage }) => isOpen(stage))) {
    const isSigned = ['reviewing', 'taken'].includes(task.stage)
    if (task.doctorId === id && !isSigned) take(task, 'decline')
    else if (task.requestCloudUserId === id && !(isSigned && shopId)) endByShop(task)
  }
}

// --- the shop ---------------------------------------------------------------------------------------

export type TaskRequest = Pick<
  RemoteConsultTask,
  | 'patientId'
  | 'patientName'
  | 'patientPhone'
  | 'patientSaid'
  | 'shopId'
  | 'wantDrugList'
  | 'diagnosisName'
  | 'familyHistory'
  | 'medicalHistory'
  | 'patientAllergy'
  | 'liverStatus'
  | 'kidneyStatus'
> &
  Partial<Pick<RemoteConsultTask, 'historyPrescUrl' | 'patientIdcard' | 'patientSex' | 'patientAge' | 'cashHistoryResp'>> &
  Pick<Task, 'doctorId' | 'formerHealth'>

/** The shop's user takes part in it now. While a prescription is reviewed or mended there is time for the next patient. */
const openTaskOf = (userId: string) =>
  allTasks().find(task => task.requestCloudUserId === userId && task.communicationType === 'VIDEO' && ['waiting', 'talking'].includes(task.stage))

/** Refuses a doctor who can't take this patient now. */
function checkDoctor(shopUserId: string, request: TaskRequest, kind: 'video' | 'registration' | 'outpatient') {
  const isClerk = !!personOf(request.doctorId)?.registersPatients
  if (isClerk !== (taskKinds[kind].asks === 'clerk')) refuse(isClerk ? '该医生只办理挂号' : '该医生不办理挂号')
  if (request.doctorId === shopUserId || isPatient(personOf(request.doctorId), request)) refuse('医生不能为自己接诊，请选择其他医生')
  if (!isOnDuty('DOCTOR', request.doctorId)) refuse('医生已离线，请选择其他医生')
}

/** A shop user has one request at a time; `replace` closes the older one, wherever it is open. */
export function requestDoctor(caller: Person, request: TaskRequest, replace: boolean, kind: 'video' | 'registration' = 'video') {
  checkDoctor(caller.id, request, kind)
  const older = openTaskOf(caller.id)
  if (older && !replace) refuse('您有未结束的问诊', Number(older.stage === 'waiting' ? ALREADY_WAITING : ALREADY_TALKING))
  const task = addTask(caller.id, kind, request)
  if (older) replaceTask(older)
  return task
}

function replaceTask(older: Task) {
  endByShop(older)
  push(older.requestCloudUserId, codes.patient_otherTerminalCancel, { cid: older.id })
}

/** What one task hands on to the next: who the patient is and what ails them, nothing of what became of it. */
const requestOf = ({
  patientId,
  patientName,
  patientPhone,
  patientIdcard,
  patientSex,
  patientAge,
  patientSaid,
  shopId,
  wantDrugList,
  diagnosisName,
  historyPrescUrl,
  cashHistoryResp,
  doctorId,
  formerHealth,
  ...told
}: TaskRequest): TaskRequest => ({
  patientId,
  patientName,
  patientPhone,
  patientIdcard,
  patientSex,
  patientAge,
  patientSaid,
  shopId,
  wantDrugList,
  diagnosisName,
  historyPrescUrl,
  cashHistoryResp,
  doctorId,
  formerHealth,
  ...taskHealth.write(taskHealth.read(told)),
})

/** Keeps what a request tells of its patient: in a shop it is the shop's word, on the user's own phone the user's. */
const writeHealth = (task: Task) =>
  health.write(task.id, patientOf(task), taskHealth.read(task), {
    by: personOf(task.requestCloudUserId)?.shopId ? task.id : task.requestCloudUserId,
    begun: task.formerHealth,
  })

health.letRead((caller, concerns) => allTasks().some(task => isOpen(task.stage) && task.doctorId === caller.id && concerns(patientOf(task))))

function addTask(shopUserId: string, kind: KindName, request: TaskRequest, registerRequestId?: string) {
  const { shopName } = shops.find(({ id }) => id === request.shopId) ?? refuse('门店不存在')
  const task: Task = {
    ...requestOf(request),
    ...toldOf(kind),
    connectState: readings.waiting.connectState,
    id: `t${newId()}`,
    kind,
    stage: 'waiting',
    registerRequestId,
    shopName,
    shopUserId,
    requestCloudUserId: shopUserId,
    createDate: timeStamp(),
    reviews: [],
    files: [],
    ratings: {},
  }
  tasks.set(task.id, task)
  writeHealth(task)
  answeredWhile(() => isOpen(task.stage))
  if (task.doctorId) tellDoctor(task.doctorId)
  return task
}

/** Corrects the name of somebody at the counter, also where they are being talked about now. */
export function rename(patient: ConsultPatient, userName: string) {
  patient.userName = userName
  for (const task of allTasks()) {
    if (task.patientId !== patient.id || !['waiting', 'talking'].includes(task.stage)) continue
    task.patientName = userName
    if (task.doctorId) tellDoctor(task.doctorId)
  }
}

type ReviewRequest = Pick<TaskRequest, 'patientId' | 'patientName' | 'patientPhone' | 'patientIdcard' | 'patientSex' | 'patientAge' | 'shopId'> & {
  /** Whom the shop chose; else any takes it. */
  pharmacistId?: string
  /** What a partner's system wrote, or what the photo shows. */
  presc: Partial<StoredPresc>
}

/** A pharmacist reviews a prescription that the shop holds already. An older request of this user ends. */
export function requestReview(caller: Person, kind: 'photo' | 'partnerPresc', { pharmacistId, presc, ...request }: ReviewRequest) {
  if (pharmacistId === caller.id) refuse('药师不能审核自己提交的处方，请选择其他药师')
  if (isPatient(personOf(pharmacistId), request)) refuse('药师不能审核自己的处方，请选择其他药师')
  if (pharmacistId && !isOnDuty('PHARMACIST', pharmacistId)) refuse('药师已离线，请选择其他药师')
  const older = openTaskOf(caller.id)
  const task = addTask(caller.id, kind, { ...request, doctorId: '', patientSaid: '', diagnosisName: '', wantDrugList: [] })
  if (older) replaceTask(older)
  task.prescId = presc.id ?? `p${task.id}`
  task.presc = {
    ...patientIn(task),
    id: task.prescId,
    taskId: task.id,
    doctorId: '',
    diagnosisName: '',
    dtlList: [],
    pharmacistAuthStatus: '',
    pharmacistAuthRemarks: '',
    ...presc,
  }
  task.pharmacistId = pharmacistId
  tellPharmacists()
  return task
}

/** A written inquiry goes to the partner hospital, where none of the chain's doctors sees it. One patient has one at a time. */
export function askPartner(caller: Person, request: Omit<TaskRequest, 'doctorId'>) {
  const isSame = (task: Task) => task.kind === 'inquiry' && isOpen(task.stage) && task.requestCloudUserId === caller.id && task.patientId === request.patientId
  if (allTasks().some(isSame)) refuse('该患者的图文问诊还未结束，请在问诊记录中继续')
  return addTask(caller.id, 'inquiry', { ...request, doctorId: '' })
}

/** The partner hospital has looked at an inquiry. */
export const answerInquiry = (task: Task, accepted: boolean) => take(task, accepted ? 'accept' : 'decline', { mvrxCommunicationId: task.id })

const endByShop = (task: Task) => take(task, task.stage === 'waiting' ? 'withdraw' : 'hangUp')

/** Taking back a request that has ended meanwhile, or that nobody knows any more, is no fault. */
export function cancelByShop(caller: Person, id: string) {
  if (!tasks.has(id)) return
  const task = taskAs('requestCloudUserId', id, caller.id)
  if (isOpen(task.stage)) endByShop(task)
}

/** Puts a waiting patient into another doctor's queue; who can't get there keeps their place. The hospital has reviewed nothing that this one prescribes. */
export function changeDoctor(caller: Person, id: string, doctorId: string) {
  const task = taskAs('requestCloudUserId', id, caller.id)
  if (isForPharmacist(task)) refuse('审方任务不能切换医生')
  if (task.stage !== 'waiting') refuse('医生已接诊，不能切换')
  if (doctorId === task.doctorId) return task
  const request = { ...task, doctorId }
  const kind = task.kind === 'registration' ? 'registration' : 'video'
  checkDoctor(caller.id, request, kind)
  endByShop(task)
  return requestDoctor(caller, request, false, kind)
}

export function rate(caller: Person, id: string, who: Duty, appraise: number) {
  const task = taskAs('requestCloudUserId', id, caller.id)
  if (!isDone(task.connectState)) refuse('问诊还未结束')
  task.ratings[who] = appraise
}

// --- the doctor -------------------------------------------------------------------------------------

/** Takes a waiting patient; asked again, it gives the same room, and the shop comes back into it. Whoever wrote keeps nobody at a counter waiting. */
export function accept(caller: Person, id: string) {
  const task = taskAs('doctorId', id, caller.id)
  if (task.stage !== 'waiting') {
    take(task, 'comeBack')
    return task
  }
  if (kindOf(task).inRoom) {
    const isAt = (stage: Stage) => tasksAt(caller.id, stage).some(other => kindOf(other).inRoom)
    if (isAt('talking')) refuse('请先结束当前问诊')
    if (isAt('refused')) refuse('请先修改或结束未通过审核的处方')
    task.videoRoomId = nextRoom++
  }
  take(task, 'accept', { roomId: task.videoRoomId })
  return task
}

/** The task that this doctor is talking about, or whose prescription is to be mended. */
export function taskInHand(doctor: Person, id: string) {
  const task = taskAs('doctorId', id, doctor.id)
  return ['talking', 'refused'].includes(task.stage) ? task : refuse(obstacles[task.stage])
}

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

export function cancelByDoctor(caller: Person, id: string) {
  const task = taskAs('doctorId', id, caller.id)
  if (isOpen(task.stage)) take(task, 'decline')
}

/** The registration clerk books the patient with an outpatient doctor, for whom the shop goes on waiting. */
export function registerPatient(clerk: Person, id: string, doctorId: string) {
  const task = taskInHand(clerk, id)
  if (task.kind !== 'registration') refuse('该问诊不能挂号')
  if (!isOnDuty('DOCTOR', doctorId)) refuse('该医生不在线')
  checkDoctor(task.requestCloudUserId, { ...task, doctorId }, 'outpatient')
  take(task, 'register')
  const next = addTask(task.requestCloudUserId, 'outpatient', { ...task, doctorId }, id)
  push(task.requestCloudUserId, codes.patient_registered, { cid: next.id })
}

/** A shop that still reads the registered task has missed the news that its patient waits on in another. */
export function repeatRegistration(task: Task) {
  const next = allTasks().find(({ registerRequestId, stage }) => registerRequestId === task.id && isOpen(stage))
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
export type WrittenPresc = Pick<
  RemotePresc,
  'taskId' | 'diagnosisName' | 'medicalHistory' | 'patientAllergy' | 'patientSaid' | 'dtlList' | 'totalPrice' | 'prescCode' | 'prescDate' | 'dataList'
>

export const submitPresc = (caller: Person, presc: WrittenPresc) => handIn(taskAs('doctorId', presc.taskId, caller.id), presc)
/** The partner hospital prescribes after a written inquiry. */
export const prescribeByPartner = (task: Task, presc: WrittenPresc) => handIn(task, presc)

/** Refuses what may not be prescribed, whatever the phone let pass. */
export function checkPresc({ kind }: Task, presc: Parameters<typeof faultOf>[0]) {
  const fault = faultOf(presc, kind === 'outpatient')
  if (fault) refuse(fault)
}

/** What a prescription says of its patient's health: what was told when it was asked for, and what the doctor writes. */
export const healthOnPaper = (task: Task, written: Health) => health.onPaper(patientOf(task), together(taskHealth.read(task), written))

/** Who a prescription is for. */
const patientIn = ({ patientId, patientIdcard, patientName, patientPhone, patientSex, patientAge, shopId, shopUserId, ...task }: Task) => ({
  ...{ patientId, patientIdcard, patientName, patientPhone, patientSex, patientAge, shopId, shopUserId },
  ...taskHealth.write(taskHealth.read(task)),
})

function handIn(task: Task, { dataList, ...presc }: WrittenPresc) {
  const step = task.stage === 'refused' ? 'mend' : 'prescribe'
  if (!allows(task, step)) refuse(obstacles[task.stage])
  checkPresc(task, presc)
  keepPdf(task, dataList, 'DOCTOR_SUBMIT_PRESC')
  const written = prescHealth.read(presc)
  task.patientSaid = presc.patientSaid || task.patientSaid
  task.diagnosisName = presc.diagnosisName
  task.prescId = task.presc?.id ?? `p${task.id}`
  health.write(task.prescId, patientOf(task), written, { begun: taskHealth.read(task) })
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

// --- the pharmacist ---------------------------------------------------------------------------------

export function takeReview(caller: Person, id: string) {
  const task = taskOf(id)
  if (!hasDuty('PHARMACIST', caller.id)) refuse('请先上线')
  if (!isInReview(task)) refuse('该处方已不在待审列表中')
  if (isOwn(caller, task)) refuse('药师不能审核自己的处方')
  if (!mayReview(caller, task)) refuse('该处方正由其他药师审核')
  for (const other of reviewsInHand(caller.id)) if (other !== task && !isTalk(other)) leaveToOthers(other)
  task.pharmacistId = caller.id
  if (isTalk(task)) task.videoRoomId ??= nextRoom++
  take(task, !isForPharmacist(task) ? 'examine' : task.stage === 'talking' ? 'comeBack' : 'accept')
  return task
}

export function cancelByPharmacist(caller: Person, id: string) {
  const task = taskAs('pharmacistId', id, caller.id)
  if (isForPharmacist(task) && allows(task, 'decline')) take(task, 'decline')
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
  if (passed) keepPdf(task, files, 'PHARMACIST_SUBMIT_PRESC')
  else if (!reason) refuse('请输入不通过原因')
  task.presc.pharmacistAuthRemarks = reason
  task.reviews.push({ pharmacistId: caller.id, passed, at: timeStamp() })
  take(task, step, { flag: passed ? '1' : '0', reason })
  // Nobody is there to mend it.
  if (!passed && personOf(task.doctorId)?.isClosed) take(task, 'decline')
}

// --- rooms ------------------------------------------------------------------------------------------

/** Whether this person belongs into a video room: the shop's user and whom they asked, as long as they talk. */
export const mayEnterRoom = (userId: string, roomId: number) =>
  allTasks().some(
    task => task.videoRoomId === roomId && isTalking(task.connectState) && [task.requestCloudUserId, isForPharmacist(task) ? task.pharmacistId : task.doctorId].includes(userId),
  )

export const doctorName = (task: Task) => personOf(task.doctorId)?.userName ?? ''
