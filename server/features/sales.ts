import { getSellerShopAndDrugNumber } from '@/features/account/api'
import * as api from '@/features/sales/api'
import type { DrugStock } from '@/features/sales/records'
import { drugs, type ShelfDrug } from '../tables/drugs'
import { shops } from '../tables/shops'
import { answer, pageOf } from '../wiring/answer'
import { paging, text } from '../wiring/fields'

/** The places of the shops that sell the factories' products. */
const sellingShops = [0, 1, 2]
const productsOf = (factoryName?: string) => drugs.filter(drug => drug.factoryName === factoryName)

answer(api.querySellerDrugsList, paging, (query, { factoryName }) => {
  return pageOf(productsOf(factoryName), query, ({ id, drugName, spec, price, ...drug }, place) => {
    const salesNumber = [128, 64, 0, 211, 37, 92, 18][place % 7]
    return { drugId: id, drugName, spec, factoryName: drug.factoryName, salesNumber, salesAmount: salesNumber ? (salesNumber * Number(price)).toFixed(2) : undefined }
  })
})

/** What a shop has of a drug; some are out of stock. */
function stockOf({ id, drugName, spec, factoryName, packageUnit, price }: ShelfDrug, shopPlace: number): DrugStock {
  const drugCount = (Number(id.slice(1)) * 37 + shopPlace * 11) % 90
  const { id: shopId, shopName } = shops[shopPlace]
  return { dimDrugId: id, drugName, spec, factoryName, drugCount, packageUnit, price, shopId, shopName, shopDrugDetailList: [{ count: drugCount, unit: packageUnit }] }
}
const matches = (keyword: string) => (drug: ShelfDrug) => drug.commonName.includes(keyword) || drug.drugName.includes(keyword)

answer(api.querySenderDrugStockList, { keyword: text, ...paging }, ({ keyword, ...query }, { shopId }) => {
  const shopPlace = shops.findIndex(({ id }) => id === shopId)
  return pageOf(shopPlace < 0 ? [] : drugs.filter(matches(keyword)), query, drug => stockOf(drug, shopPlace))
})
answer(api.querySellerDrugStockList, { keyword: text, ...paging }, ({ keyword, ...query }, { factoryName }) =>
  pageOf(sellingShops.flatMap(shopPlace => productsOf(factoryName).filter(matches(keyword)).map(drug => stockOf(drug, shopPlace))), query),
)

answer(getSellerShopAndDrugNumber, (_, { factoryName }) => ({ drugNumber: productsOf(factoryName).length, shopNumber: sellingShops.length }))
