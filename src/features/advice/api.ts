import { post } from '@/common/api'
import * as base from '@/common/endpoints/base'
import type { PageQuery, PageResult } from '@/common/records'
import type { ConsultDrugAdvice, OrderCheckAdvice } from './records'

// What doctors advised and ordered in a consultation; `id` is the order's.

export const queryOrderSvcDiagDrugByOrderId = post<PageQuery & { id: string }, PageResult<ConsultDrugAdvice>>(base.queryOrderSvcDiagDrugByOrderId)
export const queryOrderCheckList = post<{ id: string }, OrderCheckAdvice[] | null>(base.queryOrderCheckList)
export const queryOrderExamList = post<{ id: string }, OrderCheckAdvice[] | null>(base.queryOrderExamList)
