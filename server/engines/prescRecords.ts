import { PDFDocument } from '@cantoo/pdf-lib'
import { readFileSync } from 'node:fs'
import type { ConsultPatient } from '@/features/counter/records'
import type { PastVisit } from '@/features/prescRecords/records'
import type { PrescRecord, RemotePresc } from '@/features/prescription/records'
import { USUAL_PLACES } from '@/platform/seal/records'
import { drawSeal } from '@/platform/seal/stamp'
import { newId } from '../tables/ids'
import { partnerPrescs, pastVisits } from '../tables/prescRecords'
import { personOf, signatureOf, type Person } from '../tables/people'
import { counterPatients } from '../tables/persons'
import { shops } from '../tables/shops'
import { forbid, gone, refuse } from '../wiring/answer'
import { keepFile } from '../wiring/files'
import { answeredWhile } from '../wiring/once'
import * as partnerWritten from './partnerWritten'
import { prescriptionPdf } from './prescriptionPdf'
import * as taskLog from './tasks/lines'
import { allTasks, isForPharmacist, isForThem, isPartOf, prescFromOf, recordOf, type Task } from './tasks/steps'

// What is left of remote consultations and reviews: prescriptions, their documents, and earlier visits.

export const doctorOf = ({ doctorId, prescId, kind, stage }: Task) => {
  const ofPartner = partnerPrescs.find(({ id }) => id === prescId)
  if (ofPartner) return { doctorName: ofPartner.doctorName, hospitalName: ofPartner.hospitalName, deptName: ofPartner.deptName }
  if (kind === 'partnerWritten' && stage !== 'waiting') return partnerWritten.partnerDoctor
  const { hospitalName = '', hospitalDeptName = '' } = personOf(doctorId) ?? {}
  return { doctorName: signatureOf(doctorId), hospitalName, deptName: hospitalDeptName }
}

/** A doctor of the partner hospital, or of a partner's system, wrote it. */
export const isPartners = ({ kind }: Task) => kind === 'partnerWritten' || kind === 'partnerPresc'

/** Its people, and whoever has ever reviewed it. */
const concerns = (person: Person, task: Task) => isPartOf(person, task) || task.reviews.some(({ pharmacistId }) => pharmacistId === person.id)

/** Who gave the verdict that stands, and when; nothing while nobody has. */
export function reviewTold(task: Task) {
  const { pharmacistId, at } = (task.presc?.pharmacistAuthStatus && task.reviews.at(-1)) || {}
  return { pharmacistName: pharmacistId && signatureOf(pharmacistId), formatPharmacistDate: at }
}

/** The task of a prescription, named by its id or its number, for those whom it concerns. */
export const taskOfPresc = (caller: Person, presc: string) =>
  allTasks().findLast(task => [task.prescId, task.presc?.prescCode].includes(presc) && concerns(caller, task)) ?? gone('处方不存在')
/** A consultation, for the same. */
export const taskConcerning = (caller: Person, id: string) => allTasks().find(task => task.id === id && concerns(caller, task)) ?? forbid('您无权查看该问诊')

/** How much of a written consultation somebody who writes there has yet to read. */
export const unreadIn = (task: Task, { id }: Person) => (task.kind === 'partnerWritten' ? partnerWritten : taskLog).unreadFor(id, task)
/** A task as somebody reads it. */
export const taskAsRead = (caller: Person, task: Task) => ({ ...recordOf(task), unReadCnt: unreadIn(task, caller) })

type DrawnPresc = Pick<RemotePresc, 'prescCode' | 'prescDate' | 'diagnosisName' | 'dtlList' | 'totalPrice' | 'patientAllergy' | 'medicalHistory'>

/** The document of a prescription before anybody has sealed it. */
export function drawn(task: Task, presc: DrawnPresc = task.presc!) {
  const { prescCode = task.id, prescDate = task.createDate, diagnosisName, dtlList, totalPrice, patientAllergy, medicalHistory } = presc
  return prescriptionPdf({
    ...task,
    ...doctorOf(task),
    isPartners: isPartners(task),
    isHeld: task.kind === 'partnerPresc',
    patientAllergy,
    medicalHistory,
    prescCode,
    prescDate,
    diagnosisName,
    drugs: dtlList,
    totalPrice,
  })
}

/** The documents of a prescription from before this server's time, with the seals of those who signed it then. */
async function formerFiles(task: Task): Promise<Task['files']> {
  const signers = [
    ['DOCTOR_SUBMIT_PRESC', task.doctorId, USUAL_PLACES.doctor],
    ['PHARMACIST_SUBMIT_PRESC', task.reviews.findLast(({ passed }) => passed)?.pharmacistId, USUAL_PLACES.pharmacist],
  ] as const
  let document = await drawn(task)
  const files: Task['files'] = []
  for (const [fileType, id, place] of signers) {
    const seal = personOf(id)?.sealImgUrl
    if (!seal) continue
    const pdf = await PDFDocument.load(document)
    await drawSeal(pdf, readFileSync(`public${seal}`), place)
    document = await pdf.save()
    files.push({ fileType, url: keepFile(document, 'application/pdf').realAccessUrl })
  }
  return files
}

/** Its documents, the newest last: what was sealed comes after what the shop photographed. */
export async function filesOf(task: Task) {
  const photos = task.presc?.dataList ?? []
  // A partner's has none until a pharmacist has passed it.
  if (!task.files.length && !photos.length && !isForPharmacist(task) && task.presc?.dtlList.length) task.files = await formerFiles(task)
  return [...photos.map(({ url }) => ({ url, fileType: 'SHOP_SUBMIT_PRESC_PHOTO' })), ...task.files]
}

const isValid = ({ stage }: Task) => ['passed', 'finished'].includes(stage)
/** A valid prescription leads back to its doctor, as long as that is there. */
export const mayAskAgain = (caller: Person, task: Task) =>
  isValid(task) && !!task.doctorId && task.doctorId !== caller.id && !personOf(task.doctorId)?.isClosed && isForThem(caller, task)

export async function prescRecordOf(caller: Person, task: Task): Promise<PrescRecord> {
  const { shopName, address, telephone } = shops.find(({ id }) => id === task.shopId)!
  const { createDate, patientSaid, connectState } = task
  const presc = task.presc!
  return {
    patientSaid,
    ...presc,
    ...doctorOf(task),
    createDate,
    connectState,
    prescFrom: prescFromOf(task),
    prescType: '0',
    shopName,
    address,
    telephone,
    ...reviewTold(task),
    formatPrescDate: presc.prescDate,
    returnVisitFlag: mayAskAgain(caller, task) ? '1' : '0',
    dataList: await filesOf(task),
  }
}

// Earlier visits, for whoever stands at a counter: one of them goes with a request, and is read by its doctor.

/** Whoever works in a shop may look for anybody who stands in it; others see the persons under their own number. */
export const mayLookFor = ({ shopId, mobilePhone }: Person, patient?: { mobilePhone?: string }) => !!shopId || patient?.mobilePhone === mobilePhone

function patientFor(caller: Person, id: string): Partial<ConsultPatient> {
  const patient = counterPatients.find(patient => patient.id === id)
  return mayLookFor(caller, patient) ? { ...patient, id } : forbid('您无权查看就诊记录')
}

/** What the platform itself knows of somebody: the consultations that ended with a valid prescription, in whichever shop. An identity number alone tells nobody else of them. */
function consultationsOf(caller: Person, { id, idCard }: Partial<ConsultPatient>): PastVisit[] {
  const isAbout = (task: Task) => task.patientId === id || (idCard && task.patientIdcard === idCard)
  const own = allTasks().filter(task => isValid(task) && !isForPharmacist(task) && isAbout(task) && (caller.shopId || concerns(caller, task)))
  return own.flatMap(task => {
    const { prescDate = task.createDate, diagnosisName } = task.presc ?? {}
    return diagnosisName ? [{ id: task.id, dataSource: 'MVRX', chDate: prescDate, hospitalName: doctorOf(task).hospitalName, diagnosisName }] : []
  })
}

export function visitsFor(caller: Person, patientId: string): PastVisit[] {
  const patient = patientFor(caller, patientId)
  const uploaded = pastVisits.filter(visit => visit.patientId === patientId).map(({ owner: _, patientId: _patient, ...visit }) => visit)
  return [...uploaded, ...consultationsOf(caller, patient)].toSorted((one, other) => (other.chDate ?? '').localeCompare(one.chDate ?? ''))
}

/** The one that goes with a request, as its doctor reads it. */
export function visitFor(caller: Person, patientId: string, id: string) {
  const visit = id ? visitsFor(caller, patientId).find(visit => visit.id === id) : undefined
  return visit && { ...visit, chDtlList: visit.dtlList ?? [] }
}

/** What the staff of a shop upload is their colleagues', too. */
const ownerOf = ({ id, shopId }: Person) => shopId || id

export function addVisit(caller: Person, { patientId, ...visit }: Omit<PastVisit, 'id' | 'dataSource'> & { patientId: string }) {
  patientFor(caller, patientId)
  const added = { id: `ch${newId()}`, dataSource: 'OUT', owner: ownerOf(caller), patientId, ...visit } as const
  pastVisits.unshift(added)
  answeredWhile(() => pastVisits.includes(added))
}

export function removeVisit(caller: Person, id: string) {
  const visit = pastVisits.find(visit => visit.id === id) ?? gone('就诊记录不存在')
  if (visit.owner !== ownerOf(caller)) refuse('该记录由他人上传，不能删除')
  pastVisits.splice(pastVisits.indexOf(visit), 1)
}
