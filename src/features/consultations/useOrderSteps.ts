import { ref } from 'vue'
import { messageOf } from '@/common/request'
import { $navigateTo } from '@/common/ui'
import { useSubmit } from '@/components/useSubmit'
import { openChat } from '@/platform/chat'
import { confirm, toast } from '@/platform/notices'
import { orderChat } from '@/store/chats'
import { beginOrderSvc, finishOrder } from '@/store/imApi'
import { cancelOrder } from './api'
import type { OrderSide, OrderStep } from './orderSteps'
import type { ConsultOrder } from './records'

interface Page {
  side: OrderSide
  /** Reads the orders again: after a failure too, since only the answer may have been lost. */
  reload: () => unknown
  /** Follows the end of an order, where the page does more than read it again. */
  ended?: () => unknown
}

const isSure = (question: string, confirmText: string, cancelText: string) => confirm(question, { title: '提示', confirmText, cancelText, confirmColor: 'var(--danger)' })

/** What the buttons of an order do. A second tap does nothing while a step runs. */
export function useOrderSteps({ side, reload, ended = reload }: Page) {
  /** The order for which a reason to cancel is asked. */
  const cancelling = ref<ConsultOrder>()

  const finish = useSubmit(({ id }: ConsultOrder) => finishOrder({ orderMstId: id }), { success: '结束成功' })
  const decline = useSubmit(({ id }: ConsultOrder) => cancelOrder({ orderMstId: id }), { busyText: '取消中...', success: '取消成功' })
  const after = async (done: Promise<boolean>) => ((await done) ? ended() : reload())

  const askWhy = (order: ConsultOrder) => void (cancelling.value = order)
  const consult = (order: ConsultOrder) => openChat(orderChat(order))
  /** The chat tells how the order stands, also when it couldn't be taken on. */
  const accept = useSubmit(async (order: ConsultOrder) => {
    await beginOrderSvc({ orderId: order.id, enterpriseId: order.enterpriseId ?? '' }).catch(error => toast(messageOf(error)))
    await consult(order)
  })

  const steps: Record<OrderStep, (order: ConsultOrder) => unknown> = {
    取消订单: askWhy,
    去支付: ({ id, orderPayId }) => $navigateTo('/pages/patientIM/pay/index', { orderId: id, payMstId: orderPayId }),
    咨询医生: consult,
    再次购买(order) {
      const { ihospDoctorId, doctorId } = order.orderSvcDetail ?? order
      return $navigateTo('/pages/patientIM/newDoctor/service', { id: ihospDoctorId, cloudUserId: doctorId })
    },
    取消接诊: side === 'history' ? async order => (await isSure('确认取消？', '取消接诊', '暂不取消')) && after(decline(order)) : askWhy,
    立即接诊: accept,
    结束服务: async order => (await isSure('确认结束服务？', '结束服务', '继续服务')) && after(finish(order)),
    继续服务: consult,
    查看聊天记录: ({ id }) => $navigateTo('/pages/patientIM/IM/chatRecord', { id }),
  }

  return { cancelling, take: (step: OrderStep, order: ConsultOrder) => steps[step](order) }
}
