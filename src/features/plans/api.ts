import { post } from '@/common/api'
import * as base from '@/common/endpoints/base'
import type { ReminderMessage } from './records'

export const queryUserSelfDrugNotifyList = post<{ id: string; userId: string }, ReminderMessage[]>(base.queryUserSelfDrugNotifyList)
