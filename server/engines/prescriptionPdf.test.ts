import { readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import type { PrescDrugLine } from '@/features/prescription/records'
import { stampSeal } from '@/platform/seal/stamp'
import { readPdf } from '../../tests/readPdf'
import { prescriptionPdf, type PrescriptionForm } from './prescriptionPdf'

const drug: PrescDrugLine = {
  dimDrugId: 'g01', drugName: '二甲双胍片', drugSpec: '0.5g*48片', drugNum: 2, packageUnits: '盒', price: '32.80',
  drugMethod: '饭后口服', dosage: '1', dosageUnit: '片', frequency: '每日三次', firstDoubleFlag: '1',
}
const form: PrescriptionForm = {
  hospitalName: '澄江市人民医院', deptName: '内分泌科', doctorName: '陈志远', shopName: '澄禾大药房', prescCode: '20270101000001', prescDate: '2027-01-01 09:30:00',
  patientName: '龚䶮喆', patientSex: '2', patientAge: 58, patientPhone: '13800000001', diagnosisName: '2型糖尿病', drugs: [drug], totalPrice: 65.6,
}

test('a prescription says what was prescribed to whom, and carries both seals', async () => {
  const seal = (id: string) => readFileSync(`public/static/seed/seal-${id}.png`).toString('base64')
  const certificate = (serial: string, userName: string) => ({ serial, userName, account: '', endDate: '' })
  const plain = Buffer.from(await prescriptionPdf(form)).toString('base64')
  const once = await stampSeal(plain, seal('2001'), [{ pageNum: 1, x: 70, y: 100 }], certificate('A1', '陈志远'))
  const twice = Buffer.from(await stampSeal(once, seal('2101'), [{ pageNum: 1, x: 200, y: 100 }], certificate('B2', '赵明华')), 'base64')
  const { pages, text, pictures, seals } = await readPdf(twice)
  expect(pages).toBe(1)
  for (const part of ['龚䶮喆', '女', '58岁', '2型糖尿病', '二甲双胍片', '×2盒', '饭后口服，一次1片，每日三次，首剂量加倍', '￥65.60', '20270101000001']) expect(text).toContain(part)
  expect(pictures).toBe(2)
  expect(seals).toEqual([['Seal-A1', expect.stringMatching(/^陈志远 20/)], ['Seal-B2', expect.stringMatching(/^赵明华 20/)]])
})

test.each([5, 12])('a prescription of %i drugs stays readable and off the signatures', async count => {
  const long = '慢性阻塞性肺疾病急性加重期'.repeat(4)
  const content = await prescriptionPdf({ ...form, diagnosisName: long, medicalHistory: long, patientAllergy: long, drugs: Array.from({ length: count }, () => drug) })
  const { pages, text, texts } = await readPdf(content)
  expect(pages).toBe(count > 5 ? 2 : 1)
  expect(text).toContain(`${count}. 二甲双胍片`)
  expect(Math.min(...texts.filter(({ text }) => text.includes('用法')).map(({ size }) => size))).toBeGreaterThanOrEqual(7)
  const last = texts.find(({ text }) => text.includes('以下空白') || text.includes('续下页'))
  const signatures = texts.find(({ text }) => text.includes('审核药师'))
  expect(last!.y).toBeGreaterThan(signatures!.y + 10)
})
