/*
 * Carries out the step a user picks on an order in a list. Most steps just open another page with
 * the order's id. Paying and confirming receipt change the order, so afterwards the list either
 * follows it to its new state or is read again through `reload`.
 */
import type { Ref } from 'vue'
import { $navigateTo } from '@/common/ui'
import { useSubmit } from '@/components/useSubmit'
import { useContactText } from '@/features/shop/contact'
import { openPharmacistBoard } from '@/features/shop/openPharmacistBoard'
import { confirm } from '@/platform/notices'
import { confirmReceipt } from './api'
import type { OrderStep } from './codes'
import { $goToPresc, useOrderPayment } from './pay'
import type { DealState, ReserveOrder } from './records'

interface List {
  inquiry: Readonly<Ref<boolean>>
  /** Reads the orders again: after a failure too, since only the answer may have been lost. */
  reload: () => unknown
  /** Shows the orders of a state, when one has just come to it. */
  follow: (state: DealState) => unknown
}

/**
 * Makes a step that opens a page for the order it is given. `cancel` and `refund` share one page,
 * told apart only by `isRefund`, which is the text 'false' and therefore truthy.
 */
const open = (page: 'patient/order/refund' | 'patient/order/refundProgress' | 'doctor/demand/refundProgress' | 'patient/order/prescription', query?: object) => ({ id }: ReserveOrder) => $navigateTo(`/pages/online-shop/${page}`, { orderId: id, ...query })

/** What the buttons of an order in a list do. */
export function useOrderSteps({ inquiry, reload, follow }: List) {
  // Runs only for a paid order that needs no inquiry; otherwise `payShopOrder` has already led to
  // the inquiry page. Without `prescriptionFlag` the buyer lands on the order itself rather than
  // among those waiting to be sent.
  const pay = useOrderPayment(inquiry, ({ id, prescriptionFlag }) =>
    prescriptionFlag ? follow('WAIT_SHIP') : $navigateTo('/pages/online-shop/patient/order/orderDetail', { reserveId: id }),
  )

  const contacts = useContactText()
  const send = useSubmit(({ id }: ReserveOrder) => confirmReceipt({ id }), { success: '收货成功！' })
  // Nothing is sent unless the buyer agrees. A falsy answer from `send` reads the list again
  // instead of following the order to 'FINISH'.
  async function receive(order: ReserveOrder) {
    const text = `为了保障您的售后权益，请收到药品检查无误后再确认收货，如有疑问请致电${contacts.value}详询。`
    if (!(await confirm(text, { title: '确认收到货了吗？', confirmText: '确认收货', cancelText: '暂不收货' }))) return
    await ((await send(order)) ? follow('FINISH') : reload())
  }

  const steps: Record<OrderStep, (order: ReserveOrder) => unknown> = {
    cancel: open('patient/order/refund', { isRefund: 'false' }),
    refund: open('patient/order/refund'),
    refundProgress: open('patient/order/refundProgress'),
    refundDetail: open('doctor/demand/refundProgress'),
    complete: open('patient/order/prescription'),
    inquire: ({ id }) => $goToPresc({ id, status: 'wait_ship' }),
    ask: () => openPharmacistBoard(),
    // On success `useOrderPayment` has already led onward, so only a falsy answer needs the
    // reload.
    pay: async order => (await pay(order)) || reload(),
    receive,
  }
  return (step: OrderStep, order: ReserveOrder) => steps[step](order)
}
