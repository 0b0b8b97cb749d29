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

/** The lines behind a chart: from 0 in some four round steps to above the most. Nobody sells a half. */
export function scaleFor(most: number) {
  const rough = Math.max(1, most / 4)
  const size = 10 ** Math.floor(Math.log10(rough))
  const step = size * ([1, 2, 5].find(times => times * size >= rough) ?? 10)
  return Array.from({ length: Math.max(1, Math.ceil(most / step)) + 1 }, (_, place) => place * step)
}
