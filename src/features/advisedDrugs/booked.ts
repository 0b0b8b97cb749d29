import { $back, $redirectTo } from '@/common/ui'
import { payOrder } from '@/features/payments/api'
import { payAndAsk } from '@/features/payments/pay'
import { confirm, toast } from '@/platform/notices'

/** An order that was just placed, with the payment that it waits for. */
export interface Booked {
  orderId: string
  payMstId?: string
}

export const openAdviceOrder = (id: string) => $redirectTo('/pages/patientIM/drugRemind/detail', { id })

export const payBooked = async ({ orderId, payMstId = '' }: Booked) =>
  payAndAsk(await payOrder({ id: payMstId, payWay: 'APP' }), '/pages/patientIM/pay/result', { type: 'drugRemind', orderId })

/** Leads on from an order that was just placed; it takes the place of its form. One that can't be paid yet waits there. */
export async function leadOn(booked: Booked) {
  const { orderId, payMstId } = booked
  if (payMstId) {
    return payBooked(booked).catch(async error => {
      await $redirectTo('/pages/patientIM/drugRemind/submit', { id: orderId })
      throw error
    })
  }
  toast('提交成功')
  return (await confirm('预约单提交成功,点击确定查看详情', { title: '提示', cancelText: '返回' })) ? openAdviceOrder(orderId) : $back()
}
