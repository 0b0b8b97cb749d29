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

test('whoever writes that there is nothing has said no, in whatever words, and who denies only some of it has told something', () => {
  const read = (patientAllergy: string) => taskHealth.read({ patientAllergy }).allergies
  const denials = ['无', ' 无。', '否', '没有', '无过敏史', '否认过敏', '否认药物、食物过敏史', '过敏史：无']
  expect(denials.map(read)).toEqual(denials.map(() => ({ has: '0', words: '' })))
  for (const told of ['无花果过敏', '没有吃过青霉素', '否认药物过敏史，花粉过敏', '无青霉素过敏史']) expect(read(told)).toEqual({ has: '1', words: told })
  expect(taskHealth.facts({ liverStatus: '未见异常', kidneyStatus: '肾功能正常', medicalHistory: '否认既往病史', familyHistory: '无家族遗传病史' })).toMatchObject({
    ...{ 肝功能: '正常', 肾功能: '正常', 既往病史: '无', 家族病史: '无' },
  })
  // The partner hospital's answers, as a form or another server has them.
  expect(inquiryHealth.read({ amhtype: '1', amh: '没有', pmhtype: 0 as never, pmh: null })).toMatchObject({ allergies: { has: '0' }, illnesses: { has: '0' } })
})
