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

const sellStates: Record<SellFlag, [text: string, colour: string]> = {
  INIT: ['待确认', 'var(--amber)'],
  DEAL: ['已确认', 'var(--blue)'],
  SELLED: ['已销售', 'var(--main)'],
  CANCEL: ['已取消', 'var(--muted)'],
}

/** The state in words, and its colour. */
export function sellState(flag?: string): [text: string, colour?: string] {
  return flag ? (sellStates[flag.toUpperCase() as SellFlag] ?? ['未知']) : ['']
}
