import { post } from '@/common/api'
import * as base from '@/common/endpoints/base'
import type { Flag, PageQuery, PageResult } from '@/common/records'
import type { UserInfo } from '@/store/records'
import type { AppBanner, AssistantInfo, ConsultDoctor, DoctorService, DoctorTag, DoctorWorkPlan, ExpertTeam, ExpertTeamMember, TeamDoctor } from './records'

/** A doctor by the user id, which goes by either name. */
export const getIhospDoctorByDocId = post<{ doctorId?: string; doctorUserId?: string }, ConsultDoctor>(base.getIhospDoctorByDocId, 'enterpriseId')

/** A doctor as a patient sees them: with the patient's following. */
export const getIhospDoctorById = post<{ ihospDoctorId: string; doctorUserId: string; patientUserId: string }, ConsultDoctor>(base.getIhospDoctorById)

/** A doctor or pharmacist, with the ways to reach a pharmacist in WeChat. */
export interface DoctorInfo extends UserInfo {
  doctorName?: string
  weChat?: string
  weChatQrcodeUrl?: string
}
export const getDoctorInfo = post<{ id: string }, DoctorInfo>(base.getDoctorInfo, 'fullUrlRequest')

/** Whom a patient's list shows: the doctors that the patient consulted, follows, or all. */
export const queryFlags = { own: '1', followed: '2', all: '3' } as const
type QueryFlag = (typeof queryFlags)[keyof typeof queryFlags]

export const getPatientDoctorListByParam = post<PageQuery & { patientUserId: string; queryFlag: QueryFlag; keyword?: string }, PageResult<ConsultDoctor>>(
  base.getPatientDoctorListByParam,
  'enterpriseId',
)

/** The doctors whom an assistant serves; `id` is the one of the assistant's record, and page size 0 asks for all. */
export const getIhospDoctorListByAssId = post<PageQuery & { id: string }, PageResult<ConsultDoctor>>(base.getIhospDoctorListByAssId)

export type Follower = Pick<UserInfo, 'id' | 'userName' | 'headImgUrl'>
/** Who follows a doctor. */
export const getMyPatientUserInterest = post<PageQuery & { doctorUserId: string; keyword: string }, PageResult<Follower>>(base.getMyPatientUserInterest, 'enterpriseId')

// --- finding doctors --------------------------------------------------------------------------------

export interface DoctorFilter {
  /** A department that patients look for. */
  baseDeptId?: string
  hospitalGrade?: string
  professionalTitle?: string
  /** Of a doctor, a department or a hospital. */
  keyword?: string
  recommendFlag?: Flag
}
export const queryIhospDoctorListByParam = post<PageQuery & DoctorFilter, PageResult<ConsultDoctor>>(base.queryIhospDoctorListByParam, 'enterpriseId')
export const queryDoctorTagList = post<PageQuery, PageResult<DoctorTag>>(base.queryDoctorTagList)
export const queryBannerListByAppAndRoleAndType = post<{ bannerType: 'search_doctor_banner' | 'app_drug_search'; roleId: string }, AppBanner[]>(
  base.queryBannerListByAppAndRoleAndType,
)

interface DoctorVisit {
  cloudUserId: string
  doctorId: string
  dataFrom?: string
}
export const saveDoctorUserAccessLog = post<DoctorVisit, null>(base.saveDoctorUserAccessLog)
/** The address of a doctor's page on the partner platform. */
export const queryDoctorDetailPageUrl = post<DoctorVisit & { regWayCode: 'ZTQ_APP' }, string>(base.queryDoctorDetailPageUrl)

// --- one doctor -------------------------------------------------------------------------------------

export const queryDoctorWorkPlanList = post<{ doctorId: string }, DoctorWorkPlan[]>(base.queryDoctorWorkPlanList, 'enterpriseId')

/** Follows a doctor with "1", and no longer with "0". */
export const userInterestEdit = post<{ cloudUserId: string; userName?: string; toUserId: string; interestFlag: Flag }, null>(base.userInterestEdit, 'enterpriseId')

// --- expert teams -----------------------------------------------------------------------------------

export const queryIhospTeamPageList = post<PageQuery, PageResult<ExpertTeam>>(base.queryIhospTeamPageList, 'enterpriseId')
export const getIhospTeamById = post<{ id: string }, ExpertTeam>(base.getIhospTeamById, 'userId')
export const queryAppIhospTeamDoctorList = post<{ id: string }, ExpertTeamMember[]>(base.queryAppIhospTeamDoctorList, 'userId')

/** A doctor's expert team, by the first letter of the names. */
export const queryExpertTeamDoctorByDoctorList = post<{ userId: string }, Record<string, TeamDoctor[]> | null>(
  base.queryExpertTeamDoctorByDoctorList,
  'fullUrlRequest',
  'enterpriseId',
)
export const queryIhospAssistantByDoctor = post<{ doctorUserId: string }, AssistantInfo[] | null>(base.queryIhospAssistantByDoctor, 'fullUrlRequest')

// --- services ---------------------------------------------------------------------------------------

/** What a doctor offers, all of it or one kind. */
export const getDoctorServiceList = post<{ doctorId: string; serviceType?: string }, DoctorService[] | null>(base.getDoctorServiceList, 'enterpriseId')
/** The kinds of service that a doctor offers. */
export const getDoctorServiceTypeList = post<{ doctorId: string }, Pick<DoctorService, 'serviceType' | 'serviceTypeName'>[] | null>(
  base.getDoctorServiceTypeList,
  'fullUrlRequest',
  'enterpriseId',
)
/** One service, with what its price is for this user. */
export const getDoctorServiceById = post<{ id: string }, DoctorService>(base.getDoctorServiceById, 'userId')

/** The quick service before a diagnosis, by the doctor's id in the internet hospital. */
export const getDoctorRelQuickPreDiagnosisSvc = post<{ id: string }, DoctorService>(base.getDoctorRelQuickPreDiagnosisSvc)
/** Whether the user has used up the price of a first order. */
export const queryUseFirstPreferentialStatus = post<{ enterpriseId: number; doctorSvcId: string; userId: string }, boolean>(base.queryUseFirstPreferentialStatus)

/** All services of a doctor, for the doctor or an assistant: the stopped ones too. */
export const queryDoctorSvcList = post<PageQuery & { doctorId: string }, PageResult<DoctorService>>(base.queryDoctorSvcList, 'enterpriseId')
export const updateIhospDoctorSvcShowFlag = post<{ id: string; showFlag: Flag }, null>(base.updateIhospDoctorSvcShowFlag)
