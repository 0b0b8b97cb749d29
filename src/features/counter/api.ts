import type { Renaming, Retelling } from '@/common/agreed'
import { actsOn, post } from '@/common/api'
import * as base from '@/common/endpoints/base'
import * as mvrx from '@/common/endpoints/mvrx'
import type { Flag, PageQuery, PageResult } from '@/common/records'
import { isClosed, type StoredPresc, type WantedDrugLine } from '@/features/prescription/records'
import { UserError } from '@/platform/userError'
import type { RoomSign } from '@/store/records'
import type { ConsultPatient, OnlineDoctor, RegistrationClerk, RemoteConsultTask, ShopDisease, ShopPrescCapability } from './records'

const { postOnce } = actsOn('counter')

type ById = { id: string }

/** What every request for a consultation tells. Empty values are left out on the way. */
export interface NewTask extends Retelling {
  /** "1": an older request of this user may be closed. */
  clearFlag: Flag
  doctorId: string
  diseasesId?: string
  patientId: string
  patientName: string
  patientPhone: string
  patientSaid: string
  patientUserId: string
  prescType?: string
  shopId: string
  shopUserId: string
  terminalType: 'APP'
  terminalId?: string
  version: string
  equipmentModel?: string
  wantDrugList: Pick<WantedDrugLine, 'drugId' | 'drugNum' | 'packageUnit' | 'hisDrugCode' | 'ybgjGoodsCode'>[]
  diagnosisName: string
  familyHistory?: string
  medicalHistory?: string
  patientAllergy?: string
  patientCashHistoryId?: string
  liverStatus?: string
  kidneyStatus?: string
  historyPrescUrl?: string
  patientCertificateType: string
  patientIdcard?: string
}

/** Codes with which a request is refused because this user already has one: waiting, or talking. */
export const ALREADY_WAITING = '2001'
export const ALREADY_TALKING = '2010'

/** Why a request about a task is refused that the server doesn't know any more. */
export const UNKNOWN_TASK = '任务不存在'
/** Why a pharmacist can do nothing more for a prescription: a colleague has it. */
export const TAKEN_OVER = '该处方已由其他药师审核'
/** Stands in the reason of whoever can't take a patient whom others may take. */
export const CHOOSE_ANOTHER = '请选择其他'
/** Why no prescription is taken yet: the other side of a written consultation has said something more. */
export const UNREAD_LINES = '对方发来了新消息，请先查看再提交处方'
/** Why a task has no place in the queue any more: the doctor has just accepted. */
export const NOT_QUEUED = '该医生队列中不存在该任务'

export const txAddDoctorPrescApp = postOnce<NewTask, string>(mvrx.txAddDoctorPrescApp, '$$request')
/** The same for a video conference. */
export const addDoctorMeetingPrescApp = postOnce<NewTask, string>(mvrx.addDoctorMeetingPrescApp, '$$request')
/** The same for an outpatient visit: `doctorId` is a registration clerk. */
export const txAddDoctorRegisterApp = postOnce<NewTask, string>(mvrx.txAddDoctorRegisterApp, '$$request')
/** A prescription on paper that a pharmacist shall review. */
export interface ReviewRequest extends Omit<NewTask, 'doctorId' | 'diseasesId' | 'patientSaid' | 'wantDrugList' | 'diagnosisName' | 'patientCertificateType' | 'terminalId'> {
  pharmacistId: string
  /** The path of its photo. */
  prescPhotoSrc: string
}
export const txAddPharmacistPrescApp = postOnce<ReviewRequest, string>(mvrx.txAddPharmacistPrescApp)
/** The same for a video conference. */
export const meetingAddPharmacistPrescApp = postOnce<ReviewRequest, string>(mvrx.meetingAddPharmacistPrescApp)
export const getWaitingInfo = post<{ id: string; userId: string }, { waitCnt: number }>(mvrx.getWaitingInfo)
export const getCommunicationById = post<ById, RemoteConsultTask>(mvrx.getCommunicationById)
/** The task as it is now. Some servers answer with nothing where they don't know it any more. */
export async function taskOf(id: string) {
  const task = await getCommunicationById({ id })
  if (!task) throw new UserError(UNKNOWN_TASK)
  return task
}
/** Takes a step that ends a task. Where its answer gets lost, the task tells whether it was taken. */
export async function endTask(id: string, step: Promise<unknown>, isTaken = isClosed) {
  try {
    await step
  } catch (error) {
    const now = await taskOf(id).catch(() => undefined)
    if (!now || !isTaken(now.connectState)) throw error
  }
}
export const shopCancelInterrogation = post<{ id: string; userId: string }, null>(mvrx.shopCancelInterrogation)
export const shopCancelInterrogationConnected = post<{ id: string; userId: string }, null>(mvrx.shopCancelInterrogationConnected)
export const changeCommunicationDoctor = postOnce<{ taskId: string; dealId: string }, string>(mvrx.changeCommunicationDoctor)
export const shopCallVideoLog = post<{ id: string; callJson: string; resultJson: string }, null>(mvrx.shopCallVideoLog)

export const getPrescRep = post<ById, Pick<StoredPresc, 'pharmacistAuthStatus' | 'pharmacistAuthRemarks'>>(mvrx.getPrescRep)
export const editeDoctorAppraise = post<{ appraise: 0 | 3 | 5; doctorType: 'DOCTOR' | 'PHARMACIST'; taskId: string }, null>(mvrx.editeDoctorAppraise)

export const getTxSig = post<ById, RoomSign>(mvrx.getTxSig)
export const queryShopDiseasesList = post<object, ShopDisease[]>(mvrx.queryShopDiseasesList)
export const queryDocListForOnlinePresc = post<{ diseasesId?: string; shopId: string; isOnline?: Flag }, OnlineDoctor[] | null>(mvrx.queryDocListForOnlinePresc)
/** The pharmacists of a kind. */
export const queryPharmacistByShop = post<{ ltyType: string; id: string }, OnlineDoctor[] | null>(mvrx.queryPharmacistByShop)
export const queryHospitalRegDoctorList = post<{ shopId: string }, RegistrationClerk[] | null>(mvrx.queryHospitalRegDoctorList)
export const getDoctorInfo = post<{ id: string; userId: string }, OnlineDoctor>(mvrx.getDoctorInfo)
export const getShopCanPrescInfo = post<{ id: string; userId?: string }, ShopPrescCapability>(mvrx.getShopCanPrescInfo)

// Patients at the counter.
export const queryPatientInfoExactList = post<PageQuery & { keyword: string; ignoreNoCardFlag: Flag }, PageResult<ConsultPatient>>(base.queryPatientInfoExactList)
export const createPatientInfo = postOnce<Renaming & { patientCertificateType?: string; patientIdcard: string; patientName: string; patientPhone: string }, null>(
  mvrx.createPatientInfo,
)

// The shop.
export const getLeaderDefaultShop = post<{ phone: string }, string>(mvrx.getLeaderDefaultShop, 'userId')
/** The text of a shop's QR code. */
export const createQRCode = post<ById, string>(mvrx.createQRCode)
/** What a shop tells of itself, and whether its customers may choose drugs. */
export const getMvrxShop = post<ById, { clientDrugFlag: Flag; shopName?: string; workTime?: string; telephone?: string; address?: string }>(mvrx.getMvrxShop, 'userId')

// Wanted drugs and the diagnoses that fit them.
export interface Diagnose {
  icdcode: string
  diseaseName: string
}
export const baseQueryDivuduDiagnoseList = post<{ birthday?: string; sex?: string; genericName: string; liver: 0 | 1 }, Diagnose[] | null>(base.baseQueryDivuduDiagnoseList)
/** Refuses with this code when a drug may not be prescribed by the partner hospital. */
export const FORBIDDEN_DRUGS = '3001'
export const queryForbidAndProofDrug = post<{ drugList: WantedDrugLine[]; shopId: string }, { proofPrescFlag?: Flag; forbidPrescFlag?: Flag }>(
  mvrx.queryForbidAndProofDrug,
  '$$request',
)
/** What the partner hospital answers a request in writing: "1" has to wait for its review. */
export const applyInquiry = postOnce<
  Omit<NewTask, 'doctorId' | 'clearFlag' | 'wantDrugList'> & { wantDrugList: WantedDrugLine[] },
  { auditFlag: Flag; mvrxCommunicationId: string } | null
>(mvrx.applyInquiry, '$$request')
