/*
 * Answers the calls of the drug store: single drugs, search, the lists and adverts on its pages,
 * favourites, recommendations and pharmacies. Most can be made without signing in, and handlers
 * that know the caller add what is personal, such as the search history or the marks for liked and
 * bought drugs. Drugs come from the catalogue engine or the drugs table, the make-up of the pages
 * from layout, and each list is given its own row function for the shape its page expects.
 */
import { existsSync, readFileSync } from 'node:fs'
import { finds } from '@/common/search'
import { hotlines, serviceTelephone } from '@/common/settings'
import * as api from '@/features/shop/api'
import * as catalogue from '../engines/catalogue'
import { favourites } from '../engines/marks'
import { shopOrders } from '../engines/shopOrders'
import { positionOf, seen, shopSeenFrom, shopsNear } from '../engines/shops'
import { countServedBy } from '../engines/wishes'
import { drugs, type ShelfDrug } from '../tables/drugs'
import { personOf, type Person } from '../tables/people'
import { shops } from '../tables/shops'
import * as layout from '../tables/storefront'
import { answer, answerAnyone, countedPageOf, gone, mallPageOf, pageOf, refuse } from '../wiring/answer'
import { devSection } from '../wiring/dev'
import { count, filled, optional, paging, suited, text } from '../wiring/fields'
import { storedFile } from '../wiring/files'

const { drugOf, hitOf, listedDrug } = catalogue
/**
 * Passed where a list goes out in one piece, with pageSize 0 standing for no limit.
 */
const whole = { pageSize: 0 }

// --- one drug ---------------------------------------------------------------------------------------

const byId = { id: filled }
answerAnyone(api.getDrugInfoDetailShowByDrugId, byId, ({ id }) => catalogue.detailOf(drugOf(id)))
// What arrives as queryParam is looked up with drugOf, just like a drug's id elsewhere.
answerAnyone(api.getDrugInfoDetailShowBySkuId, { queryParam: filled, shopDistance: text, ...seen }, ({ queryParam, shopDistance, ...place }) =>
  catalogue.nearbyOf(drugOf(queryParam), positionOf(place), shopDistance),
)
answerAnyone(api.queryDrugInstructions, { drugId: filled }, ({ drugId }) => catalogue.leafletOf(drugOf(drugId)))
answerAnyone(api.queryProductMaterialByProductIdList, { productId: filled }, ({ productId }) => catalogue.materialsOf(productId))
answerAnyone(api.getPromoteConfig, byId, ({ id }) => ({ describe: catalogue.promotionOf(drugOf(id)) }))
answerAnyone(api.detailsRotationChart, { drugId: filled }, ({ drugId }) => {
  const { drugImgUrl } = drugOf(drugId)
  // A drug without a picture gives an empty list, so the client never gets an entry with no
  // address.
  return drugImgUrl ? [{ url: drugImgUrl }] : []
})
answerAnyone(api.getProductPurchaseLimitByProductId, byId, ({ id }) => catalogue.limitOf(drugOf(id)))
answerAnyone(api.drugAccessRecord, () => null)

// --- search -----------------------------------------------------------------------------------------

answerAnyone(api.drugSearch, { keyword: text, searchType: count }, ({ keyword, searchType }, caller) => {
  // Comes before remember, so scanned bar codes do not end up in the search history.
  if (searchType === api.searchTypes.barCode) return mallPageOf(catalogue.drugsByBarCode(keyword), whole, hitOf)
  // Needs a signed-in caller to keep the word for, and skips the empty search.
  if (caller && keyword) catalogue.remember(caller.id, keyword)
  return mallPageOf(catalogue.searchDrugs(keyword), whole, hitOf)
})
// drugsOfClass holds ids, which the row function turns into drugs. An unknown code gives an empty
// page.
answerAnyone(api.getClassificationByCode, { code: filled }, ({ code }) => mallPageOf(layout.drugsOfClass.get(code) ?? [], whole, id => hitOf(drugOf(id))))
answerAnyone(api.queryThink, { text: filled }, ({ text }) => catalogue.wordsFor(text))
answerAnyone(api.saveAssociateRecoChoose, () => null)

// Cut to ten when read; clearing works on the whole history.
answer(api.querySearchHistory, (_, { id }) => catalogue.historyOf(id).slice(0, 10))
answer(api.clearHistory, (_, { id }) => catalogue.clearHistoryOf(id))
answerAnyone(api.hotDrug, () => ({ today: layout.hotDrugs.map(({ id, drugName, spec }) => ({ dimDrugId: id, dimDrugName: drugName, dimDrugSpec: spec })) }))
answerAnyone(api.hotWord, () => ({ today: layout.hotWords.map(keyword => ({ keyword })) }))
answerAnyone(api.queryFindRecoList, () => layout.findWords.map(drugName => ({ drugName })))

const tags = layout.hotWords.map((label, place) => ({ id: `tag${place + 1}`, label }))
answerAnyone(api.getHotSearchTag, () => tags[0])
answerAnyone(api.queryListBySearchTag, { keyword: text, ...paging }, ({ keyword, ...query }) => {
  // The matching tags come first, then the catalogue's words. The Set drops words found in both,
  // which matters because the label also serves as the row's id.
  const words = [...new Set([...tags.map(({ label }) => label).filter(label => finds(keyword, label)), ...catalogue.wordsFor(keyword)])]
  return pageOf(
    words.map(label => ({ id: label, label })),
    query,
  ).dataList
})

/** Only the photos of the catalogue can be read here. */
const photo = suited(text, address => /\/files\/[\w-]+\.\w+$/.test(address), '文件地址有误')
answer(api.generalBasicOCR, { str: photo }, ({ str }) => {
  const file = storedFile(str)
  // A missing file gives false and no exception, and the search below then matches nothing.
  const content = existsSync(file) && readFileSync(file)
  // A photo is recognised only if its bytes equal those of a drug's picture; the same picture
  // saved again in another size or format would not match.
  const drug = drugs.find(({ drugImgUrl }) => content && drugImgUrl && content.equals(readFileSync(`public${drugImgUrl}`)))
  if (!drug) return refuse('没有识别到文字')
  // The drug's name differs from the maker and the spec by the height of its box, 40 against 16.
  return {
    TextDetections: [drug.factoryName, drug.drugName, drug.spec].map(DetectedText => ({
      DetectedText,
      ItemPolygon: { Width: 200, Height: DetectedText === drug.drugName ? 40 : 16 },
    })),
  }
})
// Picks by position, so the drugs table needs at least 37 entries.
devSection('药品条形码和可以识别的照片', () => [drugs[14], drugs[36]].map(({ drugName, barCode, drugImgUrl }) => ({ text: `${drugName}　${barCode}`, file: drugImgUrl })))

// --- lists of drugs ---------------------------------------------------------------------------------

answerAnyone(api.getClassification, () => layout.classes)
answerAnyone(api.getModularConfig, () => layout.modules)
answerAnyone(api.queryAdvertiseList, { advertiseType: text }, ({ advertiseType }) =>
  mallPageOf(
    layout.adverts.filter(advert => advert.advertiseType === advertiseType),
    whole,
  ),
)
// Names the fields to send, so the kinds of a tab stay on the server; queryRecommendDrugList reads
// them there.
answerAnyone(api.queryTabsList, () => mallPageOf(layout.tabs, whole, ({ id, tabName, tagFileUrl }) => ({ id, tabName, tagFileUrl })))

/**
 * flatMap sorts out and converts in one step: a favourite that is not a drug becomes an empty list
 * and vanishes.
 */
const favouriteDrugs = (userId: string) => favourites.of(userId).flatMap(({ favoriteType, favObjectId }) => (favoriteType === 'DRUG' ? [favObjectId] : []))
/**
 * Only paid orders count. A drug bought twice is listed twice, so whoever needs each one once has
 * to remove the repeats.
 */
const boughtDrugs = (caller: Person) =>
  shopOrders.of(caller, 'buyer').flatMap(({ payState, dtlList }) => (payState === 'FINISH_PAYMENT' ? dtlList.map(({ dimDrugId }) => dimDrugId) : []))

answerAnyone(api.queryRecommendDrugList, { tabsId: text, ...paging }, ({ tabsId, ...query }, caller) => {
  // An unknown or empty tab leaves kinds undefined, and then all drugs are offered.
  const kinds = layout.tabs.find(({ id }) => id === tabsId)?.kinds
  // Visitors get two empty lists, so no drug is marked as liked or bought. Both are fetched once
  // here and not again for each row.
  const [liked, bought] = caller ? [favouriteDrugs(caller.id), boughtDrugs(caller)] : [[], []]
  const wanted = kinds ? drugs.filter(({ kind }) => kinds.includes(kind)) : drugs
  return mallPageOf(wanted, query, drug => catalogue.feedDrug(drug, { liked: liked.includes(drug.id), bought: bought.includes(drug.id) }))
})

answerAnyone(api.getGtDrugList, { drugName: text, ...paging }, ({ drugName, ...query }) => pageOf(catalogue.drugsNamed(drugName), query, listedDrug))
// Without a keyword the whole table is paged and the search is not asked.
answer(api.queryXtDrugInfoList, { keyword: text, ...paging }, ({ keyword, ...query }) =>
  countedPageOf(keyword ? catalogue.searchDrugs(keyword) : drugs, query, catalogue.foundDrug),
)
answer(api.queryFavouriteDrugs, { keyword: text, ...paging }, ({ keyword, ...query }, { id }) =>
  pageOf(
    favouriteDrugs(id)
      .map(drugOf)
      .filter(({ drugName }) => finds(keyword, drugName)),
    query,
    drug => ({ ...listedDrug(drug), drugCatalogName: drug.kind }),
  ),
)

/**
 * One test for each named list. The Record type ties the keys to api.namedLists, so a list added
 * there will not compile until it has a test here.
 */
const lists: Record<keyof typeof api.namedLists, (drug: ShelfDrug) => boolean> = {
  // Goes by the number in the id: 31 is in, 30 is not.
  queryNewDrugList: ({ id }) => Number(id.slice(1)) > 30,
  // Asks listedDrug for the former price, so this list agrees with what its rows show.
  queryDownPriceDrugList: drug => !!listedDrug(drug).orgPrice,
  querySpecificDrugList: ({ otcType }) => otcType === 'Rx',
  querySameDrugList: () => true,
}
// Object.keys returns plain strings, hence the cast. The lists differ only in their test, so one
// loop registers them all.
for (const name of Object.keys(lists) as (keyof typeof lists)[]) {
  answerAnyone(api.namedLists[name], { keyword: text, ...paging }, ({ keyword, ...query }) => pageOf(catalogue.drugsNamed(keyword).filter(lists[name]), query, listedDrug))
}
answerAnyone(api.queryAppSpecialTopicById, byId, ({ id }) => {
  // An unknown topic ends in gone, and only the two fields named below leave the server.
  const { activityContent } = layout.topics.find(topic => topic.id === id) ?? gone('专题不存在')
  return { id, activityContent }
})
answerAnyone(api.queryAppSpecialTopicDtDrugList, { id: text, ...paging }, ({ id, ...query }) => pageOf(layout.drugsOfTopic(id), query, catalogue.topicDrug))

answer(api.queryOrderNumber, (_, caller) => {
  // Fetched once and counted four times. The names of the answer are not those of the states:
  // finishPayment counts orders in WAIT_SHIP, and signed those in FINISH.
  const own = shopOrders.of(caller, 'buyer')
  const countOf = (state: string) => own.filter(({ dealState }) => dealState === state).length
  return { waitPay: countOf('WAIT_PAY'), finishPayment: countOf('WAIT_SHIP'), shipped: countOf('SHIPPED'), signed: countOf('FINISH') }
})

// Repeats are removed before the cut. Otherwise a drug bought twice would take both places: from
// a, a, b the Set gives a and b.
answer(api.getRecoDrugInfo, (_, caller) => ({
  recoDrugBuy: [...new Set(boughtDrugs(caller))].slice(0, 2).map(id => hitOf(drugOf(id))),
  recoDrugHot: layout.hotDrugs.map(hitOf),
}))

// --- pharmacies and pharmacists ---------------------------------------------------------------------

answerAnyone(api.queryNearShopList, { keyword: text, shopDistance: text, ...seen, ...paging }, ({ keyword, shopDistance, pageNo, pageSize, ...place }) =>
  pageOf(shopsNear(positionOf(place), keyword, shopDistance), { pageNo, pageSize }, ({ shopId, ...shop }) => shop),
)
// No place is passed, so the shops are sought by keyword alone. shopId is taken off each row
// before it goes out.
answerAnyone(api.queryDrugSeShopList, { keyword: text, ...paging }, ({ keyword, ...query }) => pageOf(shopsNear(undefined, keyword), query, ({ shopId, ...shop }) => shop))
answerAnyone(api.getShop, byId, ({ id }) => {
  const { shopId, ...shop } = shopSeenFrom(id)
  // The assertion needs this person to stay in the people table: the lookup runs for each shop,
  // though only s1 shows a pharmacist.
  const pharmacist = personOf('2101')!
  return {
    ...shop,
    imgAttachList: shop.files ? [{ originFileUrl: shop.files }] : [],
    phList: id === 's1' ? [{ doctorName: pharmacist.userName, qrcodeUrl: '/static/imgs/online-medicine/tengxunQRCode.png' }] : [],
  }
})
const partnerHospitals = [
  { name: '澄江市人民医院', address: '澄江市健康路1号', grade: '3A' },
  { name: '澄江大学附属医院', address: '澄江市学府路30号', grade: '3A' },
]
// Shops with an odd number send, those with an even one do not: s3 does, s4 does not.
answerAnyone(api.checkShopSendAble, byId, ({ id }) => Number(id.slice(1)) % 2 === 1)
// The remainder tells how many hospitals to skip: s3 skips none and shows both, s1 shows the
// second, s2 shows none.
answerAnyone(api.queryMatchHospitalListByShopId, byId, ({ id }) => partnerHospitals.slice(Number(id.slice(1)) % 3))

answerAnyone(api.getShopPhoneNumber, { applied: text }, ({ applied }) => {
  // CONTACT_US_SHOP_s1 gives s1. Text of another form makes match return null, and the empty array
  // lets shop become undefined without an exception.
  const [, shop] = applied.match(/^CONTACT_US_SHOP_(.+)$/) ?? []
  // A shop without a telephone of its own falls back to the service number.
  if (shop) return shopSeenFrom(shop).telephone ?? serviceTelephone
  return applied === 'CONTACT_US_ORDER_COMMON' ? hotlines.join(',') : serviceTelephone
})

answerAnyone(api.countOrderByDoctor, byId, ({ id }) => countServedBy(id))
answerAnyone(api.queryUserTagList, { id: optional(text) }, () => ['慢病用药', '合理用药', '耐心细致'].map(tagName => ({ tagName })))

// --- a few of many ----------------------------------------------------------------------------------

const shuffled = <T>(rows: T[]) =>
  rows
    .map(row => [Math.random(), row] as const)
    .sort(([a], [b]) => a - b)
    .map(([, row]) => row)

// shuffled draws one random key per row and sorts by that. It sorts a mapped copy, so the drugs
// table, which is read by position elsewhere, keeps its order.
answerAnyone(api.queryRandomDrugInfoList, paging, query => pageOf(shuffled(drugs), query, catalogue.foundDrug))
// A shop without a picture still gets one entry in fileImgs, with empty text as its address.
answer(api.querRandomShopList, paging, query =>
  pageOf(shuffled(shops), query, ({ id, shopName, files = '' }) => ({ id, nickName: shopName, fileImgs: [{ realAccessUrl: files, attachId: id }] })),
)
answer(api.getDrugCount, () => drugs.length)
answer(api.getShopCount, () => shops.length)
