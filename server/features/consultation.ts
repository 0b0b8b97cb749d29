/*
 * Serves the shop, the doctor and the pharmacist around one shared list of tasks, which the tasks
 * module keeps and changes. The shop's request creates a task, the doctor accepts it and submits a
 * prescription, the pharmacist takes and gives the review, and the shop reads the outcome back by
 * the task's id. The handlers mainly turn fields into calls, and cut a task down with recordOf or
 * waitingRow before it leaves the server. Duty is kept apart from the tasks, by role and person.
 */
import { readFileSync } from 'node:fs'
import { $getIdCardInfo } from '@/common/identity'
import * as counter from '@/features/counter/api'
import type { RemoteConsultTask } from '@/features/counter/records'
import * as desk from '@/features/desk/api'
import { duties, getUserOnlineStatus } from '@/store/diagnoseDoctor'
import { answer, refuse } from '../answer'
import { devSection } from '../dev'
import { storedFile } from '../files'
import type { Person } from '../people'
import '../rooms'
import * as tasks from '../tasks'
import { shopDrugOf } from './prescription'

/** The task as its people read it, without what the server keeps for itself. */
const recordOf = ({ doctorId, pharmacistId, review, presc, files, recorded, ratings, ...record }: tasks.Task): RemoteConsultTask => record

/**
 * Picks its fields by name, so a field newly added to a task stays out of the waiting lists;
 * recordOf works the other way round and lets it through unless it is named there.
 */
const waitingRow = ({ id, patientId, patientName, shopName, createDate, communicationType }: tasks.Task) => ({ id, patientId, patientName, shopName, createDate, communicationType })

// The shop.

const requests = [
  [counter.txAddDoctorPrescApp, 'DOCTOR'],
  [counter.addDoctorMeetingPrescApp, 'DOCTOR'],
  [counter.txAddDoctorRegisterApp, 'REGISTER'],
] as const
// The three endpoints differ only in the requestType stored with the task.
for (const [endpoint, requestType] of requests) {
  // The clearFlag is taken out here because it directs the call and is no part of the task.
  answer(endpoint, ({ clearFlag, ...request }, caller) => {
    // Without an id number, sex and age stay undefined.
    const identity = request.patientIdcard ? $getIdCardInfo(request.patientIdcard) : undefined
    // What the shop sends wins over its stock entry, since it is spread last; the entry fills in
    // only the fields that weren't sent.
    const wantDrugList = (request.wantDrugList ?? []).map(drug => ({ ...shopDrugOf(drug.drugId), ...drug }))
    // The fields after the spread replace whatever the request holds under the same names, so sex
    // and age always come from the id number and the type from the endpoint.
    return tasks.requestDoctor(caller, { ...request, wantDrugList, requestType, communicationType: 'VIDEO', registerRequestId: undefined, patientSex: identity?.sex, patientAge: identity?.age }, clearFlag === '1').id
  })
}
answer(counter.getWaitingInfo, ({ id }, caller) => {
  const waitCnt = tasks.queueBefore(tasks.taskFor(id, caller))
  // A negative number means that the task isn't in the queue, while 0 is a proper answer: nobody
  // is waiting before it.
  return waitCnt < 0 ? refuse('该医生队列中不存在该任务') : { waitCnt }
})
answer(counter.getCommunicationById, ({ id }, caller) => recordOf(tasks.taskFor(id, caller)))
for (const cancel of [counter.shopCancelInterrogation, counter.shopCancelInterrogationConnected]) {
  answer(cancel, ({ id }, caller) => {
    tasks.cancelByShop(caller, id)
    return null
  })
}
answer(counter.changeCommunicationDoctor, ({ taskId, dealId }, caller) => tasks.changeDoctor(caller, taskId, dealId).id)
answer(counter.shopCallVideoLog, ({ id }, caller) => {
  // The result isn't needed, but an id that taskFor turns down for this caller fails here as in
  // the other handlers.
  tasks.taskFor(id, caller)
  return null
})
answer(counter.getPrescRep, ({ id }, caller) => {
  const { presc } = tasks.taskFor(id, caller)
  // Before there is a prescription or a review, both fields are empty strings, not missing.
  return { pharmacistAuthStatus: presc?.pharmacistAuthStatus ?? '', pharmacistAuthRemarks: presc?.pharmacistAuthRemarks ?? '' }
})
answer(counter.editeDoctorAppraise, ({ taskId, doctorType, appraise }, caller) => {
  tasks.rate(caller, taskId, doctorType, appraise)
  return null
})
answer(counter.getTxSig, (_, { id }) => ({ user: id, sig: `room-${id}`, sdkappid: '1' }))

// On and off duty.

const isPharmacist = (person: Person) => person.doctorServiceType === 'PHARMACIST'
/**
 * Anybody who isn't a pharmacist counts as a doctor.
 */
const dutyOf = (person: Person): tasks.Duty => (isPharmacist(person) ? 'PHARMACIST' : 'DOCTOR')
/**
 * Called for its refusal rather than its result; it stands before going on duty, but going off
 * duty needs no seal.
 */
const needsSeal = (person: Person) => person.sealImgUrl || refuse('您还没有电子签章，请先向管理员申请')

answer(getUserOnlineStatus, (_, caller) => ({ onlineStatusDb: tasks.isOnDuty(dutyOf(caller), caller.id) ? '1' : '0' }))
for (const { goOn, goOff } of Object.values(duties)) {
  // The duty follows from the caller, not from the endpoint: a pharmacist who calls the doctor's
  // goOn still goes on duty as a pharmacist.
  answer(goOn, ({ terminalId }, caller) => {
    needsSeal(caller)
    return tasks.goOnDuty(dutyOf(caller), caller.id, terminalId)
  })
  answer(goOff, ({ terminalId }, caller) => {
    tasks.goOffDuty(dutyOf(caller), caller.id, terminalId)
    return null
  })
}
answer(duties.doctor.queryWaiting, (_, { id }) => tasks.tasksOfDoctor(id).map(waitingRow))
// Anyone but a pharmacist gets an empty list here, not an error.
answer(duties.pharmacist.queryWaiting, (_, caller) => (isPharmacist(caller) ? tasks.waitingForPharmacist(caller.id).map(waitingRow) : []))

/**
 * Compares calendar days in the server's time zone.
 */
const isToday = ({ createDate }: tasks.Task) => new Date(createDate).toDateString() === new Date().toDateString()

for (const figures of [desk.getDoctorStatic, desk.getPharmacistStatic]) {
  answer(figures, (_, caller) => {
    // The day is that of the task's creation, so a prescription written today for yesterday's task
    // isn't counted. The caller may be on either side of the task, which is why one handler serves
    // both endpoints.
    const written = tasks.allTasks().filter(task => task.presc && isToday(task) && [task.doctorId, task.pharmacistId].includes(caller.id))
    // The second figure is part of the first: of 5 tasks with a prescription, 3 in state FINISH
    // give 5 and 3.
    return { prescCnt: written.length, passCnt: written.filter(({ connectState }) => connectState === 'FINISH').length }
  })
}

// The doctor.

answer(desk.beginInterrogationByTask, ({ id }, caller) => ({ videoRoomId: tasks.accept(caller, id).videoRoomId! }))
// The assignment is also the answer, so the client gets true.
answer(desk.startRecordVideo, ({ id }, caller) => (tasks.taskFor(id, caller).recorded = true))
answer(desk.sendMessage, ({ message, toUserId }, caller) => {
  tasks.relayDraft(caller, message, toUserId)
  return null
})
answer(desk.doctorCancelInterrogation, ({ id }, caller) => {
  tasks.cancelByDoctor(caller, id)
  return null
})
answer(desk.doctorSubmitPresc, (presc, caller) => {
  tasks.submitPresc(caller, presc)
  return null
})

answer(desk.doctorSubmitRegister, ({ taskId, doctorId }, caller) => {
  tasks.registerPatient(caller, taskId, doctorId)
  return true
})

// The pharmacist.

answer(desk.getPharmacistTaskIdForId, ({ id }, caller) => {
  // This request changes something: it takes the review for the caller before the fixed answer is
  // given.
  tasks.takeReview(caller, id)
  return { prescFrom: 'DOCTOR' }
})
answer(desk.getPhCommunicationById, ({ id }, caller) => recordOf(tasks.taskFor(id, caller)))
answer(desk.getPrescInfo, ({ id }, caller) => tasks.taskFor(id, caller).presc ?? refuse('处方不存在'))
answer(desk.getFileSubmitFromDoctor, ({ id }, caller) => {
  // The id is the prescription's here, so its task has to be found among all of them; taskFor then
  // looks it up once more for this caller.
  const task = tasks.allTasks().find(({ prescId }) => prescId === id) ?? refuse('处方不存在')
  // The file is sent as base64 text; if it can't be read, readFileSync throws and the request
  // fails.
  return readFileSync(storedFile(tasks.pdfOf(tasks.taskFor(task.id, caller)))).toString('base64')
})
answer(desk.pharmacistSubmitForDoctorReduce, ({ taskId, pharmacistAuthStatus, pharmacistAuthRemarks, dataList }, caller) => {
  // Only '1' passes; any other status is handed on as a rejection, with the remarks as its reason.
  tasks.review(caller, taskId, { passed: pharmacistAuthStatus === '1', reason: pharmacistAuthRemarks, files: dataList })
  return null
})

/** The partner hospital looks at written inquiries. */
const inquiryMoves = (task: tasks.Task) => ({ 合作医院接诊: () => tasks.answerInquiry(task, true), 合作医院拒绝: () => tasks.answerInquiry(task, false) })

// Only a RICHTEXT task that is still in WAIT_CONNECT gets the two moves; all others are listed
// without any. The review is left out of the text while it is 'none'.
devSection('远程问诊', () =>
  tasks.allTasks().map(task => ({
    text: `${task.id}　${task.patientName} → ${tasks.doctorName(task) || '合作医院'}　${task.connectState}${task.review === 'none' ? '' : `　审方 ${task.review}`}`,
    moves: task.communicationType === 'RICHTEXT' && task.connectState === 'WAIT_CONNECT' ? inquiryMoves(task) : {},
  })),
)
