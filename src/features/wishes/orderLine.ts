import { toDrug, type CatalogDrug, type Shop, type ShopDrugLine } from '@/features/shop/records'

const priceOf = (...written: unknown[]): number | '' => written.map(Number).find(price => price > 0) ?? ''

/** A drug for the order that a pharmacist puts together: from the catalogue, from a wish, or from an order prepared before. */
export function orderLine(wanted: CatalogDrug & { drugNum?: number | string; shop?: Pick<Shop, 'id' | 'shopName'> }): ShopDrugLine {
  const { id: dimDrugId, drugName, factoryName: drugFactory, packageUnit: drugPackage, picture: drugImgUrl, spec, otcType } = toDrug(wanted)
  const { price, markedPrice, sellPrice, drugNum, shop } = wanted
  return {
    dimDrugId,
    drugName,
    drugFactory,
    drugPackage,
    drugImgUrl,
    spec,
    otcType,
    shopId: shop?.id ?? '',
    shopName: shop?.shopName ?? '',
    drugNum: Number(drugNum) || 1,
    markedPrice: priceOf(price, markedPrice),
    sellPrice: priceOf(price, sellPrice),
  }
}
