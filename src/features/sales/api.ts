import { post } from '@/common/api'
import * as base from '@/common/endpoints/base'
import * as shop from '@/common/endpoints/shop'
import type { PageQuery, PageResult } from '@/common/records'
import type { DrugStock, SellerDrugSales } from './records'

export const querySellerDrugsList = post<PageQuery & { id: string }, PageResult<SellerDrugSales>>(shop.querySellerDrugsList, 'userId')

type StockQuery = PageQuery & { keyword?: string }
export const querySenderDrugStockList = post<StockQuery & { shopId?: string; senderId: string }, PageResult<DrugStock>>(base.querySenderDrugStockList)
export const querySellerDrugStockList = post<StockQuery & { sellerId: string }, PageResult<DrugStock>>(base.querySellerDrugStockList)
