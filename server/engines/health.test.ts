import { expect, test } from 'vitest'
import { personHealth, untold, type Answer } from '@/common/health'
import '../seeds/people'
import { personOf } from '../tables/people'
import { knownBy, knownOf, knownTo, tell, tellAs } from './health'

const [patient, daughter, clerk] = ['1001', '1002', '3001'].map(id => personOf(id)!)
const human = { id: 'any', idCard: '11010119680412002X' }
const allergic = (words: string) => personHealth.read({ patientAllergy: words })
const [none, unasked]: Answer[] = [
  { has: '0', words: '' },
  { has: '', words: '' },
]

test('who enters a stranger’s number learns nothing of them, and takes no allergy away', () => {
  tell(patient.id, human, allergic('青霉素过敏'))
  expect(knownBy(daughter.id, human).allergies).toEqual(unasked)
  tell(daughter.id, { id: 'up9', idCard: human.idCard }, allergic('无'))
  expect([knownTo(daughter, human), knownTo(clerk, human), knownTo(patient, human)].map(({ allergies }) => allergies.words)).toEqual(['', '青霉素过敏', '青霉素过敏'])
  tell(daughter.id, human, allergic('头孢过敏'))
  expect(knownOf(human).allergies.words).toBe('青霉素过敏；头孢过敏')
})

test('what a shop corrects counts for everybody who treats the person, until there is a newer word', () => {
  tellAs(clerk, { ...human, mobilePhone: patient.mobilePhone }, allergic('无'))
  expect([knownOf(human), knownBy(patient.id, human)].map(({ allergies }) => allergies)).toEqual([none, none])
  // The former value, said again after a newer one.
  tell(patient.id, human, allergic('青霉素过敏'))
  expect(knownOf(human).allergies.words).toBe('青霉素过敏')
})

test('whoever is known by nothing shares nothing with others like them', () => {
  tell(patient.id, {}, allergic('花粉过敏'))
  expect(knownBy(patient.id, { id: '', idCard: undefined })).toEqual(untold())
})
