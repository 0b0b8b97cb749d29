/*
 * Runs remote consultations from a shop's request through the doctor's prescription to the
 * pharmacist's verdict, and checks states, refusals and pushed codes. Tasks and duty lists live in
 * the tasks module and outlast a test, so each test begins with a request that replaces whatever
 * the shop still has open. The step functions hand back the live task object, so a constant taken
 * early shows later states. Pushes to everybody land in one shared list.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import type { RemotePresc } from '@/features/prescription/records'
import '../seeds/people'
import { personOf } from '../tables/people'
import { accept, cancelByDoctor, cancelByShop, changeDoctor, goOffDuty, goOnDuty, mayEnterRoom, registerPatient, relayDraft, requestDoctor, review, submitPresc, takeReview, taskFor, waitingForDoctor, type TaskRequest } from './tasks'

/**
 * Lines look like "3001 110", person before code; the content of a push is not kept. Empty it in
 * place, since the stub below writes to this very array.
 */
const pushed: string[] = []
vi.mock('../wiring/push', () => ({ push: (userId: string, code: number) => pushed.push(`${userId} ${code}`) }))

const [shop, otherShop, doctor, otherDoctor, pharmacist, colleague, clerk] = ['3001', '3002', '2001', '2002', '2101', '2102', '2004'].map(id => personOf(id)!)
const request: TaskRequest = {
  doctorId: '2001', shopId: 's1', patientId: 'x', patientName: '王秀兰', patientPhone: '13800000001', patientSaid: '头晕', diagnosisName: '高血压',
  wantDrugList: [{ drugId: 'g01', drugNum: 1 }],
}
/**
 * keepPdf compares the first five decoded bytes with "%PDF-", so this short text counts as a PDF.
 * It also looks the file up by its type, so a doctor's file can't stand in for the pharmacist's.
 */
const pdf = (fileType: 'DOCTOR_SUBMIT_PRESC' | 'PHARMACIST_SUBMIT_PRESC') => [{ base64: Buffer.from('%PDF-1.7').toString('base64'), fileType }]
const presc = (taskId: string) =>
  ({ taskId, diagnosisName: '高血压', dtlList: [{ dimDrugId: 'g01', drugNum: 1 }], prescCode: 'C1', dataList: pdf('DOCTOR_SUBMIT_PRESC') }) as RemotePresc
/**
 * Replacing by default also hangs up a talk left over from an earlier test; otherwise accept would
 * refuse the doctor, who may have one talk in a room at a time.
 */
const start = (replace = true) => requestDoctor(shop, request, replace)
/** What was pushed to a person since the last look. */
const heard = (userId: string) => pushed.splice(0).filter(line => line.startsWith(userId)).map(line => Number(line.split(' ')[1]))

beforeEach(() => {
  goOnDuty('DOCTOR', doctor.id)
  goOnDuty('DOCTOR', otherDoctor.id)
  goOnDuty('PHARMACIST', pharmacist.id)
  goOnDuty('PHARMACIST', colleague.id)
  // Comes last because going on duty pushes, too.
  pushed.length = 0
})

test('a prescription is refused, mended, passed, and then nothing can undo it', () => {
  const { id } = start()
  expect(heard(doctor.id)).toContain(201)
  const { videoRoomId } = accept(doctor, id)
  expect(heard(shop.id)).toContain(110)
  expect([shop, doctor, pharmacist].map(person => mayEnterRoom(person.id, videoRoomId!))).toEqual([true, true, false])

  submitPresc(doctor, presc(id))
  expect(heard(shop.id)).toContain(140)
  takeReview(pharmacist, id)
  expect(() => takeReview(colleague, id)).toThrow('该处方正由其他药师审核')
  expect(() => submitPresc(doctor, presc(id))).toThrow('处方正在审核中')
  // The missing reason is refused before the verdict is recorded or the stage changes, so the same
  // review can still be given below.
  expect(() => review(pharmacist, id, { passed: false })).toThrow('请输入不通过原因')
  // The list is read directly from here: heard empties it for everybody, so a second person's
  // lines would be lost.
  pushed.length = 0
  review(pharmacist, id, { passed: false, reason: '剂量过大' })
  expect(pushed).toEqual(expect.arrayContaining([`${shop.id} 1041`, `${doctor.id} 2041`]))

  pushed.length = 0
  // From the refused stage handIn takes "mend" instead of "prescribe". The task keeps its
  // pharmacistId, so the same pharmacist reviews again without another takeReview.
  submitPresc(doctor, presc(id))
  expect(pushed).toEqual(expect.arrayContaining([`${shop.id} 1040`, `${pharmacist.id} 3040`]))
  expect(() => review(pharmacist, id, { passed: true })).toThrow('缺少已签章的处方文件')
  review(pharmacist, id, { passed: true, files: pdf('PHARMACIST_SUBMIT_PRESC') })

  // Both cancellations return silently once a task is closed, whereas accept further down throws.
  cancelByShop(shop, id)
  cancelByDoctor(doctor, id)
  expect(taskFor(id, shop)).toMatchObject({ connectState: 'FINISH', presc: { pharmacistAuthStatus: '1' } })
  expect(() => accept(doctor, id)).toThrow('该问诊已结束')
})

test('a task is nobody else’s business', () => {
  const { id } = start()
  const draft = JSON.stringify({ cmd: '151', content: { cid: id, message: { diagnosisName: '', drugs: [] } } })
  // Puts the task in the talking stage, so that the drafts below fail for their sender, recipient
  // or command and not for the stage.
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
  expect(() => start(false)).toThrow(expect.objectContaining({ code: 2001 }))
  accept(doctor, first.id)
  expect(() => start(false)).toThrow(expect.objectContaining({ code: 2010 }))
  expect(() => changeDoctor(shop, first.id, otherDoctor.id)).toThrow('医生已接诊')
  const second = start()
  // What becomes of the older request depends on its stage: a talk is hung up, while the second
  // one, still waiting, is withdrawn.
  expect(first.connectState).toBe('CONNECTED_OFF')
  const third = changeDoctor(shop, second.id, otherDoctor.id)
  expect([second.connectState, third.connectState, third.doctorId]).toEqual(['REQUEST_CANCEL', 'WAIT_CONNECT', otherDoctor.id])
})

test('a doctor who goes off duty sends those away who wait, and goes on with the one in hand', () => {
  const reviewed = start()
  accept(doctor, reviewed.id)
  const waiting = requestDoctor(otherShop, request, true)
  goOffDuty('DOCTOR', doctor.id)
  expect([reviewed.connectState, waiting.connectState]).toEqual(['SUCCESS', 'SERVICE_CANCEL'])
  expect(pushed).toEqual(expect.arrayContaining([`${otherShop.id} 520`, `${shop.id} 1920`, `${doctor.id} 201`]))
  expect(pushed).not.toContain(`${shop.id} 520`)
  // checkDoctor throws before the older request is touched, so the talk in hand survives this
  // attempt.
  expect(() => start()).toThrow('医生已离线')
  submitPresc(doctor, presc(reviewed.id))
  takeReview(pharmacist, reviewed.id)
  goOffDuty('PHARMACIST', pharmacist.id)
  expect(reviewed).toMatchObject({ connectState: 'SUCCESS', review: 'waiting', pharmacistId: undefined })
  takeReview(colleague, reviewed.id)
  review(colleague, reviewed.id, { passed: true, files: pdf('PHARMACIST_SUBMIT_PRESC') })
  expect(reviewed.connectState).toBe('FINISH')
})

test('a clerk books the patient with an outpatient doctor, who closes the visit without a review', () => {
  goOnDuty('DOCTOR', clerk.id)
  const registration = requestDoctor(shop, { ...request, doctorId: clerk.id, requestType: 'REGISTER' }, true)
  accept(clerk, registration.id)
  expect(() => registerPatient(doctor, registration.id, doctor.id)).toThrow('您无权处理该任务')
  // Duty is kept per role: the pharmacist is on duty, but not as a doctor.
  expect(() => registerPatient(clerk, registration.id, pharmacist.id)).toThrow('该医生不在线')
  pushed.length = 0
  registerPatient(clerk, registration.id, doctor.id)
  expect(pushed).toEqual(expect.arrayContaining([`${shop.id} 1061`, `${doctor.id} 201`]))

  // registerPatient returns nothing, so the new visit is found in the doctor's queue; tasks keep
  // their order of creation, which puts it last.
  const visit = waitingForDoctor(doctor.id).at(-1)!
  expect(visit).toMatchObject({ registerRequestId: registration.id, connectState: 'WAIT_CONNECT', videoRoomId: undefined })
  accept(doctor, visit.id)
  // checkPresc tells faultOf that this is an outpatient visit, where an empty drug list passes.
  submitPresc(doctor, { ...presc(visit.id), dtlList: [] })
  expect([registration.connectState, visit.connectState]).toEqual(['FINISH', 'FINISH'])
})
