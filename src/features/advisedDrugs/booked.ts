import { $simpleToast } from '@/common/ui'
import { payOrder } from '@/features/payments/api'
import { payAndAsk } from '@/features/payments/pay'
import { confirm } from '@/platform/ownQuestions'
import type { OwnPage } from '@/platform/page'

/** An order that was just placed, with the payment that it waits for. */
export interface Booked {
  orderId: string
  payMstId?: string
}

export const openAdviceOrder = (page: OwnPage, id: string) => page.replace('/pages/patientIM/drugRemind/detail', { id })

export const payBooked = (page: OwnPage, { orderId, payMstId = '' }: Booked) =>
  payAndAsk(
    page,
    () => payOrder({ id: payMstId, payWay: 'APP' }),
    id => page.replace('/pages/patientIM/pay/result', { type: 'drugRemind', orderId, payMstId: id }),
  )

/** Leads on from an order that was just placed; it takes the place of its form. One that isn't paid yet waits there. */
export async function leadOn(page: OwnPage, booked: Booked) {
  const { orderId, payMstId } = booked
  if (payMstId) {
    let isAsked = false
    try {
      isAsked = await payBooked(page, booked)
    } finally {
      if (!isAsked) await page.replace('/pages/patientIM/drugRemind/submit', { id: orderId })
    }
    return
  }
  $simpleToast('提交成功')
  const wantsOrder = !page.visible || (await confirm('预约单提交成功,点击确定查看详情', { title: '提示', cancelText: '返回' }))
  return wantsOrder ? openAdviceOrder(page, orderId) : page.close()
}
