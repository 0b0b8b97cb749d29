import { toDate } from '@/common/dates'
import { ageToTell } from '@/common/identity'
import { initialsOf } from '@/common/initials'
import { isMeantBy, type BoundPatient, type CustomerBond, type NewPatient, type PatientGroup, type PatientRecord, type PeopleByInitial } from '@/features/contacts/records'
import { bindContact, bondById, bondsOf, groups, type Bond, type Group } from '../tables/contacts'
import { newId } from '../tables/ids'
import { everybody, isPharmacist, personOf, type Person } from '../tables/people'
import { forbid, gone, refuse } from '../wiring/answer'
import { answeredWhile } from '../wiring/once'
import { rechosen, rewrite } from '../wiring/versions'
import { actsFor, consultations, hasTreated } from './consultations/orders'
import { looksAfter, objectionTo } from './customers'
import { patientsOf } from './persons'

// The contacts of doctors and pharmacists, and the groups into which they sort them. They and their assistants alone get at them.

function ownerFor(caller: Person, ownerId: string) {
  const owner = actsFor(caller, ownerId) && personOf(ownerId)
  return owner && owner.ihospDoctorId ? owner : forbid('您无权查看该医生的患者')
}

/** A pharmacist has the customers who are bound to them, since when nobody noted, and who wrote to them and have no other. */
function contactsOf(owner: Person) {
  if (isPharmacist(owner)) for (const { id } of everybody()) if (looksAfter(owner, id)) bindContact(owner.id, id, 'INVITE', new Date(0))
  return bondsOf(owner.id).filter(({ userId }) => !(isPharmacist(owner) && objectionTo(owner, userId)))
}

/** The user ids of a doctor's patients, for those who write to them in the doctor's name. */
export const contactsFor = (caller: Person, ownerId: string) => contactsOf(ownerFor(caller, ownerId)).map(({ userId }) => userId)

const bondFor = (caller: Person, ownerId: string, userId: string) => contactsOf(ownerFor(caller, ownerId)).find(bond => bond.userId === userId) ?? gone('没有找到该患者')

/** A bond by its own id. */
function ownBond(caller: Person, id: string) {
  const bond = bondById(id)
  return bond && actsFor(caller, bond.ownerId) ? bondFor(caller, bond.ownerId, bond.userId) : gone('没有找到该患者')
}

/** The names of the visiting persons whom a doctor treats, by the user who keeps them. */
function namesOfPersons(owner: Person) {
  const names = new Map<string, string[]>()
  for (const { cloudUserId, userName } of patientsOf(owner, owner.id)) names.set(cloudUserId, [...(names.get(cloudUserId) ?? []), userName])
  return (userId: string) => names.get(userId)?.join('、')
}

const byPinyin = new Intl.Collator('zh-CN')
/** Contacts of one owner as they are shown, by their names. */
function rowsFor(owner: Person, bonds: Bond[]): BoundPatient[] {
  const patientNames = namesOfPersons(owner)
  const rows = bonds.map(({ id, userId, doctorRemark, version }) => {
    const { userName, sex, mobilePhone, headImgUrl } = personOf(userId)!
    return { id, cloudUserId: userId, doctorId: owner.id, userName, doctorRemark, sex, mobilePhone, headImgUrl, patientNames: patientNames(userId), version }
  })
  return rows.sort((one, other) => byPinyin.compare(one.doctorRemark || one.userName, other.doctorRemark || other.userName))
}

export function peopleByInitial(caller: Person, ownerId: string) {
  const owner = ownerFor(caller, ownerId)
  const found: PeopleByInitial = {}
  for (const person of rowsFor(owner, contactsOf(owner))) {
    const [first] = initialsOf(person.doctorRemark || person.userName)
    const initial = /[A-Z]/.test(first) ? first : '#'
    ;(found[initial] ??= []).push(person)
  }
  return found
}

const NEW_DAYS = 7
/** Who came within the last days, the newest first. */
export function newPatients(caller: Person, ownerId: string): NewPatient[] {
  const since = Date.now() - NEW_DAYS * 86_400_000
  return contactsOf(ownerFor(caller, ownerId))
    .filter(({ bindDate }) => toDate(bindDate).getTime() > since)
    .sort((one, other) => other.bindDate.localeCompare(one.bindDate))
    .map(({ id, userId, bindDate }) => ({ id, userName: personOf(userId)!.userName, sex: personOf(userId)!.sex, bindDate: bindDate.slice(0, 16) }))
}

export function patientRecord(caller: Person, doctorId: string, userId: string): PatientRecord {
  const bond = bondFor(caller, doctorId, userId)
  const doctor = personOf(doctorId)!
  return {
    ...rowsFor(doctor, [bond])[0],
    age: ageToTell(personOf(userId)!),
    groupName: groupsWith(doctorId, userId)
      .map(({ groupName }) => groupName)
      .join('、'),
    bindType: bond.bindType,
    diagnoseNum: consultations.all.filter(order => order.buyerUserId === userId && hasTreated(doctor, order)).length,
  }
}

/** What a pharmacist keeps of a customer. */
export function customerBond(caller: Person, userId: string): CustomerBond {
  const { id, doctorRemark, remarks, version } = bondFor(caller, caller.id, userId)
  return { id, cloudUserId: userId, doctorUserId: caller.id, doctorRemark, remarks, version }
}

export const note = (caller: Person, id: string, notes: Pick<Bond, 'doctorRemark' | 'remarks'>, readVersion: string) => void rewrite(ownBond(caller, id), notes, readVersion)

// --- groups -----------------------------------------------------------------------------------------

const ownGroups = (ownerId: string) => [...groups.values()].filter(group => group.ownerId === ownerId)
const groupsWith = (ownerId: string, userId: string) => ownGroups(ownerId).filter(({ members }) => members.has(userId))

function ownGroup(caller: Person, id: string) {
  const group = groups.get(id) ?? gone('分组不存在')
  return actsFor(caller, group.ownerId) ? group : forbid('您无权管理该医生的分组')
}

/** Stands for the patients without a group. */
const NONE = '0'
const isIn =
  (owner: Person, groupId: string) =>
  ({ userId }: Bond) =>
    groupId === NONE ? !groupsWith(owner.id, userId).length : !!groups.get(groupId)?.members.has(userId)
const recordOf = ({ id, groupName, version }: Group, groupNum: number): PatientGroup => ({ id, groupName, groupNum, version })

/** The groups with how many they have; a doctor's end with the patients who belong to none. */
export function groupsFor(caller: Person, ownerId: string): PatientGroup[] {
  const owner = ownerFor(caller, ownerId)
  const contacts = contactsOf(owner)
  const count = (groupId: string) => contacts.filter(isIn(owner, groupId)).length
  const rest = isPharmacist(owner) ? 0 : count(NONE)
  return [...ownGroups(ownerId).map(group => recordOf(group, count(group.id))), ...(rest ? [{ id: NONE, groupName: '', groupNum: rest }] : [])]
}

/** The groups as they stand for one patient. */
export function groupsOfPatient(caller: Person, ownerId: string, userId: string): PatientGroup[] {
  bondFor(caller, ownerId, userId)
  return ownGroups(ownerId).map(group => ({ ...recordOf(group, group.members.size), isCheck: group.members.has(userId) ? '1' : '0' }))
}

export function membersOf(caller: Person, groupId: string, ownerId = ownGroup(caller, groupId).ownerId, keyword = ''): BoundPatient[] {
  const owner = ownerFor(caller, ownerId)
  if (groupId !== NONE && ownGroup(caller, groupId).ownerId !== ownerId) gone('分组不存在')
  return rowsFor(owner, contactsOf(owner).filter(isIn(owner, groupId)))
    .filter(person => isMeantBy(keyword, person))
    .map(person => ({ ...person, id: groupId === NONE ? person.id : `${groupId}_${person.cloudUserId}` }))
}

export function saveGroup(caller: Person, ownerId: string, groupName: string, id?: string, readVersion?: string) {
  ownerFor(caller, ownerId)
  if (ownGroups(ownerId).some(group => group.groupName === groupName && group.id !== id)) refuse('已有同名分组')
  if (id) rewrite(ownGroup(caller, id), { groupName }, readVersion)
  else {
    const group = { id: `grp${newId()}`, ownerId, groupName, members: new Set<string>() }
    groups.set(group.id, group)
    answeredWhile(() => groups.has(group.id))
  }
}

export const deleteGroup = (caller: Person, id: string) => void groups.delete(ownGroup(caller, id).id)

/** Makes these the members of a group, of whom the owner's contacts alone can be. They are known by their user ids, or by those of the bonds. */
export function setMembers(caller: Person, groupId: string, by: 'userId' | 'id', chosen: string[], former?: string[]) {
  const group = ownGroup(caller, groupId)
  const contacts = contactsOf(ownerFor(caller, group.ownerId))
  const now = contacts.filter(({ userId }) => group.members.has(userId)).map(bond => bond[by])
  const members = rechosen(now, chosen, former)
  group.members = new Set(contacts.filter(bond => members.has(bond[by])).map(({ userId }) => userId))
}

export function removeMember(caller: Person, membership: string) {
  const [groupId, userId] = membership.split('_')
  ownGroup(caller, groupId).members.delete(userId)
}

/** Puts a patient into these groups of the owner, and into no others. */
export function setGroupsOf(caller: Person, { ownerId, userId }: Pick<Bond, 'ownerId' | 'userId'>, chosen: string[], former?: string[]) {
  bondFor(caller, ownerId, userId)
  const wanted = rechosen(
    groupsWith(ownerId, userId).map(({ id }) => id),
    chosen,
    former,
  )
  for (const { id, members } of ownGroups(ownerId)) {
    if (wanted.has(id)) members.add(userId)
    else members.delete(userId)
  }
}

export const setGroupsOfBond = (caller: Person, bondId: string, chosen: string[], former?: string[]) => setGroupsOf(caller, ownBond(caller, bondId), chosen, former)
