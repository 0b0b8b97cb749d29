import type { Flag, Region } from '@/common/records'

/** Where a user wants parcels to go. */
export interface MailAddress extends Region {
  id: string
  cloudUserId?: string
  receiveUserName: string
  receivePhone: string
  addressDetail: string
  defaultFlag?: Flag
}

export const regionText = ({ provinceName, cityName, areaName }: Region) => `${provinceName}${cityName}${areaName}`

/** By mail, or fetched at a shop. */
export type DeliveryType = 'DELIVERY_MAIL' | 'SELF_RAISE'
