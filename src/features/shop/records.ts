import type { Flag } from '@/common/records'

/** A pharmacy of the chain. */
export interface Shop {
  id: string
  shopName: string
  address: string
  /** Metres from the position sent with the request; empty when the server knows none. */
  distance?: number | string
  workTime?: string
  telephone?: string
  /** BD-09. */
  longitude?: number
  latitude?: number
  description?: string
  /** "1" for a designated pharmacy of the medical insurance. */
  insuranced?: string
  drugKindCnt?: number
  /** The main picture's path. */
  files?: string
  imgAttachList?: { originFileUrl: string }[]
  phList?: { doctorName: string; qrcodeUrl: string }[]
  companyId?: string
}

/** A hospital that works with a pharmacy. */
export interface PartnerHospital {
  name: string
  address: string
  /** By the dictionary of hospital levels. */
  grade: string
}

/** A pharmacy as the orders name it. */
export type PrescriptionShop = Shop & { shopId: string }

export type OtcType = 'Rx处方' | 'Rx' | 'OTC' | '甲类OTC' | 'OTC_A' | '乙类OTC' | 'OTC_B' | 'OTHER' | ''

const otcLabels: Record<string, string> = { OTC_A: '甲类OTC', OTC_B: '乙类OTC' }

/** The servers spell "Rx" in several ways. */
export const isPrescribed = (otcType = '') => /^(rx|处方)/i.test(otcType)
/** What a drug's class is called; one without a name here stands for itself. */
export const getOTCType = (otcType = '') => (isPrescribed(otcType) ? '处方药' : (otcLabels[otcType] ?? otcType))

/** Takes the place of a price while a drug is being restocked; it isn't sold then. */
export const RESTOCKING = '补货中'

/** How the shop sells a drug: at once, on reservation, after a word with the pharmacist, or not at all, so that it can only be wished for. */
export type SaleRule = '0' | '1' | '2' | '3'

type Pictures = { originFileUrl: string }[]

/** A drug as the servers write it. Each list has names of its own for the same things; `toDrug` reads them all. */
export interface CatalogDrug {
  id?: string
  dimDrugId?: string
  drugId?: string
  dataId?: string
  drugName: string
  tradeName?: string
  spec?: string
  drugSpec?: string
  factoryName?: string
  drugFactory?: string
  packageUnit?: string
  drugPackage?: string
  otcType?: OtcType
  /** What it is used in, such as "内分泌". */
  catalogName?: string
  drugCatalogName?: string
  /** Values of the dictionary of special kinds, with commas between. */
  specialDrugTypeStr?: string
  /** In yuan, or "补货中". An empty text shows no price. */
  price?: number | string
  drugPrice?: number | string
  sellPrice?: number | string
  /** What it cost before. */
  orgPrice?: number | string
  markedPrice?: number | string
  drugImgUrl?: string
  productImgUrl?: string
  fileList?: Pictures
  medias?: Pictures
  /** What it helps against, as markup. */
  drugDisease?: string
  /** "1": pharmacies sell it; "0": it is in stock. */
  stockFlag?: Flag | ''
  /** "1": the chain's online mall sells it too. */
  eShopFlag?: Flag
}

/** A drug as the app knows it, whichever list it came from. */
export interface Drug {
  id: string
  drugName: string
  tradeName: string
  spec: string
  factoryName: string
  packageUnit: string
  otcType: OtcType
  /** In yuan; nothing when none is to be shown. */
  price?: number | typeof RESTOCKING
  /** A higher price that it had before, struck through. */
  usualPrice?: number
  /** The path of its first picture; empty when it has none. */
  picture: string
  drugDisease: string
}

export function toDrug(drug: CatalogDrug): Drug {
  const { drugName, tradeName = '', otcType = '', drugDisease = '' } = drug
  const written = drug.sellPrice ?? drug.drugPrice ?? drug.price ?? RESTOCKING
  const price = written === '' ? undefined : Number(written) || RESTOCKING
  const usual = Number(drug.orgPrice || drug.markedPrice)
  return {
    // A line of an order has an id of its own beside the drug's.
    id: drug.dimDrugId || drug.drugId || drug.dataId || drug.id || '',
    drugName,
    tradeName,
    spec: drug.spec || drug.drugSpec || '',
    factoryName: drug.factoryName || drug.drugFactory || '',
    packageUnit: drug.packageUnit || drug.drugPackage || '',
    otcType,
    price,
    usualPrice: typeof price === 'number' && usual > price ? usual : undefined,
    picture: drug.drugImgUrl || drug.productImgUrl || drug.fileList?.[0]?.originFileUrl || drug.medias?.[0]?.originFileUrl || '',
    drugDisease,
  }
}

/** A drug of an order: what is sold, how many, by which pharmacy, and for how much. Without a price the sums are empty. */
export interface ShopDrugLine {
  dimDrugId: string
  drugName: string
  drugFactory: string
  drugPackage: string
  drugImgUrl: string
  spec: string
  otcType: OtcType
  drugNum: number
  markedPrice: number | ''
  sellPrice: number | ''
  shopId: string
  shopName: string
}

/** A drug that the catalogue shows on its own page. */
export interface DrugDetail extends CatalogDrug {
  id: string
  applicationRules: SaleRule
  ifShelves: Flag
  ifShow: Flag
  /** The pharmacy that sells it online. */
  shopId?: string
}

/** How a drug is sold now: one that isn't offered, or is being restocked, can only be wished for. */
export const saleRuleOf = ({ applicationRules, ifShelves, ifShow, price }: DrugDetail): SaleRule =>
  ifShelves === '1' && ifShow === '1' && Number(price) > 0 && ['0', '1', '2'].includes(applicationRules) ? applicationRules : '3'

/** A drug as the base server has it. */
export interface DrugNearby extends CatalogDrug {
  /** Pharmacies that have it, the nearest first. */
  nearShopList?: Shop[]
}

/** A frame that lies over a drug's pictures. */
export interface DrugMaterial {
  materialType: 'stamp' | (string & {})
  indexPageFileUrl: string
  detailPageFileUrl: string
  showStatus: Flag
}

/** A drug of the home's feed, and why it is there. */
export interface FeedDrug extends CatalogDrug {
  productLabelRespList?: { id: string; labelName: string; showPosition: 'CURRENT_LINE' | (string & {}) }[]
  productMaterialRespList?: DrugMaterial[]
  type?: 'PURCHASED' | 'FAVORITE' | 'PRODUCT_LABEL'
}

export type AdvertType = 'OPEN_SCREEN_ADVERTISE' | 'BANNER_ADVERTISE' | 'INDEX_PAGE_RECOMMEND_ADVERTISE'

export interface ShopAdvert {
  id: string
  advertiseType: AdvertType
  targetTerminal: 'WECHAT_MINI_PROGRAM' | (string & {})
  /** A page of the app, a web address, or a page of the mini program. */
  targetUrl?: string
  miniProgramId?: string
  fileUrl?: string
  /** Its place in the feed, from 1. */
  showPosition?: number
  /** A picture; anything else advertises a drug. */
  advertiseContentType?: 'IMAGE_ADVERTISE' | (string & {})
  drugId?: string
  drugName?: string
  drugImgUrl?: string
  productMaterialRespList?: DrugMaterial[]
}

/** A class of drugs, with those below it. */
export interface DrugClass {
  id: string
  classificationName: string
  classificationCode: string
  classificationImgUrl?: string
  childrens?: DrugClass[]
}

/** A place of the shop's pages that the server fills; "5" heads the classes. */
export interface ModularConfig {
  showPosition: string
  isShow: boolean
  details: { detailsImgUrl: string; detailsUrl?: string }[]
}

/** How many of a drug one order may hold; an empty bound is none. */
export interface PurchaseLimit {
  id: string
  productId: string
  puerchaseMinNum?: number | string
  puerchaseMaxNum?: number | string
}

/** The sections of a drug's leaflet, in their order. */
export const leafletSections = {
  genericName: '通用名',
  tradeName: '药品名称',
  chemicalName: '化学名',
  englishName: '英文名称',
  pinyin: '汉语拼音',
  validity: '有效期',
  descriptionNote: '性状',
  composition: '成分',
  indications: '适应症',
  dosageAndAdministration: '用法用量',
  adverseReaction: '不良反应',
  contraindications: '禁忌',
  precaution: '注意事项',
  pregnantAndLactation: '孕妇与哺乳期妇女用药',
  childrenPatient: '儿童用药',
  elderlyPatient: '老年用药',
  interactions: '药物相互作用',
  overdosage: '药物过量',
  pharmacologicalActions: '药理毒理',
  phamacokinetics: '药代动力学',
  drugApprovalNumber: '批准文号',
  otherDesc: '其他说明',
}
export type Leaflet = Partial<Record<keyof typeof leafletSections, string>>

/** How far a place is: nothing when unknown, metres below a kilometre. */
export function distanceText(distance?: number | string | null, [metre, kilometre] = ['m', 'km']) {
  const metres = Number(distance)
  if (!metres) return ''
  return metres < 1000 ? `${distance}${metre}` : `${(metres / 1000).toFixed(2)}${kilometre}`
}

/** A drug as the customer named it. */
export type WishDrugLine = Pick<CatalogDrug, 'drugName' | 'drugSpec' | 'drugFactory' | 'packageUnit' | 'drugImgUrl'> & {
  id: string
  drugId: string
  drugNum: number
  /** 0 where the shop named none. */
  price: number
}

// --- its cards in chats -----------------------------------------------------------------------------

export interface SentDrug {
  id: string
  otcType?: string
  drugName: string
  price?: number | ''
  spec?: string
  packageUnit?: string
  factoryName?: string
  productImgUrl?: string
}

interface SentShop {
  id: string
  shopName: string
  address: string
  workTime?: string
  telephone?: string
}

export interface SentWish {
  /** Empty when the customer described the drug in words alone. */
  drug: { drugFactory?: string; drugId?: string; drugName?: string; drugSpec?: string; productImgUrl?: string }
  imgs?: { realAccessUrl: string }[]
  spec?: string
  /** The wish order. */
  dataId: string
}

declare module '@/platform/chat/records' {
  interface MessageContents {
    ONLINE_MEDICINE_DRAGINFO: SentDrug
    RECOMMEND_SHOP: SentShop
    DRUG_SEARCH_ONLINE_REQUEST: SentWish
    DRUG_SEARCH_ONLINE_REQUIRE: SentWish
  }
  interface CurGuestbook {
    /** A drug to send into the board. */
    drug?: SentDrug
  }
}
