import { post } from '@/common/api'
import * as base from '@/common/endpoints/base'
import * as mkbs from '@/common/endpoints/mkbs'
import type { PageQuery, PageResult } from '@/common/records'
import type { DoctorDynamic } from './records'

/** The posts that the signed-in user may see, the newest first. */
export const queryViewableDynamicList = post<PageQuery & { enterpriseId: string }, PageResult<DoctorDynamic>>(base.queryViewableDynamicList)

interface BroadcastState {
  broadcastStatus: string
  businessSystemCode?: string
}
/** How a live broadcast stands now. */
export const getWeixinLiveBroadcastDetail = post<{ id: string }, BroadcastState>(mkbs.getWeixinLiveBroadcastDetail, '$mkbsRequest')
