import { expect, test } from 'vitest'
import { lineOfShopDrug, putPrescDrug } from './basket'
import { usageParts, type PrescDrugLine } from './records'

test('a prescription keeps one line a drug', () => {
  const lines: PrescDrugLine[] = []
  putPrescDrug(lines, lineOfShopDrug({ drugId: 'g01', drugName: '二甲双胍片', spec: '0.5g', factoryName: '恒安制药', packageUnit: '盒', drugNum: undefined }))
  putPrescDrug(lines, { drugId: 'g02', drugNum: '2', price: 9.8 })
  expect(lines).toMatchObject([
    { dimDrugId: 'g01', drugNum: 0, drugSpec: '0.5g', drugFactory: '恒安制药', packageUnits: '盒', dosage: '', price: '', firstDoubleFlag: '0' },
    { dimDrugId: 'g02', drugNum: 2, price: '9.8' },
  ])

  putPrescDrug(lines, { dimDrugId: 'g01', drugNum: 3 })
  putPrescDrug(lines, { dimDrugId: 'g03', drugNum: 1 })
  putPrescDrug(lines, { dimDrugId: 'g02', drugNum: 0 })
  expect(lines.map(({ dimDrugId, drugNum }) => `${dimDrugId} ${drugNum}`)).toEqual(['g01 3', 'g03 1'])
})

test('a usage tells what is known of it', () => {
  const usage = { drugMethod: '饭后口服', dosage: '0.5', dosageUnit: '片', frequency: '每日两次', firstDoubleFlag: '1' as const }
  expect(usageParts(usage).join('，')).toBe('饭后口服，0.5片，每日两次，首剂量加倍')
  expect(usageParts(usage, '一次')[1]).toBe('一次0.5片')
  expect(usageParts({ drugMethod: '外用', dosage: '', dosageUnit: '支', firstDoubleFlag: '0' })).toEqual(['外用'])
  expect(usageParts({ drugMethod: '饭后口服', dosage: '2', dosageUnit: '1', frequency: '1' })).toEqual(['饭后口服'])
  expect(usageParts({ dosage: 1 })).toEqual(['1'])
})
