import { type Health, patientOf, taskHealth } from '@/common/health'
import { MessageType as codes, type PushContent } from '@/common/push'
import { TAKEN_OVER, UNKNOWN_TASK } from '@/features/counter/api'
import type { RemoteConsultTask } from '@/features/counter/records'
import { isDone, isTalking, type PrescFile, type StoredPresc } from '@/features/prescription/records'
import { everybody, isPharmacist, personOf, type Person } from '../../tables/people'
import { forbid, gone, refuse } from '../../wiring/answer'
import { changes } from '../../wiring/once'
import { followReach, isInReach, push, sendCommandTo } from '../../wiring/push'
import { isGone } from '../../wiring/sockets'
import * as health from '../health'
import { callToWork } from '../notify'
import { hasBegun, isOpen, type KindName, kindOf, obstacles, readings, type Side, type Stage, type StepName, taskKinds } from './kinds'

// The tasks of the counter: how each goes on, who has it in hand, and who waits for whom. Every step that a task's table does not
// allow is refused, and only the people of a task may take one.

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

/** Keeps what a request tells of its patient: in a shop it is the shop's word, on the user's own phone the user's. */
export const writeHealth = (task: Task) =>
  health.write(task.id, patientOf(task), taskHealth.read(task), {
    by: personOf(task.requestCloudUserId)?.shopId ? task.id : task.requestCloudUserId,
    begun: task.formerHealth,
  })

health.letRead((caller, concerns) => allTasks().some(task => isOpen(task.stage) && task.doctorId === caller.id && concerns(patientOf(task))))

/** One that was done before this server knew of it. */
export function recall(task: Omit<Task, 'connectState' | keyof ReturnType<typeof toldOf>>) {
  const recalled = { ...task, ...toldOf(task.kind), connectState: readings[task.stage].connectState }
  writeHealth(recalled)
  enter(recalled, task.stage)
  tasks.set(task.id, recalled)
}
/** A new one. */
export const addTask = (task: Task) => void tasks.set(task.id, task)
export const allTasks = () => [...tasks.values()]
export const taskOf = (id: string) => tasks.get(id) ?? gone(UNKNOWN_TASK)
export const toldOf = (kind: KindName) => taskKinds[kind].told
export const prescFromOf = (task: Task) => kindOf(task).prescFrom

/** Whether the shop holds the prescription already, and asks a pharmacist alone. */
export const isForPharmacist = (task: Task) => kindOf(task).asks === 'pharmacist'
export const isInReview = (task: Task) => (isForPharmacist(task) ? isOpen(task.stage) : readings[task.stage].isInReview)

/** The task of a prescription: a partner's may have been reviewed in vain before. */
export const newestTaskOf = (prescId: string) => allTasks().findLast(task => task.prescId === prescId) ?? gone('处方不存在')

/** Those who asked for it or take the drugs: its requester, its patient, and whoever works in its shop. They read all of it. */
export const isForThem = ({ id, mobilePhone, shopId }: Person, task: Task) =>
  task.requestCloudUserId === id || task.patientPhone === mobilePhone || (!!shopId && task.shopId === shopId)

/** Those, and who prescribes or reviews it now. */
export const isPartOf = (person: Person, task: Task) => isForThem(person, task) || [task.doctorId, task.pharmacistId].includes(person.id)

/** The task, for its people and for whoever may take on its review. */
export function taskFor(id: string, person: Person) {
  const task = taskOf(id)
  if (isPartOf(person, task) || mayReview(person, task)) return task
  return forbid(isPharmacist(person) && task.pharmacistId ? TAKEN_OVER : '您无权查看该任务')
}

/** Who a prescription is for. */
export const patientIn = ({ patientId, patientIdcard, patientName, patientPhone, patientSex, patientAge, shopId, shopUserId, ...task }: Task) => ({
  ...{ patientId, patientIdcard, patientName, patientPhone, patientSex, patientAge, shopId, shopUserId },
  ...taskHealth.write(taskHealth.read(task)),
})

/** The task that this doctor is talking about, or whose prescription is to be mended. */
export function taskInHand(doctor: Person, id: string) {
  const task = taskAs('doctorId', id, doctor.id)
  return ['talking', 'refused'].includes(task.stage) ? task : refuse(obstacles[task.stage])
}

/** The task as its people read it, without what the server keeps for itself. */
export const recordOf = ({ kind, stage, doctorId, pharmacistId, presc, reviews, files, recorded, ratings, formerHealth, ...record }: Task) => record

export function taskAs(role: 'requestCloudUserId' | 'doctorId' | 'pharmacistId', id: string, userId: string) {
  const task = taskOf(id)
  return task[role] === userId ? task : refuse('您无权处理该任务')
}

// --- steps ------------------------------------------------------------------------------------------

type Follower = (task: Task, step: StepName, content: PushContent) => unknown
const followers: Follower[] = []
/** Hears of every step that a task takes. */
export const followSteps = (follower: Follower) => void followers.push(follower)

export const allows = (task: Task, step: StepName) => !!kindOf(task).steps[step]?.from.includes(task.stage)
const personAs: Record<Side, (task: Task) => string | undefined> = { shop: task => task.requestCloudUserId, doctor: task => task.doctorId, pharmacist: task => task.pharmacistId }

/** Takes a task on, where its table allows the step, and lets everybody know whom it concerns. */
export function take(task: Task, step: StepName, content: PushContent = {}) {
  if (!allows(task, step)) refuse(obstacles[task.stage])
  changes(task)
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
  // The patient waits at the counter until it is mended.
  if (step === 'refuse' && isOpen(task.stage) && doctorId) callToWork(personOf(doctorId)!, `${task.patientName}的处方未通过药师审核，请切换角色后修改`)
  tellReaders(task)
  if (doctorId) tellDoctor(doctorId)
  if (wasInReview || isInReview(task)) tellPharmacists()
}

/** The shop takes its request back, or ends what has begun. */
export const endByShop = (task: Task) => take(task, task.stage === 'waiting' ? 'withdraw' : 'hangUp')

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

export const isPatient = (person: Person | undefined, { patientIdcard }: { patientIdcard?: string }) => !!person?.idCard && person.idCard === patientIdcard
/** Nobody reviews what they asked for, or prescribed, or shall take. */
const isOwn = (person: Person, task: Task) => [task.requestCloudUserId, task.doctorId].includes(person.id) || isPatient(person, task)

/** A review is its pharmacist's as long as she can be reached and has no other in hand. A shop's talk with her is hers while she is on duty. */
const isTaken = (task: Task) => {
  const { pharmacistId } = task
  if (!pharmacistId || isTalk(task)) return !!pharmacistId
  return isOnDuty('PHARMACIST', pharmacistId) && (reviewerOf(task) === pharmacistId || !reviewsInHand(pharmacistId).length)
}

const mayReview = (person: Person, task: Task) => isPharmacist(person) && isInReview(task) && !isOwn(person, task) && (task.pharmacistId === person.id || !isTaken(task))

/** What a pharmacist may review. */
export function waitingForPharmacist(pharmacistId: string) {
  const pharmacist = personOf(pharmacistId)
  return pharmacist ? allTasks().filter(task => mayReview(pharmacist, task)) : []
}

const pharmacists = () => everybody().filter(isPharmacist)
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

/** Whoever reads a task sees what becomes of it: the shop's staff, its patient, and who prescribes and reviews. */
export const tellReaders = (task: Task) =>
  sendCommandTo(
    everybody().flatMap(person => (isPartOf(person, task) ? person.id : [])),
    'CMD_COUNTER',
  )

export function tellDoctor(doctorId: string) {
  push(doctorId, codes.doctor_queueCntChange)
  for (const task of waitingForDoctor(doctorId)) push(task.requestCloudUserId, codes.patient_queueCntChange)
}

export function tellPharmacists() {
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

// --- who takes what -------------------------------------------------------------------------------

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

export function cancelByDoctor(caller: Person, id: string) {
  const task = taskAs('doctorId', id, caller.id)
  if (isOpen(task.stage)) take(task, 'decline')
}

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

// --- rooms ------------------------------------------------------------------------------------------

/** Whether this person belongs into a video room: the shop's user and whom they asked, as long as they talk. */
export const mayEnterRoom = (userId: string, roomId: number) =>
  allTasks().some(
    task => task.videoRoomId === roomId && isTalking(task.connectState) && [task.requestCloudUserId, isForPharmacist(task) ? task.pharmacistId : task.doctorId].includes(userId),
  )

/** Whoever the shop talks with in a room reads at the desk what changes there. */
export function tellDeskOf(roomId: number) {
  const task = allTasks().find(({ videoRoomId }) => videoRoomId === roomId)
  if (!task) return
  if (isForPharmacist(task)) tellPharmacists()
  else tellDoctor(task.doctorId)
}

export const doctorName = (task: Task) => personOf(task.doctorId)?.userName ?? ''
