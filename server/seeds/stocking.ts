/*
 * Files six stocking orders through the engine and takes each to the state named in its row: left
 * as filed, cancelled, or registered by the clerk. The dates are set back afterwards, and the
 * messages that arose on the way are removed at the end.
 */
import { addDays, timeStamp } from '@/common/dates'
import type { DataFrom, SellFlag } from '@/features/stocking/records'
import { userMessages } from '../engines/notify'
import { cancelStocking, fileStocking, registerSales, registrable } from '../engines/stocking'
import { drugs } from '../tables/drugs'
import { personOf } from '../tables/people'
import { patientOf } from './patients'

type Row = [creatorId: string, dataFrom: DataFrom, userName: Parameters<typeof patientOf>[1], diagnosisName: string, sellFlag: SellFlag, places: number[], usage?: string[]]

const daily = ['口服', '片', '每日一次']
const clerk = personOf('3001')!
/**
 * Counts the messages from before. The last step removes from the front as many as were added
 * since, which relies on new messages being put at the front.
 */
const known = userMessages.length

/** The newest first. */
const rows: Row[] = [
  ['3001', '2', '钱福生', '高血压', 'INIT', [6, 11]],
  ['4001', '3', '王秀兰', '2型糖尿病', 'INIT', [0, 9]],
  ['2001', '1', '蒋文斌', '过敏性鼻炎', 'SELLED', [21], ['滴鼻', '喷', '每日两次']],
  ['4001', '3', '冯桂英', '高血压', 'CANCEL', [6]],
  ['2001', '1', '李建国', '急性扁桃体炎', 'DEAL', [24], ['口服', '粒', '每日三次']],
  ['2001', '1', '王秀兰', '2型糖尿病', 'SELLED', [0, 1]],
]

// Reversed so that the oldest order is filed first, while index keeps the row's place in the list:
// 0 is dated today and 5 ten days ago. A row without usage takes daily.
for (const [index, [creatorId, dataFrom, userName, diagnosisName, sellFlag, places, [drugMethod, dosageUnit, frequency] = daily]] of [...rows.entries()].reverse()) {
  const creator = personOf(creatorId)!
  const order = fileStocking(creator, {
    dataFrom,
    diagnosisName,
    doctorId: '2001',
    patientId: patientOf(creatorId, userName).id,
    patientAddress: '澄江市人民路208号3幢501室',
    dtl: places.map(place => ({ dimDrugId: drugs[place].id, drugNum: 2, drugMethod, dosage: 1, dosageUnit, frequency })),
  })
  const then = timeStamp(addDays(new Date(), -index * 2))
  if (!index) order.markedBy.add(creatorId).add('2001')
  if (sellFlag === 'CANCEL') cancelStocking(creator, order.id, '患者已在医院取药')
  if (sellFlag === 'DEAL' || sellFlag === 'SELLED') {
    // SELLED registers only the finished sales, DEAL only those not yet finished.
    const sales = registrable(clerk, order.id).filter(({ state }) => (state === 'ORDER_TRADE_FINISHED') === (sellFlag === 'SELLED'))
    registerSales(
      clerk,
      order.id,
      sales.map(({ id }) => id),
    )
    Object.assign(order, { orderDate: then, prescFlag: 'DEAL' })
  }
  // Comes last, so that these dates replace whatever the calls above have set.
  Object.assign(order, { pickingDate: then, createDate: then, updateDate: then })
}
// What was told about all this has been read long ago.
userMessages.splice(0, userMessages.length - known)
