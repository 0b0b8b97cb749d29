/*
 * Turns the endpoints for sales, products and stock into typed request functions, mostly keyed by
 * a `sellerId` or `senderId`. Most lists take a `PageQuery`; `queryAllSellerDrugs` calls the same
 * endpoint as the paged product list without one, and its callers must accept a page or a bare
 * array.
 */
import { actsOn, post } from '@/common/api'
import * as base from '@/common/endpoints/base'
import * as shop from '@/common/endpoints/shop'
import type { PageQuery, PageResult } from '@/common/records'
import type { DrugBatch, DrugDaysSales, DrugSalesDetail, DrugStock, SellDataDownload, SellerDrug, SellerDrugSales, SellerShop } from './records'

const { postOnce, postChange } = actsOn('sales')

interface Seller {
  sellerId: string
}

// What was sold.

export const querySellerDrugsList = post<PageQuery & { id: string }, PageResult<SellerDrugSales>>(shop.querySellerDrugsList, 'userId')
/** All of them at once. */
export const queryAllSellerDrugs = post<{ id: string }, PageResult<SellerDrugSales> | SellerDrugSales[]>(shop.querySellerDrugsList, 'userId')
/**
 * `days` is a number here, but `periods` holds its values as text, so '7' has to be converted
 * first. In the answer a figure belongs to the day at the same index, which is how `daysOf` pairs
 * them.
 */
export const getDrugDaysSalesStatistics = post<Seller & { days: number; drugId: string }, DrugDaysSales>(shop.getDrugDaysSalesStatistics)
export const queryDrugSalesDetailList = post<PageQuery & Seller & { days: number; drugId: string; shopId?: string; status?: string }, PageResult<DrugSalesDetail>>(
  shop.queryDrugSalesDetailList,
)

/** `drugIds` and `drugNames` are joined by commas; the dates are days. */
export const addSellDataDownloadApply = postOnce<Seller & Pick<SellDataDownload, 'drugNames' | 'queryStartDate' | 'queryEndDate'> & { drugIds: string }, null>(
  shop.addSellDataDownloadApply,
)
/**
 * A row may lack its `fileUrl`, so check for it before opening the file.
 */
export const querySellDataDownloadList = post<PageQuery & Seller, PageResult<SellDataDownload>>(shop.querySellDataDownloadList)

// The representative's products, and the shops that sell them.

export const querySellerDrugList = post<PageQuery & Seller & { drugName?: string }, PageResult<SellerDrug>>(base.querySellerDrugList)
export const querySellerShopList = post<PageQuery & Seller & { shopName?: string }, PageResult<SellerShop>>(base.querySellerShopList)

// What is left.

type StockQuery = PageQuery & { keyword?: string }
export const querySenderDrugStockList = post<StockQuery & { shopId?: string; senderId: string }, PageResult<DrugStock>>(base.querySenderDrugStockList)
/**
 * Unlike the sender's list, this one takes no `shopId`; only its detail list below can be narrowed
 * to one shop.
 */
export const querySellerDrugStockList = post<StockQuery & Seller, PageResult<DrugStock>>(base.querySellerDrugStockList)
/**
 * The drug's key is called `drugId` here, while `DrugStock` rows carry it as `dimDrugId`.
 */
export const querySenderDrugStockDetailList = post<PageQuery & { drugId: string; shopId?: string; senderId: string }, PageResult<DrugBatch>>(base.querySenderDrugStockDetailList)
export const querySellerDrugStockDetailList = post<PageQuery & Seller & { drugId: string; shopId?: string }, PageResult<DrugBatch>>(base.querySellerDrugStockDetailList)
/** Reads a shop's stock anew from its till. */
export const syncShopDrugForSingle = postChange<{ id?: string }, null>(base.syncShopDrugForSingle)
