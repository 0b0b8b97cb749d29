/*
 * Tests how words on allergies and medical history from several sources are joined for one human,
 * and who may read them. tellHealth keeps what an account says, write what a record says under its
 * id, and takeBack removes the latter; knownOf shows the sum. The store isn't reset, so each test
 * uses card numbers or ids of its own.
 */
import { expect, test } from 'vitest'
import { personHealth, prescHealth, untold, type Human } from '@/common/health'
import '../seeds/people'
import { personOf } from '../tables/people'
import { knownBy, knownOf, knownTo, letRead, NOT_YOURS, onPaper, recognise, strike, takeBack, takerFor, tellHealth, write } from './health'
import { userMessages } from './notify'

const [mother, stranger, clerk, doctor] = ['1001', '1002', '3001', '2001'].map(id => personOf(id)!)
/**
 * An argument left out is a question not answered, which differs from '无', the answer that there
 * is nothing.
 */
const health = (patientAllergy?: string, medicalHistory?: string) => personHealth.read({ patientAllergy, medicalHistory })
/**
 * Pads to four digits, so number(10) ends in 0010 and the whole has 18.
 */
const number = (place: number) => `11010119680412${String(place).padStart(4, '0')}`
/** What those read who treat somebody. */
const read = (human: Human) => knownOf(human).map(({ has, words }) => (has === '0' ? '无' : words))

test('an answer only adds, and a word goes with its record or with whoever said it', () => {
  const human = { idCard: number(1) }
  tellHealth(mother.id, human, health('青霉素过敏'))
  // A clerk means somebody else, asks again, and takes it back.
  write('t1', human, health('无', '高血压'))
  // The clerk's '无' doesn't outweigh the allergy that the mother told.
  expect(read(human)).toEqual(['青霉素过敏', '高血压'])
  takeBack('t1')
  expect(read(human)).toEqual(['青霉素过敏'])
  write('t2', human, health('头孢过敏'))
  write('t3', human, health('青霉素过敏'))
  expect(read(human)).toEqual(['青霉素过敏', '头孢过敏'])
  tellHealth(mother.id, human, health('无'))
  takeBack('t2')
  // The mother now says '无', but t3 had said the same allergy on its own account, so it stays
  // until t3 is taken back.
  expect(read(human)).toEqual(['青霉素过敏'])
  takeBack('t3')
  expect(read(human)).toEqual(['无'])
})

test('of a form that began with others’ words only the changed ones are its writer’s', () => {
  const human = { idCard: number(2) }
  tellHealth(mother.id, human, health('青霉素过敏', '哮喘'))
  write('case1', human, health('青霉素过敏', '高血压'), { begun: health('青霉素过敏', '哮喘') })
  tellHealth(mother.id, human, health('无'))
  // The case left the allergy as it found it, so that word was the mother's alone and went with
  // her new answer. She said nothing new on the history, so the asthma stays beside the case's own
  // '高血压'.
  expect(read(human)).toEqual(['无', '哮喘', '高血压'])
})

test('who leaves an old answer in a form takes back nothing that they have told elsewhere since', () => {
  const [human, other] = [{ idCard: number(8) }, { idCard: number(9) }]
  const begun = health('无', '无')
  tellHealth(mother.id, human, begun)
  tellHealth(mother.id, human, health('青霉素过敏'))
  tellHealth(mother.id, human, health('无', '高血压'), begun)
  write('t5', human, begun, { by: mother.id, begun })
  // The old '无' on allergies was unchanged in both forms and so doesn't undo the later '青霉素过敏';
  // the changed history counts.
  expect(read(human)).toEqual(['青霉素过敏', '高血压'])
  // Of somebody else than the form began with, it answers what nobody has.
  tellHealth(mother.id, other, health('花生过敏'))
  tellHealth(mother.id, other, begun, begun)
  expect(read(other)).toEqual(['花生过敏', '无'])
})

test('what was struck may be said again', () => {
  const human = { idCard: number(3), userName: '张桂芳' }
  tellHealth(mother.id, human, health('花粉过敏'))
  expect(() => strike(stranger, human, 'allergies', '花粉过敏')).toThrow('无权')
  strike(clerk, human, 'allergies', '花粉过敏')
  // Striking removes the word for those who treat and also from the teller's own answers.
  expect([read(human), knownBy(mother.id, human)]).toEqual([[], untold()])
  expect(userMessages[0]).toMatchObject({ userId: mother.id, msgContent: expect.stringContaining('划去了您为张桂芳填写的“过敏史：花粉过敏”') })
  tellHealth(mother.id, human, health('花粉过敏'))
  expect(read(human)).toEqual(['花粉过敏'])
})

test('who has no number keeps all that was told once there is one', () => {
  const [son, counter] = [{ id: 'up7' }, { id: 'cp9', idCard: number(4) }]
  tellHealth(mother.id, son, health('花生过敏'))
  write('case2', son, health(undefined, '哮喘'))
  write('t4', counter, health('头孢过敏'))
  recognise('up7', number(4))
  // Allergies come before history, whatever the order of telling.
  expect(read(son)).toEqual(['花生过敏', '头孢过敏', '哮喘'])
  expect(read(counter)).toEqual(read(son))
  // A wrong number was another’s.
  recognise('up7', number(5))
  // Joining merges nothing for good: each word stays with the id or number it was told under.
  expect([read(son), read(counter)]).toEqual([['花生过敏', '哮喘'], ['头孢过敏']])
})

test('nobody reads it who doesn’t treat the person, whatever they ask with', () => {
  const [patient, other] = [{ id: 'up8' }, { idCard: number(6) }]
  tellHealth(mother.id, patient, health('青霉素过敏'))
  tellHealth(mother.id, other, health('头孢过敏'))
  letRead((caller, concerns) => caller === doctor && concerns(patient))
  const reads = (human: Human) =>
    [mother, stranger, doctor, clerk].map(person => {
      try {
        // A failed expectation here is caught too, and shows up as an odd text in the compared
        // list.
        expect(takerFor(person, human)).toMatchObject(human)
        return knownTo(person, human).map(({ words }) => words)
      } catch (error) {
        return (error as Error).message
      }
    })
  // The order is mother, stranger, doctor, clerk. Having told it gives the mother no right to read
  // it this way.
  expect(reads(patient)).toEqual([NOT_YOURS, NOT_YOURS, ['青霉素过敏'], ['青霉素过敏']])
  // His own patient's id beside another's number doesn't open the other's words to the doctor.
  expect(reads({ ...patient, ...other })).toEqual([NOT_YOURS, NOT_YOURS, NOT_YOURS, ['头孢过敏']])
  // Who is known by nothing shares nothing with others like them.
  tellHealth(mother.id, {}, health('花粉过敏'))
  expect(reads({})).toEqual([[], [], [], []])
})

test('a document denies nothing, in whole or in part, where somebody else knows better', () => {
  const human = { idCard: number(7) }
  tellHealth(mother.id, human, health('青霉素过敏', '无'))
  write('p1', human, health('无食物过敏史', '否认高血压，有糖尿病'))
  expect(read(human)).toEqual(['青霉素过敏', '否认高血压，有糖尿病'])
  const paper = (...told: Parameters<typeof health>) => Object.values(prescHealth.write(onPaper(human, health(...told))))
  // The known allergy silences the bare denial, while the history stays because it also affirms
  // something.
  expect(paper('无药物过敏史', '否认高血压，有糖尿病')).toEqual(['', '否认高血压，有糖尿病'])
  // Only the denying half of the first text is cut.
  expect(paper('无药物过敏史，花粉过敏', '既往体健')).toEqual(['花粉过敏', ''])
  expect(paper('青霉素过敏，无其他过敏史')).toEqual(['青霉素过敏，无其他过敏史', ''])
  // Nothing is known of this number, so both denials may stand.
  expect(Object.values(prescHealth.write(onPaper({ idCard: number(10) }, health('无药物过敏史', '无高血压病史'))))).toEqual(['无', '无高血压病史'])
})
