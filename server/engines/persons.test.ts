/*
 * Checks how the records of visiting persons, what is known of their health and identity numbers
 * that turn up later come together. Health told without a number hangs on a record, and
 * recognising or learning the number joins it to what was told under that number. The tests share
 * the seeded tables, so those that save persons use different names. The last two take the
 * doctor's side: whose account a patient comes from, and who counts as a contact.
 */
import { expect, test } from 'vitest'
import { type Human, personHealth } from '@/common/health'
import '../seeds/consultations'
import '../seeds/people'
import { personOf } from '../tables/people'
import { patientsOfDoctors } from '../tables/persons'
import { addConsultOrder, consultations } from './consultations/orders'
import { contactsFor } from './contacts'
import { bindDoctor } from './doctors'
import { knownOf, tellHealth } from './health'
import { checkNumber, learnNumber, ownPerson, patientsOf, personsOf, recognisePerson, removePerson, savePerson } from './persons'

const mother = personOf('1001')!
const allergiesOf = (human: Human) => knownOf(human).flatMap(({ question, words }) => (question === 'allergies' ? [words] : []))
const SON = { userName: '王小明', idCard: '320101201409160032' }
const boy = { id: '', userName: SON.userName, sex: '1', age: '12', patientAllergy: '青霉素过敏' } as const

test('what was told of a child without a number counts once an order names both', () => {
  const id = savePerson(mother, boy)
  // No record in the family holds the number yet, so another name passes. Once `learnNumber` has
  // written it into the boy's record, the same call is refused below.
  expect(() => checkNumber(mother, undefined, { ...SON, userName: '王秀兰' })).not.toThrow()
  // His grandfather's: a man, too.
  expect(() => checkNumber(mother, id, { ...SON, idCard: '320102194203080014' })).toThrow('84岁')
  recognisePerson(mother, SON)
  expect([allergiesOf(SON), personsOf(mother.id).find(person => person.id === id)!.idCard]).toEqual([['青霉素过敏'], ''])
  // What she tells later is the newer word, also once the two are known to be one.
  savePerson(mother, { ...boy, id, patientAllergy: '青霉素、花生过敏' })
  learnNumber(mother, undefined, SON)
  expect(allergiesOf(SON)).toEqual(['青霉素、花生过敏'])
  expect(() => checkNumber(mother, undefined, { ...SON, userName: '王秀兰' })).toThrow('属于王小明')
  expect(() => checkNumber(mother, undefined, { ...SON, userName: '王秀兰' }, personOf('2101')), 'to a pharmacist').toThrow('属于另一位就诊人')
})

test('of two with the same name nobody is taken for the other', () => {
  // With an empty `id` and no number there is no former record to find, so each call adds a
  // person. Two then fit the name, and `personOfOrder` answers only if exactly one does.
  const ids = [savePerson(mother, { ...boy, userName: '李明' }), savePerson(mother, { ...boy, userName: '李明', patientAllergy: '无' })]
  learnNumber(mother, undefined, { userName: '李明', idCard: '11010120140916001X' })
  expect(personsOf(mother.id).filter(({ id, idCard }) => ids.includes(id) && !idCard)).toHaveLength(2)
})

test('a number that a person gets later takes back nothing that was told under it', () => {
  const user = { userName: '王小满', idCard: '11010120140916001X' }
  const id = savePerson(mother, { ...boy, userName: user.userName, patientAllergy: '无' })
  // This is told under the number alone, while the record says 无. Learning the number sends that 无
  // through `savePerson` unchanged, so it is no news, and `renewHealth` then writes 花生过敏 into the
  // record.
  tellHealth(mother.id, { idCard: user.idCard }, personHealth.read({ patientAllergy: '花生过敏' }))
  learnNumber(mother, undefined, user)
  expect(ownPerson(mother, id)).toMatchObject({ idCard: user.idCard, patientAllergy: '花生过敏' })
})

test('an older form brings nobody back who was deleted meanwhile', () => {
  const id = savePerson(mother, { ...boy, userName: '王小雨' })
  const older = { ...boy, id, userName: '王小雨', weight: 40 }
  removePerson(mother, id)
  // Only a form with a read version is refused for a removed person. Without one, the same record
  // comes off the `removed` set and keeps its id.
  expect(() => savePerson(mother, older, '0')).toThrow('已删除')
  expect(() => ownPerson(mother, id)).toThrow('就诊人不存在')
  // Who adds him anew finds the old record.
  expect(savePerson(mother, older)).toBe(id)
})

test('a doctor to whom both parents have brought a child reads whose account is meant', () => {
  const [father, doctor] = [personOf('1002')!, personOf('2001')!]
  for (const [user, userName] of [
    [mother, '王小雪'],
    [father, '王小雪'],
    [father, '王小雷'],
  ] as const) {
    patientsOfDoctors.push({ doctorId: doctor.id, personId: savePerson(user, { ...boy, userName }) } as (typeof patientsOfDoctors)[number])
  }
  const accounts = patientsOf(doctor, doctor.id).map(({ userName, keeperName }) => `${userName} ${keeperName ?? ''}`)
  // Only the father brought 王小雷, so no keeper is named and the text ends in the bare space.
  expect(accounts.filter(text => /王小[雪雷]/.test(text)).toSorted()).toEqual([`王小雪 ${father.userName}`, `王小雪 ${mother.userName}`, '王小雷 '].toSorted())
})

test('a doctor who tries out the own code, or consults the own team, is nobody’s patient but the others’', () => {
  const doctor = personOf('2002')!
  bindDoctor(doctor.id, doctor.id)
  const { id } = addConsultOrder({ buyerUserId: doctor.id, serviceId: 'svc-2001-7', orderStatus: 'ORDER_PAID' })
  // The buyer must be on the team that treats them, or the two checks below would miss the case.
  expect(consultations.find(doctor, id).orderSvcDetail.memberList).toContainEqual(expect.objectContaining({ doctorUserId: doctor.id }))
  expect(contactsFor(doctor, doctor.id)).not.toContain(doctor.id)
  expect(contactsFor(personOf('2001')!, '2001')).toContain(doctor.id)
})
