import { computed } from 'vue'
import { useStateText } from '@/components/useOrderState'
import { useLoad } from '@/components/useLoad'
import { onShow } from '@/platform/page'
import { getDiagDrugOrderDetailByDiagId } from './api'
import { stateOf } from './orderSteps'
import { useAdviceNews } from './useAdviceNews'

/** The order that a doctor's sheet of advice became, and how it stands now. Older sheets have none. */
export function useSheetOrder(id: string) {
  const stateText = useStateText('diagDrugOrderStatusDict')
  const record = useLoad(() => getDiagDrugOrderDetailByDiagId({ id }), { report: false })
  onShow(record.reload)
  useAdviceNews(record.reload)

  const order = computed(() => (record.data?.dtList ? record.data : undefined))
  return { order, state: computed(() => order.value && stateOf(order.value, stateText(order.value.orderStatus))) }
}
