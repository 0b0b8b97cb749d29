import { createPinia, setActivePinia } from 'pinia'
import { expect, test } from 'vitest'
import { basketLine, sentLines, useDrugRemindDrug } from './basket'

const drug = { drugId: 'g01', drugName: '二甲双胍片', spec: '0.5g', factoryName: '恒安制药', packageUnit: '盒', price: '12.50', status: '1' as const }

test('a drug becomes a line of the advice, whether its numbers are numbers or text', () => {
  setActivePinia(createPinia())
  const basket = useDrugRemindDrug()
  basket.setDrugRemindDrugValue({ ...drug, drugNum: 2, dosage: '0.5' })
  basket.setDrugRemindDrugValue({ ...drug, drugId: 'g02', price: '' })
  expect(basket.value).toMatchObject([
    { drugId: 'g01', packageUnits: '盒', price: 12.5, drugNum: 2, drugAmountSum: 25, dosage: 0.5, firstDoubleFlag: '0', freqDetail: '' },
    { drugId: 'g02', price: '', drugNum: 0, drugAmountSum: undefined, dosage: '' },
  ])
  expect(basketLine(basket.value[0])).toEqual(basket.value[0])
  expect(Object.keys(sentLines(basket.value, 'drugName', 'factoryName', 'spec')[0])).not.toContain('drugName')

  basket.setDrugRemindDrugValue({ ...basket.value[0], drugNum: 0 })
  expect(basket.value.map(({ drugId }) => drugId)).toEqual(['g02'])
})
