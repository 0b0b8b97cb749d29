/*
 * Typed calls to the shop and base endpoints for the clerk who brings orders: reading lists and
 * details, moving an order along, changing its lines and handing it to somebody else. Reads are
 * built with post, while whatever alters something goes through postOnce, postChange or
 * postRemoval, which are all bound to 'deliveries'.
 */
import type { Rewriting } from '@/common/agreed'
import { actsOn, post } from '@/common/api'
import * as base from '@/common/endpoints/base'
import * as shop from '@/common/endpoints/shop'
import type { Flag, PageQuery, PageResult } from '@/common/records'
import type { Clerk, ClerkShop, DeliveryOrder, DeliveryState, ExchangeKind, HospitalPlace, OrderExchange, OrderExchangeStep } from './records'

const { postOnce, postChange, postRemoval } = actsOn('deliveries')

interface DeliveryQuery extends PageQuery {
  /** "1" for the orders that are done. */
  hisFlag?: Flag
  state?: DeliveryState
  keyword?: string
}
export const queryDrugOrderListBySender = post<DeliveryQuery, PageResult<DeliveryOrder>>(shop.queryDrugOrderListBySender, 'userId')
/** What a step needs to know of an order. */
interface One {
  id: string
}
export const getOrderDrugInfoForSender = post<One, DeliveryOrder>(shop.getOrderDrugInfoForSender, 'userId')

// --- a clerk's steps --------------------------------------------------------------------------------

export const startSend = postOnce<One, null>(shop.startSend, 'userId')
/**
 * Names the order as orderId, not id, and passes no 'userId' as the other steps do. The reason and
 * the time are required; only temperature may be left out.
 */
export const refusedOrderBySender = postOnce<{ orderId: string; refusedRemarks: string; refusedTime: string; temperature?: string }, null>(shop.refusedOrderBySender)

/**
 * Only the id inherited from One is required, so the compiler won't notice a receipt without a
 * photo.
 */
interface Receipt extends One {
  /** The path of a photo. */
  clVerifyImage?: string
  deptId?: string
  hospitalId?: string
  idCard?: string
  noticePhones?: string
}
export const confirmOrderBySender = postOnce<Receipt, null>(shop.confirmOrderBySender, 'userId')

interface Line {
  orderDTLId: string
  orderMSTId: string
}
/**
 * The count goes out as text although drugCnt of a line is a number: 2.5 is sent as "2.5".
 */
export const updateDLT = postChange<Line & { cnt: string }, null>(shop.updateDLT)
export const deleteDTL = postRemoval<Line & { cnt: string }>(shop.deleteDTL)
/**
 * By codesNeeded a started package counts as a whole one, so a drugCnt of 2.5 takes three codes.
 */
export const editDltTraceCode = postChange<Line & Rewriting & { traceCodeList: string[] }, null>(shop.editDltTraceCode)

export const queryHospitalList = post<PageQuery & { name?: string }, PageResult<HospitalPlace>>(base.queryHospitalList)
/**
 * The id is the hospital's here. The answer may be null instead of an empty list.
 */
export const queryDeptByHospitalId = post<One, HospitalPlace[] | null>(base.queryDeptByHospitalId, 'userId')

// --- from clerk to clerk ----------------------------------------------------------------------------

export const querySenderList = post<One, Clerk[] | null>(shop.querySenderList, 'userId')
export const queryShopList = post<One, ClerkShop[] | null>(shop.queryShopList, 'userId')
/** To a colleague, or to another shop. */
export const submitExchangeOrder = postOnce<{ orderId: string; shopId?: string; toUserId?: string }, null>(shop.submitExchangeOrder, 'userId')
export const ExchangeCallBack = postOnce<{ orderId: string; result: Flag }, null>(shop.ExchangeCallBack, 'userId')
export const queryListByType = post<PageQuery & { keyword?: string; type: ExchangeKind }, PageResult<OrderExchange>>(shop.queryListByType, 'userId')
export const getprocessByOrderId = post<One, OrderExchangeStep[] | null>(shop.getprocessByOrderId, 'userId')
