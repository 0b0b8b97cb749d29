import { expect, test } from 'vitest'
import { type Health, inquiryHealth, learn, personHealth, prescHealth, stockingHealth, taskHealth, untold } from './health'

test.each([
  [
    'was asked for by a shop that told all',
    { patientAllergy: '无', medicalHistory: '高血压', familyHistory: '无', liverStatus: '异常', kidneyStatus: '正常' },
    ['无', '高血压', '无', '异常', '正常'],
  ],
  ['comes from a server that knows less', { patientAllergy: '', medicalHistory: null, liverStatus: '转氨酶升高' }, ['未填写', '未填写', '未填写', '转氨酶升高', '未填写']],
])('what a doctor reads where the consultation %s', (_, task, told) => {
  const { 过敏史, 既往病史, 家族病史, 肝功能, 肾功能 } = taskHealth.facts(task)
  expect([过敏史, 既往病史, 家族病史, 肝功能, 肾功能]).toEqual(told)
  // The three answers are the same once they went from one record to the others and back.
  const { patientAllergy, medicalHistory, ...rest } = taskHealth.write(taskHealth.read(task))
  expect(taskHealth.facts({ patientAllergy, medicalHistory, ...rest })).toEqual(taskHealth.facts(task))
  expect(prescHealth.facts({ patientAllergy, medicalHistory })).toEqual(stockingHealth.facts(stockingHealth.write(taskHealth.read(task))))
})

test('the partner hospital and a person’s record say the same of organs, each in its way', () => {
  const health = personHealth.read({ liverFun: '0', kidneyFun: '1', patientAllergy: '青霉素过敏', medicalHistory: '无' })
  const inquiry = inquiryHealth.write(health)
  expect(inquiry).toEqual({
    ...{ liverType: '1', liverDesc: '', renalType: '0', renalDesc: '', amhtype: '1', amh: '青霉素过敏' },
    ...{ pmhtype: '0', pmh: '', fmhtype: '', fmh: '', nurseType: '', nurseDesc: '' },
  })
  expect(personHealth.write(inquiryHealth.read(inquiry))).toEqual(personHealth.write(health))
})

test('silence takes nothing back, and a bare yes leaves the words', () => {
  const known = taskHealth.read({ patientAllergy: '青霉素过敏', liverStatus: '转氨酶升高', medicalHistory: '高血压' })
  const told: Health = { ...untold(), liver: { has: '1', words: '' }, illnesses: { has: '0', words: '高血压' } }
  expect(taskHealth.write(learn(known, told))).toMatchObject({ patientAllergy: '青霉素过敏', liverStatus: '转氨酶升高', medicalHistory: '无' })
})
