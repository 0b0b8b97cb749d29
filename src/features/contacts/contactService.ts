import { rowsOf } from '@/common/records'
import { useUser } from '@/store/user'
import * as api from './api'
import type { BoundPatient, PatientGroup, PeopleByInitial } from './records'

/** Of the bond, and of the user. */
export type PatientIds = Pick<BoundPatient, 'id' | 'cloudUserId'>

/** What the same pages ask for a doctor's patients and for a pharmacist's customers. Each kind has its own back end. */
export interface ContactService {
  people: () => Promise<PeopleByInitial | null>
  groups: () => Promise<PatientGroup[] | null>
  addGroup: (groupName: string) => Promise<null>
  renameGroup: (id: string, groupName: string, readVersion: string) => Promise<null>
  members: (groupId: string) => Promise<BoundPatient[]>
  /** Changes who belongs to a group, from those who were there when the user began. */
  setMembers: (groupId: string, people: PatientIds[], former: PatientIds[]) => Promise<null>
  /** The groups that a patient belongs to, by the user id. */
  groupsOf: (userId: string) => Promise<PatientGroup[]>
  setGroupsOf: (patient: { userId: string; bindId: string }, groupIds: string[], formerIds: string[]) => Promise<null>
}

const ALL = { pageNo: 0, pageSize: 0 }
const idsOf = (people: PatientIds[]) => people.map(({ id }) => id)
const userIdsOf = (people: PatientIds[]) => people.map(({ cloudUserId }) => cloudUserId)

const services: Record<'doctor' | 'pharmacist', (ownerId: string) => ContactService> = {
  doctor: doctorId => ({
    people: () => api.queryDoctorBindUserList({ id: doctorId }),
    groups: () => api.queryDoctorUserGrpAndNumList({ doctorId }),
    addGroup: groupName => api.saveDoctorPatientGrp({ doctorId, groupName, readVersion: undefined }),
    renameGroup: (id, groupName, readVersion) => api.saveDoctorPatientGrp({ doctorId, groupName, id, readVersion }),
    members: async groupId => rowsOf(await api.queryDoctorGrpUserList({ doctorId, groupId, ...ALL })),
    setMembers: (groupId, people, former) => api.saveDoctorGrpUsers({ doctorId, groupId, userIds: userIdsOf(people).join(), formerIds: userIdsOf(former) }),
    groupsOf: async cloudUserId => rowsOf(await api.queryDoctorUserGrpList({ doctorId, cloudUserId })).filter(({ isCheck }) => isCheck === '1'),
    setGroupsOf: ({ userId }, groupIds, formerIds) => api.saveDoctorPatientGrpMap({ doctorId, userId, groupIds: groupIds.join(), formerIds }),
  }),
  pharmacist: doctorUserId => ({
    people: () => api.queryDrugSePharmacistBindUserList({ doctorUserId }),
    groups: () => api.queryDrugSeDoctorGrpList({ id: doctorUserId }),
    addGroup: groupName => api.updateDrugSeDoctorGrp({ doctorUserId, groupName, grpName: groupName, readVersion: undefined }),
    renameGroup: (id, groupName, readVersion) => api.updateDrugSeDoctorGrp({ doctorUserId, groupName, grpName: groupName, id, readVersion }),
    members: async id => rowsOf(await api.queryDrugSeGrpUser({ id })),
    setMembers: (groupId, people, former) => api.saveDrugSeUserGrpMap({ groupId, bindIds: idsOf(people), formerIds: idsOf(former) }),
    groupsOf: async id => rowsOf(await api.queryDrugSeUserBindGrpList({ id })),
    setGroupsOf: ({ bindId }, groupIds, formerIds) => api.saveDrugSeGrpMapForUser({ bindId, groupIds, formerIds }),
  }),
}

/** The contacts of the signed-in doctor or pharmacist, or of a doctor whom the assistant serves. */
export function contactService(ownerId = useUser().userId): ContactService {
  return services[useUser().isPharmacist ? 'pharmacist' : 'doctor'](ownerId)
}
