/*
 * Follows one list through `putPrescDrug`, which changes it in place, so the later steps rest on
 * the earlier ones.
 */
import { expect, test } from 'vitest'
import { lineOfShopDrug, putPrescDrug } from './basket'
import type { PrescDrugLine } from './records'

test('a prescription keeps one line a drug', () => {
  const lines: PrescDrugLine[] = []
  // The missing count becomes 0, yet the line stays because the drug is new.
  putPrescDrug(lines, lineOfShopDrug({ drugId: 'g01', drugName: '二甲双胍片', spec: '0.5g', factoryName: '恒安制药', packageUnit: '盒', drugNum: undefined }))
  putPrescDrug(lines, { drugId: 'g02', drugNum: '2', price: 9.8 })
  expect(lines).toMatchObject([
    { dimDrugId: 'g01', drugNum: 0, drugSpec: '0.5g', drugFactory: '恒安制药', packageUnits: '盒', dosage: '', price: '', firstDoubleFlag: '0' },
    { dimDrugId: 'g02', drugNum: 2, price: '9.8' },
  ])

  // Known keys replace or remove: g01 keeps first place with 3, g02 leaves with 0.
  putPrescDrug(lines, { dimDrugId: 'g01', drugNum: 3 })
  putPrescDrug(lines, { dimDrugId: 'g03', drugNum: 1 })
  putPrescDrug(lines, { dimDrugId: 'g02', drugNum: 0 })
  expect(lines.map(({ dimDrugId, drugNum }) => `${dimDrugId} ${drugNum}`)).toEqual(['g01 3', 'g03 1'])
})
