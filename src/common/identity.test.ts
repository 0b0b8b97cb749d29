import { expect, test } from 'vitest'
import { $getIdCardInfo, $hideCard, $isTelephone, IdentityCodeValid, plainPhone } from './identity'

test.each([
  ['11010119680412002X', true],
  ['11010119680412002x', true],
  ['110101196804120021', false],
  ['100101196804120021', false],
  ['110101196802300025', false],
  ['110101680412002', false],
])('identity number %s: %s', (number, valid) => expect(IdentityCodeValid(number)).toBe(valid))

test('birth date, sex and age come from both layouts', () => {
  const today = new Date(2027, 3, 11)
  expect($getIdCardInfo('11010119680412002X', today)).toEqual({ birthday: '1968-04-12', sex: '2', age: 58 })
  expect($getIdCardInfo('110101680411003', today)).toEqual({ birthday: '1968-04-11', sex: '1', age: 59 })
  expect($getIdCardInfo('110101050411003', today).birthday).toBe('2005-04-11')
  expect($hideCard('11010119680412002X')).toBe('110101******002X')
})

test.each([
  ['16612345678', true],
  ['+86-13800000001', true],
  ['12800000001', false],
])('telephone %s: %s', (number, valid) => expect($isTelephone(number)).toBe(valid))

test.each([
  ['138 0000 0001', '13800000001'],
  ['+86 138-0000-0001', '13800000001'],
  ['008613800000001', '13800000001'],
  ['861', '861'],
])('telephone %s is known as %s', (typed, plain) => expect(plainPhone(typed)).toBe(plain))
