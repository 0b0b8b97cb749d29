/*
 * Binds each step that a wish can offer to what a tap on it does, for one side and one place.
 * `stepsOf` decides from the wish and its order which steps are open; the table here goes to a
 * page, opens a board, calls the caller's `respond`, or sends a request. The steps that read the
 * order lean on those rules, since `orderOf` gives undefined while there is none.
 */
import type { Ref } from 'vue'
import { $navigateTo } from '@/common/ui'
import { useOrderSteps } from '@/components/useOrderSteps'
import { openPharmacistBoard } from '@/features/shop/openPharmacistBoard'
import { $goToPresc } from '@/features/shopOrders/pay'
import { UserError } from '@/platform/userError'
import { cancelReqMstByPatient, updateReserveOrderPayState } from './api'
import { openCustomerBoard } from './openCustomerBoard'
import { stepsOf, type WishStep } from './orderSteps'
import { orderOf, type WishOrder, type WishSide } from './records'

interface Place {
  side: WishSide
  place: 'list' | 'page'
  /** The partner hospital prescribes. */
  inquiry: Readonly<Ref<boolean>>
  reload: () => unknown
  /** Asks the pharmacist what becomes of a wish. */
  respond?: () => unknown
  /** Follows when the pharmacist has nothing left to do with it. */
  ended?: () => unknown
}

/** What the buttons of a wish do. */
export const useWishSteps = ({ side, place, inquiry, reload, respond = () => {}, ended = reload }: Place) =>
  useOrderSteps<WishOrder, WishStep>({
    // `inquiry` is read anew on each call, so a value that arrives late still counts. The copy
    // leaves the wish itself as it was.
    open: wish => stepsOf({ ...wish, inquiry: inquiry.value }, side, place),
    reload,
    steps: {
      取消愿望单: {
        async send({ id: reqMstId, dealStateDesc }) {
          // A falsy answer throws nothing by itself; without this, `send` would resolve as if the
          // wish were cancelled.
          if (!(await cancelReqMstByPatient({ reqMstId, dealStateDesc }))) throw new UserError('取消愿望单失败！')
        },
        success: '取消愿望单成功！',
      },
      咨询药师: openPharmacistBoard,
      查看详情: ({ id }) => $navigateTo(`/pages/online-shop/${side === 'customer' ? 'patient' : 'doctor'}/demand/detail`, { id }),
      去支付: ({ id }) => $navigateTo('/pages/online-shop/patient/demand/editor', { id }),
      完善信息(wish) {
        // The `!` holds because `awaits` opens this step only for a wish whose order has an id.
        const { id } = orderOf(wish)!
        if (side === 'pharmacist') return $navigateTo('/pages/online-shop/doctor/demand/prescription', { orderId: id })
        return inquiry.value ? $goToPresc({ id, status: 'wait_ship' }) : $navigateTo('/pages/online-shop/patient/order/prescription', { orderId: id })
      },
      申请退款: wish => $navigateTo('/pages/online-shop/patient/order/refund', { orderId: orderOf(wish)!.id }),
      退款明细: wish => $navigateTo('/pages/online-shop/patient/order/refundProgress', { orderId: orderOf(wish)!.id }),
      退款详情: wish => $navigateTo('/pages/online-shop/doctor/demand/refundProgress', { orderId: orderOf(wish)!.id }),
      联系TA: openCustomerBoard,
      去响应: respond,
      销售确认: respond,
      用户已支付: {
        send(wish) {
          // Both ids are the order's, not the wish's. `isPaidOutside` has checked that there is an
          // order.
          const { id, payOrderId: payMstId } = orderOf(wish)!
          return updateReserveOrderPayState({ id, payMstId, payState: 'FINISH_PAYMENT' })
        },
        success: '操作成功',
        // After DELAY_SALE the sale is still to come, so the wish is only reloaded; COMMON_SALE
        // goes to `ended`, which is `reload` too unless the caller gives another.
        then: ({ responseState }) => (responseState === 'DELAY_SALE' ? reload() : ended()),
      },
    },
  })
