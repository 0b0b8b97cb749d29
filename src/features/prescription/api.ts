import { post } from '@/common/api'
import * as mvrx from '@/common/endpoints/mvrx'
import type { PageQuery, PageResult } from '@/common/records'
import type { DrugLeaflet, ShopDrug } from './records'

export const queryShopdrugList = post<PageQuery & { drugName: string; shopId: string }, PageResult<ShopDrug>>(mvrx.queryShopdrugList)
export const queryDrugInstructions = post<{ drugId: string }, DrugLeaflet | null>(mvrx.queryDrugInstructions)
