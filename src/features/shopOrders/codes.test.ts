/*
 * Checks how the codes of an order turn into what a buyer or a pharmacist sees: the steps on
 * offer, the state of an inquiry, parcels and their titles, the deadline, the freight and the
 * reasons to cancel. Small builders fill in a minimal order or line, and each case adds only the
 * fields that its outcome turns on. Expected steps are compared as whole lists, so their order
 * counts too.
 */
import { expect, test, vi } from 'vitest'
import { deliveryOf, parcelsOf, parcelTitle, payDeadline, usualPostage } from './codes'
import { stepsOf } from './orderSteps'
import { inquiryOf, reasonsFor, type ReserveLine, type ReserveOrder } from './records'

/**
 * The cast lets a case leave out required fields; what it passes wins over these defaults.
 */
const order = (more: Partial<ReserveOrder>) => ({ id: 'o', dealState: 'WAIT_SHIP', receipts: 1, ...more }) as ReserveOrder
const lacking = (divuduInquiryStatus: string) => order({ showType: { code: 6 }, divuduInquiryStatus })

const refused = (more: Partial<ReserveOrder>) => order({ showType: { code: 4 }, refundState: 'REJECTED', ...more })

// The third column is the inquiry flag, which is merged into the order before its steps are asked
// for. With status 99 it alone decides whether the form is offered.
test.each([
  ['nothing without a word of the server', order({}), false, []],
  ['the prescription form while nobody inquires', lacking('99'), false, ['申请退款', '完善信息']],
  ['the inquiry', lacking('0'), true, ['申请退款', '问诊开方']],
  ['no second inquiry while the doctor is at it', lacking('1'), true, ['申请退款']],
  ['the money back after an inquiry without a prescription', lacking('99'), true, ['申请退款']],
  ['the form after a refused refund, so that the drugs can be sent', refused({ otcFlag: true }), false, ['退款明细', '完善信息']],
  ['nothing more when nothing is missing', refused({ otcFlag: true, prescriptionFlag: true }), false, ['退款明细']],
  ['to read why the money stays, also once the drugs have left', refused({ dealState: 'SHIPPED', showType: { code: 2 } }), false, ['退款明细', '确认收货']],
])('an order offers its buyer %s', (_, order, inquiry, steps) => expect(stepsOf({ ...order, inquiry }, 'buyer')).toEqual(steps))

test('an order offers a pharmacist nothing but a look at the refund', () => {
  const steps = [order({ dealState: 'CANCELLED', payState: 'FINISH_PAYMENT', showType: { code: 4 } }), order({ payState: 'FINISH_PAYMENT', showType: { code: 1 } })]
  expect(steps.map(order => stepsOf(order, 'pharmacist'))).toEqual([['退款详情'], []])
})

test('an order that is paid outside the app leads on from its own page', () => {
  const due = order({ dealState: 'WAIT_PAY', payMethod: 'OFFLINE_PAYMENT' })
  // Confirming needs both a wish and a flag that is not yet 1, so only the middle order offers it.
  const steps = [due, { ...due, wishId: 'w' }, { ...due, wishId: 'w', userConfirmFlag: '1' as const }].map(order => stepsOf(order, 'buyer', 'page'))
  expect(steps).toEqual([['咨询药师'], ['咨询药师', '确认预约信息'], ['咨询药师']])
  const unsold = order({ unsoldFlag: '1' })
  for (const waiting of [due, unsold]) expect(stepsOf({ ...waiting, wishId: 'w' }, 'pharmacist', 'page')).toEqual(['查看愿望单'])
})

test('an inquiry is told by its status', () => {
  // An empty status counts as none, and an unknown one such as 7 as running.
  expect([undefined, '', '0', '5', '99', '1', '7'].map(status => inquiryOf({ divuduInquiryStatus: status }))).toEqual([
    undefined,
    undefined,
    'missing',
    'issued',
    'failed',
    'running',
    'running',
  ])
})

const line = (id: string, more: Partial<ReserveLine> = {}) => ({ id, ...more }) as ReserveLine
const courier = { logisticsType: '1', courierNumber: 'SF1' } as const
const shop = { logisticsType: '0', shopShipAddress: '人民路128号', logisticsTime: '10:00' } as const

test('drugs stand with their parcel, those that haven’t left first', () => {
  const parcels = parcelsOf([line('a', courier), line('b', shop), line('c'), line('d', courier)])
  // The group of unsent lines is created before the loop, so c leads although it comes third.
  // Lines a and d share a courier number and become one parcel; b is grouped by its shop's
  // address.
  expect(parcels.map(lines => lines.map(({ id }) => id).join(''))).toEqual(['c', 'ad', 'b'])
  const [sent, fetched] = [order({ receivePhone: '138' }), order({ deliveryType: 'SELF_RAISE', cityName: '无锡市', areaName: '江阴市' })]
  expect(parcels.map(parcel => parcelTitle(parcel, sent))).toEqual(['未发货', '顺丰快递SF1', '门店配送'])
  // A remark replaces the title made from the courier's number.
  expect([parcelTitle(parcels[2], fetched), parcelTitle([line('a', { ...courier, remark: '派送中' })], sent)]).toEqual(['已提货', '派送中'])
  expect(deliveryOf(parcels[0], sent)).toBeUndefined()
  expect(deliveryOf(parcels[1], sent)).toMatchObject({ mailNumber: 'SF1', phoneNumber: '138' })
  // A pick-up order shows the region of the order itself, even where the line names a shop's
  // address.
  expect([deliveryOf(parcels[2], sent)?.address, deliveryOf(parcels[2], fetched)?.address]).toEqual(['人民路128号', '无锡市江阴市'])
})

test('there is a day to pay, however the phone’s clock goes', () => {
  vi.useFakeTimers({ now: 1_000_000_000 })
  // A day is 86,400,000 ms, added to the earlier of the order's time and now. The second time lies
  // a minute ahead, so it is cut to 1,000,000,000 first; no time gives 0.
  expect([payDeadline(999_000_000), payDeadline(1_000_060_000), payDeadline()]).toEqual([1_085_400_000, 1_086_400_000, 0])
  vi.useRealTimers()
})

test('a freight stands struck through only when less of it is charged', () => {
  // Amounts may come as numbers or text and are compared in cents; a missing one counts as 0, so
  // the last pair shows no usual freight.
  expect(
    [
      [10, 0],
      [10, '6'],
      [10, 10],
      [0, 0],
      [undefined, 8],
    ].map(([beforePostage, postage]) => usualPostage({ beforePostage, postage } as ReserveOrder)),
  ).toEqual([10, 10, undefined, undefined, undefined])
})

test('an unpaid order can’t be late', () => {
  // Reason 1 is the one left out while payment is awaited.
  expect(reasonsFor({ dealState: 'WAIT_PAYMENT' }).map(({ code }) => code)).toEqual(['0', '2', '3', '4', '5'])
  expect(reasonsFor({ dealState: 'WAIT_SHIP' })).toHaveLength(6)
})
