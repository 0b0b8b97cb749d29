import { post } from '@/common/api'
import * as base from '@/common/endpoints/base'
import type { Flag, PageQuery, PageResult } from '@/common/records'
import type { DoctorDynamic, DoctorSend } from './records'

/** The posts that the signed-in user may see, the newest first: of all doctors, or with `queryFlag` "2" of one. */
export const queryViewableDynamicList = post<
  PageQuery & { dynamicContent?: string; doctorId?: string; queryFlag?: '2' },
  PageResult<DoctorDynamic>
>(base.queryViewableDynamicList, 'enterpriseId')
export const getDynamicInfo = post<{ id: string }, DoctorDynamic>(base.getDynamicInfo)

/** Sets the user's mark on a post, or takes it away. Without an answer nothing has changed. */
type MarkDynamic = { id: string; flag: Flag }
export const thumbupDoctorDynamic = post<MarkDynamic, boolean>(base.thumbupDoctorDynamic)
export const collectDoctorDynamic = post<MarkDynamic, boolean>(base.collectDoctorDynamic)

export const getDoctorSendinfo = post<{ id: string }, DoctorSend>(base.getDoctorSendinfo)
