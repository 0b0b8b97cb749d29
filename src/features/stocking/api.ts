import { post } from '@/common/api'
import * as picking from '@/common/endpoints/picking'
import type { PageQuery, PageResult } from '@/common/records'
import type { StockingOrder } from './records'

// Doctors, shops and makers each see the orders that concern them.
export const queryPickingListDoctorClient = post<PageQuery & { doctorId?: string }, PageResult<StockingOrder>>(picking.queryPickingListDoctorClient)
export const queryPickingListShopClient = post<PageQuery & { shopId?: string }, PageResult<StockingOrder>>(picking.queryPickingListShopClient)
export const queryPickingListFactoryClient = post<PageQuery & { factoryId?: string }, PageResult<StockingOrder>>(picking.queryPickingListFactoryClient)
