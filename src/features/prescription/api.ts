import { post } from '@/common/api'
import * as mvrx from '@/common/endpoints/mvrx'
import type { PageQuery, PageResult } from '@/common/records'
import type { DrugLeaflet, FormerPresc, PrescRecord, ShopDrug } from './records'

export const queryShopdrugList = post<PageQuery & { drugName: string; shopId: string }, PageResult<ShopDrug>>(mvrx.queryShopdrugList)
export const queryDrugInstructions = post<{ drugId: string }, DrugLeaflet | null>(mvrx.queryDrugInstructions)
/** The prescriptions that a patient got in shops; `id` is the patient's telephone number. */
export const queryMvrxByPatientId = post<PageQuery & { id: string; keyword?: string }, PageResult<FormerPresc>>(mvrx.queryMvrxByPatientId, 'userId')
/** A prescription with all that is known of it. */
export const getMvrxDtlById = post<{ id: string }, PrescRecord | null>(mvrx.getMvrxDtlById, 'userId')
