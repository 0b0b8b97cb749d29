/*
 * Runs `orderLine` on a drug from each of its three sources and compares the listed fields;
 * `toMatchObject` lets the others differ unnoticed.
 */
import { expect, test } from 'vitest'
import { orderLine } from './orderLine'

// A price of '32.80' becomes 32.8 for both prices, a price of 0 becomes '', and without `price`
// the former order keeps its own 40 and 30.
test.each([
  [
    'the catalogue',
    { id: 'g1', drugName: '二甲双胍片', factoryName: '恒安制药', packageUnit: '盒', spec: '48片', price: '32.80' },
    { dimDrugId: 'g1', drugNum: 1, markedPrice: 32.8, sellPrice: 32.8, drugFactory: '恒安制药', drugPackage: '盒', shopId: '' },
  ],
  [
    'a wish',
    { id: 'line7', drugId: 'g2', drugName: '血糖试纸', drugSpec: '50片', drugFactory: '安澜医疗', drugNum: '2', price: 0 },
    { dimDrugId: 'g2', drugNum: 2, markedPrice: '', sellPrice: '', spec: '50片' },
  ],
  [
    'a former order',
    { id: 'line8', dimDrugId: 'g3', drugName: '钙片', markedPrice: 40, sellPrice: 30, drugNum: 3, shop: { id: 's2', shopName: '滨江店' } },
    { dimDrugId: 'g3', drugNum: 3, markedPrice: 40, sellPrice: 30, shopId: 's2', shopName: '滨江店' },
  ],
])('a drug of %s becomes a line of the order', (_, drug, line) => expect(orderLine(drug)).toMatchObject(line))
