import { addMinutes, timeStamp, toDate } from '@/common/dates'
import type { RouteNode } from '@/features/shopOrders/records'
import type { Person } from '../tables/people'
import { refuse } from '../wiring/answer'
import { advisedParcelFor } from './advisedDrugs'
import { shopOrders } from './shopOrders'

// The courier's word on parcels. One that leaves here travels within minutes.

const steps: [minutes: number, acceptAddress: string, remark: string][] = [
  [0, '澄江市', '顺丰速运已收取快件'],
  [1, '无锡市', '快件到达无锡中转场'],
  [3, '无锡市', '快件已发往目的地'],
  [5, '目的地', '快件到达派送网点，快递员正在派送'],
  [30, '目的地', '快件已放入代收点，请及时取件'],
]

/** When a parcel left, and the number of its receiver. */
interface SentParcel {
  left: Date
  receivePhone?: string
}

function shopParcelFor(caller: Person, mailNumber: string): SentParcel | undefined {
  for (const { dtlList, receivePhone } of shopOrders.of(caller)) {
    const line = dtlList.find(({ courierNumber }) => courierNumber === mailNumber)
    if (line) return { left: toDate(line.logisticsTime!), receivePhone }
  }
  return undefined
}

/** A parcel's way until now, for those whom its order concerns. The courier may want to know the end of the receiver's number. */
export function routeOf(caller: Person, mailNumber: string, phoneEnd = ''): RouteNode[] {
  const parcel = shopParcelFor(caller, mailNumber) ?? advisedParcelFor(caller, mailNumber)
  if (!parcel || !`${parcel.receivePhone}`.endsWith(phoneEnd)) return refuse('没有查到物流信息')
  return steps
    .map(([minutes, acceptAddress, remark]) => ({ acceptAddress, remark, acceptTime: timeStamp(addMinutes(parcel.left, minutes)) }))
    .filter(({ acceptTime }) => acceptTime <= timeStamp())
}
