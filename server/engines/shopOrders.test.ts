/*
 * Checks the life of a shop order from checkout to receipt, refund or expiry, and who may see or
 * handle it. A new unpaid order for two boxes of a prescription drug is made before each test, and
 * the tests move it on through the same functions and shop moves that the other engines use. The
 * clock is faked, so expiry can be tested without waiting. People, notices and the hospital switch
 * are shared between tests, so whoever changes the switch or a person puts it back.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { stepsOf } from '@/features/shopOrders/orderSteps'
import '../seeds/addresses'
import '../seeds/people'
import { personOf } from '../tables/people'
import { addressesOf } from './addresses'
import { userMessages } from './notify'
import { payParams } from './payments'
import { checkout, giveUp, hospitalPrescribes, leaveShopOrders, masterOf, orderFor, prescribe, receive, rowOf, settle, shopOrders, type StoredOrder } from './shopOrders'

// vi.hoisted runs before the imports, so modules that read the clock or start timers while loading
// already get the fake ones.
vi.hoisted(() => vi.useFakeTimers({ now: new Date('2026-03-05T09:00+08:00') }))
vi.mock('../wiring/push', () => ({ sendCommand: () => {}, sendCommandTo: () => {} }))

const [buyer, stranger, pharmacist, colleague, doctor] = ['1001', '1002', '2101', '2102', '2001'].map(id => personOf(id)!)
const [addressId] = addressesOf(buyer).map(({ id }) => id)

const ACARBOSE = { id: 'g02', price: 28.5 }
const VITAMIN_D = { id: 'g31', price: 42.5 }
/**
 * By default payable is the right price for the number; the tests override it or the postage to
 * state a wrong sum.
 */
const buy = (drug: { id: string; price: number }, drugNum = 1, { payable = drug.price * drugNum, postage = 6 } = {}) =>
  checkout(buyer, { addressId, payable, postage, wanted: [{ dimDrugId: drug.id, drugNum }] })

/** The buttons that the buyer sees, and the moves that the shop has. */
const choices = (order: StoredOrder) => [stepsOf(rowOf(order), 'buyer'), Object.keys(shopOrders.movesOf(order))]
const prescription = { username: '王秀兰', idCard: '11010119680412002X', contactPhone: '13800000001', diagnosis: '2型糖尿病' }

let order: StoredOrder
beforeEach(() => void (order = buy(ACARBOSE, 2)))

test('a customer pays what the shop asks now, to an address of their own', () => {
  // Two boxes at 28.5 make 57, and 6 for postage brings the receipts to 63.
  expect(order).toMatchObject({ dealState: 'WAIT_PAY', drugTotalAmt: 57, postage: 6, receipts: 63, receivePhone: '13800000001', otcFlag: true })
  // Three at 42.5 make 127.5 and travel free: the usual postage of 6 is recorded together with the
  // same amount taken off.
  expect(buy(VITAMIN_D, 3, { postage: 0 })).toMatchObject({ receipts: 127.5, beforePostage: 6, deratePostage: 6 })
  // Each case breaks one rule. The limit of five boxes holds for a drug across the lines, so 3 and
  // 3 are refused just like 6 in a single line.
  for (const [step, reason] of [
    [() => buy(ACARBOSE, 2, { payable: 0.02 }), '价格或运费有变动'],
    [() => buy(ACARBOSE, 2, { postage: 0 }), '价格或运费有变动'],
    [() => buy({ id: 'g15', price: 16.8 }, 6), '限购1至5盒'],
    [() => checkout(buyer, { addressId, payable: 100.8, postage: 0, wanted: [3, 3].map(drugNum => ({ dimDrugId: 'g15', drugNum })) }), '限购1至5盒'],
    [() => buy({ id: 'g43', price: 96 }), '暂不能在线购买'],
    [() => buy({ id: 'g45', price: 0 }), '暂不能在线购买'],
    [() => checkout(stranger, { addressId, payable: 57, postage: 6, wanted: [{ dimDrugId: 'g02', drugNum: 2 }] }), '收货地址不存在'],
  ] as const)
    expect(step).toThrow(reason)
})

test('a prescription drug is sent once somebody has told who takes it, and received once all of it has left', () => {
  // Copies of the first line under new ids make three lines, which a partial delivery needs.
  order.dtlList.push({ ...order.dtlList[0], id: 'second' }, { ...order.dtlList[0], id: 'third' })
  expect(choices(order)).toEqual([['取消订单', '去支付'], ['支付超时']])
  settle(order)
  expect(() => settle(order)).toThrow('订单状态已变更')
  // Paid, but nobody has said who takes the drug: the buyer is asked for it and the shop cannot
  // send yet.
  expect(choices(order)).toEqual([['申请退款', '完善信息'], []])
  prescribe(order, prescription)
  expect(choices(order)).toEqual([['申请退款'], ['发货', '先发一件']])
  shopOrders.movesOf(order).先发一件()
  // One parcel on its way is enough to end the right to a refund, though receipt has to wait until
  // the rest has left.
  expect(choices(order)[0]).toEqual(['确认收货'])
  expect(() => giveUp(buyer, order, '0', '')).toThrow('药品已发出')
  expect(() => receive(order)).toThrow('还有药品未发出')
  shopOrders.movesOf(order).发货()
  expect(order.dtlList.map(({ logisticsType }) => logisticsType)).toEqual(['1', '1', '0'])
  receive(order)
  expect([order.dealState, choices(order)]).toEqual(['FINISH', [[], []]])
})

test('money is given back after the shop has agreed; a refused request brings the drugs', () => {
  // This drug needs no details of a taker, so after a rejection the shop can send it straight
  // away.
  const other = buy(VITAMIN_D)
  for (const paid of [order, other]) {
    settle(paid)
    giveUp(buyer, paid, '3', '')
    // While one request is undecided, a second is refused; after a rejection the buyer may ask
    // again, as the last part of this test does.
    expect(() => giveUp(buyer, paid, '3', '')).toThrow('您已申请过退款')
    expect([paid.dealState, choices(paid)]).toEqual(['CANCELLED', [['退款明细'], ['退款审核通过', '退款驳回']]])
  }
  shopOrders.movesOf(order).退款审核通过()
  // Approval and arrival of the money are separate moves, and each adds an entry to the history,
  // the newest first.
  shopOrders.movesOf(order).退款到账()
  expect(order.refund).toMatchObject({
    refundRequest: { refundState: 'SUCCESS', refundAmount: 63 },
    refundRequestHistories: [{ refundRequestState: 'SUCCESS' }, { refundRequestState: 'AUDITED' }, { refundRequestState: 'WAIT_AUDIT' }],
  })

  shopOrders.movesOf(other).退款驳回()
  // The rejection takes the order from CANCELLED back to waiting for shipment, while the refund
  // keeps its own state.
  expect(masterOf(other)).toMatchObject({ dealState: 'WAIT_SHIP', refundState: 'REJECTED' })
  shopOrders.movesOf(other).发货()
  expect(choices(other)[0]).toEqual(['退款明细', '确认收货'])

  const untold = buy(ACARBOSE)
  settle(untold)
  giveUp(buyer, untold, '3', '')
  shopOrders.movesOf(untold).退款驳回()
  // A rejected refund does not replace the missing details: the shop has no move until prescribe
  // has run.
  expect(choices(untold)).toEqual([['退款明细', '申请退款', '完善信息'], []])
  giveUp(buyer, untold, '3', '')
  shopOrders.movesOf(untold).退款驳回()
  prescribe(untold, prescription)
  expect(choices(untold)).toEqual([['退款明细', '申请退款'], ['发货']])
})

test('nobody pays after a day, nor for an order that was cancelled', () => {
  const cancelled = buy(VITAMIN_D)
  giveUp(buyer, cancelled, '4', '')
  expect(() => payParams(buyer, cancelled.payOrderId!)).toThrow('支付时间到期')
  expect(payParams(buyer, order.payOrderId!).prepayid).toBeTruthy()
  // Setting the clock fires no timers by itself. The two seconds that follow let the pending ones
  // run, and they find the order past its day.
  vi.setSystemTime(Date.now() + 86_400_000)
  vi.advanceTimersByTime(2000)
  expect([order.dealState, cancelled.dealState]).toEqual(['CANCELLED', 'CANCELLED'])
  expect(() => payParams(buyer, order.payOrderId!)).toThrow('支付时间到期')
})

test('what the partner hospital refuses to somebody without a pharmacist stands with all of them', () => {
  // Remembered because the buyer is a shared record that later tests use too.
  const { pharmacistId } = buyer
  Object.assign(hospitalPrescribes, { on: true })
  settle(order)
  buyer.pharmacistId = undefined
  // A function, because the lists have to be asked again after each change to the order or the
  // buyer.
  const standsWith = () => [pharmacist, colleague].map(person => shopOrders.of(person, 'pharmacist').includes(order))
  expect(standsWith()).toEqual([false, false])
  // This status alone opens the order to all pharmacists while the buyer has none; before it,
  // neither of them sees the order.
  order.divuduInquiryStatus = '99'
  expect(standsWith()).toEqual([true, true])
  // Whoever looked after the buyer leaves it to the others.
  buyer.pharmacistId = pharmacist.id
  expect(standsWith()).toEqual([true, false])
  // When the buyer's pharmacist leaves, the colleague is notified, as the order now needs somebody
  // else.
  leaveShopOrders(pharmacist)
  expect(userMessages[0]).toMatchObject({ userId: colleague.id, msgContent: '王秀兰：合作医院不予开方，请核实用药信息' })
  buyer.pharmacistId = undefined
  // The others learn who was faster.
  order.pharmacistId = colleague.id
  // With the colleague entered on the order, prescribing settles whose it is: the colleague still
  // gets it, while the other pharmacist is told who dealt with it.
  prescribe(order, prescription)
  expect(orderFor(colleague, order.id)).toBe(order)
  expect(() => orderFor(pharmacist, order.id)).toThrow('钱雅文已处理该订单')
  Object.assign(hospitalPrescribes, { on: false })
  buyer.pharmacistId = pharmacistId
})

test('an order is its buyer’s business, and the pharmacist looks on', () => {
  for (const person of [stranger, doctor]) expect(() => shopOrders.find(person, order.id)).toThrow('订单不存在')
  // Listing gives a stranger an empty result, whereas finding one order by its id throws.
  expect(shopOrders.of(stranger)).toEqual([])
  expect(shopOrders.of(pharmacist, 'pharmacist')).toContain(order)
  expect(shopOrders.of(buyer, 'pharmacist')).toEqual([])
  expect(shopOrders.find(pharmacist, order.id)).toBe(order)
  // Without a step, find only asks whether somebody may look; naming one also asks whether they
  // may take it, and receiving is for the buyer.
  expect(() => shopOrders.find(pharmacist, order.id, 'receive')).toThrow('您无权处理该订单')
  settle(order)
  prescribe(order, prescription)
  // The whole view is searched as text, so the number handed to prescribe would be found at any
  // depth.
  expect(JSON.stringify(masterOf(order))).not.toContain(prescription.idCard)
})
