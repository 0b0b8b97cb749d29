import { computed, reactive } from 'vue'
import { yuan } from '@/common/money'
import { isDosed } from '@/common/usage'
import type { Check } from '@/components/useSubmit'
import { useDraft } from '@/platform/page'
import { useBasket } from './basket'
import type { AdviceDrugLine } from './records'

/** What an advice starts from: an often-used one, or one that the patient asks for again. */
export interface AdviceSource {
  diagnosisName: string
  normalSvcDiagDrugId?: string
  svcFee?: number
  drugs: AdviceDrugLine[]
}

/** An advice that is being written: its diagnosis, its drugs, the fee, and what is still missing. It lasts as long as `draft` keeps it. */
export function useAdvice(draft: typeof useDraft = useDraft) {
  const basket = useBasket(draft)
  const head = reactive(draft('head', { diagnosisName: '', normalSvcDiagDrugId: '', svcFee: '' as number | '' }).value)
  const svcFee = computed(() => head.svcFee || 0)

  return {
    ...basket,
    head,
    svcFee,
    total: computed(() => yuan(basket.amount.value + svcFee.value)),
    start({ diagnosisName, normalSvcDiagDrugId = '', svcFee, drugs }: AdviceSource) {
      Object.assign(head, { diagnosisName, normalSvcDiagDrugId, svcFee: Number(svcFee) || '' })
      basket.fill(drugs)
    },
    checks: (): Check[] => [
      [!head.diagnosisName.trim(), '请先填写诊断'],
      [!basket.lines.value.length, '请先选择药品'],
      [basket.lines.value.some(({ drugNum }) => !drugNum), '请先添加药品'],
      [basket.lines.value.some(drug => !isDosed(drug)), '请先完善用法用量'],
    ],
  }
}

export type Advice = ReturnType<typeof useAdvice>
