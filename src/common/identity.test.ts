/*
 * Checks the rules about identity numbers, ages and phone numbers against a clock that stands
 * still, so that each age below is counted to 11 April 2027. Most tests are tables whose rows
 * carry an input and the expected answer. The number 11010119680412002X runs through them as the
 * valid example: its holder turns 59 a day after the frozen date and is therefore still 58.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { $getIdCardInfo, $hideCard, $isTelephone, ageText, ageToTell, IdentityCodeValid, isIdCard, patientText, plainIdCard, plainPhone, sexAndAge, yearsOf } from './identity'

beforeAll(() => void vi.useFakeTimers({ now: new Date('2027-04-11T00:00+08:00'), toFake: ['Date'] }))
afterAll(() => void vi.useRealTimers())

// With X as 10, the weighted digits of the first number add up to 166, and 166 % 11 is the 1 that
// a valid number needs. Ending in 1 instead, it comes to 157 and leaves 3.
test.each([
  ['11010119680412002X', true],
  ['11010119680412002x', true],
  ['110101196804120021', false],
  ['100101196804120021', false],
  ['110101196802300025', false],
  ['110101680412002', false],
  // Somebody who is still to be born, and somebody who would be 200 years old.
  ['11010121000101001X', false],
  ['110101182701010015', false],
])('identity number %s: %s', (number, valid) => expect(IdentityCodeValid(number)).toBe(valid))

// The second number has a month 13; the third has 16 characters, which neither layout allows.
test.each([
  ['110101680412002', true],
  ['110101681312002', false],
  ['110101681312002X', false],
  ['11010119680412002X', true],
])('identity number %s of either length: %s', (number, valid) => expect(isIdCard(number)).toBe(valid))

// Two-digit years below 14 belong to 20xx, so 05 is 2005 and 68 is 1968. An odd sex digit gives
// '1'.
test('birth date, sex and age come from both layouts', () => {
  expect($getIdCardInfo('11010119680412002X')).toEqual({ birthday: '1968-04-12', sex: '2', age: 58 })
  expect($getIdCardInfo('110101680411003')).toEqual({ birthday: '1968-04-11', sex: '1', age: 59 })
  expect($getIdCardInfo('110101050411003').birthday).toBe('2005-04-11')
  expect($hideCard('11010119680412002X')).toBe('110101******002X')
})

// A month counts only once its day is reached: from 2024-04-12 it is 36 - 1 = 35 months, hence 2
// years and 11.
test.each([
  ['born today', { birthday: '2027-04-11' }, '1天', '0'],
  ['born on a day that the phone is still to see', { birthday: '2027-04-12' }, '1天', '0'],
  ['four weeks old', { birthday: '2027-03-14' }, '28天', '0'],
  ['a month old', { birthday: '2027-03-11' }, '1个月', '0'],
  ['almost a year old', { birthday: '2026-04-12' }, '11个月', '0'],
  ['a year old', { birthday: '2026-04-11' }, '1岁', '1'],
  ['almost three', { birthday: '2024-04-12' }, '2岁11个月', '2'],
  ['three', { birthday: '2024-04-11' }, '3岁', '3'],
  ['known by number, whatever else stands there', { idCard: '11010119680412002X', birthday: '2026-04-11', age: '12' }, '58岁', '58'],
  ['under a number that nobody can have', { idCard: '11010121000101001X', age: 12 }, '12岁', '12'],
  ['a baby in whole years', { age: 0 }, '不满1岁', '0'],
  ['a baby in words', { age: '5个月' }, '5个月', '5个月'],
  ['of an impossible age', { age: -73 }, '', '-73'],
  ['of an age that nobody knows', { idCard: '', birthday: null, age: '' }, '', ''],
])('the age of somebody %s', (_, person, text, years) => {
  expect(ageText(person)).toBe(text)
  expect(yearsOf(person)).toBe(years)
  // Whoever reads a record tells the same.
  expect(ageText({ age: ageToTell(person) })).toBe(text)
})

test('a patient in one line', () => {
  expect(patientText({ patientName: '周德全', patientSex: '1', patientAge: 78 })).toBe('周德全　男　78岁')
  expect(patientText({ patientName: '王秀兰', patientIdcard: '11010119680412002X' })).toBe('王秀兰　女　58岁')
  expect(patientText({ patientName: '王小明' })).toBe('王小明')
  // As other servers write it.
  expect(sexAndAge({ sex: 1, age: 30, idCard: null })).toBe('男　30岁')
  // Neither part has words, and empty parts are dropped, so no separator is left over.
  expect(sexAndAge({ sex: null, age: null })).toBe('')
})

test.each([
  ['16612345678', true],
  ['+86-13800000001', true],
  ['12800000001', false],
])('telephone %s: %s', (number, valid) => expect($isTelephone(number)).toBe(valid))

// The prefix goes only where eleven digits starting with 1 follow it, so a half-typed 861 stays.
test.each([
  ['138 0000 0001', '13800000001'],
  ['+86 138-0000-0001', '13800000001'],
  ['008613800000001', '13800000001'],
  ['１３８ 0000 0001', '13800000001'],
  ['861', '861'],
])('telephone %s is known as %s', (typed, plain) => expect(plainPhone(typed)).toBe(plain))

test.each(['11010119680412002x', ' 110101 19680412 002X ', '110101-19680412-002x', '１１０１０１１９６８０４１２００２ｘ'])(
  'the identity number "%s" is known in one form',
  typed => expect(plainIdCard(typed)).toBe('11010119680412002X'),
)
