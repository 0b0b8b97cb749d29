import { post } from '@/common/api'
import * as base from '@/common/endpoints/base'
import type { ReminderMessage } from './records'

export const queryUserSelfDrugNotifyList = post<{ id: string }, ReminderMessage[]>(base.queryUserSelfDrugNotifyList, 'userId')
