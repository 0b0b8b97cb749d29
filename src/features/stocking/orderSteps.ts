import { openSteps, type StepRules } from '@/common/orders'
import { isNew, type StockingOrder } from './records'

// What can be done with a stocking order. Whoever works in its shop registers what the patient got for it, in whichever role they read of it.

export type StockingStep = '取消' | '再发一单' | '登记'

const steps: StepRules<StockingOrder, StockingStep> = { 取消: isNew, 再发一单: true }

export const stepsOf = (order: StockingOrder, reader: { shopId?: string }) => openSteps(order, reader.shopId ? { ...steps, 登记: isNew } : steps)
