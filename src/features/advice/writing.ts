import { sumOf, yuan } from '@/common/money'
import { isDosed } from '@/common/usage'
import type { Check } from '@/components/useSubmit'
import { amountOf, basketOf } from './basket'
import type { AdviceDrugLine } from './records'

// An advice as its forms hold it.

export interface AdviceWords {
  diagnosisName: string
  /** The often-used advice from which it comes. */
  normalSvcDiagDrugId: string
  svcFee: number | ''
  drugs: AdviceDrugLine[]
}

/** What an advice starts from: an often-used one, or one that the patient asks for again. */
export interface AdviceSource {
  diagnosisName: string
  normalSvcDiagDrugId?: string
  svcFee?: number
  drugs: AdviceDrugLine[]
}

export const adviceFrom = ({ diagnosisName = '', normalSvcDiagDrugId = '', svcFee, drugs }: Partial<AdviceSource> = {}): AdviceWords => ({
  diagnosisName,
  normalSvcDiagDrugId,
  svcFee: Number(svcFee) || '',
  drugs: basketOf(drugs),
})

export const feeOf = ({ svcFee }: Pick<AdviceWords, 'svcFee'>) => svcFee || 0
export const totalOf = (words: AdviceWords) => yuan(sumOf(amountOf(words.drugs), feeOf(words)))

/** Patients order an often-used advice as it stands: its drugs lack nothing that an order's need. */
export const drugChecks = ({ drugs }: Pick<AdviceWords, 'drugs'>): Check[] => [
  [!drugs.length, '请先选择药品'],
  [drugs.some(({ drugNum }) => !drugNum), '请先添加药品'],
  [drugs.some(drug => !isDosed(drug)), '请先完善用法用量'],
]
export const adviceChecks = (words: AdviceWords): Check[] => [[!words.diagnosisName.trim(), '请先填写诊断'], ...drugChecks(words)]
