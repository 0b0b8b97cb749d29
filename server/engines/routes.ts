import { addMinutes, timeStamp, toDate } from '@/common/dates'
import type { RouteNode } from '@/features/orders/records'
import { refuse } from '../wiring/answer'
import type { Person } from '../wiring/people'
import { ordersLookedAfter, ordersOf } from './reserveOrders'

// The courier's word on the parcels of the online shop. A parcel here travels within minutes.

const steps: [minutes: number, acceptAddress: string, remark: string][] = [
  [0, '澄江市', '顺丰速运已收取快件'],
  [1, '无锡市', '快件到达无锡中转场'],
  [3, '无锡市', '快件已发往目的地'],
  [5, '目的地', '快件到达派送网点，快递员正在派送'],
  [30, '目的地', '快件已放入代收点，请及时取件'],
]

/** A parcel's way until now, for those whom its order concerns. The courier wants to know the end of the receiver's number. */
export function routeOf(caller: Person, mailNumber: string, phoneEnd?: string): RouteNode[] {
  const order = [...ordersOf(caller), ...ordersLookedAfter(caller)].find(({ dtlList }) => dtlList.some(({ courierNumber }) => courierNumber === mailNumber))
  if (!order || (phoneEnd !== undefined && !order.receivePhone?.endsWith(phoneEnd))) return refuse('没有查到物流信息')
  const left = toDate(order.dtlList.find(({ courierNumber }) => courierNumber === mailNumber)!.logisticsTime!)
  return steps
    .map(([minutes, acceptAddress, remark]) => ({ acceptAddress, remark, acceptTime: timeStamp(addMinutes(left, minutes)) }))
    .filter(({ acceptTime }) => acceptTime <= timeStamp())
}
