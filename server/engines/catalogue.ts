import { finds } from '@/common/search'
import {
  RESTOCKING,
  saleRuleOf,
  type CatalogDrug,
  type DrugDetail,
  type DrugMaterial,
  type DrugNearby,
  type FeedDrug,
  type Leaflet,
  type PurchaseLimit,
  type Shop,
} from '@/features/shop/records'
import type { Position } from '@/platform/position'
import { drugs, drugsById, priceOf, specialKinds, type ShelfDrug } from '../tables/drugs'
import { frames } from '../tables/storefront'
import { gone, refuse } from '../wiring/answer'
import { shopsNear } from './shops'

// The one catalogue of drugs. Each of the chain's lists tells of them in words of its own.

export const drugOf = (id: string) => drugsById.get(id) ?? gone('药品不存在')

// --- views ------------------------------------------------------------------------------------------

const pictures = ({ drugImgUrl }: ShelfDrug) => (drugImgUrl ? [{ originFileUrl: drugImgUrl }] : [])
/** Some cost more before. */
const formerPrice = ({ id, price }: ShelfDrug) => (id.endsWith('5') && price ? (Number(price) * 1.2).toFixed(1) : undefined)
const amountOf = (drug: ShelfDrug) => (priceOf(drug) === RESTOCKING ? RESTOCKING : Number(drug.price) || '')

/** As the drug's own page has it. */
export const detailOf = (drug: ShelfDrug): DrugDetail => ({
  id: drug.id,
  drugName: drug.drugName,
  spec: drug.spec,
  factoryName: drug.factoryName,
  packageUnit: drug.packageUnit,
  price: amountOf(drug),
  otcType: drug.otcType,
  fileList: pictures(drug),
  applicationRules: drug.saleRule ?? (drug.otcType === 'Rx' ? '1' : '0'),
  ifShelves: drug.missing === 'OUT_OF_STOCK' ? '0' : '1',
  ifShow: '1',
  shopId: 's1',
})

/** As searches, recommendations and classes have it. */
export const hitOf = (drug: ShelfDrug): CatalogDrug => ({
  drugId: drug.id,
  drugName: drug.drugName,
  drugSpec: drug.spec,
  factoryName: drug.factoryName,
  packageUnit: drug.packageUnit,
  drugPrice: priceOf(drug),
  orgPrice: formerPrice(drug),
  otcType: drug.otcType,
  medias: pictures(drug),
})

/** As the lists of the base server have it. */
export const listedDrug = (drug: ShelfDrug): CatalogDrug => ({
  id: drug.id,
  drugName: drug.drugName,
  tradeName: drug.tradeName,
  spec: drug.spec,
  factoryName: drug.factoryName,
  packageUnit: drug.packageUnit,
  price: priceOf(drug),
  orgPrice: formerPrice(drug),
  otcType: drug.otcType,
  specialDrugTypeStr: specialKinds[drug.id],
  drugImgUrl: drug.drugImgUrl,
  drugDisease: `<b>适应症</b> ${drug.indication}`,
})

/** The same with what the drug finder tells of it. */
export const foundDrug = (drug: ShelfDrug): CatalogDrug => ({
  ...listedDrug(drug),
  catalogName: drug.kind,
  stockFlag: drug.missing ? '' : drug.otcType === 'Rx' ? '0' : '1',
  eShopFlag: Number(drug.id.slice(1)) % 4 ? '0' : '1',
})

/** As the drugs of a topic, whose rows have ids of their own. */
export const topicDrug = ({ id, ...drug }: ShelfDrug, place: number): CatalogDrug => ({ ...listedDrug({ id, ...drug }), id: `row${place + 1}`, dataId: id })

const materialsFor = (file?: string): DrugMaterial[] => (file ? [{ materialType: 'stamp', indexPageFileUrl: file, detailPageFileUrl: file, showStatus: '1' }] : [])
export const materialsOf = (drugId: string) => materialsFor(frames[drugId])

const label = (labelName: string) => ({ id: labelName, labelName, showPosition: 'CURRENT_LINE' as const })

/** As the home's feed has it, with the reason why this user sees it. */
export function feedDrug(drug: ShelfDrug, { bought, liked }: { bought: boolean; liked: boolean }): FeedDrug {
  const type = bought ? 'PURCHASED' : liked ? 'FAVORITE' : 'PRODUCT_LABEL'
  const productLabelRespList = type === 'PRODUCT_LABEL' && drug.limit ? [label(`限购${drug.limit[1]}件`)] : []
  return {
    id: drug.id,
    drugName: drug.drugName,
    drugSpec: drug.spec,
    factoryName: drug.factoryName,
    price: priceOf(drug),
    otcType: drug.otcType,
    drugImgUrl: drug.drugImgUrl,
    type,
    productLabelRespList,
    productMaterialRespList: materialsOf(drug.id),
  }
}

/** Not every pharmacy has everything. */
const has = (shop: Shop, { id, missing }: ShelfDrug) => !missing && !!((Number(id.slice(1)) + Number(shop.id.slice(1))) % 3)
/** Whether a pharmacy has all the drugs of an order. */
export const hasAll = (shop: Shop, lines: { drugId: string }[]) => lines.every(({ drugId }) => has(shop, drugOf(drugId)))

export const nearbyOf = (drug: ShelfDrug, position?: Position, within?: string): DrugNearby => ({
  ...foundDrug(drug),
  productImgUrl: drug.drugImgUrl,
  fileList: pictures(drug),
  nearShopList: shopsNear(position, '', within).filter(shop => has(shop, drug)),
})

export const leafletOf = (drug: ShelfDrug): Leaflet => ({
  genericName: drug.commonName,
  tradeName: drug.tradeName,
  validity: '24个月',
  indications: drug.indication,
  dosageAndAdministration: drug.otcType === 'Rx' ? '请遵医嘱使用，不得自行增减剂量。' : '请按包装所示剂量使用；症状未缓解时请咨询医师或药师。',
  adverseReaction: '偶见轻微胃肠道不适，一般停药后可自行缓解。如出现皮疹、呼吸困难等过敏表现，请立即停药并就医。',
  contraindications: '对本品任何成份过敏者禁用。',
  precaution:
    '1.服用前请仔细阅读说明书，并在医师或药师指导下使用。2.正在使用其他药品时，请先咨询医师或药师，以免发生药物相互作用。3.肝肾功能不全者慎用，必要时应减量并监测肝肾功能。4.性状发生改变时禁止使用。5.请将本品放在儿童不能接触的地方，儿童必须在成人监护下使用。6.如服用过量或出现严重不良反应，应立即就医。',
  pregnantAndLactation: '孕妇及哺乳期妇女应在医师指导下使用。',
  otherDesc: '密封，置阴凉干燥处保存。',
})

/** Prescription drugs may not be praised: their pictures stand alone. */
export const promotionOf = ({ otcType, drugName, indication }: ShelfDrug) =>
  otcType === 'Rx' ? '' : `<h3>${drugName}</h3><p>${indication}</p><p>澄禾大药房正品保障，药师在线指导用药。</p>`

// --- selling ----------------------------------------------------------------------------------------

export const limitOf = ({ id, limit }: ShelfDrug): PurchaseLimit => ({ id: `limit-${id}`, productId: id, puerchaseMinNum: limit?.[0], puerchaseMaxNum: limit?.[1] })

/** A drug that a customer may order online in this number. */
export function soldOnline(id: string, wanted: number) {
  const drug = drugOf(id)
  const [least, most] = drug.limit ?? [1, 99]
  if (!['0', '1'].includes(saleRuleOf(detailOf(drug)))) refuse(`${drug.drugName}暂不能在线购买`)
  if (wanted < least || wanted > most) refuse(`${drug.drugName}每单限购${least}至${most}${drug.packageUnit}`)
  return drug
}

// --- search -----------------------------------------------------------------------------------------

const isNamed = (keyword: string) => (drug: ShelfDrug) => finds(keyword, drug.drugName, drug.commonName, drug.tradeName)

export const drugsNamed = (keyword: string) => drugs.filter(isNamed(keyword))

/** By name or initials first, then by what it helps against. */
export function searchDrugs(keyword: string) {
  const named = drugsNamed(keyword)
  return keyword ? [...named, ...drugs.filter(drug => !named.includes(drug) && finds(keyword, drug.kind, drug.indication))] : []
}

export const drugsByBarCode = (code: string) => drugs.filter(({ barCode }) => barCode === code)

/** Words that a text may become. */
export const wordsFor = (text: string) => [...new Set(drugsNamed(text).flatMap(({ drugName, kind }) => [drugName, kind]))].slice(0, 10)

/** What users looked for, the last first. */
const histories = new Map<string, string[]>()
export const historyOf = (userId: string) => histories.get(userId) ?? []
export const clearHistoryOf = (userId: string) => void histories.delete(userId)
export const remember = (userId: string, keyword: string) => void histories.set(userId, [...new Set([keyword, ...historyOf(userId)])].slice(0, 20))
