import type { ExpressParcel } from './records'

/** How far a courier is with a parcel; one whose state nobody knows was just ordered. */
const courierStates: Record<string, string> = { '1': '已下单', '2': '已取件', '3': '运输中', '4': '派送中', '5': '已签收', '6': '异常件' }

/** A shop brings it by itself. */
export const isByShop = ({ expressCompanyCode }: ExpressParcel) => expressCompanyCode === 'SHOP_DELIVERY'
export const parcelState = (parcel: ExpressParcel) => (isByShop(parcel) ? '门店配送' : (courierStates[parcel.orderStatus] ?? courierStates['1']))
