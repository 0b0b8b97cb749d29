/*
 * Plays whole procedures through the engines, on seeded people and orders, and checks who has
 * which news unread after a step. The steps write into the shared userMessages; staffReads and
 * buyerReads boil that list down to the newest text per person. An expected object names everybody
 * at work who has news, so a name left out of it is a check, too. Messages are cleared before each
 * test, but orders and catalogue stay as earlier tests left them.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import '../seeds'
import { patientOf } from '../seeds/patients'
import { personOf } from '../tables/people'
import { addressesOf } from './addresses'
import { bookAdvice, issueAdvice, sell } from './advisedDrugs'
import { drugOf } from './catalogue'
import { write } from './writing'
import { consultations } from './consultations/orders'
import { acceptOrder, placeOrder } from './consultations/steps'
import { answerExchange, deliveries, handOver } from './delivery'
import { takerOutside } from './health'
import { userMessages } from './notify'
import { settlePayment } from './payments'
import { checkout, prescribe, receive, shopOrders } from './shopOrders'
import { fileStocking, registerSales, registrable, stockings, tellOfNew } from './stocking'
import { confirm, register, respond, takeMoney, wishes } from './wishes'

// Only the two senders are replaced, so the steps run in full without reaching for a phone; the
// rest of the module stays real.
vi.mock('../wiring/push', async importOriginal => ({ ...(await importOriginal<object>()), sendCommand: () => {}, sendCommandTo: () => {} }))
/** Who uses the app as a patient just now. */
const offWork = vi.hoisted(() => new Set<string>())
// vi.mock is moved above the imports, so the set it reads has to come from vi.hoisted. Whoever is
// in offWork has the role NORMAL alone, which callToWork requires before it writes anything.
vi.mock('../wiring/sessions', async importOriginal => ({ ...(await importOriginal<object>()), rolesInUse: (id: string) => (offWork.has(id) ? ['NORMAL'] : ['DOCTOR']) }))

// Whoever waits for something hears of it in the message centre, and what asks for a step is news only until somebody has taken it.

const [buyer, doctor, assistant, pharmacist, clerk, manager, both] = ['1001', '2001', '2003', '2101', '3001', '3003', '2010'].map(id => personOf(id)!)
/**
 * A message without isPast counts until it is read; one with it drops out as soon as isPast says
 * so, though its readFlag is still '0'.
 */
const unread = () => userMessages.filter(({ readFlag, isPast }) => readFlag === '0' && !isPast?.())
/** The newest that each but the buyer has to read by now. */
const staffReads = () =>
  Object.fromEntries(
    unread()
      .toReversed()
      .flatMap(({ userId, msgContent }) => (userId === buyer.id ? [] : [[personOf(userId)!.userName, msgContent]])),
  )
const buyerReads = () => unread().find(({ userId }) => userId === buyer.id)?.msgContent

// Empties the list in place, since the engines hold the same array.
beforeEach(() => void userMessages.splice(0))

test('a consultation calls the assistant, who is in no chat yet, and a doctor off work, until one of them takes it on', () => {
  const buy = (doctorSrvId: string) => consultations.find(buyer, placeOrder(buyer, { doctorSrvId, userPatientId: 'up1', patientSaid: '', recordList: [] }).orderId)
  const order = buy('svc-2001-4')
  expect(staffReads()).toEqual({ 周敏: '王秀兰购买了血糖解读（24小时），请在24小时内接诊' })
  acceptOrder(assistant, order)
  // Nobody has opened the notice here: taking the order on is enough to end it.
  expect(staffReads()).toEqual({})

  offWork.add(both.id)
  settlePayment(buy('svc-2010-1').orderPayId)
  expect(staffReads()).toEqual({ 唐雨桐: expect.stringContaining('请在24小时内接诊') })
  write(buyer, both.id, { type: 'TEXT', content: '喘不上气' })
  expect(staffReads()).toEqual({ 唐雨桐: '王秀兰给您发来消息，请尽快回复' })
  // beforeEach doesn't touch this set; left filled, it would keep 2010 a mere patient in the tests
  // that follow.
  offWork.clear()
})

test('a mother who consults for herself and for her son reads in each notice whose it is', () => {
  const lines = [{ drugId: 'g01', drugNum: 1, drugMethod: '口服', dosage: 1, dosageUnit: '片', frequency: '每日一次' }]
  for (const [userPatientId, name] of [
    ['up1', '王秀兰'],
    ['up2', '王小明'],
  ]) {
    // beforeEach ran once for both rounds, so without this the mother's titles would be checked
    // for her son's name.
    userMessages.splice(0)
    const { orderId } = placeOrder(buyer, { doctorSrvId: 'svc-2001-7', userPatientId, patientSaid: '', recordList: [] })
    settlePayment(consultations.find(buyer, orderId).orderPayId)
    acceptOrder(doctor, consultations.find(buyer, orderId))
    issueAdvice(takerOutside({ id: userPatientId }), { buyerUserId: buyer.id, doctorId: doctor.id, userName: name, diagnosisName: '感冒', svcFee: 0, lines })
    const titles = userMessages.flatMap(({ userId, msgTitle }) => (userId === buyer.id ? [msgTitle] : []))
    // Without titles the loop below would check nothing and pass, so at least three must have
    // come.
    expect(titles.length).toBeGreaterThan(2)
    for (const title of titles) expect(title).toContain(name)
  }
})

test('each step of a stocking order reaches whoever waits for it', () => {
  const dtl = [{ dimDrugId: 'g01', drugNum: 1, drugMethod: '口服', dosage: 1, dosageUnit: '片', frequency: '每日一次' }]
  // The patient is looked up among those of whoever files, so doctor and clerk each use their own
  // record under the same name.
  const file = (by: typeof clerk, dataFrom: '1' | '2') =>
    fileStocking(by, { dataFrom, doctorId: doctor.id, patientId: patientOf(by.id, '王秀兰').id, patientAddress: '人民路', diagnosisName: '高血压', dtl })
  const order = file(doctor, '1')
  tellOfNew(order)
  expect(staffReads()).toEqual({ 刘芳: '王秀兰的备货单等待确认', 冯丽: '王秀兰的备货单等待确认' })
  registerSales(clerk, order.id, [registrable(clerk, order.id)[0].id])
  // 刘芳 and 冯丽 are gone from the answer: one registered sale ends the wait for both.
  expect(staffReads()).toEqual({ 陈志远: '王秀兰的备货单已由门店确认' })

  // 陈志远 still has the shop's confirmation unread, which could show up again in the last
  // expectation, where that name must be missing.
  userMessages.splice(0)
  const named = file(clerk, '2')
  tellOfNew(named)
  // 刘芳, the clerk who filed it, isn't told of it, while the doctor named in it is.
  expect(staffReads()).toEqual({ 陈志远: '王秀兰的备货单等待您开方', 冯丽: '王秀兰的备货单等待确认' })
  stockings.movesOf(named).开方()
  expect(staffReads()).toEqual({ 刘芳: '王秀兰的备货单已开方', 冯丽: '王秀兰的备货单已开方' })
})

test('a clerk hears that the drugs are ready, and nobody is asked any more to take over what a colleague has', () => {
  const order = deliveries.of(clerk, 'sender').find(({ state }) => state === 'ORDER_WAIT_DEAL')!
  deliveries.movesOf(order).备好药品()
  expect(staffReads()).toEqual({ 刘芳: '陶志强的药品已备好，请配送' })
  userMessages.splice(0)
  handOver(clerk, order.id, { toUserId: manager.id, shopId: '' })
  expect(staffReads()).toEqual({ 冯丽: expect.stringContaining('请确认是否接单') })
  answerExchange(manager, order.id, true)
  expect(staffReads()).toEqual({ 刘芳: '冯丽已接下陶志强的配送单' })
})

test('a pharmacist hears that a prepared order is confirmed, and paid', () => {
  const lines = [{ dimDrugId: 'g31', drugNum: 1, sellPrice: 42.5, shopId: 's3' }]
  // Leads a wish of the buyer to the order that the pharmacist offers in response; the two cases
  // differ only in how it is paid.
  function prepared(payMethod: 'ONLINE_PAYMENT' | 'OFFLINE_PAYMENT') {
    const { id } = register(buyer, { contactPhone: '13800000001', reqDesc: '维生素', wanted: [] })
    respond(
      pharmacist,
      id,
      { responseState: 'COMMON_SALE' },
      { deliveryType: 'SELF_RAISE', payMethod, shopId: 's3', receiveUserName: '王秀兰', receivePhone: '13800000001', postage: 0, lines },
    )
    return wishes.find(buyer, id).order!
  }
  const atCounter = prepared('OFFLINE_PAYMENT')
  confirm(buyer, atCounter.id)
  expect(staffReads()).toEqual({ 赵明华: '王秀兰：预约信息已确认，请在收款后登记' })
  takeMoney(pharmacist, atCounter.id)
  expect(staffReads()).toEqual({})
  settlePayment(prepared('ONLINE_PAYMENT').payOrderId)
  expect(staffReads()).toEqual({ 赵明华: '王秀兰：订单已支付' })
})

test('a buyer reads what an order waits for, until that has come', () => {
  const { id } = addressesOf(buyer)[0]
  // The postage of 6 isn't part of payable: one piece makes 28.5 here, and two of the same drug
  // make 57 in orders.test.ts.
  const order = checkout(buyer, { addressId: id, payable: 28.5, postage: 6, wanted: [{ dimDrugId: 'g02', drugNum: 1 }] })
  settlePayment(order.payOrderId)
  expect(buyerReads()).toBe('支付成功，请完善用药人信息，之后药房将为您发货')
  prescribe(order, { username: '王秀兰', idCard: '11010119680412002X', contactPhone: '13800000001', diagnosis: '2型糖尿病' })
  expect(buyerReads()).toBeUndefined()
  shopOrders.movesOf(order).发货()
  expect(buyerReads()).toBe('药品已发货，请留意收货')
  receive(order)
  expect(buyerReads()).toBeUndefined()
})

test('who was advised drugs hears that one has stopped, and isn’t told to wait for what can be fetched', () => {
  const lines = [{ drugId: 'g05', drugNum: 1, drugMethod: '皮下注射', dosage: 1, dosageUnit: '单位', frequency: '每日一次' }]
  const order = issueAdvice(takerOutside({ id: 'up1' }), { buyerUserId: buyer.id, doctorId: doctor.id, diagnosisName: '2型糖尿病', svcFee: 0, lines })
  sell(drugOf('g05'), false)
  expect(buyerReads()).toBe('医生建议的甘精胰岛素注射液已停用，暂时不能预约')
  // Lifts the stop before the booking below, since a stopped drug can't be booked.
  sell(drugOf('g05'), true)
  expect(buyerReads()).toBe('医生建议的甘精胰岛素注射液已恢复销售，可以预约')
  // For collection, addressId carries the shop, here s3, and assignShopId stays empty.
  const { payMstId } = bookAdvice(buyer, order, { deliveryType: 'SELF_RAISE', payMethod: 2, addressId: 's3', assignShopId: '' })
  settlePayment(payMstId)
  expect(buyerReads()).toBe('已支付，请到店取药')
})
