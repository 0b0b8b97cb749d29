/*
 * Joins the rules of orderSteps.ts, which say what buttons an order has, to what those buttons do,
 * for both sides and for lists as well as the order's own page. `stepsOf` picks the steps, and the
 * shared `useOrderSteps` from the components gets them together with the actions. Payment and
 * receipt report back through `follow`; a payment that fails calls `reload`.
 */
import type { Ref } from 'vue'
import { $navigateTo } from '@/common/ui'
import { useOrderSteps } from '@/components/useOrderSteps'
import { useContactText } from '@/features/shop/contact'
import { openPharmacistBoard } from '@/features/shop/openPharmacistBoard'
import { useQuestions } from '@/platform/ownQuestions'
import { confirmReceipt } from './api'
import { subjectOf, type Side } from './codes'
import { stepsOf, type ShopStep } from './orderSteps'
import { $goToPresc, useOrderPayment } from './pay'
import type { DealState, ReserveOrder } from './records'

interface Place {
  side: Side
  place?: 'list' | 'page'
  inquiry: Readonly<Ref<boolean>>
  reload: () => unknown
  /** Shows an order where it stands after a step. */
  follow: (state: DealState, order: ReserveOrder) => unknown
}

/**
 * Covers the buyer's pages only. The pharmacist's addresses lie under `doctor` and are written out
 * in full below.
 */
const open =
  (page: 'refund' | 'refundProgress' | 'prescription') =>
  ({ id }: ReserveOrder) =>
    $navigateTo(`/pages/online-shop/patient/order/${page}`, { orderId: id })

/** What the buttons of a shop's order do. */
export function useShopSteps({ side, place, inquiry, reload, follow }: Place) {
  const { confirm } = useQuestions()
  const contacts = useContactText()
  // Called once the order is paid and no inquiry has to follow; with an inquiry the user is led
  // there and `follow` stays silent.
  const pay = useOrderPayment(inquiry, (order: ReserveOrder) => follow('WAIT_SHIP', order))
  const tryToPay = async (order: ReserveOrder) => (await pay(order)) || reload()

  return useOrderSteps<ReserveOrder, ShopStep>({
    // The order is copied with the present value of `inquiry`, on which the rules depend. Take a
    // buyer's list row in 'WAIT_SHIP' with show code 6 that nobody has inquired about: with
    // `inquiry` on it offers 问诊开方, with it off 完善信息.
    open: order => stepsOf({ ...order, inquiry: inquiry.value }, side, place),
    reload,
    steps: {
      // Opens the same page as 申请退款; `isRefund` alone marks it as a cancellation.
      取消订单: ({ id }) => $navigateTo('/pages/online-shop/patient/order/refund', { orderId: id, isRefund: 'false' }),
      申请退款: open('refund'),
      退款明细: open('refundProgress'),
      退款详情: ({ id }) => $navigateTo('/pages/online-shop/doctor/demand/refundProgress', { orderId: id }),
      完善信息: side === 'buyer' ? open('prescription') : ({ id }) => $navigateTo('/pages/online-shop/doctor/demand/prescription', { orderId: id }),
      问诊开方: ({ id }) => $goToPresc({ id, status: 'wait_ship' }),
      咨询药师: openPharmacistBoard,
      // The assertion leans on `onPage`, whose rules for this step and for 查看愿望单 both demand a
      // `wishId`. Loosening them would open the page without an id.
      确认预约信息: ({ wishId }) => $navigateTo('/pages/online-shop/patient/demand/editor', { id: wishId! }),
      查看愿望单: ({ wishId }) => $navigateTo('/pages/online-shop/doctor/demand/detail', { id: wishId! }),
      去支付: tryToPay,
      立即支付: tryToPay,
      确认收货: {
        ask: order =>
          confirm(`为了保障您的售后权益，请收到药品检查无误后再确认收货，如有疑问请致电${contacts.value}详询。`, {
            title: '确认收到货了吗？',
            about: subjectOf(order),
            confirmText: '确认收货',
            cancelText: '暂不收货',
          }),
        send: ({ id }) => confirmReceipt({ id }),
        success: '收货成功！',
        then: order => follow('FINISH', order),
      },
    },
  })
}
