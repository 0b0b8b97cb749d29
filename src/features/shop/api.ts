import { actsOn, del, get, post } from '@/common/api'
import * as base from '@/common/endpoints/base'
import * as presc from '@/common/endpoints/presc'
import type { CountedPage, MallPage, PageQuery, PageResult, UploadedFile } from '@/common/records'
import type {
  AdvertType,
  CatalogDrug,
  DrugClass,
  DrugDetail,
  DrugMaterial,
  DrugNearby,
  FeedDrug,
  Leaflet,
  ModularConfig,
  PartnerHospital,
  PurchaseLimit,
  Shop,
  ShopAdvert,
  WishDrugLine,
} from './records'

const { postOnce } = actsOn('wishes')

/** The phone's position in BD-09, as text; nothing where the user keeps it. */
export interface Seen {
  longitude?: string
  latitude?: string
}

// --- one drug ---------------------------------------------------------------------------------------

export const getDrugInfoDetailShowByDrugId = get<{ id: string }, DrugDetail>(`${base.getDrugInfoDetailShowByDrugId}/:id`)
/** The drug as the base server has it, and the pharmacies that have it, all of them or those within so many metres. */
export const getDrugInfoDetailShowBySkuId = post<{ queryParam: string; shopDistance?: string } & Seen, DrugNearby>(base.getDrugInfoDetailShowBySkuId)
export const queryDrugInstructions = get<{ drugId: string }, Leaflet | null>(`${base.queryDrugInstructions}/:drugId`)
/** The frames of a drug's pictures; only those with `showStatus` "1" are shown. */
export const queryProductMaterialByProductIdList = post<{ productId: string }, DrugMaterial[]>(base.queryProductMaterialByProductIdList)
/** A text about the drug, as markup. */
export const getPromoteConfig = get<{ id: string }, { describe?: string } | null>(`${base.getPromoteConfig}/:id`, '$getRequest')
/** The pictures that stand in the place of such a text. */
export const detailsRotationChart = get<{ drugId: string }, { url: string }[]>(`${base.detailsRotationChart}?type=1`, '$getRequest')
export const getProductPurchaseLimitByProductId = post<{ id: string }, PurchaseLimit | null>(base.getProductPurchaseLimitByProductId)
/** Notes that a user looked at a drug. */
export const drugAccessRecord = post<{ tenementId: 1; dimDrugId: string; dimDrugName: string; createBy: string }, null>(base.queryOnlineShopDrugAccessRecord)

// --- search -----------------------------------------------------------------------------------------

export const searchTypes = { keyword: 1, barCode: 2 } as const
/** All hits at once. */
export const drugSearch = get<{ keyword: string; searchType: number; cloudUserId: string }, MallPage<CatalogDrug>>(`${base.drugSearch}?tenementId=1`)
export const getClassificationByCode = get<{ code: string }, MallPage<CatalogDrug>>(`${base.getClassificationByCode}/1/:code`)
/** Words that a text may become. */
export const queryThink = get<{ text: string }, string[]>(`${base.queryThink}/:text`)
/** Notes which of these words a user took. */
export const saveAssociateRecoChoose = post<{ drugName: string }, null>(base.saveAssociateRecoChoose)

export const querySearchHistory = get<{ cloudUserId: string }, string[]>(`${base.querySearchHistory}?size=10`)
export const clearHistory = del<{ cloudUserId: string }, null>(`${base.clearHistory}/:cloudUserId`)
/** What people look for today: drugs, and words. */
export const hotDrug = get<object, { today: { dimDrugId: string; dimDrugName: string; dimDrugSpec?: string }[] }>(`${base.hotDrug}?tenementId=1&size=10`)
export const hotWord = get<object, { today: { keyword: string }[] }>(`${base.hotWord}?tenementId=1&size=10`)
/** The words that take turns in the home's search box. */
export const queryFindRecoList = post<object, { drugName: string }[]>(base.queryFindRecoList)

export interface SearchTag {
  id: string
  label: string
}
export const getHotSearchTag = post<{ id: string }, SearchTag | null>(base.getHotSearchTag, 'userId')
export const queryListBySearchTag = post<PageQuery & { keyword: string }, SearchTag[]>(base.queryListBySearchTag)

/** The words on a photo, by its complete address. */
export const generalBasicOCR = post<{ str: string }, { TextDetections?: { DetectedText: string; ItemPolygon: { Width: number; Height: number } }[] }>(
  base.generalBasicOCR,
  'userId',
)

// --- lists of drugs ---------------------------------------------------------------------------------

export const getClassification = get<object, DrugClass[]>(`${base.getClassification}?attribute=1`)
export const getModularConfig = post<{ tenementId: '1' }, ModularConfig[]>(base.getModularConfig)

type InApp = { pageNo: 0; pageSize: 0; publishTerminal: 'DRUG_SE_APP' }
/** All that is published for the app. */
export const inApp: InApp = { pageNo: 0, pageSize: 0, publishTerminal: 'DRUG_SE_APP' }
export const queryAdvertiseList = post<InApp & { advertiseType: AdvertType }, MallPage<ShopAdvert>>(base.queryAdvertiseList)
export const queryTabsList = post<InApp, MallPage<{ id: string; tabName: string; tagFileUrl?: string }>>(base.queryTabsList)
/** The drugs of a tab; without one those recommended to the user. */
export const queryRecommendDrugList = post<PageQuery & { cloudUserId: string; tabsId: string }, MallPage<FeedDrug>>(base.queryRecommendDrugList)

/** The catalogue by the name of a drug. */
export const getGtDrugList = post<PageQuery & { drugName?: string }, PageResult<CatalogDrug>>(base.getGtDrugList)
/** The same for the pharmacist; `lastRow` is how many rows are there already. */
export const queryXtDrugInfoList = post<PageQuery & { keyword: string; lastRow: number }, CountedPage<CatalogDrug>>(base.queryXtDrugInfoList)
export const queryFavouriteDrugs = post<PageQuery & { id: string; keyword?: string }, PageResult<CatalogDrug>>(base.queryDrugInfoList, 'userId')

/** The lists that links of the server name by their key. */
const namedList = post<PageQuery & { id: string; keyword: string }, PageResult<CatalogDrug>>
export const namedLists = {
  queryNewDrugList: namedList(base.queryNewDrugList),
  queryDownPriceDrugList: namedList(base.queryDownPriceDrugList),
  querySpecificDrugList: namedList(base.querySpecificDrugList),
  querySameDrugList: namedList(base.querySameDrugList),
}
export const queryAppSpecialTopicById = post<{ id: string }, { id: string; activityContent?: string }>(base.queryAppSpecialTopicById)
export const queryAppSpecialTopicDtDrugList = post<PageQuery & { id: string }, PageResult<CatalogDrug>>(base.queryAppSpecialTopicDtDrugList)

/** What may go with a purchase: bought before, looked for, of the same name or maker, and what others buy. */
export type RecommendedDrugs = Partial<Record<'recoDrugBuy' | 'recoDrugSearch' | 'recoDrugSameName' | 'recoDrugSameFactory' | 'recoDrugHot', CatalogDrug[]>>
export const getRecoDrugInfo = post<{ id: string }, RecommendedDrugs>(base.getRecoDrugInfo, 'userId')

// --- pharmacies and pharmacists ---------------------------------------------------------------------

export interface ShopQuery extends PageQuery, Seen {
  keyword?: string
  /** A radius in metres, as text. */
  shopDistance?: string
}
export const queryNearShopList = post<ShopQuery, PageResult<Shop>>(base.queryNearShopList)
export const queryDrugSeShopList = post<PageQuery & { keyword?: string }, PageResult<Shop>>(base.queryDrugSeShopList)
export const getShop = post<{ id: string }, Shop>(base.getShop)
/** Whether a pharmacy delivers to the home. */
export const checkShopSendAble = post<{ id: string }, boolean>(presc.checkShopSendAble)
export const queryMatchHospitalListByShopId = post<{ id: string }, PartnerHospital[]>(presc.queryMatchHospitalListByShopId)
/** Telephone numbers, joined by commas; `contact.ts` names what they are asked for. */
export const getShopPhoneNumber = get<{ applied: string }, string>(base.getShopPhoneNumber)

/** How many wishes a pharmacist has served. */
export const countOrderByDoctor = post<{ id: string }, number>(base.countOrderByDoctor)
export const queryUserTagList = post<{ id: string }, { tagName: string }[]>(base.queryUserTagList)

export const queryOrderNumber = get<object, Record<'waitPay' | 'finishPayment' | 'shipped' | 'signed', number>>(base.queryOrderNumber, 'userId')

export interface NewWish {
  contactPhone: string
  dataBelong: 'ZTQ'
  reqFromRole: 'NORMAL'
  sourceFrom: 'APP'
  reqDesc?: string
  cloudUserId: string
  /** The ids of uploaded pictures. */
  fileList?: string[]
  dtlList?: Omit<WishDrugLine, 'id' | 'drugImgUrl'>[]
}
/** Answers the wish's id. */
export const submitRequireOrderByPatient = postOnce<NewWish, string>(base.submitRequireOrderByPatient)

export const queryRandomDrugInfoList = post<PageQuery & { shopId?: string }, PageResult<CatalogDrug>>(base.queryRandomDrugInfoList)
export const querRandomShopList = post<PageQuery, PageResult<{ id: string; nickName: string; fileImgs?: UploadedFile[] }>>(base.querRandomShopList)
export const getDrugCount = post<{ id: string }, number>(base.getDrugCount)
export const getShopCount = post<{ id: string }, number>(base.getShopCount)
