import { post } from '@/common/api'
import * as base from '@/common/endpoints/base'
import type { PageQuery, PageResult } from '@/common/records'
import type { DoctorDynamic } from './records'

/** The posts that the signed-in user may see, the newest first. */
export const queryViewableDynamicList = post<PageQuery & { enterpriseId: string }, PageResult<DoctorDynamic>>(base.queryViewableDynamicList)
