import { post } from '@/common/api'
import * as base from '@/common/endpoints/base'

/** How many visiting persons a user keeps. */
export const queryUserPatientInfoCount = post<{ cloudUserId: string; enterpriseId: string }, number>(base.queryUserPatientInfoCount)
