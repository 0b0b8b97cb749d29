import { addDays, timeStamp } from '@/common/dates'
import type { DataFrom, SellFlag } from '@/features/stocking/records'
import { cancelStocking, fileStocking, registerSales, registrable } from '../engines/stocking'
import { drugs } from '../tables/drugs'
import { personOf } from '../tables/people'
import { patientOf } from './patients'

type Row = [creatorId: string, dataFrom: DataFrom, userName: Parameters<typeof patientOf>[1], diagnosisName: string, sellFlag: SellFlag, places: number[]]

const clerk = personOf('3001')!

/** The newest first. */
const rows: Row[] = [
  ['3001', '2', '钱福生', '2型糖尿病', 'INIT', [4]],
  ['4001', '3', '王秀兰', '2型糖尿病', 'INIT', [0, 3]],
  ['2001', '1', '蒋文斌', '高脂血症', 'SELLED', [9, 11]],
  ['4001', '3', '冯桂英', '高血压', 'CANCEL', [6]],
  ['2001', '1', '李建国', '上呼吸道感染', 'DEAL', [24]],
  ['2001', '1', '王秀兰', '2型糖尿病', 'SELLED', [0, 1]],
]

for (const [index, [creatorId, dataFrom, userName, diagnosisName, sellFlag, places]] of [...rows.entries()].reverse()) {
  const creator = personOf(creatorId)!
  const order = fileStocking(creator, {
    dataFrom, diagnosisName,
    doctorId: '2001',
    patientId: patientOf(creatorId, userName).id,
    patientAddress: '澄江市人民路208号3幢501室',
    dtl: places.map(place => ({ dimDrugId: drugs[place].id, drugNum: 2, drugMethod: '饭后口服', dosage: 1, dosageUnit: '片', frequency: '每日一次' })),
  })
  const then = timeStamp(addDays(new Date(), -index * 2))
  if (sellFlag === 'CANCEL') cancelStocking(creator, order.id, '患者已在医院取药')
  if (sellFlag === 'DEAL' || sellFlag === 'SELLED') {
    const sales = registrable(clerk, order.id).filter(({ state }) => (state === 'ORDER_TRADE_FINISHED') === (sellFlag === 'SELLED'))
    registerSales(clerk, order.id, sales.map(({ id }) => id))
    Object.assign(order, { orderDate: then, prescFlag: 'DEAL' })
  }
  Object.assign(order, { pickingDate: then, createDate: then, updateDate: then })
}
