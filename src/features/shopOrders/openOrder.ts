import type { OwnPage } from '@/platform/page'

const DETAIL = '/pages/online-shop/patient/order/orderDetail'

/** Shows an order in the place of a page. Where it lies right below, the way leads back to it. */
export async function giveWayToOrder(page: OwnPage, reserveId: string) {
  const [below] = page.below
  if (`/${below?.path}` === DETAIL && below.query.reserveId === reserveId) await page.close()
  else await page.replace(DETAIL, { reserveId })
}
