/*
 * Runs the catalogue against the real drug table: every drug is put through the different list
 * formats and back through `toDrug`, then searches and the storefront's references are tried.
 */
import { expect, test } from 'vitest'
import { RESTOCKING, toDrug } from '@/features/shop/records'
import { drugs } from '../tables/drugs'
import { adverts, classes, drugsOfClass } from '../tables/storefront'
import { detailOf, drugOf, drugsByBarCode, feedDrug, hitOf, listedDrug, searchDrugs, topicDrug } from './catalogue'
import { lineOf } from './shopOrders'

const found = (keyword: string) => searchDrugs(keyword).map(({ drugName }) => drugName)

test('one drug is the same drug in the words of every list', () => {
  // With neither flag set, `feedDrug` takes the branch that can add a purchase limit label.
  const unmarked = { bought: false, liked: false }
  for (const drug of drugs) {
    // `topicDrug` gives the row an id of its own, `row4` for place 3, and keeps the drug's in
    // `dataId`; `toDrug` has to return the latter.
    const views = [
      detailOf(drug),
      hitOf(drug),
      listedDrug(drug),
      topicDrug(drug, 3),
      feedDrug(drug, unmarked),
      { ...lineOf(drug, 1, Number(drug.price) || 0), sellPrice: undefined, price: detailOf(drug).price },
    ]
    const known = views
      .map(view => toDrug(view))
      .map(({ id, drugName, spec, factoryName, otcType, price, picture }) => ({ id, drugName, spec, factoryName, otcType, price, picture }))
    // A price that is blank or zero is expected as undefined, not as 0.
    const price = drug.missing === 'RESTOCKING' ? RESTOCKING : Number(drug.price) || undefined
    expect(known).toEqual(
      views.map(() => ({ id: drug.id, drugName: drug.drugName, spec: drug.spec, factoryName: drug.factoryName, otcType: drug.otcType, price, picture: drug.drugImgUrl })),
    )
  }
})

test('drugs are found by name, initials, use and bar code', () => {
  expect(found('血压计')).toEqual(['电子血压计'])
  expect(found('片').length).toBeGreaterThan(10)
  // Matches by name come before those by kind or indication, so just the first place is fixed.
  expect(found('感冒')[0]).toBe('感冒灵颗粒')
  expect(found('blf')).toEqual(['布洛芬缓释胶囊'])
  expect(found('不存在的药')).toEqual([])
  expect(drugsByBarCode(drugOf('g15').barCode)).toEqual([drugOf('g15')])
})

test('classes and adverts lead to drugs that exist', () => {
  const codes = classes.flatMap(({ childrens = [] }) => childrens.flatMap(({ childrens = [] }) => childrens.map(({ classificationCode }) => classificationCode)))
  // Nothing is asserted here: a class without an entry or an unknown drug id throws and so fails
  // the test.
  for (const code of codes) drugsOfClass.get(code)!.map(drugOf)
  for (const { drugId } of adverts) if (drugId) drugOf(drugId)
  // A larger map would hold a class that the tree doesn't lead to.
  expect(codes).toHaveLength(drugsOfClass.size)
})
