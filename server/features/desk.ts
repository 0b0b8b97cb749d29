/*
 * Serves the desks where requests from the shops are worked off. Doctors and pharmacists go on
 * duty, see their waiting tasks and accept one; a doctor then has the prescription drawn, submits
 * it with its files, and a pharmacist passes or refuses it. The state lives in the tasks, which
 * the shop's calls read as well, so the handlers mostly look a task up for the caller and leave
 * the change to the engines. A section for development at the end plays the partner hospital,
 * which has no desk here.
 */
import { readFileSync } from 'node:fs'
import { formatDate } from '@/common/dates'
import { patientOf } from '@/common/health'
import { flagOf } from '@/common/records'
import * as api from '@/features/desk/api'
import { duties, getUserOnlineStatus } from '@/store/diagnoseDoctor'
import { knownText } from '../engines/health'
import { ringsForDesk } from '../engines/rooms'
import { drawPresc, prescribeWanted } from '../engines/newPrescs'
import * as partnerWritten from '../engines/partnerWritten'
import { drawn, unreadIn } from '../engines/prescRecords'
import { checkSigns, photoPdf } from '../engines/prescriptionPdf'
import type { Stage } from '../engines/tasks/kinds'
import * as prescriptions from '../engines/tasks/prescriptions'
import * as requests from '../engines/tasks/requests'
import * as tasks from '../engines/tasks/steps'
import { isPharmacist, type Person } from '../tables/people'
import { answer, gone, MAX_BODY, refuse } from '../wiring/answer'
import { devSection } from '../wiring/dev'
import { amount, filled, flag, listOf, oneOf, optional, quantity, record, text, textUpTo, usageRecord } from '../wiring/fields'
import { storedFile } from '../wiring/files'

// The desks of doctors, registration clerks and pharmacists.

const waitingRow = (caller: Person) => (task: tasks.Task) => {
  // Takes the caller first and the task second, so that it can be handed to map; the caller is
  // needed because unread messages are counted for whoever looks.
  const { id, patientId, patientName, shopName, createDate, communicationType, connectState, remoteAuthFlag, prescId, presc } = task
  return {
    id,
    patientId,
    patientName,
    shopName,
    createDate,
    communicationType,
    connectState,
    remoteAuthFlag,
    prescId,
    pharmacistAuthStatus: presc?.pharmacistAuthStatus,
    pharmacistAuthRemarks: presc?.pharmacistAuthRemarks,
    reviewerId: tasks.reviewerOf(task),
    isBack: ringsForDesk(task),
    unReadCnt: unreadIn(task, caller),
  }
}

// On and off duty.

const dutyOf = (person: Person): tasks.Duty => (isPharmacist(person) ? 'PHARMACIST' : 'DOCTOR')
/**
 * Used for its refusal: without a seal nobody goes on duty. It therefore has to run before
 * goOnDuty.
 */
const needsSeal = (person: Person) => person.sealImgUrl || refuse('您还没有电子签章，请先向管理员申请')

answer(getUserOnlineStatus, (_, caller) => ({ onlineStatusDb: flagOf(tasks.hasDuty(dutyOf(caller), caller.id)) }))
// Both pairs of endpoints get the same handlers. Which duty is meant follows from the person, not
// from the endpoint that was called.
for (const { goOn, goOff } of Object.values(duties)) {
  answer(goOn, (_, caller, session) => {
    needsSeal(caller)
    // The phone is kept with the duty, so that leaving that phone can later end just what was
    // begun on it.
    tasks.goOnDuty(dutyOf(caller), caller.id, session.phone)
    return true
  })
  // Who leaves a phone ends what they began there, and nothing that the next person on it does elsewhere.
  answer(goOff, { id: text }, ({ id }, caller, session) => {
    // Duty ends altogether only for callers who name themselves, aren't leaving the session and
    // act as doctor or pharmacist; the session's role goes before the default one. In the other
    // cases just the duties begun on this phone end.
    const isAtWork = id === caller.id && !session.isLeaving && /^(DOCTOR|PHARMACIST)$/.test(session.role ?? caller.defaultRole)
    if (isAtWork) tasks.goOffDuty(dutyOf(caller), caller.id)
    else tasks.endDuties(caller.id, session.phone)
  })
}
answer(duties.doctor.queryWaiting, (_, caller) => {
  const listed = tasks.tasksOfDoctor(caller.id)
  // What a shop wrote is to be read, also where nothing else is left to do.
  const spokenTo = tasks.allTasks().filter(task => task.doctorId === caller.id && !listed.includes(task) && unreadIn(task, caller))
  // Tasks already listed were left out of spokenTo, so none appears twice. Those with nothing but
  // unread messages come last.
  return [...listed, ...spokenTo].map(waitingRow(caller))
})
answer(duties.pharmacist.queryWaiting, (_, caller) => (isPharmacist(caller) ? tasks.waitingForPharmacist(caller.id).map(waitingRow(caller)) : []))

/**
 * Compares the first ten characters only, so the time of day doesn't matter. A missing time
 * becomes an empty string, which is never today.
 */
const isToday = (time = '') => time.startsWith(formatDate(new Date(), 'yyyy-MM-dd'))

for (const figures of [api.getDoctorStatic, api.getPharmacistStatic]) {
  answer(figures, (_, caller) => {
    if (isPharmacist(caller)) {
      // Only the pharmacist's last word of today on a task counts. Refused at nine and passed at
      // ten makes one prescription and one pass, not two prescriptions.
      const lastWords = tasks.allTasks().map(({ reviews }) => reviews.findLast(({ pharmacistId, at }) => pharmacistId === caller.id && isToday(at)))
      return { prescCnt: lastWords.filter(word => word).length, passCnt: lastWords.filter(word => word?.passed).length }
    }
    // The day of the prescription decides, and the day of the request only where no prescription
    // date is set. Tasks without a prescription don't count.
    const own = tasks.allTasks().filter(({ presc, doctorId, createDate }) => presc && doctorId === caller.id && isToday(presc.prescDate || createDate))
    return { prescCnt: own.length, passCnt: own.filter(({ stage }) => ['passed', 'finished'].includes(stage)).length }
  })
}

const sealedFiles = listOf(record({ base64: textUpTo(MAX_BODY), fileType: oneOf('DOCTOR_SUBMIT_PRESC', 'PHARMACIST_SUBMIT_PRESC') }))

// The doctor.

answer(api.beginInterrogationByTask, { id: text }, ({ id }, caller) => ({ videoRoomId: tasks.accept(caller, id).videoRoomId! }))
// The assignment is also the answer: it marks the task as recorded and returns true.
answer(api.startRecordVideo, { id: text }, ({ id }, caller) => (tasks.taskFor(id, caller).recorded = true))
answer(api.sendMessage, { message: textUpTo(20_000), toUserId: text }, ({ message, toUserId }, caller) => prescriptions.relayDraft(caller, message, toUserId))
answer(api.doctorCancelInterrogation, { id: text }, ({ id }, caller) => tasks.cancelByDoctor(caller, id))

/** What a doctor writes for a consultation. */
const prescFields = {
  taskId: text,
  diagnosisName: filled,
  medicalHistory: text,
  patientAllergy: text,
  patientSaid: text,
  totalPrice: optional(amount),
  dtlList: listOf(
    usageRecord({
      dimDrugId: text,
      drugName: text,
      drugSpec: text,
      drugFactory: text,
      drugNum: quantity,
      packageUnits: text,
      price: text,
      hisDrugCode: text,
      ybgjGoodsCode: text,
      dosage: text,
      dosageUnit: text,
      drugMethod: text,
      frequency: text,
      firstDoubleFlag: flag,
    }),
  ),
}

answer(api.createPdfByPresc, prescFields, ({ taskId, ...content }, doctor) => {
  // Only a task that this doctor has in hand can be drawn for. The content is checked before the
  // drawing, so a refusal costs no document.
  const task = tasks.taskInHand(doctor, taskId)
  // Who was registered comes with texts that the doctor can't change.
  if (!task.registerRequestId) checkSigns(content)
  prescriptions.checkPresc(task, content)
  return drawPresc(task, content)
})

/**
 * Submitting repeats the whole content that was sent for drawing, and adds the prescription's
 * code, its date and the files.
 */
const submittedPresc = { ...prescFields, prescCode: filled, prescDate: text, dataList: sealedFiles }
answer(api.doctorSubmitPresc, submittedPresc, (presc, caller) => prescriptions.submitPresc(caller, presc))

// Without a video room.
answer(api.doRichtextDiagnose, { id: text }, ({ id }, caller) => void tasks.accept(caller, id))
answer(api.submitDiagnosePresc, submittedPresc, (presc, caller) => prescriptions.submitPresc(caller, presc))
answer(api.finalDiagnose, { id: text }, ({ id }, caller) => tasks.cancelByDoctor(caller, id))

answer(api.doctorSubmitRegister, { taskId: text, doctorId: text }, ({ taskId, doctorId }, caller) => {
  requests.registerPatient(caller, taskId, doctorId)
  return true
})

// The pharmacist.

answer(api.getPharmacistTaskIdForId, { id: text }, ({ id }, caller) => ({ prescFrom: tasks.prescFromOf(tasks.takeReview(caller, id)) }))
answer(api.getPhCommunicationById, { id: text }, ({ id }, caller) => tasks.recordOf(tasks.taskFor(id, caller)))
answer(api.getPrescInfo, { id: text }, ({ id }, caller) => {
  const task = tasks.taskFor(id, caller)
  // The two review fields are taken out only to keep them from the rest, which is the answer. The
  // shop reads them through getPrescRep.
  const { pharmacistAuthStatus, pharmacistAuthRemarks, ...presc } = task.presc ?? gone('处方不存在')
  return presc
})
answer(api.getFileSubmitFromDoctor, { id: text }, ({ id }, caller) => {
  // The newest task is found without regard to the caller, so its id goes through taskFor once
  // more, where the caller counts.
  return readFileSync(storedFile(prescriptions.pdfOf(tasks.taskFor(tasks.newestTaskOf(id).id, caller)))).toString('base64')
})
answer(api.getFileSubmitFromShop, { id: text }, async ({ id }, caller) => {
  const task = tasks.taskFor(tasks.newestTaskOf(id).id, caller)
  // Only a request by photo brings a file from the shop. Without one, the prescription is drawn
  // from the task, so the pharmacist gets a document in both cases.
  const photo = task.presc?.dataList?.[0]?.url
  if (!photo) return Buffer.from(await drawn(task)).toString('base64')
  // Sample pictures under /static/ lie in the public folder, so /static/a.png is read from
  // public/static/a.png; other paths are resolved by storedFile. The last argument tells photoPdf
  // whether the picture is a PNG.
  return photoPdf(readFileSync(photo.startsWith('/static/') ? `public${photo}` : storedFile(photo)), photo.endsWith('.png'))
})
answer(api.pharmacistCancelInterrogation, { id: text }, ({ id }, caller) => tasks.cancelByPharmacist(caller, id))
for (const submit of [api.pharmacistSubmitForDoctorReduce, api.submitAuditPresc]) {
  answer(
    submit,
    { taskId: text, pharmacistAuthStatus: oneOf('1', 0), pharmacistAuthRemarks: text, prescCode: text, dataList: sealedFiles },
    ({ taskId, pharmacistAuthStatus, pharmacistAuthRemarks, prescCode, dataList }, caller) => {
      // The status is the text '1' or the number 0, so the strict comparison makes '1' a pass and
      // 0 a refusal.
      prescriptions.review(caller, taskId, { passed: pharmacistAuthStatus === '1', reason: pharmacistAuthRemarks, files: dataList, prescCode })
    },
  )
}

/** The partner hospital answers in writing, and prescribes. */
const partnerMoves: Partial<Record<Stage, (task: tasks.Task) => Record<string, () => unknown>>> = {
  waiting: task => ({ 合作医院接诊: () => requests.answerByPartner(task, true), 合作医院拒绝: () => requests.answerByPartner(task, false) }),
  talking: task => ({ 合作医院回复: () => partnerWritten.reply(task), 合作医院开方: () => prescribeWanted(task) }),
  // After a pharmacist's refusal the hospital has the same moves as while talking, so it can
  // answer or prescribe anew. Stages not listed here offer no move.
  refused: task => ({ 合作医院回复: () => partnerWritten.reply(task), 合作医院开方: () => prescribeWanted(task) }),
}

/** Whom a shop has asked: a doctor, the partner hospital with what it reads of the patient's health, or a pharmacist alone. */
const askedOf = (task: tasks.Task) => tasks.doctorName(task) || (task.kind === 'partnerWritten' ? `合作医院　${knownText(patientOf(task))}` : '药师')

// Lists the tasks of each kind, but only written ones for the partner can have moves. For the
// others, and for stages without moves, the expression falls through to an empty object.
devSection('远程问诊', () =>
  tasks.allTasks().map(task => ({
    text: `${task.id}　${task.patientName} → ${askedOf(task)}　${task.stage}`,
    moves: (task.kind === 'partnerWritten' && partnerMoves[task.stage]?.(task)) || {},
  })),
)
