import { $navigateTo } from '@/common/ui'
import { useLoad } from '@/components/useLoad'
import { useReturnToChat } from '@/components/useReturnToChat'
import { getOrderInfo } from '@/features/consultations/api'
import { toast } from '@/platform/notices'
import { onTitleButton } from '@/platform/page'
import { useTxIm } from '@/store/txIm'

/**
 * The consultation that a tool of the chat works on. It stays the one for which the page was opened, whatever begins or
 * ends in the chat meanwhile.
 */
export function useToolOrder(task: string, orderId = useTxIm().order.id ?? '') {
  const { leave } = useReturnToChat()
  const order = useLoad(() => getOrderInfo({ id: orderId }))

  if (orderId) {
    void order.reload()
  } else {
    toast(`暂无订单，无法${task}`)
    void leave()
  }
  onTitleButton(() => $navigateTo('/pages/patientIM/presc/detail', { id: orderId }))

  return { orderId, order, leave }
}
