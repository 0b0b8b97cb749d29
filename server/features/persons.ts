/*
 * Answers for the persons a user keeps and the patients listed at work, and reads sample identity
 * cards. The readers for number, age, birthday and yes-no fields check the form, and the engines
 * receive the caller to decide on access and to store. For patients the role also counts: it comes
 * from the session unless homeFlag asks for the family at home.
 */
import { existsSync, readFileSync } from 'node:fs'
import { IdentityCodeValid, isBirthday } from '@/common/identity'
import type { Flag } from '@/common/records'
import { finds } from '@/common/search'
import * as api from '@/features/persons/api'
import { bindPerson, objectionTo, patientsOf, personFor, personsFor, personsOf, removePerson, savePerson, toldUnder } from '../engines/persons'
import { keepPatient, listPatient, ownPatient, patientFor, patientsFor } from '../engines/patients'
import { identityCards } from '../tables/identityCards'
import { answer, pageOf } from '../wiring/answer'
import { devSection } from '../wiring/dev'
import { filled, flag, height, idNumber, mobile, oneOf, optional, paging, type Reader, suited, text, weight } from '../wiring/fields'
import { filePath, storedFile } from '../wiring/files'
import type { Session } from '../wiring/sessions'

answer(api.queryUserPatientInfoCount, (_, { id }) => personsOf(id).length)
// An empty cloudUserId means the caller's own persons. For anyone else's, personsFor gets both the
// caller and the id.
answer(api.queryUserPatientInfoList, { cloudUserId: text, keyword: text, ...paging }, ({ cloudUserId, keyword, ...query }, caller) =>
  pageOf(
    personsFor(caller, cloudUserId || caller.id).filter(({ userName }) => finds(keyword, userName)),
    query,
  ),
)
answer(api.queryUserPatientInfoListByDoc, { cloudUserId: text, ...paging }, ({ cloudUserId, ...query }, caller) => pageOf(patientsOf(caller, cloudUserId), query))
answer(api.getUserPatientInfo, { id: text }, ({ id }, caller) => personFor(caller, id))
answer(api.deleteUserPatient, { id: text }, ({ id }, caller) => removePerson(caller, id))

/**
 * An empty number passes, so a person can be kept without a card; a filled one must satisfy
 * IdentityCodeValid.
 */
const number = suited(idNumber, idCard => !idCard || IdentityCodeValid(idCard), '身份证不合法')
/** Empty where nobody was asked. */
const yesNo: Reader<Flag | ''> = (value, name) => optional(oneOf('1', '0'))(value, name) ?? ''
/**
 * Up to three digits, none included: "", "7" and "102" pass, while "1000" and "-1" do not.
 */
const years = suited(text, age => /^\d{0,3}$/.test(age), '请填写正确的年龄')
const birthday = optional(suited(text, isBirthday, '请选择正确的出生日期'))
/** A missing text is an empty one: what was taken out of the form goes from the record. */
const person = {
  id: text,
  userName: filled,
  idCard: number,
  contactPhone: mobile,
  sex: oneOf('1', '2'),
  age: years,
  birthday,
  patientRelation: text,
  tall: height,
  weight,
  liverFun: yesNo,
  kidneyFun: yesNo,
  patientAllergy: text,
  medicalHistory: text,
  medicalFamily: text,
  attachId: text,
  dimPatientId: text,
}
// readVersion is split off and handed over on its own, so it does not become part of the saved
// record.
answer(api.addOrEditUserPatient, { ...person, readVersion: text }, ({ readVersion, ...record }, caller) => savePerson(caller, record, readVersion))

answer(api.canUserPatientAdd, { idCard: number }, ({ idCard }, caller) => objectionTo(caller, idCard))
// An empty number passes the reader, so it is caught here and answered with null without a lookup.
answer(api.getUserPatientInfoByIdCard, { idCard: number }, ({ idCard }, caller) => (idCard ? toldUnder(caller, idCard) : null))
answer(api.addDoctorPatientRel, { doctorId: text, ihospUserPatientId: text }, ({ doctorId, ihospUserPatientId }, caller) => bindPerson(caller, ihospUserPatientId, doctorId))

/** Everybody has a family at home, whatever they are at work. */
const roleFor = (homeFlag: Flag, { role }: Session) => (homeFlag === '1' ? 'NORMAL' : role)
// The role has to be worked out from homeFlag first: '1' turns it into NORMAL for this request
// only, and the session keeps its own.
answer(api.queryPatientListByUserRel, { searchKey: text, homeFlag: flag, ...paging }, ({ searchKey, homeFlag, ...query }, caller, session) =>
  pageOf(patientsFor(caller, roleFor(homeFlag, session), searchKey), query),
)
answer(api.getPatientInfo, { id: text }, ({ id }, caller) => patientFor(caller, id))
/** The own record follows the account's. */
answer(api.editPatientInfo, { userName: text, idCard: idNumber, mobilePhone: text, cloudUserId: text, homeFlag: flag }, ({ cloudUserId, homeFlag, ...patient }, caller, session) =>
  cloudUserId ? ownPatient(caller).id : keepPatient(caller, patient, roleFor(homeFlag, session)).id,
)
const listed = { patientId: text, homeFlag: flag }
// Adding and removing are one call that differs only in the third argument: true puts the patient
// on the list, false takes it off.
answer(api.AddUserPatientRel, listed, ({ patientId, homeFlag }, caller, session) => listPatient(caller, patientId, true, roleFor(homeFlag, session)))
answer(api.delPatientListByUserRel, listed, ({ patientId, homeFlag }, caller, session) => listPatient(caller, patientId, false, roleFor(homeFlag, session)))

/** Only the sample photos can be read here. */
answer(api.idCardOCR, { str: filePath }, ({ str }) => {
  const file = storedFile(str)
  // Becomes false when the file does not exist; no card is then compared and the answer is null.
  const photo = existsSync(file) && readFileSync(file)
  // Photos are compared byte for byte, so a sample that was resized or saved again is not
  // recognised. The path starts at "public", relative to the directory the server runs in.
  const card = identityCards.find(card => photo && photo.equals(readFileSync(`public${card.photo}`)))
  return card ? { Name: card.Name, IdNum: card.IdNum } : null
})
devSection('可以识别的身份证照片', () => identityCards.map(({ Name, IdNum, photo }) => ({ text: `${Name}　${IdNum}`, file: photo })))
