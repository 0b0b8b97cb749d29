/*
 * Files a stocking order for one patient, brings that patient deliveries from the same shop, and
 * checks how their outcomes move the order on. Each test gets a fresh order in a shared variable,
 * which the helpers for deliveries and for the current view read when called.
 */
import { beforeEach, expect, test } from 'vitest'
import { patientOf } from '../seeds/patients'
import type { Delivery } from '../tables/delivery'
import { personOf } from '../tables/people'
import { deliveries } from './delivery'
import { userMessages } from './notify'
import { fileStocking, registerSales, registrable, stockingFor, stockings, type Stocking } from './stocking'

const clerk = personOf('3001')!
const line = { dimDrugId: 'g01', drugNum: 1, drugMethod: '口服', dosage: 0.5, dosageUnit: '片', frequency: '每日一次' }
/**
 * Filed in the shop's role, so the order belongs to the clerk's own shop and the clerk may
 * register its sales.
 */
const file = (dosage = 0.5) =>
  fileStocking(clerk, {
    dataFrom: '2',
    doctorId: '2001',
    patientId: patientOf(clerk.id, '韩美玲').id,
    patientAddress: '滨江大道120号',
    diagnosisName: '高血压',
    dtl: [{ ...line, dosage }],
  })

/** What the shop brings to the patient of the order. */
function bring(id: string, other: Partial<Delivery> = {}) {
  const { patientName, patientIdcard: idCard, patientPhone: telephone = '' } = order
  // Only deliveries sent by a clerk of the shop can be registered, hence the sender.
  deliveries.add({
    id,
    senderId: clerk.id,
    state: 'ORDER_WAIT_BUYER_CONFIRM_GOODS',
    orderTime: '',
    patientName,
    receName: patientName,
    telephone,
    idCard,
    address: '',
    totalAmt: 20,
    orderInfoDtlList: null,
    ...other,
  } satisfies Delivery)
  return id
}
const end = (step: 'sign' | 'refuse', id: string) => deliveries.take(step, deliveries.find(clerk, id))
const now = () => stockingFor(clerk, stockings.find(clerk, order.id))

let order: Stocking
beforeEach(() => void (order = file()))

test('half a tablet is a dose, none isn’t', () => {
  expect(order.dtl[0].dosage).toBe(0.5)
  expect(() => file(0)).toThrow('填写完整的药品用法用量')
})

test('an order is sold once the patient has what wasn’t refused, and waits for another delivery when all was', () => {
  const [first, second] = [bring('a1'), bring('a2')]
  registerSales(clerk, order.id, [first, second])
  end('refuse', first)
  // The second delivery is still open, and the order moves on only when all registered ones have
  // ended.
  expect(now().sellFlag).toBe('DEAL')
  expect(() => registrable(clerk, order.id)).toThrow('已由刘芳确认')
  end('refuse', second)
  expect(now()).toMatchObject({ sellFlag: 'INIT', orderDate: undefined, sellOrderMstList: [] })
  const told = userMessages.filter(({ msgContent }) => msgContent.endsWith('重新等待确认')).map(({ userId }) => userId)
  // The notice of reopening names no actor, so the clerk who registered the sales gets it too.
  expect(told, 'who had heard that it was confirmed').toEqual(expect.arrayContaining(['2001', clerk.id]))
  expect(userMessages.find(({ msgContent }) => msgContent.endsWith('已由门店确认'))!.isPast!()).toBe(true)

  const [third, fourth] = [bring('a3'), bring('a4', { idCard: undefined })]
  bring('to her son, under her number', { idCard: undefined, patientName: '韩小宝' })
  // Without an ID number, telephone and name must both match: the fourth passes, the son's
  // doesn't. The first two were released on reopening, but stay out as refused.
  expect(registrable(clerk, order.id).map(({ id }) => id)).toEqual([fourth, third])
  registerSales(clerk, order.id, [third, fourth])
  end('sign', third)
  end('refuse', fourth)
  // Each delivery costs 20, and only the signed one counts towards the sum.
  expect(now()).toMatchObject({ sellFlag: 'SELLED', sellSumPrice: '20.00' })
})
