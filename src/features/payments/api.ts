import { post } from '@/common/api'
import * as base from '@/common/endpoints/base'
import type { MallPayParams, PayParams, PayResult } from './records'

/** The parameters to pay a payment record with. */
export const payOrder = post<{ id: string; payWay?: 'APP' }, PayParams>(base.payOrder)

/** Whether the money has arrived: the only word on a payment that counts. */
export const getOrderPayResult = post<{ id: string }, PayResult>(base.getOrderPayResult)

/** The same for an order of the online shop that a pharmacist prepared. */
export const drugPayOrder = post<{ id: string; payWay: 'APP' }, PayParams>(base.drugPayOrder)
export const getDrugOrderPayResult = post<{ id: string }, PayResult>(base.getDrugOrderPayResult)

/** The shop's own server asks for an order's number, or for that of the wish which it answers. */
export const prePay = post<{ reserveOrderCode?: string; reqOrderCode?: string; tradeType: 'APP' }, MallPayParams>(base.prePay)
