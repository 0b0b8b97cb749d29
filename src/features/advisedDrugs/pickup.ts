import { isPickUp } from '@/common/orders'
import type { PageResult } from '@/common/records'
import { getPrescById, queryDiagDrugOrderList, type AdviceOrderQuery } from './api'
import { isPrepared, isUnbooked, type DrugAdviceOrder } from './records'

/** An order with what the shop has done for it by now, where its drugs are fetched at one: the order alone doesn't tell. Older sheets have none. */
export async function withPickup(order: DrugAdviceOrder): Promise<DrugAdviceOrder> {
  return order?.prescId && !isUnbooked(order) && isPickUp(order) ? { ...order, pickup: await getPrescById({ id: order.prescId }) } : order
}

/** The same for a list, whose orders stand by themselves once they are over. One that isn't told stands as all that are prepared. */
export async function queryOrders(query: AdviceOrderQuery): Promise<PageResult<DrugAdviceOrder>> {
  const page = await queryDiagDrugOrderList(query)
  return { ...page, dataList: await Promise.all((page.dataList ?? []).map(order => (isPrepared(order) ? withPickup(order).catch(() => order) : order))) }
}
