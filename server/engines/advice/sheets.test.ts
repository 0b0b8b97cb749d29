import { expect, test } from 'vitest'
import '../../seeds/advisedDrugs'
import '../../seeds/consultations'
import { personOf } from '../../tables/people'
import { advisedDrugs } from '../advisedDrugs'
import { askForDrugs, drugAdvice, renewAdvice } from './sheets'

const [patient, doctor] = ['1001', '2001'].map(id => personOf(id)!)

test('a patient asks for drugs of a former order, and has no say in the fee or the doses', () => {
  const wanted = { diagnosisName: '2型糖尿病', svcFee: 0.01, lines: [{ drugId: 'g01', drugNum: 3, dosage: 9, drugMethod: '注射' }] }
  expect(() => askForDrugs(patient, doctor.id, 'up1', { ...wanted, diagnosisName: '失眠' })).toThrow('没有找到原来的用药建议')
  expect(() => askForDrugs(patient, doctor.id, 'up2', wanted)).toThrow('没有找到原来的用药建议')

  askForDrugs(patient, doctor.id, 'up1', wanted)
  renewAdvice(doctor, drugAdvice[0].id)
  expect(advisedDrugs.of(patient)[0]).toMatchObject({ orderStatus: 'DIAG_DRUG_ORDER_SUBMIT', svcFee: 0, dtList: [{ drugNum: 3, dosage: 1, drugMethod: '饭后口服', frequency: '每日两次' }] })
})
