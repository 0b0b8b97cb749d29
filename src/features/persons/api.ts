import { actsOn, post } from '@/common/api'
import * as base from '@/common/endpoints/base'
import type { PageQuery, PageResult } from '@/common/records'
import type { AtHome, Rewriting } from '@/common/agreed'
import type { PatientInfo, UserPatient } from './records'

const { postRecord, postChange, postRemoval } = actsOn('persons')

/** The user who keeps the persons. */
interface Keeper {
  cloudUserId: string
}

/** How many visiting persons a user keeps. */
export const queryUserPatientInfoCount = post<Keeper, number>(base.queryUserPatientInfoCount, 'enterpriseId')
export const queryUserPatientInfoList = post<PageQuery & Keeper & { keyword?: string }, PageResult<UserPatient>>(base.queryUserPatientInfoList, 'enterpriseId')
/** The persons whom a doctor treats; `cloudUserId` is the doctor's. */
export const queryUserPatientInfoListByDoc = post<PageQuery & Keeper, PageResult<UserPatient>>(base.queryUserPatientInfoListByDoc, 'enterpriseId')
export const getUserPatientInfo = post<{ id: string }, UserPatient>(base.getUserPatientInfo, 'userId')
/** Adds a person without an id and replaces the record of any other; answers the id. */
export const addOrEditUserPatient = postRecord<Omit<UserPatient, 'patientSaid'> & Rewriting, string>(base.addOrEditUserPatient, 'enterpriseId')
export const deleteUserPatient = postRemoval<{ id: string }>(base.deleteUserPatient, 'userId')

/** Why the user may not take a person with this identity number; nothing when that is fine. */
export const canUserPatientAdd = post<Keeper & { idCard: string }, string | null>(base.canUserPatientAdd, 'enterpriseId')
/** The person whom the server knows under an identity number. */
export const getUserPatientInfoByIdCard = post<{ idCard: string }, UserPatient | null>(base.getUserPatientInfoByIdCard, 'enterpriseId')
/** Reads the photo of an identity card, by its complete address; nothing when it can't be read. */
export const idCardOCR = post<{ str: string }, { Name: string; IdNum: string } | null>(base.idCardOCR, 'userId')

/** Makes a visiting person a patient of the doctor whose code was scanned. */
export const addDoctorPatientRel = post<{ addType: 'SCAN_ADD'; doctorId: string; ihospUserPatientId: string }, null>(base.addDoctorPatientRel, 'enterpriseId')

// The persons whom an account looks after: a doctor's or a shop's patients, or a user's relatives. The role tells which, unless the request does.

export const queryPatientListByUserRel = post<PageQuery & AtHome & { searchKey?: string }, PageResult<PatientInfo>>(base.queryPatientListByUserRel)
export const getPatientInfo = post<{ id: string }, PatientInfo | null>(base.getPatientInfo)

export type NewPatient = Pick<PatientInfo, 'userName' | 'mobilePhone' | 'idCard'>
/** Saves somebody and answers the id; with `cloudUserId` the user's own record. */
export const editPatientInfo = postChange<Partial<NewPatient> & AtHome & { cloudUserId?: string; headImgUrl?: string }, string>(base.editPatientInfo)
export const AddUserPatientRel = postChange<AtHome & { patientId: string; userId: string }, null>(base.AddUserPatientRel)
export const delPatientListByUserRel = postRemoval<AtHome & { patientId: string; userId: string }>(base.delPatientListByUserRel)
