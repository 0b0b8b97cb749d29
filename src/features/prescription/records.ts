import type { Flag } from '@/common/records'

/** A drug of a shop, as prescriptions and consultation requests choose it. */
export interface ShopDrug {
  /** Its key at the remote-prescription platform. */
  dimDrugId: string
  drugName: string
  spec: string
  factoryName: string
  packageUnit: string
  price: string
  approvalNumber?: string
  /** Its code in the medical-insurance catalogue. */
  ybgjGoodsCode?: string
  /** The hospital's own code. */
  hisDrugCode?: string
}

/** A drug's package leaflet. */
export interface DrugLeaflet {
  ibVersion?: string
  spec?: string
  genericName?: string
  factoryName?: string
  approvalNumber?: string
  /** The leaflet's further headings, in their order. */
  extValues?: { name: string; value: string }[]
}

/** How a drug is taken. The three dictionary fields hold labels. */
export interface DrugUsage {
  drugMethod?: string
  dosage?: string | number
  dosageUnit?: string
  frequency?: string
  /** "1" when the first dose is doubled. */
  firstDoubleFlag?: Flag
}

/** How many drugs a prescription may have. */
export const MOST_DRUGS = 5

/** Stands in an outpatient's prescription for what only the hospital's own says. */
export const TOLD_ELSEWHERE = '1'

/** A usage in words, part by part; what isn't known is left out. `perDose` stands before the dose. */
export function usageParts({ drugMethod, dosage, dosageUnit = '', frequency, firstDoubleFlag }: DrugUsage, perDose = '') {
  const told = (part?: string) => (part === TOLD_ELSEWHERE ? '' : part)
  const dose = dosage && dosageUnit !== TOLD_ELSEWHERE && `${perDose}${dosage}${dosageUnit}`
  return [told(drugMethod), dose, told(frequency), firstDoubleFlag === '1' && '首剂量加倍'].filter(Boolean).map(String)
}
