/*
 * Checks how a person passes through a form: draftOf fills it, personOf turns it back into a
 * record, and numberCheck judges an identity number against what else is known. Also covers
 * complaintOf, which reads a patient's complaint from a record.
 */
import { expect, test } from 'vitest'
import { $getIdCardInfo } from '@/common/identity'
import { draftOf, numberCheck, personOf } from './personForm'
import { complaintOf } from './records'

test('a record goes through a form and comes back whole', () => {
  const record = {
    id: 'up1',
    userName: '王秀兰',
    idCard: '',
    contactPhone: '13800000001',
    sex: '2',
    age: '58',
    patientRelation: 'PATIENT_RELATION_01',
    tall: 160,
    weight: 58.5,
    liverFun: '0',
    kidneyFun: '1',
    patientAllergy: '青霉素过敏',
    medicalHistory: '',
    medicalFamily: '高血压',
    attachId: 'a1',
    dimPatientId: 'd1',
  } as const
  // The form holds an empty birthday, which personOf turns into undefined; toEqual takes an
  // undefined field for a missing one, where toStrictEqual would fail.
  expect(personOf(draftOf(record))).toEqual(record)
  // Servers may send flags as numbers, and null for what they don't know: nobody's organs count as sound because of that, and nobody is a man.
  expect(draftOf({ liverFun: 0 as never, sex: null, tall: null })).toMatchObject({ liver: { has: '1' }, kidneys: { has: '' }, sex: '', tall: '' })
})

// The 17th digit of a number is odd for men and even for women: here it is 2, so the typed sex "1"
// becomes "2". Ending in 5 instead of 4, the number fails its check digit and what was typed
// stays.
test.each([
  ['a number tells the sex', { idCard: '110101194912310024', sex: '1' }, { sex: '2' }],
  ['a wrong number tells nothing', { idCard: '110101194912310025', sex: '1', age: '12' }, { sex: '1', age: '12' }],
  ['a number tells more than a birth date', { idCard: '110101194912310024', birthday: '2020-01-01' }, { birthday: undefined }],
  ['a birth date stays, with the years that it makes', { birthday: '1949-12-31', age: '3' }, { birthday: '1949-12-31', age: expect.stringMatching(/^\d\d+$/) }],
  ['no height is sent for none', { tall: '0', weight: 'abc' }, { tall: '', weight: '' }],
  ['a height is a number', { tall: '172', weight: '-5' }, { tall: 172, weight: '' }],
])('%s', (_, typed, saved) => expect(personOf({ ...draftOf(), ...(typed as object) })).toMatchObject(saved))

test.each([
  ['a complaint', { patientSaid: '头晕三天', patientAllergy: '青霉素过敏' }, '头晕三天'],
  ['an allergy that was sent in its place', { patientSaid: '青霉素过敏', patientAllergy: '青霉素过敏' }, ''],
  ['nothing', { patientSaid: '', patientAllergy: '' }, ''],
])('a doctor reads %s as what ails the patient, or not', (_, record, complaint) => expect(complaintOf(record)).toBe(complaint))

// The grandfather's number is a man's too, so only the birth date or the age can refuse it.
test.each([
  ['a woman’s', '110101194912310024', '身份证号与性别或出生日期不符，请核对'],
  ['a wrong', '110101194912310025', '身份证不合法'],
  ['his grandfather’s', '320102194203080014', '身份证号与性别或出生日期不符，请核对'],
  ['the boy’s own', '320101201409160032', undefined],
])('%s number for a boy', (_, idCard, objection) => {
  // Taken from the boy's own number and not written down, so that the test still holds when he is
  // a year older.
  const years = $getIdCardInfo('320101201409160032').age
  // Older records know no birth date, and an age that was true when it was noted.
  for (const known of [
    { birthday: '2014-09-16', age: '' },
    { birthday: '', age: String(years) },
    { birthday: '', age: String(years - 3) },
  ]) {
    const [isRefused, text] = numberCheck({ idCard, sex: '1', ...known })
    // The check carries a text even when it refuses nothing, so the text counts only together with
    // the first value.
    expect(isRefused ? text : undefined).toBe(objection)
  }
})
