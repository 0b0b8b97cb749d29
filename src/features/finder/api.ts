import { post } from '@/common/api'
import * as base from '@/common/endpoints/base'
import type { PageQuery, PageResult, UploadedFile } from '@/common/records'
import type { CatalogDrug } from '@/features/shop/records'

export const queryRandomDrugInfoList = post<PageQuery & { shopId?: string }, PageResult<CatalogDrug>>(base.queryRandomDrugInfoList)
export const querRandomShopList = post<PageQuery, PageResult<{ id: string; nickName: string; fileImgs?: UploadedFile[] }>>(base.querRandomShopList)
export const getDrugCount = post<{ id: string }, number>(base.getDrugCount)
export const getShopCount = post<{ id: string }, number>(base.getShopCount)
