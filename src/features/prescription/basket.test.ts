import { createPinia, setActivePinia } from 'pinia'
import { expect, test } from 'vitest'
import { lineOfShopDrug, usePrescDrug } from './basket'
import { usageParts } from './records'

test('the draft keeps one line a drug, for the consultation that it was seeded for', () => {
  setActivePinia(createPinia())
  const draft = usePrescDrug()
  const wanted = lineOfShopDrug({ drugId: 'g01', drugName: '二甲双胍片', spec: '0.5g', factoryName: '恒安制药', packageUnit: '盒', drugNum: undefined })
  draft.init({ id: 't1', isConfirm: true, value: [wanted, { drugId: 'g02', drugNum: '2', price: 9.8 }] })
  expect(draft.value).toMatchObject([
    { dimDrugId: 'g01', drugNum: 0, drugSpec: '0.5g', drugFactory: '恒安制药', packageUnits: '盒', dosage: '', price: '', firstDoubleFlag: '0' },
    { dimDrugId: 'g02', drugNum: 2, price: '9.8' },
  ])
  expect([draft.hasConfirmDrugs('t1'), draft.hasConfirmDrugs('t2')]).toEqual([true, false])

  draft.setPrescDrugValue({ dimDrugId: 'g01', drugNum: 3 })
  draft.setPrescDrugValue({ dimDrugId: 'g03', drugNum: 1 })
  draft.setPrescDrugValue({ dimDrugId: 'g02', drugNum: 0 })
  expect(draft.value.map(({ dimDrugId, drugNum }) => `${dimDrugId} ${drugNum}`)).toEqual(['g01 3', 'g03 1'])

  draft.init({ id: 't2', isConfirm: true, value: [] })
  expect([draft.value, draft.hasConfirmDrugs('t1')]).toEqual([[], false])
})

test('a usage tells what is known of it', () => {
  const usage = { drugMethod: '饭后口服', dosage: '0.5', dosageUnit: '片', frequency: '每日两次', firstDoubleFlag: '1' as const }
  expect(usageParts(usage).join('，')).toBe('饭后口服，0.5片，每日两次，首剂量加倍')
  expect(usageParts(usage, '一次')[1]).toBe('一次0.5片')
  expect(usageParts({ drugMethod: '外用', dosage: '', dosageUnit: '支', firstDoubleFlag: '0' })).toEqual(['外用'])
  expect(usageParts({ drugMethod: '饭后口服', dosage: '2', dosageUnit: '1', frequency: '1' })).toEqual(['饭后口服'])
  expect(usageParts({ dosage: 1 })).toEqual(['1'])
})
