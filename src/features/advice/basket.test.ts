/*
 * Checks how drugs enter the advice basket and leave it, and what `sentLines` strips.
 */
import { expect, test } from 'vitest'
import { basketLine, putDrug, sentLines } from './basket'
import type { AdviceDrugLine } from './records'

const drug = { drugId: 'g01', drugName: '二甲双胍片', spec: '0.5g', factoryName: '恒安制药', packageUnit: '盒', price: '12.50', status: '1' as const }

test('a drug becomes a line of the advice, whether its numbers are numbers or text', () => {
  const lines: AdviceDrugLine[] = []
  putDrug(lines, { ...drug, drugNum: 2, dosage: '0.5' })
  putDrug(lines, { ...drug, drugId: 'g02', price: '' })
  // '12.50' becomes 12.5, and twice that is 25; an empty price stays empty and gives no sum.
  expect(lines).toMatchObject([
    { drugId: 'g01', packageUnits: '盒', price: 12.5, drugNum: 2, drugAmountSum: 25, dosage: 0.5, firstDoubleFlag: '0', freqDetail: '' },
    { drugId: 'g02', price: '', drugNum: 0, drugAmountSum: undefined, dosage: '' },
  ])
  // Converting a finished line again must change nothing, since lines pass through `basketLine`
  // repeatedly.
  expect(basketLine(lines[0])).toEqual(lines[0])
  expect(Object.keys(sentLines(lines, 'drugName', 'factoryName', 'spec')[0])).not.toContain('drugName')

  // A count of 0 removes a line already there, though g02 came in with 0 and stays.
  putDrug(lines, { ...lines[0], drugNum: 0 })
  expect(lines.map(({ drugId }) => drugId)).toEqual(['g02'])
})
