import { addDays, timeStamp } from '@/common/dates'
import type { SellFlag } from '@/features/stocking/records'
import { drugs } from '../tables/drugs'
import { stockings } from '../tables/stocking'

const rows: [patientName: string, patientSex: '1' | '2', patientAge: number, sellFlag: SellFlag, places: number[], firstOrder?: '1'][] = [
  ['钱福生', '1', 66, 'INIT', [4], '1'],
  ['王秀兰', '2', 58, 'DEAL', [0, 3]],
  ['蒋文斌', '1', 47, 'SELLED', [9, 11]],
  ['冯桂英', '2', 71, 'CANCEL', [6]],
  ['沈玉梅', '2', 39, 'SELLED', [32], '1'],
]

for (const [index, [patientName, patientSex, patientAge, sellFlag, places, firstOrder]] of rows.entries()) stockings.push({
  id: `bh${index + 1}`,
  pickingOrderCode: `BH2026${1001 + index}`,
  pickingDate: timeStamp(addDays(new Date(), -index * 2)),
  patientId: `bp${index + 1}`,
  patientName,
  patientSex,
  patientAge,
  patientPhone: `1390000${2001 + index}`,
  patientAddress: '澄江市人民路208号',
  firstOrder: firstOrder ?? '0',
  sellFlag,
  prescFlag: sellFlag === 'INIT' ? 'INIT' : 'DEAL',
  dtl: places.map(place => ({ drugId: drugs[place].id, drugName: drugs[place].drugName, drugNum: 2, price: Number(drugs[place].price) })),
  doctorId: '2001',
  shopId: 's1',
  factoryId: 'f1',
})
