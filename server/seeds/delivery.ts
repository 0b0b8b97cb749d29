/*
 * Builds ten delivery orders from a compact table of rows and hands one of them over to another
 * shop. Patients' telephones and card numbers come from patientNamed, drug names and prices from
 * the drug table, and the times are counted back from the start of the server.
 */
import { addDays, addMinutes, timeStamp } from '@/common/dates'
import { costOf, sumOf } from '@/common/money'
import type { DeliveryState } from '@/features/delivery/records'
import { deliveries, handOver } from '../engines/delivery'
import { drugs } from '../tables/drugs'
import { personOf } from '../tables/people'
import { patientNamed } from './patients'

/**
 * A negative number of days lies in the future: time(-1) is this time tomorrow.
 */
const time = (daysAgo: number, minutes = 0) => timeStamp(addMinutes(addDays(new Date(), -daysAgo), -minutes))

/** Known by the telephone alone. */
const withoutNumber = ['李建国']

/**
 * The numbers in `places` are positions in the drug table, so reordering that table changes what
 * was ordered.
 */
const rows: [senderId: string, state: DeliveryState, patientName: Parameters<typeof patientNamed>[0], address: string, places: number[], daysAgo: number][] = [
  ['3001', 'ORDER_WAIT_SELLER_SEND_GOODS', '王秀兰', '澄江市人民路208号3幢501室', [0, 9], 0],
  ['3001', 'ORDER_WAIT_SELLER_SEND_GOODS', '钱福生', '澄江市健康路15号', [6, 11, 13], 0],
  ['3001', 'ORDER_WAIT_BUYER_CONFIRM_GOODS', '李建国', '澄江市滨江大道9号1202室', [24], 1],
  ['3001', 'ORDER_TRADE_CANCEL', '冯桂英', '澄江市学府路33号', [4], 2],
  ['3001', 'ORDER_TRADE_FINISHED', '蒋文斌', '澄江市中山东路77号', [21, 22], 3],
  ['3001', 'ORDER_TRADE_FINISHED', '王秀兰', '澄江市人民路208号3幢501室', [0, 1], 12],
  ['3001', 'ORDER_TRADE_CLOSED', '沈玉梅', '澄江市花园街2号', [7], 15],
  ['3001', 'ORDER_WAIT_DEAL', '陶志强', '澄江市西市街41号', [12], 0],
  ['3002', 'ORDER_WAIT_SELLER_SEND_GOODS', '韩美玲', '澄江市滨江大道120号', [8, 10], 0],
  ['3002', 'ORDER_TRADE_FINISHED', '陶志强', '澄江市西市街41号', [29], 5],
]

// The rows are added last to first, yet each keeps its own index, because entries() numbers them
// before the reversal. The id follows from it: row 8 of sender 3002 becomes PS20261008, the one
// handed over at the end, so a row inserted before it would shift that number.
for (const [index, [senderId, state, patientName, address, places, daysAgo]] of [...rows.entries()].toReversed()) {
  const orderInfoDtlList = places.map((place, line) => {
    const { drugName, spec, packageUnit, price } = drugs[place]
    return {
      id: `ps${index + 1}-${line + 1}`,
      drugName,
      spec,
      packageUnit,
      price: Number(price),
      drugCnt: 1 + (line % 2),
      batchNum: `2609${String(place).padStart(2, '0')}`,
      drugTracCodeList: [],
    }
  })
  // The order precedes its latest state by 40 minutes plus 7 per index, 96 minutes for row 8. The
  // wanted date is one day after the state, hence tomorrow for an order of today.
  deliveries.add({
    id: `PS2026${String(1000 + index)}`,
    senderId,
    state,
    orderTime: time(daysAgo, 40 + index * 7),
    stateTime: time(daysAgo),
    patientName,
    receName: patientName,
    telephone: patientNamed(patientName).mobilePhone,
    idCard: withoutNumber.includes(patientName) ? undefined : patientNamed(patientName).idCard,
    address,
    hospitalId: 'h1',
    hospitalName: '澄江市人民医院',
    deptId: 'd1',
    deptName: '内分泌科',
    doctorName: '陈志远',
    wantSendDate: time(daysAgo - 1).slice(0, 10),
    totalAmt: sumOf(...orderInfoDtlList.map(({ price, drugCnt }) => costOf(price, drugCnt))),
    orderInfoDtlList,
  })
}

// One is offered to whoever takes it at the shop in 人民路.
handOver(personOf('3002')!, 'PS20261008', { toUserId: '', shopId: 's1' })
