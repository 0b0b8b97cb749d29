/*
 * Answers the calls about prescriptions: the requests behind them, what patients, doctors and
 * pharmacists see of them, those sent in by partners' systems, and a shop's package and patients'
 * earlier visits. Apart from visits and partners' prescriptions, the lists are drawn from
 * allTasks, where a task carries its prescription as presc once there is one. Handlers narrow the
 * tasks to what the caller may see, sort them newest first and let pageOf turn them into rows. A
 * partner's prescription lives in its own table and is tied to its review task by the
 * prescription's id.
 */
import { taskHealth } from '@/common/health'
import { finds } from '@/common/search'
import * as api from '@/features/prescRecords/api'
import { getMvrxDtlById, queryMvrxByPatientId } from '@/features/prescription/api'
import { isDone } from '@/features/prescription/records'
import { addVisit, doctorOf, filesOf, mayAskAgain, prescRecordOf, removeVisit, reviewTold, taskOfPresc, unreadIn, visitsFor } from '../engines/prescRecords'
import { wantedLines } from '../engines/shopDrugs'
import { isOpen } from '../engines/tasks/kinds'
import { requestDoctor, requestReview } from '../engines/tasks/requests'
import { allTasks, isForPharmacist, prescFromOf, type Task } from '../engines/tasks/steps'
import type { Person } from '../tables/people'
import { partnerPrescs, type PartnerPresc } from '../tables/prescRecords'
import { shops } from '../tables/shops'
import { answer, forbid, gone, pageOf, refuse } from '../wiring/answer'
import { filled, listOf, oneOf, paging, record, text } from '../wiring/fields'
import { filePath } from '../wiring/files'

/**
 * Dates are compared as text, which is right only while createDate is written with the year first
 * and fixed widths. toSorted makes a new array, so the list it is given keeps its order.
 */
const newestFirst = (tasks: Task[]) => tasks.toSorted((one, other) => other.createDate.localeCompare(one.createDate))

/** How far a prescription is, wherever it is listed. */
const standingOf = ({ connectState, remoteAuthFlag, presc }: Task) => ({
  connectState,
  remoteAuthFlag,
  pharmacistAuthStatus: presc?.pharmacistAuthStatus ?? ('' as const),
})
/**
 * Kept apart from standingOf, because the patient's list and the histories spread that one and
 * show no remarks.
 */
const remarksOf = ({ presc }: Task) => presc?.pharmacistAuthRemarks ?? ''

/**
 * Takes the caller first, since the unread count depends on who is looking; what comes back is the
 * row function pageOf needs. A task may have no prescription yet, so what is read from presc falls
 * back to empty text.
 */
const rowOf = (caller: Person) => (task: Task) => {
  const {
    id: communicationId,
    communicationType,
    requestType,
    requestCloudUserId,
    prescId,
    patientName,
    patientSex,
    patientAge,
    patientPhone,
    presc,
    doctorId,
    createDate: requestDate,
  } = task
  return {
    ...standingOf(task),
    pharmacistAuthRemarks: remarksOf(task),
    communicationId,
    communicationType,
    requestType,
    requestCloudUserId,
    prescId,
    patientName,
    patientSex,
    patientAge,
    patientPhone,
    diagnosisName: presc?.diagnosisName ?? '',
    requestDate,
    doctorName: doctorOf(task).doctorName,
    doctorId,
    pharmacistName: reviewTold(task).pharmacistName,
    unReadCnt: unreadIn(task, caller),
  }
}
// With a shopId it lists the whole shop's tasks, without one only those the caller requested.
// Reviews of partners' prescriptions are left out either way; queryShopThirdPrescList shows them.
answer(api.queryRequestUserCommunicationInfoList, { keyword: text, shopId: text, ...paging }, ({ keyword, shopId, ...query }, caller) => {
  // Empty text passes this test and leads to the caller's own requests below.
  if (shopId && shopId !== caller.shopId) forbid('您无权查看该门店的记录')
  const found = allTasks().filter(
    task => (shopId ? task.shopId === shopId : task.requestCloudUserId === caller.id) && task.kind !== 'partnerPresc' && finds(keyword, task.patientName),
  )
  return pageOf(newestFirst(found), query, rowOf(caller))
})

/** Whoever asks gets their own, whatever number is asked for. */
answer(queryMvrxByPatientId, { keyword: text, ...paging }, ({ keyword, ...query }, { mobilePhone }) => {
  /** What a shop holds on paper and took back was no prescription of this app's. */
  const isKept = (task: Task) => !isForPharmacist(task) || isOpen(task.stage) || isDone(task.connectState)
  // The patient is known by the mobile phone, which must equal the one on the task. The keyword is
  // looked for in the drug names. Testing task.presc here is what the non-null assertion in the
  // row function below relies on.
  const found = allTasks().filter(task => task.patientPhone === mobilePhone && task.presc && isKept(task) && finds(keyword, ...task.presc.dtlList.map(({ drugName }) => drugName)))
  return pageOf(newestFirst(found), query, task => {
    // The task's createDate steps in only where prescDate is undefined; an empty prescDate would
    // stay empty.
    const { id, prescCode = '', prescDate: formatTime = task.createDate, diagnosisName, dtlList: lines } = task.presc!
    const dtlList = lines.map(line => ({ ...line, drugName: line.drugName ?? '' }))
    return {
      ...standingOf(task),
      id,
      patientName: task.patientName,
      prescCode,
      formatTime,
      diagnosisName,
      dtlList,
      prescFrom: prescFromOf(task),
      doctorName: doctorOf(task).doctorName,
      pharmacistName: reviewTold(task).pharmacistName,
    }
  })
})
answer(getMvrxDtlById, { id: text }, ({ id }, caller) => prescRecordOf(caller, taskOfPresc(caller, id)))
// The last of the files counts. With no files at(-1) is undefined, so the call ends in the
// refusal.
answer(api.getLastPdf, { id: text }, async ({ id }, caller) => (await filesOf(taskOfPresc(caller, id))).at(-1)?.url ?? refuse('处方文件不存在'))
// Starts a new request to a doctor from an earlier prescription and returns the new task's id. The
// former task is spread in whole, and the drugs and health details named after it take precedence.
// A clearFlag other than '0', even an empty one, counts as yes.
answer(api.addDoctorPrescByPrescId, { prescId: text, clearFlag: text }, ({ prescId, clearFlag }, caller) => {
  const former = taskOfPresc(caller, prescId)
  if (!mayAskAgain(caller, former)) refuse('该处方不能复诊')
  // What was prescribed, and not what the shop had wished for. An outpatient's drugs stand in the hospital's own prescription.
  const prescribed = former.presc!.dtlList.map(({ dimDrugId: drugId, drugNum, hisDrugCode = '' }) => ({ drugId, drugNum, hisDrugCode }))
  // An empty prescription leaves the former wish list as it was; otherwise the prescribed drugs
  // replace it entirely.
  const wantDrugList = prescribed.length ? wantedLines(prescribed) : former.wantDrugList
  // Nobody says anew what was told then.
  return requestDoctor(caller, { ...former, wantDrugList, formerHealth: taskHealth.read(former) }, clearFlag !== '0').id
})

/**
 * Builds the history handler for either side. isHers may return anything, as only its truthiness
 * counts, so a test can end in the prescription itself. side picks which of the two ratings goes
 * into appraiseDoctor, for pharmacists too.
 */
const historyOf =
  (side: 'DOCTOR' | 'PHARMACIST', isHers: (task: Task, id: string) => unknown) =>
  (query: Parameters<typeof pageOf>[1], { id }: Person) =>
    pageOf(newestFirst(allTasks().filter(task => isHers(task, id))), query, task => ({
      ...standingOf(task),
      id: task.prescId!,
      patientName: task.patientName,
      shopName: task.shopName,
      createDate: task.createDate,
      appraiseDoctor: task.ratings[side],
    }))
// Ending the test in task.presc leaves out the doctor's requests that have no prescription.
answer(
  api.queryPrescListByDoctor,
  paging,
  historyOf('DOCTOR', (task, id) => task.doctorId === id && task.presc),
)
// One review by this pharmacist is enough, so a task reviewed by several people stands in the
// history of each, and once only however often the same person reviewed it.
answer(
  api.queryPrescListByPharmacistr,
  paging,
  historyOf('PHARMACIST', ({ reviews }, id) => reviews.some(({ pharmacistId }) => pharmacistId === id)),
)

// --- from partners' systems -------------------------------------------------------------------------

const staffOf = (person: Person, shopId: string) => (person.shopId === shopId ? person : forbid('您无权查看该门店的记录'))
/**
 * A prescription can be handed in again after a review that closed without a result, so several
 * tasks may carry it. The last one in the order of allTasks is the one that counts.
 */
const reviewOf = ({ id }: PartnerPresc) => allTasks().findLast(({ presc }) => presc?.id === id)
/**
 * A prescription never handed in has no task and gets empty text in place of a state.
 */
const reviewed = (presc: PartnerPresc) => {
  const task = reviewOf(presc)
  return task ? { ...standingOf(task), pharmacistAuthRemarks: remarksOf(task) } : { connectState: '' as const, pharmacistAuthStatus: '' as const, pharmacistAuthRemarks: '' }
}
/**
 * A prescription of another shop gives the same answer as one that does not exist.
 */
const partnerPresc = (caller: Person, id: string) => partnerPrescs.find(presc => presc.id === id && presc.shopId === caller.shopId) ?? gone('处方不存在')

// staffOf is called for its refusal alone and has to come before the table is read.
answer(api.queryShopThirdPrescList, { patientName: text, shopId: text, ...paging }, ({ patientName, shopId, ...query }, caller) => {
  staffOf(caller, shopId)
  return pageOf(
    partnerPrescs.filter(presc => presc.shopId === shopId && finds(patientName, presc.patientName)),
    query,
    presc => {
      // patientName here is the row's own and hides the search word of the same name.
      const { id, patientName, patientSex, patientAge, patientPhone, doctorName, diagnosisName, prescDate: requestDate } = presc
      const task = reviewOf(presc)
      // Without a task this is undefined, and spreading it adds nothing: such a row has no
      // communicationId at all.
      const asked = task && { communicationId: task.id, requestCloudUserId: task.requestCloudUserId }
      return { ...{ id, patientName, patientSex, patientAge, patientPhone, doctorName, diagnosisName, requestDate }, ...reviewed(presc), ...asked }
    },
  )
})
answer(api.getShopThirdPrescById, { id: text }, async ({ id }, caller) => {
  const presc = partnerPresc(caller, id)
  // The assertion holds only while each partner's prescription names a shop that is in the table.
  const { shopName, address, telephone } = shops.find(({ id }) => id === presc.shopId)!
  const task = reviewOf(presc)
  // Later entries win. The state from the review task replaces any of the same name on the
  // prescription, and reviewTold comes after the fixed values so that it can replace those as
  // well.
  return {
    ...presc,
    ...reviewed(presc),
    taskId: task?.id ?? '',
    doctorId: '',
    patientId: '',
    shopUserId: '',
    prescFrom: 'THIRD_INTERFACE' as const,
    prescType: '0',
    shopName,
    address,
    telephone,
    createDate: presc.prescDate,
    formatPrescDate: presc.prescDate,
    ...(task && reviewTold(task)),
    dataList: task ? await filesOf(task) : [],
  }
})
answer(api.submitPrescPharmacistAuthApp, { prescId: text, clearFlag: text }, ({ prescId, clearFlag }, caller) => {
  const presc = partnerPresc(caller, prescId)
  const review = reviewOf(presc)
  // Refused once there is a review result, and while the task is still open. A task that closed
  // without a result does not stand in the way of a new one.
  if (review?.presc?.pharmacistAuthStatus || (review && isOpen(review.stage))) refuse('该处方已在审方中')
  const { patientName, patientPhone, patientIdcard, patientSex, patientAge, shopId } = presc
  // The record itself goes along as presc, and its id is what reviewOf later looks for.
  return requestReview(caller, 'partnerPresc', { patientId: '', patientName, patientPhone, patientIdcard, patientSex, patientAge, shopId, presc }, clearFlag !== '0').id
})

// --- the shop, and its patients' earlier visits -----------------------------------------------------

const PACKAGE = 500
answer(api.getShopCurrentBillingPackageDetail, { shopId: text }, ({ shopId }, caller) => {
  staffOf(caller, shopId)
  // Only finished tasks that have a prescription use up the package: with 12 of them, 488 of the
  // 500 remain.
  const used = allTasks().filter(task => task.shopId === shopId && isDone(task.connectState) && task.presc).length
  return {
    shopName: shops.find(({ id }) => id === shopId)!.shopName,
    remainAmount: '2680.00',
    shopPackageUseDetail: [
      { prescDrugType: '0', prescRecNum: PACKAGE, packagePrescUsedCnt: used, packagePrescRemainCnt: PACKAGE - used },
      { prescDrugType: '1', prescRecNum: 100, packagePrescUsedCnt: 0, packagePrescRemainCnt: 100 },
    ],
  }
})

answer(api.queryPatientCashHistoryList, { patientId: text }, ({ patientId }, caller) => visitsFor(caller, patientId))
answer(api.delPatientCashHistoryInfo, { id: text }, ({ id }, caller) => removeVisit(caller, id))
answer(
  api.addPatientCashHistoryInfo,
  { patientId: filled, chDate: filled, hospitalName: filled, diagnosisName: filled, dtlList: listOf(record({ chType: oneOf('CH'), fileUrl: filePath }), 3) },
  (visit, caller) => addVisit(caller, visit),
)
