import { expect, test } from 'vitest'
import type { Human } from '@/common/health'
import '../seeds/people'
import { personOf } from '../tables/people'
import { knownOf } from './health'
import { checkNumber, learnNumber, personsOf, recognisePerson, savePerson } from './persons'

const mother = personOf('1001')!
const allergiesOf = (human: Human) => knownOf(human).flatMap(({ question, words }) => (question === 'allergies' ? [words] : []))
const SON = { userName: '王小明', idCard: '320101201409160032' }
const boy = { id: '', userName: SON.userName, sex: '1', age: '12', patientAllergy: '青霉素过敏' } as const

test('what was told of a child without a number counts once an order names both', () => {
  const id = savePerson(mother, boy)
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
  const ids = [savePerson(mother, { ...boy, userName: '李明' }), savePerson(mother, { ...boy, userName: '李明', patientAllergy: '无' })]
  learnNumber(mother, undefined, { userName: '李明', idCard: '11010120140916001X' })
  expect(personsOf(mother.id).filter(({ id, idCard }) => ids.includes(id) && !idCard)).toHaveLength(2)
})
