/*
 * Checks that an answer about somebody's health keeps its meaning between kinds of record, and
 * that free text is sorted into denials and facts. The first tests carry answers from one record's
 * fields into another's and back. The later ones feed in phrases as doctors write them, where a
 * fact taken for a denial would hide an allergy.
 */
import { expect, test } from 'vitest'
import { affirmed, type Health, inquiryHealth, learn, personHealth, prescHealth, stockingHealth, taskHealth, untold } from './health'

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
  // Compared as facts and not as records, since a null comes back from write as an empty text.
  expect(taskHealth.facts({ patientAllergy, medicalHistory, ...rest })).toEqual(taskHealth.facts(task))
  expect(prescHealth.facts({ patientAllergy, medicalHistory })).toEqual(stockingHealth.facts(stockingHealth.write(taskHealth.read(task))))
})

test('the partner hospital and a person’s record say the same of organs, each in its way', () => {
  // The flags run in opposite ways: liverFun "0" is an unsound liver and becomes liverType "1".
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
  // Allergies stay untold here, so the known words remain, and the liver's bare yes keeps its
  // words too. For illnesses "0" wins over the words still beside it, so 无 is written.
  const told: Health = { ...untold(), liver: { has: '1', words: '' }, illnesses: { has: '0', words: '高血压' } }
  expect(taskHealth.write(learn(known, told))).toMatchObject({ patientAllergy: '青霉素过敏', liverStatus: '转氨酶升高', medicalHistory: '无' })
})

const fields = { allergies: 'patientAllergy', illnesses: 'medicalHistory', family: 'familyHistory', liver: 'liverStatus' } as const
/**
 * Goes through a record with just this one field, so a phrase is trimmed and searched for denials
 * as in any consultation.
 */
const read = (question: keyof typeof fields, words: string) => taskHealth.read({ [fields[question]]: words })[question]

test.each([
  [
    'allergies',
    '无| 无。|否|没有|不过敏|无过敏史|过敏史：无|过敏史 无|否认过敏|无药物过敏|无药物过敏史|否认药物过敏史|无已知过敏史|既往无药物过敏史|药物过敏史：无|否认药物、食物过敏史|否认药物，食物过敏史|否认药物过敏史及食物过敏史|否认食物过敏史，否认药物过敏史|未见异常',
  ],
  ['illnesses', '否认既往病史|既往体健|平素健康状况良好|无慢性病史|无基础疾病|无特殊|既往史：无特殊|既往体健，否认高血压、糖尿病史'],
  ['family', '无家族遗传病史|否认家族史|家族史无特殊'],
  ['liver', '正常|未见异常|无明显异常|肝功能：正常|肝肾功能正常'],
] as const)('of %s there is nothing, in whatever words doctors say it', (question, denials) => {
  // The phrase is part of the comparison so that a failure names it.
  for (const words of denials.split('|')) expect([words, read(question, words)]).toEqual([words, { has: '0', words: '' }])
})

test.each([
  ['allergies', '无花果过敏', '无花果过敏'],
  ['allergies', '无法耐受青霉素', '无法耐受青霉素'],
  ['allergies', '否，过敏', '过敏'],
  ['allergies', '没有吃过青霉素', ''],
  ['allergies', '无食物过敏史', ''],
  ['allergies', '对青霉素不过敏', ''],
  ['allergies', '无青霉素过敏史，对头孢过敏', '对头孢过敏'],
  ['allergies', '否认药物过敏史 花粉过敏', '花粉过敏'],
  ['allergies', '青霉素过敏，无其他过敏史。', '青霉素过敏'],
  ['allergies', '无过敏史，但对青霉素过敏', '但对青霉素过敏'],
  ['allergies', '青霉素过敏头孢不过敏', '青霉素过敏头孢不过敏'],
  ['allergies', '没有青霉素过敏但有头孢过敏', '没有青霉素过敏但有头孢过敏'],
  ['illnesses', '否认高血压，有糖尿病', '有糖尿病'],
  ['illnesses', '体健；2型糖尿病', '2型糖尿病'],
  ['illnesses', '无症状高血压', '无症状高血压'],
  ['illnesses', '否认高血压 糖尿病10年', '否认高血压 糖尿病10年'],
  ['family', '父母体健，祖父高血压', '父母体健，祖父高血压'],
  ['liver', '肾功能正常', '肾功能正常'],
  ['liver', '肝功能不正常', '肝功能不正常'],
] as const)('%s: “%s” has told something, and affirms “%s”', (question, words, affirms) => {
  expect(read(question, words)).toEqual({ has: '1', words })
  // Told and affirmed can differ: 无食物过敏史 denies food alone, so it is kept as told, yet affirms
  // nothing. In 青霉素过敏，无其他过敏史。 the second sentence is dropped and the comma left at the end is cut
  // off.
  expect(affirmed(question, { has: '1', words }).words).toBe(affirms)
})

test('the partner hospital’s answers are read alike, as a form or another server has them', () => {
  // A "1" whose words are 没有 turns into "0", and the number 0 is read as the text "0".
  expect(inquiryHealth.read({ amhtype: '1', amh: '没有', pmhtype: 0 as never, pmh: null })).toMatchObject({ allergies: { has: '0' }, illnesses: { has: '0' } })
})
