import type { Flag } from './records'

/** How a drug is taken. The three dictionary fields hold labels. */
export interface DrugUsage {
  drugMethod?: string
  dosage?: string | number
  dosageUnit?: string
  frequency?: string
  /** "1" when the first dose is doubled. */
  firstDoubleFlag?: Flag
  /** The doctor's remark to the patient: "第一周每次半片" makes another dose of the same words. */
  freqDetail?: string
}

/** Older prescriptions of outpatients have "1" where nobody said anything. */
const told = (part?: string) => (part === '1' ? '' : part)

/** Whether it says how much is taken, of what, how and how often: a bare "50" is no dose. */
export const isDosed = ({ drugMethod, dosage, dosageUnit, frequency }: DrugUsage) => Number(dosage) > 0 && !!(told(drugMethod) && told(dosageUnit) && told(frequency))

/** An amount as it can't be misread: "0.5" for ".5", "1" for "1.0". What is no number stays. */
export const amountText = (written?: string | number | null) => String(Number(written) || (written ?? ''))

/** "0.5片": without its unit a number is no dose, and told as none. */
export function doseText(written?: string | number | null, unit = '') {
  const amount = amountText(written)
  return amount !== '0' && (unit || Number.isNaN(Number(amount))) ? amount && `${amount}${unit}` : ''
}

/** "饭后口服，一次1片，每日两次，备注：第一周每次半片": what isn't known is left out. Whoever reads of a usage reads it so. */
export function usageText({ drugMethod, dosage, dosageUnit, frequency, firstDoubleFlag, freqDetail = '' }: DrugUsage) {
  const dose = dosageUnit !== '1' && doseText(dosage, dosageUnit)
  const remark = freqDetail.trim() && `备注：${freqDetail.trim()}`
  return [told(drugMethod), dose && `一次${dose}`, told(frequency), firstDoubleFlag === '1' && '首剂量加倍', remark].filter(Boolean).join('，')
}

/** How many there are of a drug: "×2", "×2盒". */
export const countText = (count: string | number = 0, unit = '') => `×${count}${unit}`
