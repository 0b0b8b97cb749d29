import { timeStamp } from '@/common/dates'
import { taskHealth } from '@/common/health'
import { MessageType as codes } from '@/common/push'
import { ALREADY_TALKING, ALREADY_WAITING, CHOOSE_ANOTHER } from '@/features/counter/api'
import type { ConsultPatient, RemoteConsultTask } from '@/features/counter/records'
import { isDone, type StoredPresc } from '@/features/prescription/records'
import { newId } from '../../tables/ids'
import { personOf, type Person } from '../../tables/people'
import { shops } from '../../tables/shops'
import { gone, refuse } from '../../wiring/answer'
import { answeredWhile } from '../../wiring/once'
import { push } from '../../wiring/push'
import { isOpen, type KindName, readings, taskKinds } from './kinds'
import {
  addTask,
  allTasks,
  type Duty,
  endByShop,
  isForPharmacist,
  isOnDuty,
  isPatient,
  patientIn,
  take,
  type Task,
  taskAs,
  taskInHand,
  tellDoctor,
  tellPharmacists,
  tellReaders,
  toldOf,
  writeHealth,
} from './steps'

// The shop asks: a doctor by video, the registration clerk, a pharmacist alone, or the partner hospital.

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
  if (request.doctorId === shopUserId || isPatient(personOf(request.doctorId), request)) refuse(`医生不能为自己接诊，${CHOOSE_ANOTHER}医生`)
  if (!isOnDuty('DOCTOR', request.doctorId)) refuse(`医生已离线，${CHOOSE_ANOTHER}医生`)
}

/** A shop user has one request at a time; `replace` closes the older one, wherever it is open. */
function olderOf(caller: Person, replace: boolean) {
  const older = openTaskOf(caller.id)
  if (older && !replace) refuse(`${older.patientName}的${isForPharmacist(older) ? '审方' : '问诊'}还未结束`, Number(older.stage === 'waiting' ? ALREADY_WAITING : ALREADY_TALKING))
  return older
}

export function requestDoctor(caller: Person, request: TaskRequest, replace: boolean, kind: 'video' | 'registration' = 'video') {
  checkDoctor(caller.id, request, kind)
  const older = olderOf(caller, replace)
  const task = begin(caller.id, kind, request)
  if (older) replaceTask(older)
  return task
}

function replaceTask(older: Task) {
  endByShop(older)
  push(older.requestCloudUserId, codes.patient_otherTerminalCancel, { cid: older.id })
}

const handedOn = [
  'patientId',
  'patientName',
  'patientPhone',
  'patientIdcard',
  'patientSex',
  'patientAge',
  'patientSaid',
  'shopId',
  'wantDrugList',
  'diagnosisName',
  'historyPrescUrl',
  'cashHistoryResp',
  'doctorId',
  'formerHealth',
] as const

/** What one task hands on to the next: who the patient is and what ails them, nothing of what became of it. */
const requestOf = (request: TaskRequest): TaskRequest => ({
  ...(Object.fromEntries(handedOn.map(name => [name, request[name]])) as Pick<TaskRequest, (typeof handedOn)[number]>),
  ...taskHealth.write(taskHealth.read(request)),
})

function begin(shopUserId: string, kind: KindName, request: TaskRequest, registerRequestId?: string) {
  const { shopName } = shops.find(({ id }) => id === request.shopId) ?? gone('门店不存在')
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
  addTask(task)
  writeHealth(task)
  answeredWhile(() => isOpen(task.stage))
  tellReaders(task)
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

/** A pharmacist reviews a prescription that the shop holds already. */
export function requestReview(caller: Person, kind: 'photo' | 'partnerPresc', { pharmacistId, presc, ...request }: ReviewRequest, replace = true) {
  if (pharmacistId === caller.id) refuse(`药师不能审核自己提交的处方，${CHOOSE_ANOTHER}药师`)
  if (isPatient(personOf(pharmacistId), request)) refuse(`药师不能审核自己的处方，${CHOOSE_ANOTHER}药师`)
  if (pharmacistId && !isOnDuty('PHARMACIST', pharmacistId)) refuse(`药师已离线，${CHOOSE_ANOTHER}药师`)
  const older = olderOf(caller, replace)
  const task = begin(caller.id, kind, { ...request, doctorId: '', patientSaid: '', diagnosisName: '', wantDrugList: [] })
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

/** A written consultation with the partner hospital, which none of the chain's doctors sees. One patient has one at a time. */
export function askPartner(caller: Person, request: Omit<TaskRequest, 'doctorId'>) {
  const isSame = (task: Task) =>
    task.kind === 'partnerWritten' &&
    isOpen(task.stage) &&
    task.requestCloudUserId === caller.id &&
    task.patientId === request.patientId &&
    task.patientIdcard === request.patientIdcard
  if (allTasks().some(isSame)) refuse('该患者的图文问诊还未结束，请在问诊记录中继续')
  return begin(caller.id, 'partnerWritten', { ...request, doctorId: '' })
}

/** The partner hospital has looked at what it was asked. */
export const answerByPartner = (task: Task, accepted: boolean) => take(task, accepted ? 'accept' : 'decline', { mvrxCommunicationId: task.id })

/** Taking back a request that has ended meanwhile, or that nobody knows any more, is no fault. */
export function cancelByShop(caller: Person, id: string) {
  if (!allTasks().some(task => task.id === id)) return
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

/** The registration clerk books the patient with an outpatient doctor, for whom the shop goes on waiting. */
export function registerPatient(clerk: Person, id: string, doctorId: string) {
  const task = taskInHand(clerk, id)
  if (task.kind !== 'registration') refuse('该问诊不能挂号')
  if (!isOnDuty('DOCTOR', doctorId)) refuse('该医生不在线')
  checkDoctor(task.requestCloudUserId, { ...task, doctorId }, 'outpatient')
  take(task, 'register')
  const next = begin(task.requestCloudUserId, 'outpatient', { ...task, doctorId }, id)
  push(task.requestCloudUserId, codes.patient_registered, { cid: next.id })
}

/** A shop that still reads the registered task has missed the news that its patient waits on in another. */
export function repeatRegistration(task: Task) {
  const next = allTasks().find(({ registerRequestId, stage }) => registerRequestId === task.id && isOpen(stage))
  if (next) push(task.requestCloudUserId, codes.patient_registered, { cid: next.id })
}
