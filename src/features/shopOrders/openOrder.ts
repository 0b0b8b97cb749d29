import { $back, $redirectTo } from '@/common/ui'
import { openPages } from '@/platform/stack'

const DETAIL = 'pages/online-shop/patient/order/orderDetail'

/** Shows an order in the place of this page. Where it lies right below, the way leads back to it. */
export async function giveWayToOrder(reserveId: string) {
  const below = openPages().at(-2)
  if (below?.path === DETAIL && below.query.reserveId === reserveId) await $back()
  else await $redirectTo(`/${DETAIL}`, { reserveId })
}
