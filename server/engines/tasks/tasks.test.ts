/*
 * Drives the counter's tasks end to end, from a shop's request through acceptance, prescription
 * and review, and checks stages, pushes and refusal texts. The push wiring is replaced by a
 * recorder and the sessions module in part; everything else runs as it is. Tasks, duties and
 * unread marks live in module state that lasts for the whole run, so one test's tasks are still
 * there in the next. Before each test two doctors and two pharmacists go on duty, the recorded
 * pushes are emptied and everybody is in reach again, but no task is removed. Tests therefore
 * close what they opened, replace it, or filter for their own.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { MessageType, type PushCode } from '@/common/push'
import type { RemotePresc } from '@/features/prescription/records'
import '../../seeds/people'
import { personOf } from '../../tables/people'
import { userMessages } from '../notify'
import { see, unreadFor, writeLine } from './lines'
import { relayDraft, review, submitPresc } from './prescriptions'
import { askPartner, cancelByShop, changeDoctor, registerPatient, requestDoctor, requestReview, type TaskRequest } from './requests'
import {
  accept,
  cancelByDoctor,
  goOffDuty,
  goOnDuty,
  mayEnterRoom,
  queueBefore,
  recall,
  recordOf,
  takeReview,
  taskFor,
  tasksOfDoctor,
  waitingForDoctor,
  waitingForPharmacist,
} from './steps'

const pushed: string[] = []
const nameOf = (code: PushCode) => Object.entries(MessageType).find(([, other]) => other === code)![0]
/**
 * The mock reads this variable at every call, so assigning a new list changes at once who can be
 * reached. It tells no follower, though; a test that needs the reaction calls the followers
 * itself.
 */
let away: string[] = []
/**
 * vi.mock is lifted above the imports, and steps.ts calls followReach while it loads, so this
 * array has to exist before any ordinary constant here does.
 */
const { followers } = vi.hoisted(() => ({ followers: [] as ((userId: string) => unknown)[] }))
vi.mock('../../wiring/push', () => ({
  isInReach: (userId: string) => !away.includes(userId),
  followReach: (hear: (userId: string) => unknown) => followers.push(hear),
  sendCommandTo: () => {},
  sendCommand: () => {},
  // Kept as text, for example "3001 patient_doctorAccept", so that one string tells both the
  // receiver and the news.
  push: (userId: string, code: PushCode) => pushed.push(`${userId} ${nameOf(code)}`),
}))
vi.mock('../../wiring/sessions', async original => ({ ...(await original<object>()), rolesInUse: () => [] }))

const [shop, otherShop, doctor, otherDoctor, pharmacist, colleague, clerk] = ['3001', '3002', '2001', '2002', '2101', '2102', '2004'].map(id => personOf(id)!)
/**
 * It has no patientIdcard, so isPatient matches nobody; the tests about treating oneself add one.
 */
const request: TaskRequest = {
  doctorId: '2001',
  shopId: 's1',
  patientId: 'x',
  patientName: '王秀兰',
  patientPhone: '13800000001',
  patientSaid: '头晕',
  diagnosisName: '高血压',
  wantDrugList: [{ drugId: 'g01', drugNum: 1 }],
}
const pdf = (fileType: 'DOCTOR_SUBMIT_PRESC' | 'PHARMACIST_SUBMIT_PRESC') => [{ base64: Buffer.from('%PDF-1.7').toString('base64'), fileType }]
const line = { dimDrugId: 'g01', drugName: '二甲双胍片', drugNum: 1, drugMethod: '口服', dosage: '1', dosageUnit: '片', frequency: '每日两次' }
const presc = (taskId: string) => ({ taskId, diagnosisName: '高血压', dtlList: [line], prescCode: 'C1', dataList: pdf('DOCTOR_SUBMIT_PRESC') }) as unknown as RemotePresc
/**
 * By default it replaces, so a request that an earlier test left open for this shop user is closed
 * instead of causing a refusal.
 */
const start = (replace = true) => requestDoctor(shop, request, replace)
/** What was pushed to a person since the last look. */
const heard = (userId: string) =>
  pushed
    .splice(0)
    .filter(line => line.startsWith(userId))
    .map(line => line.split(' ')[1])

beforeEach(() => {
  goOnDuty('DOCTOR', doctor.id)
  goOnDuty('DOCTOR', otherDoctor.id)
  goOnDuty('PHARMACIST', pharmacist.id)
  goOnDuty('PHARMACIST', colleague.id)
  // Emptied after the four duties begin, because goOnDuty itself pushes to everybody.
  pushed.length = 0
  away = []
})

test('a prescription is refused, mended, passed, and then nothing can undo it', () => {
  const { id } = start()
  // heard empties the list for all receivers, not just the one asked about, so every look starts
  // afresh.
  expect(heard(doctor.id)).toContain('doctor_queueCntChange')
  const { videoRoomId } = accept(doctor, id)
  expect(heard(shop.id)).toContain('patient_doctorAccept')
  expect([shop, doctor, pharmacist].map(person => mayEnterRoom(person.id, videoRoomId!))).toEqual([true, true, false])

  submitPresc(doctor, presc(id))
  expect(heard(shop.id)).toContain('patient_doctorFinish')
  takeReview(pharmacist, id)
  expect(() => takeReview(colleague, id)).toThrow('该处方正由其他药师审核')
  // A video task stays in the doctor's list during its review; a written one would drop out until
  // it comes back to be mended.
  expect(tasksOfDoctor(doctor.id)).toHaveLength(1)
  expect(() => submitPresc(doctor, presc(id))).toThrow('处方正在审核中')
  expect(() => review(pharmacist, id, { passed: false })).toThrow('请输入不通过原因')
  // Cleared so that the news expected next can only come from the refusal.
  pushed.length = 0
  review(pharmacist, id, { passed: false, reason: '剂量过大' })
  expect(pushed).toEqual(expect.arrayContaining([`${shop.id} patient_reviewed`, `${doctor.id} doctor_pharmacistFinishAccept`]))

  pushed.length = 0
  submitPresc(doctor, { ...presc(id), prescCode: 'C2' })
  expect(pushed).toEqual(expect.arrayContaining([`${shop.id} patient_doctorFinishAgain`, `${pharmacist.id} pharmacist_doctorFinishAgain`]))
  // Her other phone still shows the former one.
  expect(() => review(pharmacist, id, { passed: true, files: pdf('PHARMACIST_SUBMIT_PRESC'), prescCode: 'C1' })).toThrow('医生已重新提交处方')
  // A verdict that names no prescCode is not held against the current one: this gets as far as the
  // check for the signed file, and the next call passes.
  expect(() => review(pharmacist, id, { passed: true })).toThrow('缺少已签章的处方文件')
  review(pharmacist, id, { passed: true, files: pdf('PHARMACIST_SUBMIT_PRESC') })

  // Both cancels look at isOpen first and quietly do nothing once the task is finished. accept has
  // no such check: it tries comeBack, which the table refuses here.
  cancelByShop(shop, id)
  cancelByDoctor(doctor, id)
  expect(taskFor(id, shop)).toMatchObject({ connectState: 'FINISH', presc: { pharmacistAuthStatus: '1' } })
  expect(() => accept(doctor, id)).toThrow('该问诊已结束')
})

test('a task is nobody else’s business', () => {
  const { id } = start()
  const draft = JSON.stringify({ cmd: '151', content: { cid: id, message: { diagnosisName: '', drugs: [] } } })
  // Accepted first, so that the refusals below don't merely come from a talk that has not begun.
  accept(doctor, id)
  for (const step of [
    () => taskFor(id, otherShop),
    () => accept(otherDoctor, id),
    () => cancelByShop(otherShop, id),
    () => submitPresc(otherDoctor, presc(id)),
    () => review(pharmacist, id, { passed: false, reason: 'x' }),
    () => relayDraft(otherDoctor, draft, shop.id),
    () => relayDraft(doctor, draft, otherShop.id),
    () => relayDraft(doctor, draft.replace('151', '500'), shop.id),
  ])
    expect(step).toThrow()
})

test('a shop user has one request, which moves to another doctor only while it waits', () => {
  const first = start()
  // olderOf chooses the code by the older task's stage: 2001 while it waits, 2010 once the doctor
  // talks.
  expect(() => start(false)).toThrow(expect.objectContaining({ code: 2001 }))
  accept(doctor, first.id)
  expect(() => start(false)).toThrow(expect.objectContaining({ code: 2010 }))
  expect(() => changeDoctor(shop, first.id, otherDoctor.id)).toThrow('医生已接诊')
  // The older task was already talking, so endByShop hangs up and leaves CONNECTED_OFF. The second
  // is still waiting when it is moved, so it is withdrawn and ends as REQUEST_CANCEL.
  const second = start()
  expect(first.connectState).toBe('CONNECTED_OFF')
  const third = changeDoctor(shop, second.id, otherDoctor.id)
  expect([second.connectState, third.connectState, third.doctorId]).toEqual(['REQUEST_CANCEL', 'WAIT_CONNECT', otherDoctor.id])

  // Who can't get to the other doctor keeps their place.
  goOnDuty('DOCTOR', clerk.id)
  // checkDoctor runs before the old task is ended, so a refusal costs the patient nothing.
  expect(() => changeDoctor(shop, third.id, clerk.id)).toThrow('只办理挂号')
  // begin refuses the unknown shop before replaceTask is reached, so even with replace set the
  // third task goes on waiting.
  expect(() => requestDoctor(shop, { ...request, shopId: 'x' }, true)).toThrow('门店不存在')
  expect(changeDoctor(shop, third.id, otherDoctor.id)).toBe(third)
  expect(third.stage).toBe('waiting')
})

test('a doctor who goes off duty sends those away who wait, and goes on with the one in hand', () => {
  const reviewed = start()
  accept(doctor, reviewed.id)
  const waiting = requestDoctor(otherShop, request, true)
  goOffDuty('DOCTOR', doctor.id)
  expect([reviewed.connectState, waiting.connectState]).toEqual(['SUCCESS', 'SERVICE_CANCEL'])
  expect(pushed).toEqual(expect.arrayContaining([`${otherShop.id} patient_doctorOffline`, `${shop.id} doctorListChange`, `${doctor.id} doctor_queueCntChange`]))
  expect(pushed).not.toContain(`${shop.id} patient_doctorOffline`)
  // checkDoctor refuses before the older task is looked up, so the talk in hand is not replaced
  // and can still be prescribed for below.
  expect(() => start()).toThrow('医生已离线')
  submitPresc(doctor, presc(reviewed.id))
  takeReview(pharmacist, reviewed.id)
  // Going off duty clears pharmacistId and puts the task back from taken to reviewing, where the
  // colleague may take it.
  goOffDuty('PHARMACIST', pharmacist.id)
  expect(reviewed.stage).toBe('reviewing')
  takeReview(colleague, reviewed.id)
  review(colleague, reviewed.id, { passed: true, files: pdf('PHARMACIST_SUBMIT_PRESC') })
  expect(reviewed.connectState).toBe('FINISH')
})

test('a doctor whose phone is off gets nobody new, and after a while those who wait hear of it', () => {
  // Installed before anybody drops out of reach, since the grace period's setTimeout must already
  // be the fake one.
  vi.useFakeTimers()
  const waiting = start()
  const move = (absent: string[]) => {
    away = absent
    followers.forEach(hear => hear(doctor.id))
  }
  move([doctor.id])
  expect(pushed).toContain(`${shop.id} doctorListChange`)
  // The doctor still has the duty, but isOnDuty also asks for reach, so those who wait stay and
  // nobody new is sent.
  expect(() => requestDoctor(otherShop, request, true)).toThrow('医生已离线')
  // Out of the tunnel in time, the doctor finds everything as it was.
  vi.advanceTimersByTime(60_000)
  move([])
  // The timer set at the first loss fires after 120 seconds, finds the doctor in reach again and
  // ends nothing.
  vi.advanceTimersByTime(300_000)
  expect(waiting.connectState).toBe('WAIT_CONNECT')
  const second = requestDoctor(otherShop, request, true)

  move([doctor.id])
  // Now 300 seconds pass without a return, more than the 120 of grace, so the duty ends and both
  // waiting tasks lapse.
  vi.advanceTimersByTime(300_000)
  expect([waiting, second].map(({ connectState }) => connectState)).toEqual(['SERVICE_CANCEL', 'SERVICE_CANCEL'])
  expect(pushed).toContain(`${otherShop.id} patient_doctorOffline`)
  move([])
  // Being in reach again does not bring the duty back; that takes goOnDuty.
  expect(() => start()).toThrow('医生已离线')
  vi.useRealTimers()
})

test('a clerk books the patient with an outpatient doctor, who closes the visit without a review', () => {
  goOnDuty('DOCTOR', clerk.id)
  const registration = requestDoctor(shop, { ...request, doctorId: clerk.id }, true, 'registration')
  accept(clerk, registration.id)
  expect(() => registerPatient(doctor, registration.id, doctor.id)).toThrow('您无权处理该任务')
  expect(() => registerPatient(clerk, registration.id, pharmacist.id)).toThrow('该医生不在线')
  pushed.length = 0
  registerPatient(clerk, registration.id, doctor.id)
  expect(pushed).toEqual(expect.arrayContaining([`${shop.id} patient_registered`, `${doctor.id} doctor_queueCntChange`]))

  // Tasks keep the order in which they were added, so the last in the queue is the one just
  // booked.
  const visit = waitingForDoctor(doctor.id).at(-1)!
  expect(visit).toMatchObject({ registerRequestId: registration.id, connectState: 'WAIT_CONNECT' })
  accept(doctor, visit.id)
  // An outpatient visit may close without drugs and goes straight to FINISH, whereas a video
  // consultation is refused for an empty list.
  submitPresc(doctor, { ...presc(visit.id), dtlList: [] })
  expect([registration.connectState, visit.connectState]).toEqual(['FINISH', 'FINISH'])
})

test('only what the clerk registered, for the doctor whom it was registered with, counts without a review', () => {
  goOnDuty('DOCTOR', clerk.id)
  expect(() => requestDoctor(shop, request, true, 'registration')).toThrow('不办理挂号')
  expect(() => requestDoctor(shop, { ...request, doctorId: clerk.id }, true)).toThrow('只办理挂号')
  const registration = requestDoctor(shop, { ...request, doctorId: clerk.id }, true, 'registration')
  accept(clerk, registration.id)
  registerPatient(clerk, registration.id, doctor.id)
  const visit = waitingForDoctor(doctor.id).at(-1)!
  // changeDoctor turns anything but a registration into a video request, and registerRequestId is
  // not among the fields handed on. The moved task therefore needs a pharmacist's review like any
  // other.
  const moved = changeDoctor(shop, visit.id, otherDoctor.id)
  accept(otherDoctor, moved.id)
  submitPresc(otherDoctor, presc(moved.id))
  expect(moved).toMatchObject({ stage: 'reviewing', remoteAuthFlag: '1', registerRequestId: undefined })
  cancelByShop(shop, moved.id)
  // Once closed, the task is no longer in review, and that was the pharmacist's only claim to read
  // it.
  expect(() => taskFor(moved.id, pharmacist)).toThrow('您无权查看')
})

test('a review waits for nobody who is gone, or busy with another', () => {
  // Each task is submitted before the next is accepted, because accept refuses a doctor who is
  // still talking in another room.
  const [first, second] = [shop, otherShop].map(user => {
    const task = requestDoctor(user, request, true)
    accept(doctor, task.id)
    submitPresc(doctor, presc(task.id))
    return task
  })
  const open = (id: string) => waitingForPharmacist(id).filter(task => [first, second].includes(task))
  takeReview(pharmacist, first.id)
  expect(open(colleague.id)).toEqual([second])
  away = [pharmacist.id]
  // Out of reach, she no longer holds the first task, so the colleague may take either.
  expect(open(colleague.id)).toEqual([first, second])
  away = []
  // Taking the second puts the first back for others, as a pharmacist has one such review in hand
  // at a time.
  takeReview(pharmacist, second.id)
  expect(open(colleague.id)).toEqual([first])
  takeReview(colleague, first.id)
  expect(() => review(pharmacist, first.id, { passed: false, reason: 'x' })).toThrow('已由其他药师审核')

  // Mended, it waits for whoever refused it first of all, as long as she is there.
  review(colleague, first.id, { passed: false, reason: '剂量过大' })
  expect(first).toMatchObject({ stage: 'refused', presc: { pharmacistAuthStatus: '0' } })
  submitPresc(doctor, presc(first.id))
  expect(first.presc).toMatchObject({ pharmacistAuthStatus: '', pharmacistAuthRemarks: '' })
  // The first still carries the colleague's id from her refusal, and she is on duty with nothing
  // else in hand, so it is kept for her.
  expect(open(pharmacist.id)).toEqual([second])
  goOffDuty('PHARMACIST', colleague.id)
  expect(open(pharmacist.id)).toEqual([first, second])
  cancelByDoctor(doctor, first.id)
  cancelByDoctor(doctor, second.id)
  expect(open(pharmacist.id)).toEqual([])
})

// Each row gives the title, the drug lines and part of the expected refusal. Five drugs are the
// limit, so six are refused, and a bare "1" counts as not filled in.
test.each<[string, object[], string]>([
  ['no drug', [], '还未选择药品'],
  ['no dose', [{ ...line, dosage: '' }], '二甲双胍片：药品用法用量未填写'],
  ['what older apps wrote in its place', [{ ...line, drugMethod: '1', dosageUnit: '1', frequency: '1' }], '用法用量未填写'],
  ['six drugs', Array.from({ length: 6 }, () => line), '不能超过5个药品'],
])('the server takes no prescription with %s', (_, dtlList, reason) => {
  const { id } = start()
  accept(doctor, id)
  expect(() => submitPresc(doctor, { ...presc(id), dtlList } as RemotePresc)).toThrow(reason)
  cancelByDoctor(doctor, id)
})

test('what a pharmacist leaves waits for the others, and a shop hears when there is nobody', () => {
  const photo = {
    shopId: 's1',
    patientId: 'x',
    patientName: '王秀兰',
    patientPhone: '',
    presc: { dataList: [{ fileType: 'SHOP_SUBMIT_PRESC_NO_SIGNATURE_PHOTO' as const, url: '/files/x.png' }] },
  }
  const chosen = requestReview(shop, 'photo', { ...photo, pharmacistId: pharmacist.id })
  const first = takeReview(pharmacist, chosen.id).videoRoomId
  goOffDuty('PHARMACIST', pharmacist.id)
  // The colleague can still take it, so it waits again, and its room number is dropped, which
  // shuts the shop out of the old room.
  expect([chosen.stage, mayEnterRoom(shop.id, first!)]).toEqual(['waiting', false])
  expect(pushed).toContain(`${shop.id} patient_queueCntChange`)
  expect(queueBefore(chosen)).toBe(0)
  takeReview(colleague, chosen.id)
  expect(chosen.videoRoomId).not.toBe(first)
  goOffDuty('PHARMACIST', colleague.id)
  // With the last pharmacist gone nobody may review it, so it lapses instead of being put back.
  expect(chosen.stage).toBe('declined')
  expect(pushed).toContain(`${shop.id} patient_pharmacistOffline`)
})

test('of several who wait for any pharmacist each has a place', () => {
  const partner = { shopId: 's1', patientId: 'x', patientName: '王秀兰', patientPhone: '', presc: {} }
  const [one, two] = [shop, otherShop].map(user => requestReview(user, 'partnerPresc', partner))
  expect([one, two].map(queueBefore)).toEqual([0, 1])
  takeReview(pharmacist, one.id)
  // The first is in hand and stands in no queue, hence -1; the second moves up from 1 to 0.
  expect([one, two].map(queueBefore)).toEqual([-1, 0])
  // Who takes another leaves the first to the others.
  takeReview(pharmacist, two.id)
  expect([one.stage, two.stage]).toEqual(['waiting', 'talking'])
  expect(() => review(pharmacist, two.id, { passed: true, files: pdf('PHARMACIST_SUBMIT_PRESC') })).toThrow('没有处方可供审核')
  for (const [user, task] of [
    [shop, one],
    [otherShop, two],
  ] as const)
    cancelByShop(user, task.id)
})

test('a written consultation keeps nobody at the counter waiting', () => {
  // A copy under its own id and kind; the video task it came from still waits, and the later start
  // replaces that one.
  const written = { ...start(), id: 'w1', kind: 'written' as const }
  recall(written)
  accept(doctor, written.id)
  expect(accept(doctor, start().id).stage).toBe('talking')
})

test('nobody treats or reviews himself, and a patient has one inquiry at a time', () => {
  expect(() => requestDoctor(doctor, request, true)).toThrow('不能为自己接诊')
  expect(() => requestDoctor(shop, { ...request, patientIdcard: doctor.idCard }, true)).toThrow('不能为自己接诊')
  const photo = { shopId: 's1', patientId: 'x', patientName: '王秀兰', patientPhone: '', presc: {} }
  expect(() => requestReview(pharmacist, 'photo', { ...photo, pharmacistId: pharmacist.id })).toThrow('不能审核自己')
  expect(() => requestReview(shop, 'photo', { ...photo, patientIdcard: pharmacist.idCard, pharmacistId: pharmacist.id })).toThrow('不能审核自己')
  goOnDuty('DOCTOR', clerk.id)
  const registration = requestDoctor(shop, { ...request, patientIdcard: doctor.idCard, doctorId: clerk.id }, true, 'registration')
  accept(clerk, registration.id)
  expect(() => registerPatient(clerk, registration.id, doctor.id)).toThrow('不能为自己接诊')
  // The booking is checked before the register step is taken, so the clerk keeps the registration
  // and can choose another doctor.
  expect(registration.stage).toBe('talking')
  const own = requestReview(pharmacist, 'partnerPresc', photo)
  expect(waitingForPharmacist(pharmacist.id)).not.toContain(own)
  expect(() => takeReview(pharmacist, own.id)).toThrow('不能审核自己')
  const inquiry = askPartner(shop, request)
  expect(() => askPartner(shop, request)).toThrow('还未结束')
  cancelByShop(shop, inquiry.id)
  expect(askPartner(shop, request).stage).toBe('waiting')
})

test('nobody prescribes in writing before they have read what the shop said last, and nobody else counts it', () => {
  const { id } = start()
  cancelByShop(shop, id)
  // recordOf strips what the server keeps for itself, so those fields are given anew, and recall
  // stores the task without the checks and pushes of a request.
  recall({ ...recordOf(taskFor(id, shop)), id: 'w1', kind: 'written', stage: 'talking', doctorId: doctor.id, reviews: [], files: [], ratings: {} })
  const task = taskFor('w1', doctor)
  writeLine(task, doctor.id, { msgType: 'txt', msgContent: '对阿司匹林过敏吗？' })
  writeLine(task, shop.id, { msgType: 'txt', msgContent: '对' })
  // Each side has one line from the other to read; the colleague is on neither side and counts 0.
  expect([doctor, shop, colleague].map(person => unreadFor(person.id, task))).toEqual([1, 1, 0])
  expect(() => submitPresc(doctor, presc('w1'))).toThrow('请先查看')
  see(doctor.id, task)
  submitPresc(doctor, presc('w1'))
  expect([doctor, shop].map(person => unreadFor(person.id, task))).toEqual([0, 1])
})

test('a doctor who has turned to her own affairs hears that a prescription is to be mended, and what a shop writes', () => {
  const task = start()
  accept(doctor, task.id)
  submitPresc(doctor, presc(task.id))
  // This changes the shared seeded person, so it has to be set back before the test ends.
  doctor.defaultRole = 'NORMAL'
  takeReview(pharmacist, task.id)
  review(pharmacist, task.id, { passed: false, reason: '剂量过大' })
  writeLine(task, shop.id, { msgType: 'txt', msgContent: '患者还在等' })
  doctor.defaultRole = 'DOCTOR'
  writeLine(task, shop.id, { msgType: 'txt', msgContent: '好了吗' })
  const told = userMessages.filter(({ userId }) => userId === doctor.id).map(({ msgContent }) => msgContent)
  // The newest message comes first. The list is exact: the line written after her role was set
  // back added nothing.
  expect(told).toEqual(['门店在王秀兰的图文问诊中发来消息，请切换角色后回复', '王秀兰的处方未通过药师审核，请切换角色后修改'])
  cancelByDoctor(doctor, task.id)
})
