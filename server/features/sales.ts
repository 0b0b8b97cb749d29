/*
 * Answers the calls of those who sell drugs and of the shops that stock them: sales figures,
 * requests for downloads, products, shops and what is left on the shelves. A seller's calls go
 * through productsOf or productOf, which tie drugs to the caller, while a shop's staff are tied to
 * their own shop by ownPlaces. Stock is not stored: it is computed from the drug's id and the
 * shop's place in the shops table, so the totals and the batches have to use the same place.
 */
import { timeStamp } from '@/common/dates'
import { finds } from '@/common/search'
import { getSellerShopAndDrugNumber } from '@/features/account/api'
import * as api from '@/features/sales/api'
import type { DrugBatch, DrugStock } from '@/features/sales/records'
import { dayByDay, downloadOf, productOf, productsOf, sellingShops, soldWithin, yesterdayOf } from '../engines/sales'
import { drugs, type ShelfDrug } from '../tables/drugs'
import { newId } from '../tables/ids'
import type { Person } from '../tables/people'
import { downloads } from '../tables/sales'
import { shops } from '../tables/shops'
import { answer, pageOf, refuse } from '../wiring/answer'
import { filled, oneOf, paging, suited, text } from '../wiring/fields'

// --- what was sold ----------------------------------------------------------------------------------

answer(api.querySellerDrugsList, paging, (query, caller) =>
  // Without a page it is all of them.
  pageOf(productsOf(caller), query.pageNo ? query : { pageSize: 0 }, drug => ({
    drugId: drug.id,
    drugName: drug.drugName,
    spec: drug.spec,
    factoryName: drug.factoryName,
    ...yesterdayOf(drug),
  })),
)
answer(api.getDrugDaysSalesStatistics, { drugId: text, days: oneOf(30) }, ({ drugId, days }, caller) => dayByDay(productOf(caller, drugId), days))

// soldWithin is not told who asks, so productOf has to come first: it is the step that ties the
// drug to the caller.
answer(api.queryDrugSalesDetailList, { drugId: text, days: oneOf(1, 7, 30, 90), shopId: text, status: text, ...paging }, ({ drugId, days, shopId, status, ...query }, caller) => {
  const { price: sellPrice, packageUnit } = productOf(caller, drugId)
  const found = soldWithin(drugId, days).filter(sale => (!shopId || sale.shopId === shopId) && (!status || sale.status === status))
  // sellPrice is the product's price as it stands now and is the same on each row, whenever the
  // sale took place.
  return pageOf(found, query, ({ status, drugCnt, time, shopId }) => ({
    status,
    drugCnt,
    sellPrice,
    packageUnit,
    pharmcyCreateDate: timeStamp(time),
    shopName: shops.find(({ id }) => id === shopId)!.shopName,
  }))
})

const day = suited(filled, written => /^\d{4}-\d\d-\d\d$/.test(written), '请选择日期')
answer(api.addSellDataDownloadApply, { drugIds: filled, queryStartDate: day, queryEndDate: day }, ({ drugIds, queryStartDate, queryEndDate }, caller) => {
  // Dates of this form sort as text in calendar order. Equal days pass, which gives a range of one
  // day.
  if (queryStartDate > queryEndDate) refuse('开始日期不能晚于结束日期')
  // Each id goes through productOf before anything is stored, so a refusal over one of them leaves
  // no request behind.
  const products = drugIds.split(',').map(id => productOf(caller, id))
  const asked = { drugIds: products.map(({ id }) => id), drugNames: products.map(({ drugName }) => drugName).join(), queryStartDate, queryEndDate }
  // Added at the front, which is why the list below shows the newest first without sorting.
  downloads.unshift({ id: String(newId()), sellerId: caller.id, askedAt: Date.now(), ...asked })
})
answer(api.querySellDataDownloadList, paging, (query, { id }) =>
  pageOf(
    downloads.filter(({ sellerId }) => sellerId === id),
    query,
    downloadOf,
  ),
)

// --- products and shops -----------------------------------------------------------------------------

answer(api.querySellerDrugList, { drugName: text, ...paging }, ({ drugName, ...query }, caller) =>
  pageOf(productsOf(caller).filter(matches(drugName)), query, ({ id, drugName, kind, spec, factoryName }) => ({ drugId: id, drugName, drugCatalogName: kind, spec, factoryName })),
)
// A seller without products sees no shops. The shops themselves are the same for each seller.
answer(api.querySellerShopList, { shopName: text, ...paging }, ({ shopName, ...query }, caller) =>
  pageOf(productsOf(caller).length ? sellingShops.filter(shop => finds(shopName, shop.shopName)) : [], query, ({ id, shopName, address, telephone }) => ({
    shopId: id,
    shopName,
    address,
    telephone,
  })),
)
answer(getSellerShopAndDrugNumber, (_, caller) => ({ drugNumber: productsOf(caller).length, shopNumber: sellingShops.length }))

// --- what is left -----------------------------------------------------------------------------------

const countOf = ({ id }: ShelfDrug, shopPlace: number) => (Number(id.slice(1)) * 37 + shopPlace * 11) % 90

/** What a shop has of a drug; some are out of stock. */
function stockOf(drug: ShelfDrug, shopPlace: number): DrugStock {
  const { id, drugName, spec, factoryName, packageUnit, price } = drug
  // The count follows from the drug and the place alone, so it stays the same from call to call
  // and lies between 0 and 89. Number 15 in the second shop, place 1, has (15 * 37 + 1 * 11) % 90
  // = 26.
  const drugCount = countOf(drug, shopPlace)
  const { id: shopId, shopName } = shops[shopPlace]
  return { dimDrugId: id, drugName, spec, factoryName, drugCount, packageUnit, price, shopId, shopName, shopDrugDetailList: [{ count: drugCount, unit: packageUnit }] }
}

/** The same by batches; the oldest has fewest left. */
function batchesOf(drug: ShelfDrug, shopPlace: number): DrugBatch[] {
  // Taken from the same countOf as in stockOf, so the batches add up to the stock shown there.
  const all = countOf(drug, shopPlace)
  // Rounded down, and the other batch gets the rest: 26 splits into 8 and 18, and 2 into 0 and 2.
  const oldest = Math.floor(all / 3)
  // An empty batch is dropped, but place is counted before that, so the newer batch keeps its
  // number and date even when it stands alone. Drug number 15 has the batches 260015 and 261015.
  return [oldest, all - oldest].flatMap((batchCount, place) =>
    batchCount
      ? [
          {
            shopName: shops[shopPlace].shopName,
            batchNo: `26${place}${drug.id.slice(1).padStart(3, '0')}`,
            effectiveDate: `202${8 + place}-0${6 + place}-30`,
            batchCount,
            unit: drug.packageUnit,
          },
        ]
      : [],
  )
}

/**
 * Takes the keyword first and returns the test that filter needs. Handlers further up use it as
 * well, which works because they run only after the whole module has loaded.
 */
const matches = (keyword: string) => (drug: ShelfDrug) => finds(keyword, drug.commonName, drug.drugName, drug.tradeName)
/**
 * The result is a position in shops, the same number countOf and stockOf take, or -1 for a missing
 * or unknown shop.
 */
const placeOf = (shopId?: string) => shops.findIndex(({ id }) => id === shopId)
/**
 * Dropping -1 gives a person without a shop an empty list; shops[-1] would be undefined and break
 * stockOf.
 */
const ownPlaces = ({ shopId }: Person) => [placeOf(shopId)].filter(place => place >= 0)

answer(api.querySenderDrugStockList, { keyword: text, ...paging }, ({ keyword, ...query }, caller) =>
  pageOf(
    ownPlaces(caller).flatMap(place => drugs.filter(matches(keyword)).map(drug => ({ drug, place }))),
    query,
    ({ drug, place }) => stockOf(drug, place),
  ),
)
// place is counted in sellingShops but read in shops by stockOf, so sellingShops has to hold the
// first shops of that table in the same order.
answer(api.querySellerDrugStockList, { keyword: text, ...paging }, ({ keyword, ...query }, caller) =>
  pageOf(
    sellingShops.flatMap((_, place) =>
      productsOf(caller)
        .filter(matches(keyword))
        .map(drug => ({ drug, place })),
    ),
    query,
    ({ drug, place }) => stockOf(drug, place),
  ),
)
// Looked up in the whole table, because a shop stocks drugs of any seller. An unknown id gives an
// empty page.
answer(api.querySenderDrugStockDetailList, { drugId: text, ...paging }, ({ drugId, ...query }, caller) =>
  pageOf(
    ownPlaces(caller).flatMap(place => drugs.filter(({ id }) => id === drugId).flatMap(drug => batchesOf(drug, place))),
    query,
  ),
)
// Fetched outside the loop, so productOf is asked even when no shop matches.
answer(api.querySellerDrugStockDetailList, { drugId: text, shopId: text, ...paging }, ({ drugId, shopId, ...query }, caller) => {
  const drug = productOf(caller, drugId)
  // Shops are sorted out inside flatMap, because filtering first would shift place and with it the
  // counts.
  return pageOf(
    sellingShops.flatMap(({ id }, place) => (!shopId || id === shopId ? batchesOf(drug, place) : [])),
    query,
  )
})
answer(api.syncShopDrugForSingle, () => {})
