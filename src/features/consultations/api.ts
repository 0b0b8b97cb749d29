import { post } from '@/common/api'
import * as base from '@/common/endpoints/base'
import type { ConsultOrder } from './records'

export const getOrderInfo = post<{ id: string }, ConsultOrder>(base.getOrderInfo)
