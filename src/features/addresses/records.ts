import type { Flag, Region } from '@/common/records'
import type { Versioned } from '@/common/agreed'

/** A door. */
export interface Place extends Region {
  addressDetail: string
}

/** Where a user wants parcels to go. */
export interface MailAddress extends Place, Versioned {
  id: string
  cloudUserId?: string
  receiveUserName: string
  receivePhone: string
  defaultFlag?: Flag
}

/** Whether a parcel would reach the same person at the same door. */
export const isSamePlace = (one: MailAddress, other: MailAddress) =>
  (['receiveUserName', 'receivePhone', 'provinceName', 'cityName', 'areaName', 'addressDetail'] as const).every(field => one[field] === other[field])

export const regionText = ({ provinceName = '', cityName = '', areaName = '' }: Partial<Region>) => `${provinceName}${cityName}${areaName}`

/** By mail, or fetched at a shop. */
export type DeliveryType = 'DELIVERY_MAIL' | 'SELF_RAISE'
