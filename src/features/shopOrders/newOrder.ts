/*
 * Builds the request that places a mail order for a single drug paid online. `newOrder` takes the
 * drug, the quantity, the address, the freight and the buyer, and flattens them into the names the
 * order uses, with its amounts passed through `yuan`. The sum from `goodsOf` goes in as `payable`
 * without the freight, which travels in fields of its own. `provinceOf` serves the freight query,
 * and shares the Chongqing correction with the order.
 */
import { FIRST_VERSION } from '@/common/agreed'
import { costOf, yuan } from '@/common/money'
import type { MailAddress } from '@/features/addresses/records'
import { toDrug, type DrugDetail } from '@/features/shop/records'
import type { UserInfo } from '@/store/records'
import type { NewOrder } from './api'

/** Older addresses have a short code for Chongqing, which the freight service doesn't know. */
const provinceCodeOf = ({ provinceCode }: MailAddress) => (provinceCode === '50' ? '500000' : provinceCode)

/** As the freight service knows a province. */
export const provinceOf = (address: MailAddress) => provinceCodeOf(address) || address.provinceName

/**
 * The three freight amounts end up under other names: `finalFreight` becomes `postage`, `freight`
 * becomes `beforePostage` and `derate` becomes `deratePostage`. A buyer without an id or a name is
 * sent with empty strings.
 */
interface Purchase {
  drug: DrugDetail
  drugNum: number
  address: MailAddress
  freight: { freight: number; finalFreight: number; derate: number }
  buyer: Partial<UserInfo>
}

/** What the drugs cost without their freight. */
export const goodsOf = ({ price }: DrugDetail, drugNum: number) => costOf(price, drugNum)

/** A customer's own order of one drug, sent by mail. */
export function newOrder({ drug, drugNum, address, freight, buyer: { id: cloudUserId = '', userName = '' } }: Purchase): NewOrder {
  const { id: dimDrugId, drugName, factoryName: drugFactory, packageUnit: drugPackage, spec } = toDrug(drug)
  // `provinceCode` isn't picked here, since it has to go through `provinceCodeOf`: an address with
  // '50' is sent as '500000'. `FIRST_VERSION` steps in only for an undefined version, not for
  // null.
  const {
    id: addressId,
    addressDetail,
    areaCode,
    areaInitCode,
    areaName,
    cityCode,
    cityName,
    provinceName,
    receiveUserName,
    receivePhone,
    version: readVersion = FIRST_VERSION,
  } = address
  // Serves as both `markedPrice` and `sellPrice`, so the line carries no discount. It is the price
  // of one package; the quantity counts only in `payable`.
  const price = yuan(drug.price)
  return {
    dataEntrance: 'PATIENT_BUY',
    sourceFrom: 'APP',
    deliveryType: 'DELIVERY_MAIL',
    payMethod: 'ONLINE_PAYMENT',
    cloudUserId,
    userName,
    addressId,
    readVersion,
    addressDetail,
    areaCode,
    areaInitCode,
    areaName,
    cityCode,
    cityName,
    provinceName,
    receiveUserName,
    receivePhone,
    provinceCode: provinceCodeOf(address),
    contactPhone: receivePhone,
    payable: yuan(goodsOf(drug, drugNum)),
    postage: yuan(freight.finalFreight),
    deratePostage: yuan(freight.derate),
    beforePostage: yuan(freight.freight),
    dtlList: [{ dimDrugId, drugFactory, drugName, drugNum, drugPackage, markedPrice: price, sellPrice: price, shopId: drug.shopId ?? '', spec }],
  }
}
