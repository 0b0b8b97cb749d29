import { computed } from 'vue'
import { useStanding } from '@/components/useStanding'
import { getDiagDrugOrderDetailByDiagId } from './api'
import { withPickup } from './pickup'
import { useAdviceNews } from './useAdviceNews'
import { useAdviceState } from './useAdviceState'

/** The order that a doctor's sheet of advice became, how it stands now, and why if nothing came of it. Older sheets have none. */
export function useSheetOrder(id: string) {
  const { stateOf, endOf } = useAdviceState()
  const record = useStanding(() => getDiagDrugOrderDetailByDiagId({ id }).then(withPickup), useAdviceNews)

  const order = computed(() => (record.data?.dtList ? record.data : undefined))
  return { order, state: computed(() => order.value && stateOf(order.value)), end: computed(() => order.value && endOf(order.value)) }
}
