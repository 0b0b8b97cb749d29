import type { Reviewing } from '@/common/agreed'
import { actsOn, post } from '@/common/api'
import * as mvrx from '@/common/endpoints/mvrx'
import type { HealthRead } from '@/common/health'
import type { OnlineDoctor, RemoteConsultTask } from '@/features/counter/records'
import type { PrescFile, PrescFrom, RemotePresc, StoredPresc } from '@/features/prescription/records'

const { postOnce } = actsOn('desk')

type ById = { id: string }

/** The day's figures. */
export interface DeskStatic {
  prescCnt: number
  passCnt: number
}

export const getDoctorStatic = post<ById, DeskStatic>(mvrx.getDoctorStatic)
export const getPharmacistStatic = post<ById, DeskStatic>(mvrx.getPharmacistStatic)

// The doctor's consultation.
export const beginInterrogationByTask = post<ById, { videoRoomId: number }>(mvrx.beginInterrogationByTask)
export const startRecordVideo = post<ById, boolean>(mvrx.startRecordVideo)
/** Relays the draft, a push message as JSON text, to the shop. */
export const sendMessage = post<{ message: string; toUserId: string }, null>(mvrx.sendMessage)
export const doctorCancelInterrogation = post<ById, null>(mvrx.doctorCancelInterrogation)
export const createPdfByPresc = post<RemotePresc, { base64: string; prescCode: string; prescDate: string }>(mvrx.createPdfByPresc)
export const doctorSubmitPresc = post<RemotePresc & HealthRead, null>(mvrx.doctorSubmitPresc)

// The same without a video room.
export const doRichtextDiagnose = post<ById & { userId: string }, null>(mvrx.doRichtextDiagnose)
export const submitDiagnosePresc = post<RemotePresc & HealthRead, null>(mvrx.submitDiagnosePresc)
export const finalDiagnose = post<ById & { userId: string }, null>(mvrx.finalDiagnose)

// The registration clerk.
export const queryHospitalDoctorList = post<{ shopId: string; doctorType: 'DOCTOR'; doctorRequestType: 'DOCTOR_OPD' }, OnlineDoctor[] | null>(mvrx.queryHospitalDoctorList)
export const doctorSubmitRegister = postOnce<{ doctorId: string; taskId: string }, boolean>(mvrx.doctorSubmitRegister)

// The pharmacist's review.
interface Reviewed extends Reviewing {
  taskId: string
  prescId: string
}
/** The text "1" for a pass, the number 0 for a rejection. */
export type ReviewBody = Reviewed & (({ pharmacistAuthStatus: '1'; dataList: PrescFile[] } & HealthRead) | { pharmacistAuthStatus: 0; pharmacistAuthRemarks: string })

/** Takes a task for the pharmacist; answers where its prescription comes from. */
export const getPharmacistTaskIdForId = post<{ id: string }, { prescFrom: PrescFrom }>(mvrx.getPharmacistTaskIdForId, 'userId')
export const getPhCommunicationById = post<ById, RemoteConsultTask>(mvrx.getPhCommunicationById)
/** Without its verdict. */
export const getPrescInfo = post<ById, Omit<StoredPresc, 'pharmacistAuthStatus' | 'pharmacistAuthRemarks'>>(mvrx.getPrescInfo)
/** The prescription's PDF as base64 text. */
export const getFileSubmitFromDoctor = post<ById, string>(mvrx.getFileSubmitFromDoctor)
/** The same for one that a shop photographed. */
export const getFileSubmitFromShop = post<ById, string>(mvrx.getFileSubmitFromShop)
export const pharmacistCancelInterrogation = post<ById, null>(mvrx.pharmacistCancelInterrogation)
export const pharmacistSubmitForDoctorReduce = post<ReviewBody, null>(mvrx.pharmacistSubmitForDoctorReduce)
/** The same for a prescription from a written consultation. */
export const submitAuditPresc = post<ReviewBody, null>(mvrx.submitAuditPresc)
