import type { OrderState } from '@/common/orders'
import type { Flag } from '@/common/records'

/** How far the sale of a stocking order is. */
export type SellFlag = 'INIT' | 'DEAL' | 'SELLED' | 'CANCEL'
export type PrescFlag = 'INIT' | 'DEAL' | 'CANCEL'

export interface StockingDrugLine {
  drugId: string
  drugName: string
  drugFactory?: string
  drugSpec?: string
  drugNum?: number
  price?: number
  drugMethod?: string
  dosage?: number
  dosageUnit?: string
  frequency?: string
  /** "1": the first dose is doubled. */
  firstFlag?: Flag
}

/** Drugs that a shop keeps ready for one patient. */
export interface StockingOrder {
  id: string
  pickingOrderCode: string
  pickingDate: string
  patientId: string
  patientName: string
  patientSex?: string
  patientAge?: number
  patientPhone?: string
  patientAddress?: string
  /** "1" for the patient's first order. */
  firstOrder?: Flag
  sellFlag: SellFlag
  prescFlag: PrescFlag
  dtl: StockingDrugLine[]
}

const sellStates: Record<SellFlag, OrderState> = {
  INIT: { text: '待确认', tone: 'due' },
  DEAL: { text: '已确认', tone: 'running' },
  SELLED: { text: '已销售', tone: 'done' },
  CANCEL: { text: '已取消', tone: 'over' },
}

export const sellState = (flag = ''): OrderState => sellStates[flag.toUpperCase() as SellFlag] ?? { text: flag && '未知', tone: 'over' }
