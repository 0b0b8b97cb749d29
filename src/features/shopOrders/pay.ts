import { computed, type Ref } from 'vue'
import { existing } from '@/common/request'
import { $navigateTo } from '@/common/ui'
import { useSubmit } from '@/components/useSubmit'
import { payInMall } from '@/features/payments/pay'
import type { PayResult } from '@/features/payments/records'
import { onShow, usePage } from '@/platform/page'
import type { Address, Asked } from '@/platform/pages'
import { UserError } from '@/platform/userError'
import { useDicts } from '@/store/dict'
import { orderDetailInfo } from './api'
import { numberOf } from './codes'
import type { ReserveOrder } from './records'

/** Whether the partner hospital prescribes the drugs of the shop's orders now, asked anew each time the page shows. */
export function useInquiry() {
  const dicts = useDicts()
  onShow(() => void dicts.initArgCfg('ONLINEDRUG_HOSPITAL_INQUIY_LIMIT'))
  return computed(() => dicts.argVal)
}

/** How the next page opens: above this one, or in its place. */
type Opening = <To extends Address>(to: To, ...query: Asked<To>) => Promise<unknown>

/** Leads to the inquiry of an order: right after it was paid, or while it waits to be sent. */
export const $goToPresc = ({ id, status }: { id: string; status: 'pay_succss' | 'wait_ship' }, open: Opening = $navigateTo) =>
  open('/pages/online-shop/patient/order/medicalRecord', { id, status })

/** The shop's word on the payment of an order, or of that which answers a wish. */
export async function payResultOf(order: { reserveId: string } | { reqId: string }): Promise<PayResult> {
  const { reserveOrderMst } = existing(await orderDetailInfo(order))
  return { payStatus: reserveOrderMst.payOrderDate ? 'PAY_SUCCESS' : 'PAY_WAIT' }
}

/** Pays an order, and leads on to the inquiry where one has to follow. Answers what came of it. */
export async function payShopOrder(order: Pick<ReserveOrder, 'id' | 'reserveOrderCode' | 'reverseOrderCode'>, needsInquiry: boolean, open: Opening) {
  if (!(await payInMall({ reserveOrderCode: numberOf(order) }, () => payResultOf({ reserveId: order.id })))) return 'failed'
  if (!needsInquiry) return 'paid'
  await $goToPresc({ id: order.id, status: 'pay_succss' }, open)
  return 'inquiry'
}

/** Pays an order on a page that shows it. What was paid and needs no inquiry is handed on; the user hears of a payment that came to nothing. */
export function useOrderPayment<T extends ReserveOrder>(inquiry: Readonly<Ref<boolean>>, paid: (order: T) => unknown) {
  const page = usePage()
  return useSubmit(
    async (order: T) => {
      const outcome = await payShopOrder(order, !!order.otcFlag && inquiry.value, page.open)
      if (outcome === 'failed') throw new UserError('支付未完成')
      if (outcome === 'paid') await paid(order)
    },
    { busyText: '' },
  )
}
