import { timeStamp } from '@/common/dates'
import { type Health, isTold, learn, personHealth } from '@/common/health'
import { $getIdCardInfo, ageToTell, fitsNumber, sexText, yearsOf } from '@/common/identity'
import { finds } from '@/common/search'
import type { DoctorPatient } from '@/features/advice/records'
import { isOpen } from '@/features/consultations/records'
import type { UserPatient } from '@/features/persons/records'
import { bindContact } from '../tables/contacts'
import { consultDoctorOf } from '../tables/doctors'
import { newId } from '../tables/ids'
import { personOf, type Person } from '../tables/people'
import { patientsOfDoctors, userPatients } from '../tables/persons'
import { forbid, gone, refuse } from '../wiring/answer'
import { addNew } from '../wiring/once'
import { rewrite } from '../wiring/versions'
import { actsFor, consultations, correctPatient, hasTreated, patientIn, refuseNoDoctor, treats } from './consultations/orders'
import * as health from './health'

// The visiting persons that users keep: for whom they consult doctors and order drugs.

/** Taken off their users' lists. Their doctors go on reading them, and who adds one anew finds the old record. */
const removed = new Set<string>()

export const personsOf = (userId: string) => userPatients.filter(({ id, cloudUserId }) => cloudUserId === userId && !removed.has(id))

/** A visiting person, for the user who keeps the record. */
export const ownPerson = ({ id: userId }: Person, id: string) => personsOf(userId).find(person => person.id === id) ?? gone('就诊人不存在')

const ordersAbout = (id: string) => consultations.all.filter(({ orderSvcDetail }) => orderSvcDetail.ihospUserPatientId === id)

/** The doctors as whom somebody acts: each is judged alone. */
const doctorsOf = (caller: Person) => [caller, ...(caller.assistantOf ?? []).flatMap(id => personOf(id) ?? [])]
/** Nobody treats their own family, nor has an assistant do it. */
const isStranger = ({ cloudUserId }: UserPatient, ...people: Person[]) => people.every(({ id }) => id !== cloudUserId)

/** Whether a doctor has a visiting person as a patient now: they scanned the doctor's code, or are in a consultation. */
const hasAsPatient = (doctor: Person, { id }: UserPatient) =>
  (!removed.has(id) && patientsOfDoctors.some(({ doctorId, personId }) => personId === id && doctorId === doctor.id)) ||
  ordersAbout(id).some(order => isOpen(order) && treats(doctor, order))

/** Whether a visiting person is somebody's own, or treated by them now. They alone hear what is told from now on. */
export const looksAfterPerson = (caller: Person, id: string) =>
  userPatients.some(
    person => person.id === id && (person.cloudUserId === caller.id || doctorsOf(caller).some(doctor => isStranger(person, doctor) && hasAsPatient(doctor, person))),
  )

/**
 * Whether drugs may be advised to a visiting person in a doctor's name, and what is known of their health be read for it: they are the
 * doctor's patient, or were, and their user still keeps them.
 */
const mayAdvise = (caller: Person, doctor: Person, person: UserPatient) =>
  isStranger(person, caller, doctor) && (hasAsPatient(doctor, person) || (!removed.has(person.id) && ordersAbout(person.id).some(order => hasTreated(doctor, order))))
const mayTreat = (caller: Person, person: UserPatient) => doctorsOf(caller).some(doctor => mayAdvise(caller, doctor, person))
health.letRead((caller, concerns) => userPatients.some(person => concerns(person) && mayTreat(caller, person)))

/** A person with what is known of their health, also where the record has no room for it. */
const withHealth = (person: UserPatient, known: Health): UserPatient => ({ ...person, ...personHealth.writeAll(known) })

/** A visiting person as the user tells of them. Whoever treated them before, and may no more, reads them as they were then, and strangers not at all. */
function knownTo(caller: Person, person: UserPatient): UserPatient | undefined {
  if (person.cloudUserId === caller.id || mayTreat(caller, person)) return withHealth(person, health.knownBy(person.cloudUserId, person))
  const last = ordersAbout(person.id).find(order => hasTreated(caller, order))
  return last && Object.assign({ ...person }, patientIn(last.orderSvcDetail))
}

const doctorFor = (caller: Person, doctorId: string) => (actsFor(caller, doctorId) && personOf(doctorId)) || forbid('您无权查看该医生的患者')

/** Where several users have brought a person of one name, with whose account each comes from: what the doctor writes reaches one of them. */
const withKeepers = (found: UserPatient[]) =>
  found.map(person => {
    const isAnother = ({ cloudUserId, userName }: UserPatient) => cloudUserId !== person.cloudUserId && userName === person.userName
    return found.some(isAnother) ? { ...person, keeperName: personOf(person.cloudUserId)?.userName } : person
  })

/** The persons whom a doctor treats or has treated, for the doctor and the assistants. */
export function patientsOf(caller: Person, doctorId: string) {
  const doctor = doctorFor(caller, doctorId)
  return withKeepers(userPatients.filter(person => isStranger(person, doctor)).flatMap(person => knownTo(doctor, person) ?? []))
}

/** Those of them to whom drugs may be advised in the doctor's name. */
export function advisable(caller: Person, doctorId: string) {
  const doctor = doctorFor(caller, doctorId)
  return withKeepers(userPatients.filter(person => mayAdvise(caller, doctor, person)))
}

/** The value of the dictionary of relations that means the user. */
const SELF = 'PATIENT_RELATION_01'
const isNamed =
  (keyword: string) =>
  ({ userName, contactPhone }: UserPatient) =>
    finds(keyword, userName, contactPhone)

/** The same persons as the doctor finds them to advise drugs: who is in a consultation first, then who came last. */
export function advisablePatients(caller: Person, doctorId: string, keyword: string): DoctorPatient[] {
  refuseNoDoctor(doctorId)
  return advisable(caller, doctorId)
    .filter(isNamed(keyword))
    .map(({ id, userName, sex, contactPhone, cloudUserId, patientRelation, keeperName, ...person }) => ({
      id,
      userName,
      sex,
      contactPhone,
      keeperName,
      age: ageToTell(person),
      headImgUrl: patientRelation === SELF ? personOf(cloudUserId)?.headImgUrl : undefined,
      svcOrderFlag: String(ordersAbout(id).filter(order => order.orderSvcDetail.doctorId === doctorId && isOpen(order)).length),
      docBindTime: patientsOfDoctors.find(bound => bound.personId === id && bound.doctorId === doctorId)?.docBindTime,
    }))
    .sort((a, b) => Number(b.svcOrderFlag) - Number(a.svcOrderFlag) || (b.docBindTime ?? '').localeCompare(a.docBindTime ?? ''))
}

/** The persons whom a user keeps: all for the user, and for others those whom they treat. */
export const personsFor = (caller: Person, userId: string) =>
  userId === caller.id ? personsOf(userId) : userPatients.filter(({ cloudUserId }) => cloudUserId === userId).flatMap(person => knownTo(caller, person) ?? [])

/** A visiting person, for their user and for those who treat or have treated them. */
export const personFor = (caller: Person, id: string) => userPatients.filter(person => person.id === id).flatMap(person => knownTo(caller, person) ?? [])[0] ?? gone('就诊人不存在')

const hasNumber = (idCard: string) => (person: UserPatient) => !!idCard && person.idCard === idCard

/** Whom the user keeps, or kept once, under an identity number. */
const personByNumber = ({ id: userId }: Person, idCard: string) => userPatients.filter(hasNumber(idCard)).find(({ cloudUserId }) => cloudUserId === userId)

/** What a user has told of whoever has this number, in a record of theirs or beside it; nothing of what others told. */
export function toldUnder(caller: Person, idCard: string): UserPatient | null {
  const person = personByNumber(caller, idCard)
  if (person) return withHealth(person, health.knownBy(caller.id, person))
  const stranger = { id: '', cloudUserId: caller.id, userName: '', idCard, ...$getIdCardInfo(idCard), age: undefined }
  const told = health.knownBy(caller.id, stranger)
  return isTold(told) ? withHealth(stranger, told) : null
}

/** Why the user may not give this number to a person, or to a new one; empty when that is fine. */
export function objectionTo(caller: Person, idCard: string, personId?: string) {
  const holder = personsOf(caller.id)
    .filter(hasNumber(idCard))
    .find(({ id }) => id !== personId)
  return holder ? `${holder.userName}已在您的就诊人中，无需重复添加` : ''
}

/** Puts into a person's record what is known of their health by now. */
const renewHealth = (person: UserPatient) => void rewrite(person, personHealth.write(health.knownBy(person.cloudUserId, person)))
health.followHealth(concerns => userPatients.filter(concerns).forEach(renewHealth))

/** Adds a person, or puts the new record in the place of the old one; answers the id. A number tells the sex and the age. */
export function savePerson(caller: Person, { idCard = '', ...record }: Omit<UserPatient, 'cloudUserId' | 'enterpriseId' | 'version'>, readVersion?: string) {
  const objection = objectionTo(caller, idCard, record.id)
  if (objection) refuse(objection)
  const former = record.id ? userPatients.find(({ id, cloudUserId }) => id === record.id && cloudUserId === caller.id) : personByNumber(caller, idCard)
  if (record.id && !former) gone('就诊人不存在')
  if (readVersion && removed.has(record.id)) refuse('该就诊人已删除，如仍需要请重新添加')
  const id = former?.id ?? `up${newId()}`
  const { sex } = idCard ? $getIdCardInfo(idCard) : record
  const birthday = idCard ? undefined : record.birthday
  const before = personHealth.read(former ?? {})
  const told = learn(before, personHealth.read(record))
  const saved: UserPatient = {
    ...{ ...record, id, cloudUserId: caller.id, enterpriseId: '1', idCard, sex, birthday, age: yearsOf({ ...record, idCard }) },
    ...personHealth.write(told),
  }
  const person = former ? rewrite(former, saved, record.id && readVersion) : saved
  if (!former) addNew(userPatients, person, 'last')
  removed.delete(id)
  if (idCard) health.recognise(id, idCard)
  correctPatient(person)
  health.tellHealth(caller.id, person, told, before)
  renewHealth(person)
  return id
}

interface Numbered {
  userName?: string
  idCard?: string
}
/** The user's person whom an order is for, as long as it names them. Where it tells no more than a name, it is the only one of that name who may have the number. */
function personOfOrder(caller: Person, id: string | undefined, { userName, idCard = '' }: Numbered) {
  const named = personsOf(caller.id).filter(person => person.userName === userName)
  if (id) return named.find(person => person.id === id)
  const possible = named.filter(person => !person.idCard && fitsNumber(idCard, person))
  return possible.length === 1 ? possible[0] : undefined
}

/** Refuses an identity number that can't be its person's: it belongs to another, or tells another sex or birth date than they have. Who orders for a user learns nothing of the others in the family. */
export function checkNumber(caller: Person, id: string | undefined, user: Numbered, asker = caller) {
  const { userName, idCard = '' } = user
  const holder = personsOf(caller.id).find(hasNumber(idCard))
  if (holder && holder.userName !== userName) refuse(`该身份证号属于${asker === caller ? holder.userName : '另一位就诊人'}，请核对`)
  const person = personOfOrder(caller, id, user)
  const { sex, age } = $getIdCardInfo(idCard)
  if (person && !person.idCard && !fitsNumber(idCard, person)) refuse(`该身份证号的持有人为${sexText(sex)}性，${age}岁，与${userName}不符，请核对`)
}

/** An identity number that was typed for an order stays with its person, who had none: the age is known from then on. */
export function learnNumber(caller: Person, id: string | undefined, user: Numbered) {
  const { idCard = '' } = user
  const person = personOfOrder(caller, id, user)
  if (person && !person.idCard && !objectionTo(caller, idCard, id)) savePerson(caller, { ...person, idCard })
}

/** A shop has seen the number of somebody whom a user keeps without one: what was told of them counts under it. The user's record stays as it is. */
export function recognisePerson(user: Person, { userName, idCard = '' }: Numbered) {
  const person = personOfOrder(user, undefined, { userName, idCard })
  if (person && !person.idCard) health.recognise(person.id, idCard)
}

export const removePerson = (caller: Person, id: string) => void removed.add(ownPerson(caller, id).id)
export const leavePersons = (user: Person) => personsOf(user.id).forEach(({ id }) => removePerson(user, id))

/** Makes a visiting person a doctor's patient, once. */
export function bindPerson(caller: Person, id: string, doctorId: string) {
  const personId = ownPerson(caller, id).id
  if (!consultDoctorOf(doctorId)) gone('没有找到该医生')
  const isBound = patientsOfDoctors.some(bound => bound.personId === personId && bound.doctorId === doctorId)
  if (!isBound) patientsOfDoctors.push({ doctorId, personId, docBindTime: timeStamp() })
  bindContact(doctorId, caller.id, 'SCAN')
}
