import { computed } from 'vue'
import { useDict } from '@/components/useDict'
import { useLoad } from '@/components/useLoad'
import { onShow } from '@/platform/page'
import { getDiagDrugOrderDetailByDiagId } from './api'
import { stateOf } from './orderSteps'
import { useAdviceNews } from './useAdviceNews'

/** The order that a doctor's sheet of advice became, and how it stands now. Older sheets have none. */
export function useSheetOrder(id: string) {
  const states = useDict('diagDrugOrderStatusDict')
  const record = useLoad(() => getDiagDrugOrderDetailByDiagId({ id }), { report: false })
  onShow(record.reload)
  useAdviceNews(record.reload)

  const order = computed(() => (record.data?.dtList ? record.data : undefined))
  return { order, state: computed(() => order.value && stateOf(order.value, states.label(order.value.orderStatus))) }
}
