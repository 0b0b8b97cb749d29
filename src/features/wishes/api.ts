import type { Rewriting } from '@/common/agreed'
import { actsOn, post } from '@/common/api'
import * as base from '@/common/endpoints/base'
import type { HealthRead } from '@/common/health'
import type { MallPage, MallQuery, PageQuery, PageResult } from '@/common/records'
import type { SentLine } from '@/features/shopOrders/api'
import type { ReserveOrder } from '@/features/shopOrders/records'
import type { Customer, ResponseState, WishOrder, WishState } from './records'

const { postOnce, postChange } = actsOn('wishes')

// --- the customer -----------------------------------------------------------------------------------

export const queryRequireList = post<PageQuery & { cloudUserId: string; dealUserId?: string; dealState: WishState }, PageResult<WishOrder>>(base.queryRequireList)
export const getRequireInfo = post<{ id: string }, WishOrder>(base.getRequireInfo, 'userId')
export const cancelReqMstByPatient = postOnce<{ reqMstId: string; dealStateDesc?: string }, boolean>(base.cancelReqMstByPatient)

type Receiver =
  | 'userName'
  | 'receiveUserName'
  | 'receivePhone'
  | 'contactPhone'
  | 'addressDetail'
  | 'areaCode'
  | 'areaName'
  | 'cityCode'
  | 'cityName'
  | 'provinceCode'
  | 'provinceName'
  | 'shopId'
/** Where the order that a pharmacist prepared is to go, or who fetches it. */
export const updateReserveOrder = postChange<Rewriting & { id: string; fileList?: string[] } & Pick<ReserveOrder, Receiver>, null>(base.updateReserveOrder)
/** The customer takes it. */
export const updateUserReserveOrder = postOnce<{ id: string }, null>(base.updateUserReserveOrder)

// --- the pharmacist ---------------------------------------------------------------------------------

export interface InboxQuery extends PageQuery {
  cloudUserId: string
  dealUserId: string
  /** The customer's telephone, or a part of it. */
  keyword: string
  dealStates: WishState
}
export const wishOrder = post<InboxQuery, PageResult<WishOrder>>(base.wishOrder)
/** The same wish as `getRequireInfo` has it, from the mall. */
export const getRequireInfos = post<{ id: string }, WishOrder>(base.getRequireInfos, 'userId')

/** An order for a customer, without its drugs. Sums are numbers of yuan. */
export interface PreparedOrder extends Pick<ReserveOrder, Receiver | 'areaInitCode' | 'deliveryType' | 'payMethod' | 'cloudUserId' | 'remarks'> {
  payable: number
  postage: number
}
interface Freight {
  beforePostage: number
  deratePostage: number
}
interface Response {
  id: string
  remarks?: string
  responseDesc?: string
  responseState: ResponseState
}
/** Answers a wish: with words, or with an order. */
export const response = postOnce<Response & Partial<Freight> & { resMst?: PreparedOrder & { dtlList: SentLine[]; fileList?: string[] } }, null>(base.response)
/** Whether what was paid for later delivery is sold now. */
export const updateWaitConfirmReqOrder = postOnce<{ id: string; remarks?: string; responseDesc?: string } & ({ sellFlag: '0' } | ({ sellFlag: '1' } & HealthRead)), null>(
  base.updateWaitConfirmReqOrder,
)
/** The customer has paid outside of the app. */
export const updateReserveOrderPayState = postOnce<{ id: string; payMstId?: string; payState: 'FINISH_PAYMENT' }, null>(base.updateReserveOrderPayState)

export interface AgentOrder extends PreparedOrder, Freight {
  dataBelong: 'ZTQ'
  sourceFrom: 'AGENT_ORDER'
  resMst: PreparedOrder
  dtlList: SentLine[]
}
/** Orders for a customer. */
export const daikexiadan = postOnce<AgentOrder, null>(base.daikexiadan)
/** The same out of the customer's board. */
export const submitReqImAgentOrderByDoctor = postOnce<AgentOrder & { reqFromRole: 'NORMAL'; fileList: string[] }, null>(base.submitReqImAgentOrderByDoctor)

/** Customers by their telephone, or a part of it. */
export const bindPhone = post<MallQuery & { mobilePhone: string }, MallPage<Customer>>(`${base.bindPhone}?current=:current&size=:size`)
/** Refuses a customer of another pharmacist; an answer means the same. */
export const doctorValidate = post<{ cloudUserId: string }, string | null>(base.doctorValidate)
