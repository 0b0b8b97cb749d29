import { actsOn, post } from '@/common/api'
import * as base from '@/common/endpoints/base'
import type { HealthRead } from '@/common/health'
import type { Flag, PageQuery, PageResult } from '@/common/records'
import type { Rewriting } from '@/common/agreed'
import type { AdviceDrugLine, AdviceName, AdvicePlan, ConsultDrugAdvice, DoctorDrug, DoctorPatient } from './records'

const { postOnce, postRecord, postChange, postRemoval } = actsOn('advice')

// What doctors advised and ordered in a consultation; `id` is the order's.

export const queryOrderSvcDiagDrugByOrderId = post<PageQuery & { id: string }, PageResult<ConsultDrugAdvice>>(base.queryOrderSvcDiagDrugByOrderId)
/** All that a doctor advised in consultations. */
export const queryPatientSvcDiagDrugByDoctorId = post<PageQuery & { doctorId: string }, PageResult<ConsultDrugAdvice>>(base.queryPatientSvcDiagDrugByDoctorId, 'enterpriseId')

// One advice by its own id.

export const getOrderSvcDiagDrugById = post<{ id: string }, ConsultDrugAdvice>(base.getOrderSvcDiagDrugById)
// Drug advice: for whom, which drugs, and what a doctor writes in a consultation.

export const queryDiagDrugUserPatientList = post<PageQuery & { keyword: string; docUserId: string }, PageResult<DoctorPatient>>(base.queryDiagDrugUserPatientList, 'enterpriseId')

type DrugQuery = PageQuery & { doctorId: string; /** A name, or its initials in pinyin. */ drugName: string }
/** The drugs that a doctor often advises, and all that the doctor may advise. */
export const queryDoctorCommonlyDrugList = post<DrugQuery, PageResult<DoctorDrug>>(base.queryDoctorCommonlyDrugList, 'enterpriseId')
export const queryDoctorDrugList = post<DrugQuery, PageResult<DoctorDrug>>(base.queryDoctorDrugList, 'enterpriseId')

// --- what the doctor does ---------------------------------------------------------------------------

/** A drug as it is sent: the server knows the rest. */
export type SentDrugLine = Pick<AdviceDrugLine, 'drugId' | 'drugNum'> & Partial<AdviceDrugLine>

export interface NewAdvice {
  diagnosisName: string
  doctorId: string
  ihospOrderSvcDiagDrugId?: string
  ihospUserPatientId?: string
  normalSvcDiagDrugId?: string
  svcFee?: number
  /** With two decimals; empty when it is 0. */
  amountSum?: string
  dtList: SentDrugLine[]
}
export const saveDiagDrugOrder = postOnce<NewAdvice & HealthRead, null>(base.saveDiagDrugOrder, 'enterpriseId')
/** Confirms a patient's request for drugs, as the doctor changed it. */
export const modifyAndConfirmBuyDrugService = postOnce<Pick<NewAdvice, 'diagnosisName' | 'doctorId' | 'svcFee' | 'dtList'> & { id: string } & HealthRead, null>(
  base.modifyAndConfirmBuyDrugService,
  'enterpriseId',
)

// --- a doctor's often-used advices ------------------------------------------------------------------

export const queryNormalSvcDiagDrugNameList = post<{ doctorId: string } & Partial<PageQuery>, AdviceName[]>(base.queryNormalSvcDiagDrugNameList, 'enterpriseId')
export const queryNormalSvcDiagDrugList = post<PageQuery & { doctorId: string; diagDrugNameId?: string; showFlag?: 1; keyword?: string }, PageResult<AdvicePlan>>(
  base.queryNormalSvcDiagDrugList,
  'enterpriseId',
)
export const getNormalSvcDiagDrugById = post<{ id: string }, AdvicePlan>(base.getNormalSvcDiagDrugById, 'userId')

/** Answers the id of the new name. */
export const saveNormalSvcDiagDrugName = postOnce<{ doctorId: string; showName: string }, string>(base.saveNormalSvcDiagDrugName, 'enterpriseId')
/** Its advices go with it. */
export const deleteNormalSvcDiagDrugName = postRemoval<{ id: string }>(base.deleteNormalSvcDiagDrugName, 'userId')

export type TemplateHead = Pick<AdvicePlan, 'diagDrugNameId' | 'diagnosisName' | 'svcFee'> & { doctorId: string; hasSvcFeeFlag: 0 | 1 }
/** The id of the advice that the doctor already keeps for this diagnosis under this name; nothing when there is none. */
export const judgeNormalSvcDiagDrugByName = post<TemplateHead, string | null>(base.judgeNormalSvcDiagDrugByName, 'enterpriseId')
/** Adds an advice without an id, and changes any other. That of `oldId` goes. */
export const saveNormalSvcDiagDrug = postRecord<TemplateHead & Rewriting & { id?: string; oldId?: string; dtList: SentDrugLine[] }, null>(
  base.saveNormalSvcDiagDrug,
  'enterpriseId',
)
export const deleteNormalSvcDiagDrug = postRemoval<{ id: string }>(base.deleteNormalSvcDiagDrug, 'userId')
export const updateNormalSvcDiagDrugShowFlag = postChange<{ id: string; showFlag: 0 | 1 }, null>(base.updateNormalSvcDiagDrugShowFlag)
export const updateNormalOrderAuditFlag = postChange<{ id: string; orderAuditFlag: Flag }, null>(base.updateNormalOrderAuditFlag, 'userId')
