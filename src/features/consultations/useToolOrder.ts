import { $navigateTo, $simpleToast } from '@/common/ui'
import { useKnownHealth } from '@/components/useKnownHealth'
import { useLoad } from '@/components/useLoad'
import { useOvertaken } from '@/components/useOvertaken'
import { useReturnToChat } from '@/components/useReturnToChat'
import { useForWhom } from '@/features/doctors/forWhom'
import { onTitleButton } from '@/platform/page'
import { orderChat } from '@/store/chats'
import { useRecordDraft } from '@/store/drafts'
import { useUser } from '@/store/user'
import { getOrderInfo } from './api'
import { isOver, treatedBy } from './records'

/**
 * The consultation that a tool of the chat works on: the one for which its page was opened, whatever becomes of the chat meanwhile.
 * Whoever steps back to reread the chat finds what `draft` keeps.
 */
export function useToolOrder(task: string, orderId = '') {
  const { leave } = useReturnToChat(() => order.data && orderChat(order.data))
  const { draft } = useRecordDraft(`${task} ${orderId}`)
  const order = useLoad(() => getOrderInfo({ id: orderId }))

  useForWhom(() => order.data?.orderSvcDetail?.doctorId)
  const known = useKnownHealth(() => order.data && treatedBy(order.data, useUser().userId))

  /** The first to ask joins the request that is on its way. */
  let first = orderId ? order.reload() : undefined
  function read() {
    const running = first ?? order.reload()
    first = undefined
    return running
  }
  if (!orderId) {
    $simpleToast(`暂无订单，无法${task}`)
    void leave()
  }
  onTitleButton(() => $navigateTo('/pages/patientIM/presc/detail', { id: orderId }))

  return {
    orderId,
    order,
    known,
    read,
    leave,
    draft,
  }
}

/** The same for what nobody can order any more once the consultation is over. */
export function useRunningOrder(task: string, orderId?: string) {
  const tool = useToolOrder(task, orderId)
  useOvertaken(() => tool.order.data && isOver(tool.order.data) && `问诊已结束，不能再${task}`)
  return tool
}
