import * as api from '@/features/plans/api'
import { reminders } from '../tables/plans'
import { answer } from '../wiring/answer'

answer(api.queryUserSelfDrugNotifyList, (_, { id }) => reminders.get(id)?.() ?? [])
