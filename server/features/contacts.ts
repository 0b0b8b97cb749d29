/*
 * Gives doctors and pharmacists their patients, remarks and groups, all kept by the contacts
 * engine, which gets the caller with every call. Both halves lead to largely the same engine
 * functions and differ in field names and in how ids arrive: as text with commas for some
 * endpoints, as real lists for others. The handlers check and reshape the fields, and the paged
 * lists are cut by pageOf.
 */
import * as api from '@/features/contacts/api'
import * as contacts from '../engines/contacts'
import { answer, pageOf } from '../wiring/answer'
import { filled, listOf, optional, paging, suited, text, textUpTo } from '../wiring/fields'

/**
 * The test trims, but the name itself is passed on as typed, so both handlers that save a group
 * trim it again. Spaces at the ends count towards the 20.
 */
const name = suited(textUpTo(20), words => !!words.trim(), '请填写分组名称')
/** The ids of all patients that a doctor may have, with commas between. */
const ids = textUpTo(100_000)
/**
 * A list of ids gets a limit of its own here, because it may hold all of a doctor's patients.
 */
const idList = listOf(text, 10_000)
/**
 * May be missing; it accompanies the new ids wherever memberships are set.
 */
const formerIds = optional(idList)

// Counts the same list that the next endpoint pages, so the number and the list agree.
answer(api.getDoctorNewUserNum, { id: text }, ({ id }, caller) => contacts.newPatients(caller, id).length)
answer(api.queryDoctorNewUserList, { id: text, ...paging }, ({ id, ...query }, caller) => pageOf(contacts.newPatients(caller, id), query))
answer(api.deleteDoctorGrpUserMap, { id: filled }, ({ id }, caller) => contacts.removeMember(caller, id))
answer(api.deleteDoctorPatientGrp, { id: filled }, ({ id }, caller) => contacts.deleteGroup(caller, id))

// --- a doctor's patients ----------------------------------------------------------------------------

const ofDoctor = { doctorId: text }

answer(api.queryDoctorBindUserList, { id: text }, ({ id }, caller) => contacts.peopleByInitial(caller, id))
answer(api.getDoctorUserInfo, { ...ofDoctor, cloudUserId: text }, ({ doctorId, cloudUserId }, caller) => contacts.patientRecord(caller, doctorId, cloudUserId))
// Only doctorRemark is in the object given to note; the pharmacist's form below sends remarks
// through the same function too.
answer(api.modifyDoctorBindRemark, { id: filled, doctorRemark: textUpTo(20), readVersion: text }, ({ id, doctorRemark, readVersion }, caller) =>
  contacts.note(caller, id, { doctorRemark }, readVersion),
)

answer(api.queryDoctorUserGrpAndNumList, ofDoctor, ({ doctorId }, caller) => contacts.groupsFor(caller, doctorId))
// The id may be empty here, whereas deleting a group demands one.
answer(api.saveDoctorPatientGrp, { ...ofDoctor, id: text, groupName: name, readVersion: text }, ({ doctorId, id, groupName, readVersion }, caller) =>
  contacts.saveGroup(caller, doctorId, groupName.trim(), id, readVersion),
)
answer(api.queryDoctorUserGrpList, { ...ofDoctor, cloudUserId: text }, ({ doctorId, cloudUserId }, caller) => contacts.groupsOfPatient(caller, doctorId, cloudUserId))
// The text 'a,b' becomes two ids. An empty text becomes a list with one empty id, not an empty
// list.
answer(api.saveDoctorPatientGrpMap, { ...ofDoctor, userId: text, groupIds: ids, formerIds }, ({ doctorId, userId, groupIds, formerIds }, caller) =>
  contacts.setGroupsOf(caller, { ownerId: doctorId, userId }, groupIds.split(','), formerIds),
)
answer(api.queryDoctorGrpUserList, { ...ofDoctor, groupId: filled, keyword: text, ...paging }, ({ doctorId, groupId, keyword, ...query }, caller) =>
  pageOf(contacts.membersOf(caller, groupId, doctorId, keyword), query),
)
// The word 'userId' tells setMembers what the ids stand for: people here, bonds in the
// pharmacist's version.
answer(api.saveDoctorGrpUsers, { groupId: filled, userIds: ids, formerIds }, ({ groupId, userIds, formerIds }, caller) =>
  contacts.setMembers(caller, groupId, 'userId', userIds.split(','), formerIds),
)

// --- a pharmacist's customers -----------------------------------------------------------------------

answer(api.queryDrugSePharmacistBindUserList, { doctorUserId: text }, ({ doctorUserId }, caller) => contacts.peopleByInitial(caller, doctorUserId))
answer(api.getBindUserInfoByDoctor, { id: text }, ({ id }, caller) => contacts.customerBond(caller, id))
// Taking id and readVersion out leaves exactly the two notes to be saved.
answer(api.updateBindUserInfoByDoctor, { id: filled, doctorRemark: textUpTo(20), remarks: textUpTo(500), readVersion: text }, ({ id, readVersion, ...notes }, caller) =>
  contacts.note(caller, id, notes, readVersion),
)

answer(api.queryDrugSeDoctorGrpList, { id: text }, ({ id }, caller) => contacts.groupsFor(caller, id))
answer(api.updateDrugSeDoctorGrp, { doctorUserId: text, id: text, groupName: name, readVersion: text }, ({ doctorUserId, id, groupName, readVersion }, caller) =>
  contacts.saveGroup(caller, doctorUserId, groupName.trim(), id, readVersion),
)
// The engine's list also has groups the customer isn't in; this endpoint keeps only those marked
// with isCheck '1'.
answer(api.queryDrugSeUserBindGrpList, { id: text }, ({ id }, caller) => contacts.groupsOfPatient(caller, caller.id, id).filter(({ isCheck }) => isCheck === '1'))
// The groups arrive as a real list, so nothing is split and choosing none gives an empty list.
answer(api.saveDrugSeGrpMapForUser, { bindId: filled, groupIds: listOf(text), formerIds }, ({ bindId, groupIds, formerIds }, caller) =>
  contacts.setGroupsOfBond(caller, bindId, groupIds, formerIds),
)
answer(api.queryDrugSeGrpUser, { id: filled }, ({ id }, caller) => contacts.membersOf(caller, id))
// The ids are those of bonds, hence 'id'; with 'userId' they would be compared with the wrong
// field.
answer(api.saveDrugSeUserGrpMap, { groupId: filled, bindIds: idList, formerIds }, ({ groupId, bindIds, formerIds }, caller) =>
  contacts.setMembers(caller, groupId, 'id', bindIds, formerIds),
)
