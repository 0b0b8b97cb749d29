import type { Flag } from '@/common/records'

/** Where a user wants parcels to go. */
export interface MailAddress {
  id: string
  cloudUserId?: string
  receiveUserName: string
  receivePhone: string
  provinceCode?: string
  provinceName: string
  cityCode?: string
  cityName: string
  areaCode?: string
  areaName: string
  /** The region picker's positions: "0,0,1". */
  areaInitCode?: string
  addressDetail: string
  defaultFlag?: Flag
}

export const regionText = ({ provinceName, cityName, areaName }: Pick<MailAddress, 'provinceName' | 'cityName' | 'areaName'>) => `${provinceName}${cityName}${areaName}`
