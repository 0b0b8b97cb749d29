/*
 * Runs healthOf over a table of tasks and compares the values of its result, in the order of its
 * properties, with three texts: family history, liver, kidneys.
 */
import { expect, test } from 'vitest'
import { healthOf } from './records'

// A doctor's request that tells only of 转氨酶升高 has its kidneys read as 正常; a pharmacist's that
// tells nothing reads 未填写 throughout.
test.each([
  ['the shop described the illness', { requestType: 'DOCTOR', familyHistory: '', liverStatus: '', kidneyStatus: '肌酐偏高' }, ['无', '正常', '肌酐偏高']],
  ['the server keeps the family to itself', { requestType: 'DOCTOR', liverStatus: '转氨酶升高' }, ['未填写', '转氨酶升高', '正常']],
  ['the patient was registered', { requestType: 'DOCTOR', registerRequestId: 't1', familyHistory: '', liverStatus: '' }, ['未填写', '未填写', '未填写']],
  ['the prescription is on paper', { requestType: 'PHARMACIST' }, ['未填写', '未填写', '未填写']],
] as const)('what a doctor reads of the patient’s health where %s', (_, task, told) => expect(Object.values(healthOf(task))).toEqual(told))
