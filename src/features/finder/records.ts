import type { OrderState } from '@/common/orders'
import type { DeliveryType, MailAddress } from '@/features/addresses/records'
import type { CatalogDrug, WishDrugLine } from '@/features/shop/records'

/** A drug that the user collects to wish for. */
export interface WishCartLine extends CatalogDrug {
  /** The line's own; a drug that the phone has just added has none yet. */
  id: string
  drugId: string
  drugNum: number
}

/** "1" once a pharmacy has answered. */
type ResponseStatus = '0' | '1'

/** What the user asked the pharmacies for: drugs, pictures, words. */
export interface DrugRequirement {
  id: string
  receiveUserName: string
  deliveryType: DeliveryType
  respStatus: ResponseStatus
  reqDesc?: string
  fileList?: { id: string; originFileUrl: string }[]
  submitDate: string
}

export const stateOf = ({ respStatus }: Pick<DrugRequirement, 'respStatus'>): OrderState =>
  respStatus === '1' ? { text: '已响应', tone: 'done' } : { text: '等待响应', tone: 'due' }

export type RequirementLine = Omit<WishDrugLine, 'price'>

/** One of them as a whole. */
export interface RequirementDetail {
  mainInfo: Omit<DrugRequirement, 'id' | 'fileList'> &
    Pick<MailAddress, 'receivePhone' | 'provinceName' | 'cityName' | 'areaName' | 'addressDetail'> & {
      /** Where it is to be fetched. */
      shopName?: string
      shopAddress?: string
      reqOrderCode: string
    }
  fileList?: { originFileUrl: string }[]
  drugList?: RequirementLine[]
}

export interface HotQuestion {
  id: string
  questionTitle: string
  /** Markup. */
  content: string
}
