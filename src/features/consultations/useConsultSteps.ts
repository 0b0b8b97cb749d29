/*
 * Binds each step that `stepsOf` can offer for an order to what a tap on it does: open a page or
 * chat, ask for a reason, or confirm and send a request. `useOrderSteps` gets both the rule for
 * which steps are open and these actions. Cancelling with a reason ends here at `cancelling`,
 * which the page reads to go on.
 */
import { ref } from 'vue'
import { messageOf } from '@/common/request'
import { $navigateTo, $simpleToast } from '@/common/ui'
import { useOrderSteps } from '@/components/useOrderSteps'
import { openChat } from '@/platform/chat'
import { useQuestions } from '@/platform/ownQuestions'
import { usePage } from '@/platform/page'
import { orderChat } from '@/store/chats'
import { useUser } from '@/store/user'
import { beginOrderSvc, cancelOrder, finishOrder } from './api'
import { stepsOf, type ConsultStep, type OrderSide } from './orderSteps'
import { subjectOf, type ConsultOrder } from './records'
import { askToFinish, dropLostWorks, lateWorks } from './unsentWorks'

interface Place {
  /**
   * Decides which steps are offered, and also how 取消接诊 works: 'history' confirms and cancels at
   * once, the other sides ask for a reason first.
   */
  side: OrderSide
  reload: () => unknown
  /** Follows the end of an order, where the page does more than read it again. */
  ended?: () => unknown
}

/** What the buttons of a consultation order do. */
export function useConsultSteps({ side, reload, ended = reload }: Place) {
  const { confirmEnd } = useQuestions()
  const isSure = (question: string, confirmText: string, cancelText: string) => (order: ConsultOrder) => confirmEnd(subjectOf(order), question, confirmText, { cancelText })
  const page = usePage()
  const { userId } = useUser()
  /** The order for which a reason to cancel is asked. */
  const cancelling = ref<ConsultOrder>()
  // Sends nothing; the order stays as it is until the page has dealt with `cancelling`.
  const askWhy = (order: ConsultOrder) => void (cancelling.value = order)
  const consult = (order: ConsultOrder) => openChat(orderChat(order))

  const write =
    (work: keyof typeof lateWorks) =>
    ({ id }: ConsultOrder) =>
      page.open(lateWorks[work], { orderId: id, openedBy: 'page' })

  const steps = useOrderSteps<ConsultOrder, ConsultStep>({
    // A doctor who bought the order herself gets the patient's steps even with `side` 'doctor':
    // for ORDER_PAID that is 咨询医生, not 立即接诊.
    open: order => stepsOf(order, side, userId),
    reload,
    steps: {
      取消订单: askWhy,
      去支付: ({ id, orderPayId }) => $navigateTo('/pages/patientIM/pay/index', { orderId: id, payMstId: orderPayId }),
      咨询医生: consult,
      再次购买(order) {
        // Both ids come from the same object: the detail if there is one, else the order itself,
        // as in lists.
        const { ihospDoctorId, doctorId } = order.orderSvcDetail ?? order
        return $navigateTo('/pages/patientIM/newDoctor/service', { id: ihospDoctorId, cloudUserId: doctorId })
      },
      取消接诊:
        side === 'history'
          ? { ask: isSure('确认取消？', '取消接诊', '暂不取消'), send: ({ id }) => cancelOrder({ orderMstId: id }), busyText: '取消中...', success: '取消成功', then: ended }
          : askWhy,
      立即接诊: {
        /** The chat tells how the order stands, also when it couldn't be taken on. */
        async send(order) {
          // The catch turns a failure into a toast, so the next line still runs.
          await beginOrderSvc({ orderId: order.id }).catch(error => $simpleToast(messageOf(error)))
          // The request takes time; a reader who has left the page meanwhile isn't pulled into the
          // chat.
          if (page.visible) await consult(order)
        },
        then: () => {},
      },
      结束服务: {
        ask: askToFinish,
        async send({ id }) {
          // Must succeed before the drafts go: if it throws, the consultation may still run and
          // its unsent work is kept.
          await finishOrder({ orderMstId: id })
          dropLostWorks(id)
        },
        success: '结束成功',
        then: ended,
      },
      继续服务: consult,
      病历: write('病历'),
      用药建议: write('用药建议'),
      查看聊天记录: ({ id }) => $navigateTo('/pages/patientIM/IM/chatRecord', { id }),
    },
  })

  return { cancelling, steps }
}
