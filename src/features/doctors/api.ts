import { post } from '@/common/api'
import * as base from '@/common/endpoints/base'
import type { PageQuery, PageResult } from '@/common/records'
import type { ConsultDoctor } from './records'

/** A doctor by the user id, which goes by either name. */
export const getIhospDoctorByDocId = post<{ doctorId?: string; doctorUserId?: string; enterpriseId: string }, ConsultDoctor>(base.getIhospDoctorByDocId)

/** A doctor as a patient sees them: with the patient's following. */
export const getIhospDoctorById = post<{ ihospDoctorId: string; doctorUserId: string; patientUserId: string }, ConsultDoctor>(base.getIhospDoctorById)

/** Whom a patient's list shows: the doctors that the patient consulted, follows, or all. */
export const queryFlags = { own: '1', followed: '2', all: '3' } as const
type QueryFlag = (typeof queryFlags)[keyof typeof queryFlags]

export const getPatientDoctorListByParam = post<
  PageQuery & { enterpriseId: string; patientUserId: string; queryFlag: QueryFlag; keyword?: string },
  PageResult<ConsultDoctor>
>(base.getPatientDoctorListByParam)

/** The doctors whom an assistant serves; `id` is the one of the assistant's record, and page size 0 asks for all. */
export const getIhospDoctorListByAssId = post<PageQuery & { id: string }, PageResult<ConsultDoctor>>(base.getIhospDoctorListByAssId)
