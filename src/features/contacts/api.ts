import { actsOn, post } from '@/common/api'
import * as base from '@/common/endpoints/base'
import type { PageQuery, PageResult } from '@/common/records'
import type { Rechoosing, Rewriting } from '@/common/agreed'
import type { BoundPatient, CustomerBond, CustomerRecord, NewPatient, PatientGroup, PatientRecord, PeopleByInitial } from './records'

const { postRecord, postChange, postRemoval } = actsOn('contacts')

/** `id` is a doctor's or pharmacist's user id. */
type Owner = { id: string }

export const getDoctorNewUserNum = post<Owner, number>(base.getDoctorNewUserNum, 'enterpriseId')
export const queryDoctorNewUserList = post<PageQuery & Owner, PageResult<NewPatient>>(base.queryDoctorNewUserList, 'enterpriseId')

/** Ends a patient's membership in a group, by its own id. */
export const deleteDoctorGrpUserMap = postRemoval<{ id: string }>(base.deleteDoctorGrpUserMap)
export const deleteDoctorPatientGrp = postRemoval<{ id: string }>(base.deleteDoctorPatientGrp)

// --- a doctor's patients ----------------------------------------------------------------------------

export const queryDoctorBindUserList = post<Owner, PeopleByInitial | null>(base.queryDoctorBindUserList, 'enterpriseId')
export const getDoctorUserInfo = post<{ cloudUserId: string; doctorId: string }, PatientRecord>(base.getDoctorUserInfo, 'enterpriseId')
export const modifyDoctorBindRemark = postChange<Rewriting & { id: string; doctorRemark: string }, null>(base.modifyDoctorBindRemark)

interface OfDoctor {
  doctorId: string
}
/** A doctor's groups, with how many patients each has. */
export const queryDoctorUserGrpAndNumList = post<OfDoctor, PatientGroup[] | null>(base.queryDoctorUserGrpAndNumList, 'enterpriseId')
export const saveDoctorPatientGrp = postRecord<OfDoctor & Rewriting & { id?: string; groupName: string }, null>(base.saveDoctorPatientGrp, 'enterpriseId')
/** The groups of one patient are checked. */
export const queryDoctorUserGrpList = post<OfDoctor & { cloudUserId: string }, PatientGroup[] | null>(base.queryDoctorUserGrpList, 'enterpriseId')
/** Puts a patient into these groups, by their ids with commas between, and into no others. */
export const saveDoctorPatientGrpMap = postChange<OfDoctor & Rechoosing & { userId: string; groupIds: string }, null>(base.saveDoctorPatientGrpMap, 'enterpriseId')
export const queryDoctorGrpUserList = post<PageQuery & OfDoctor & { groupId: string; keyword?: string }, PageResult<BoundPatient>>(base.queryDoctorGrpUserList, 'enterpriseId')
/** Makes these patients, by their user ids with commas between, the members of a group. */
export const saveDoctorGrpUsers = postChange<OfDoctor & Rechoosing & { groupId: string; userIds: string }, null>(base.saveDoctorGrpUsers, 'enterpriseId')

// --- a pharmacist's customers -----------------------------------------------------------------------

export const queryDrugSePharmacistBindUserList = post<{ doctorUserId: string }, PeopleByInitial | null>(base.queryDrugSePharmacistBindUserList)
export const getBindUserInfoByDoctor = post<{ id: string }, CustomerBond | null>(base.getBindUserInfoByDoctor)
export const updateBindUserInfoByDoctor = postChange<Rewriting & { id: string; doctorRemark: string; remarks: string }, null>(base.updateBindUserInfoByDoctor)
/** Somebody for whom a pharmacist may order. */
export const getCustomer = post<{ id: string }, CustomerRecord>(base.getUserInfoById)

export const queryDrugSeDoctorGrpList = post<Owner, PatientGroup[] | null>(base.queryDrugSeDoctorGrpList)
/** The servers read the name under either field. */
export const updateDrugSeDoctorGrp = postRecord<Rewriting & { doctorUserId: string; id?: string; groupName: string; grpName: string }, null>(base.updateDrugSeDoctorGrp)
/** The groups of one customer, by the customer's user id. */
export const queryDrugSeUserBindGrpList = post<{ id: string }, PatientGroup[] | null>(base.queryDrugSeUserBindGrpList)
export const saveDrugSeGrpMapForUser = postChange<Rechoosing & { bindId: string; groupIds: string[] }, null>(base.saveDrugSeGrpMapForUser)
export const queryDrugSeGrpUser = post<{ id: string }, BoundPatient[] | null>(base.queryDrugSeGrpUser)
export const saveDrugSeUserGrpMap = postChange<Rechoosing & { groupId: string; bindIds: string[] }, null>(base.saveDrugSeUserGrpMap)
