import { prescHealth } from '@/common/health'
import { $getIdCardInfo, isIdCard, isMobile } from '@/common/identity'
import { finds } from '@/common/search'
import type { NewPatient } from '@/features/persons/api'
import type { PatientInfo } from '@/features/persons/records'
import { newId } from '../tables/ids'
import type { Person, ServerRole } from '../tables/people'
import { type PatientList, patients } from '../tables/persons'
import { gone, refuse } from '../wiring/answer'
import { knownBy } from './health'

// The persons whom accounts look after: the patients of doctors, shops and representatives. Each account keeps its own.

type Kept = (typeof patients)[number]

/** With what the account has told of the patient's health. */
const toldOf =
  (caller: Person) =>
  ({ keeperId: _keeper, lists: _lists, ...patient }: Kept) => ({ ...patient, ...prescHealth.write(knownBy(caller.id, patient)) })

/** A user's own record, which follows the account. */
export const ownPatient = ({ id, userName, mobilePhone, idCard, sex, birthday }: Person): PatientInfo => ({
  id: `p${id}`,
  userId: id,
  userName,
  mobilePhone,
  idCard,
  sex,
  birthday,
})

const listOf = (role: ServerRole): PatientList => (role === 'NORMAL' ? 'family' : 'work')
export const isListed = (caller: Person, list: PatientList) => (patient: Kept) => patient.keeperId === caller.id && patient.lists.has(list)

/** Those whom an account looks after in a role; customers look after themselves, too. */
export function patientsFor(caller: Person, role = caller.defaultRole, searchKey = '') {
  const listed = patients.filter(isListed(caller, listOf(role))).map(toldOf(caller))
  const all = role === 'NORMAL' ? [ownPatient(caller), ...listed] : listed
  return all.filter(({ userName, mobilePhone, idCard }) => finds(searchKey, userName, mobilePhone, idCard))
}

const keptBy = (caller: Person, id: string) => patients.find(patient => patient.id === id && patient.keeperId === caller.id) ?? gone('患者不存在')
export const keepsPatient = (caller: Person, id: string) => patients.some(patient => patient.id === id && patient.keeperId === caller.id)

/** A patient, for the account that keeps the record. */
export const patientFor = (caller: Person, id: string) => (id === ownPatient(caller).id ? ownPatient(caller) : toldOf(caller)(keptBy(caller, id)))

/**
 * Writes somebody down, once under each identity number: plans and orders name whoever is there, so that nobody takes another's
 * place. Who comes back to the list finds the old record; a request that is sent again, because its answer was lost, the new one.
 */
export function keepPatient(caller: Person, { userName = '', mobilePhone = '', idCard = '' }: Partial<NewPatient>, role?: ServerRole) {
  if (!userName.trim()) refuse('请输入姓名')
  if (!isIdCard(idCard)) refuse('请输入正确的身份证号')
  if (!isMobile(mobilePhone)) refuse('请输入正确的联系电话')
  const former = patients.find(patient => patient.keeperId === caller.id && patient.idCard === idCard && patient.userName === userName)
  const holder = patientsFor(caller, role).find(patient => patient.idCard === idCard)
  if (holder && (holder.id !== former?.id || holder.mobilePhone !== mobilePhone)) refuse(`${holder.userName}已在您的列表中，无需重复添加`)
  const patient = { id: `pa${newId()}`, keeperId: caller.id, lists: new Set<PatientList>(), ...former, userName, mobilePhone, idCard, ...$getIdCardInfo(idCard) }
  if (former) Object.assign(former, patient)
  else patients.unshift(patient)
  return patient
}

/** Puts a patient on the account's list, or takes one off. */
export function listPatient(caller: Person, id: string, isWanted: boolean, role = caller.defaultRole) {
  const { lists } = keptBy(caller, id)
  lists[isWanted ? 'add' : 'delete'](listOf(role))
}
