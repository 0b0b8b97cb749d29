import { openSteps, type StepRules } from '@/common/orders'
import type { Role } from '@/store/records'
import { isNew, type StockingOrder } from './records'

// What can be done with a stocking order. Its shop registers what the patient got for it.

export type StockingStep = '取消' | '再发一单' | '登记'

const steps: StepRules<StockingOrder, StockingStep> = { 取消: isNew, 再发一单: true }

export const stepsOf = (order: StockingOrder, role: Role) => openSteps(order, role === 'SENDER' ? { ...steps, 登记: isNew } : steps)
