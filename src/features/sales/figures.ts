import { money } from '@/common/money'
import type { DrugDaysSales, Measure, SellerDrugSales } from './records'

/** Yesterday's figures of a product in words; what wasn't sold has none. */
export const yesterdayTexts = ({ salesNumber, salesAmount }: Partial<SellerDrugSales>) => ({
  salesNumber: salesNumber ? String(salesNumber) : '--',
  salesAmount: Number(salesAmount) ? money(salesAmount) : '¥--',
})

export interface Day {
  /** "MM-dd" */
  label: string
  value: number
}

/** The days of a measure; what the server leaves empty is none. */
export const daysOf = (sales: DrugDaysSales, measure: Measure): Day[] =>
  (sales.days ?? []).map((day, place) => ({ label: day.slice(5, 15), value: Number(sales[measure]?.[place]) || 0 }))

export const valueText = (measure: Measure, value: number) => (measure === 'salesAmount' ? money(value) : String(value))
