import { post } from '@/common/api'
import * as shop from '@/common/endpoints/shop'
import type { Flag, PageQuery, PageResult } from '@/common/records'
import type { DeliveryOrder, DeliveryState } from './records'

interface DeliveryQuery extends PageQuery {
  userId: string
  /** "1" for the orders that are done. */
  hisFlag?: Flag
  state?: DeliveryState
  keyword?: string
}
export const queryDrugOrderListBySender = post<DeliveryQuery, PageResult<DeliveryOrder>>(shop.queryDrugOrderListBySender)
