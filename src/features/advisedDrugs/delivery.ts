import { sumOf } from '@/common/money'
import type { DeliveryType, MailAddress } from '@/features/addresses/records'
import type { AdvicePlan } from '@/features/advice/records'
import type { PrescriptionShop } from '@/features/shop/records'
import { payMethods, type DrugAdviceOrder, type PayMethod } from './records'

/** How an order reaches its patient and is paid, as far as that is known. */
export interface Delivery {
  deliveryType?: DeliveryType
  payMethod?: PayMethod
  /** Sends the parcel, or hands the drugs over. */
  shop?: PrescriptionShop
  address?: MailAddress
  /** In yuan; the server tells it for an address. */
  freight?: number
}

export type Costs = Pick<AdvicePlan, 'amountSum' | 'svcFee'>
/** What drugs cost that come this way; nothing as long as their freight isn't known. */
export function sumFor({ amountSum, svcFee }: Costs, { deliveryType, freight }: Delivery) {
  if (deliveryType !== 'DELIVERY_MAIL') return sumOf(amountSum, svcFee)
  return freight === undefined ? undefined : sumOf(amountSum, svcFee, freight)
}

export const deliveryTexts: Record<DeliveryType, string> = { DELIVERY_MAIL: '送药到家', SELF_RAISE: '到店取药' }
export const payTexts: Record<PayMethod, string> = { [payMethods.online]: '在线支付', [payMethods.atShop]: '到店支付' }

/** What a booked order says of it. */
export function deliveryOf({ deliveryType, payMethod, wantShopBeanResp: shop, expressAmount: freight = 0, ...order }: DrugAdviceOrder): Delivery {
  const { addressId: id = '', receiveUserName = '', receivePhone = '', provinceName = '', cityName = '', areaName = '', addressDetail = '' } = order
  // The shop that hands the drugs over stands in the address, too.
  return {
    deliveryType,
    payMethod,
    shop: shop && { ...shop, shopId: shop.shopId ?? id },
    freight,
    address: { id, receiveUserName, receivePhone, provinceName, cityName, areaName, addressDetail },
  }
}
