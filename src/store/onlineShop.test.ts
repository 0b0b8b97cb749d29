/*
 * Checks how drugs of different shapes become lines of the draft order, and that a drug's id
 * decides between adding, replacing and removing. The steps build on one another within a single
 * draft.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { useOnlineShop } from './onlineShop'

vi.mock('@/common/storage', () => ({ $storage: { getData: () => null, set: () => {} } }))
beforeEach(() => setActivePinia(createPinia()))

const drug = { id: 'g1', drugName: '二甲双胍片', factoryName: '恒安制药', packageUnit: '盒', spec: '48片', price: '32.80' }

test('the draft holds each drug once, in its place', () => {
  const shop = useOnlineShop()
  shop.setDemandDrug(drug)
  // A price that isn't a number becomes NaN, which priceOf passes over, leaving ''. The missing
  // count becomes 1.
  shop.setDemandDrug({ drugId: 'g2', drugName: '血糖试纸', drugSpec: '50片', drugFactory: '安澜医疗', price: '补货中' })
  expect(shop.demandDrug).toMatchObject([
    { dimDrugId: 'g1', drugNum: 1, markedPrice: 32.8, sellPrice: 32.8, drugFactory: '恒安制药', drugPackage: '盒' },
    { dimDrugId: 'g2', drugNum: 1, markedPrice: '', sellPrice: '', spec: '50片' },
  ])
  // A line has no `price`, which would override both others, so 32.8 and 30 stay apart.
  shop.setDemandDrug({ ...shop.demandDrug[0], drugNum: 3, sellPrice: 30 })
  expect(shop.demandDrug.map(({ drugNum, markedPrice, sellPrice }) => [drugNum, markedPrice, sellPrice])).toEqual([[3, 32.8, 30], [1, '', '']])
  shop.setDemandDrug({ ...shop.demandDrug[0], drugNum: 0 })
  // A count of 0 for a drug that isn't in the draft must add nothing.
  shop.setDemandDrug({ ...drug, id: 'g3', drugNum: 0 })
  expect(shop.demandDrug.map(({ dimDrugId }) => dimDrugId)).toEqual(['g2'])
})
