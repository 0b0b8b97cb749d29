import { post } from '@/common/api'
import * as base from '@/common/endpoints/base'
import type { PayParams, PayResult } from './records'

/** The parameters to pay a payment record with. */
export const payOrder = post<{ id: string; payWay?: 'APP' }, PayParams>(base.payOrder)

/** Whether the money has arrived: the only word on a payment that counts. */
export const getOrderPayResult = post<{ id: string }, PayResult>(base.getOrderPayResult)
