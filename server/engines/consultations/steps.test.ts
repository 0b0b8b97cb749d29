/*
 * Drives consultations through placing, paying, accepting, cancelling, finishing and expiry, and
 * checks what each step leaves behind in places sold, health records, payments and chat. Orders
 * come either through the patient's whole path with its checks or straight into the table as paid.
 * The tests run in order on the same seeded tables, so counts are compared with a value taken at
 * the start of a test. A test that orders the limited service for up1 must also close that order,
 * or the next one is refused as a duplicate.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { billText } from '@/common/money'
import '../../seeds/consultations'
import '../../seeds/persons'
import { personOf } from '../../tables/people'
import { once } from '../../wiring/once'
import { conversationsOf, messagesOfOrder } from '../chats'
import { knownTo } from '../health'
import { isPaid, payParams, settlePayment } from '../payments'
import { ownPerson, savePerson } from '../persons'
import { healthRecords } from './healthRecords'
import { addConsultOrder, consultations, priceFor, serviceOf } from './orders'
import { acceptOrder, cancelOrder, finishOrder, leaveConsultations, placeOrder, writeCaseRecord } from './steps'

const [patient, doctor] = ['1001', '2001'].map(id => personOf(id)!)
const LIMITED = 'svc-2001-5'
const FREE = 'svc-2001-4'
/**
 * The order found is the stored object itself, so a test sees later changes of its state without
 * finding it again.
 */
const place = () => consultations.find(patient, placeOrder(patient, { doctorSrvId: LIMITED, userPatientId: 'up1', patientSaid: '', recordList: [] }).orderId)
/**
 * Skips the checks of placeOrder, so that one person can have several unfinished orders of the
 * same service. The order still counts as sold.
 */
const paidOrder = () => addConsultOrder({ buyerUserId: patient.id, serviceId: 'svc-2001-1', patientId: 'up1', orderStatus: 'ORDER_PAID' })

afterEach(() => void vi.useRealTimers())

test('an order that nobody pays closes with its time: it cost nothing, and its place is sold again', () => {
  // With Date alone faked, moving the clock fires no timer. An order past its deadline closes in
  // the call that next asks for orders, hence the bare calls of consultations.of.
  vi.useFakeTimers({ toFake: ['Date'] })
  const sold = serviceOf(LIMITED).usedLimitNum
  const order = place()
  vi.setSystemTime(Date.now() + 29 * 60_000)
  consultations.of(patient)
  expect(order.orderStatus).toBe('ORDER_SUBMIT')
  // 29 and 2 minutes make 31, just past the 30 that an unpaid order is held.
  vi.setSystemTime(Date.now() + 2 * 60_000)
  consultations.of(patient)
  expect(order).toMatchObject({ orderStatus: 'ORDER_CLOSE', realPayMoney: 0, cancelReason: '超时未支付' })
  expect(serviceOf(LIMITED).usedLimitNum).toBe(sold)
  expect(() => payParams(patient, order.orderPayId!)).toThrow('支付时间到期')
})

test('a corrected application takes the place of the first, in what was sold and handed in, too; a free one has reached its doctor', async () => {
  const apply = (doctorSrvId: string, patientSaid: string) =>
    once({ address: 'apply', userId: patient.id }, { requestKey: doctorSrvId, patientSaid } as object, async () =>
      placeOrder(patient, { doctorSrvId, userPatientId: 'up2', patientSaid, recordList: [{ recordType: 'EXAM', fileIdList: [] }] }),
    )
  const [sold, known] = [serviceOf(LIMITED).usedLimitNum!, healthRecords.length]
  const first = await apply(LIMITED, '头痛')
  const { orderId, payMstId } = await apply(LIMITED, '头痛三天')
  // The count goes up by one, back by one when the first order makes room, and up again: sold + 1,
  // not sold + 2. The health records go the same way.
  expect([serviceOf(LIMITED).usedLimitNum, healthRecords.length]).toEqual([sold + 1, known + 1])
  expect(settlePayment(first.payMstId)).toBe(false)
  expect(() => consultations.find(patient, first.orderId)).toThrow('不存在')
  cancelOrder(patient, consultations.find(patient, orderId), { cancelReason: 'BUYER_CANCEL_01' }, '')
  expect(settlePayment(payMstId)).toBe(false)

  const free = await apply(FREE, '头痛')
  // A free order begins within placeOrder and hands over no way to make room, so different words
  // under the same key are refused.
  await expect(apply(FREE, '头痛三天')).rejects.toThrow('已经提交成功')
  expect(messagesOfOrder(patient.id, consultations.find(patient, free.orderId))).not.toHaveLength(0)
})

test('who reads the price of a first order doesn’t order at the usual one unseen', () => {
  const [sold, known] = [serviceOf(LIMITED).usedLimitNum, consultations.all.length]
  const order = (readBill: string) => placeOrder(patient, { doctorSrvId: LIMITED, userPatientId: 'up1', patientSaid: '', recordList: [], readBill })
  const { price } = serviceOf(LIMITED)
  // The bill is compared before the order is added, so a refusal leaves both counts as they were.
  expect(() => order(billText([[LIMITED, 1]], price + 10))).toThrow('价格或运费有变动')
  expect([serviceOf(LIMITED).usedLimitNum, consultations.all.length]).toEqual([sold, known])
  const { orderId } = order(billText([[LIMITED, 1]], priceFor(serviceOf(LIMITED), patient.id)))
  cancelOrder(patient, consultations.find(patient, orderId), { cancelReason: 'BUYER_CANCEL_01' }, '')
})

test('an account holds one place of a limited service until it has paid', () => {
  const son = savePerson(patient, { ...ownPerson(patient, 'up1'), id: '', userName: '王小宝', idCard: '' })
  const order = place()
  const placeForSon = () => placeOrder(patient, { doctorSrvId: LIMITED, userPatientId: son, patientSaid: '', recordList: [] })
  // The son is another person, so the rule against duplicates doesn't apply. What refuses him is
  // the father's unpaid order of a limited service.
  expect(placeForSon).toThrow('请先支付或取消')
  settlePayment(order.orderPayId)
  const another = consultations.find(patient, placeForSon().orderId)
  for (const placed of [order, another]) cancelOrder(patient, placed, { cancelReason: 'BUYER_CANCEL_01' }, '')
})

test('a paid consultation that no doctor takes on within a day ends, and both sides read why and that the money comes back', () => {
  vi.useFakeTimers({ toFake: ['Date'] })
  const order = place()
  settlePayment(order.orderPayId)
  vi.setSystemTime(Date.now() + 23 * 3_600_000)
  expect(consultations.find(patient, order.id).orderStatus).toBe('ORDER_PAID')
  // 23 and 2 hours make 25, past the one day counted from the payment.
  vi.setSystemTime(Date.now() + 2 * 3_600_000)
  const cancelReason = '超过24小时没有医生接诊'
  expect(consultations.find(doctor, order.id)).toMatchObject({ orderStatus: 'ORDER_CLOSE', cancelReason })
  expect(isPaid(patient, order.orderPayId!)).toBe(false)
  // The record is all that is left to open: whoever reads it there has read it.
  const unread = () => conversationsOf(doctor.id).find(({ userID }) => userID === patient.id)!.unreadCount
  expect(unread()).toBeGreaterThan(0)
  // Reading the messages of the order also marks them as read, which the count below relies on.
  for (const { id } of [patient, doctor]) expect(JSON.stringify(messagesOfOrder(id, order).at(-1))).toContain(`${cancelReason}，订单已自动取消，费用将原路退回`)
  expect(unread()).toBe(0)
})

test('an assistant who consults the doctor is nothing but the patient', () => {
  const assistant = personOf('2003')!
  const { id } = addConsultOrder({ buyerUserId: assistant.id, serviceId: 'svc-2001-1', orderStatus: 'ORDER_PAID' })
  // doctorIn finds no doctor for the buyer of an order, so being an assistant gives no right to
  // accept it.
  expect(() => consultations.find(assistant, id, 'accept')).toThrow('您无权处理该订单')
  expect([consultations.of(assistant, 'staff').some(order => order.id === id), consultations.find(assistant, id, 'cancel').id]).toEqual([false, id])
})

test('a consultation goes one way, and only one that has not begun can be cancelled', () => {
  const order = paidOrder()
  // The missing reason is refused before the state changes, so the same order can still be
  // accepted below.
  expect(() => cancelOrder(patient, order, { cancelReason: '' }, '')).toThrow('请填写取消原因')
  acceptOrder(doctor, order)
  // A doctor needs no reason, so the empty one passes and it is the state that refuses.
  for (const step of [(running: typeof order) => acceptOrder(doctor, running), (running: typeof order) => cancelOrder(doctor, running, { cancelReason: '' }, '')])
    expect(() => step(order)).toThrow('订单状态已变更')
  finishOrder(order)
  expect(() => finishOrder(order)).toThrow('订单状态已变更')

  const declined = paidOrder()
  cancelOrder(doctor, declined, { cancelReason: 'DOCTOR_CANCEL_01' }, '暂时没有时间接诊')
  // The price stays because the order was paid; only an unpaid one is set to 0.
  expect(declined).toMatchObject({ orderStatus: 'ORDER_CLOSE', realPayMoney: 39 })
})

test('whoever treats a person reads what was corrected meanwhile, and what is over stays as it was', () => {
  const [running, over] = [paidOrder(), paidOrder()]
  acceptOrder(doctor, over)
  finishOrder(over)
  const { cloudUserId: _user, enterpriseId: _enterprise, ...record } = ownPerson(patient, 'up1')
  savePerson(patient, { ...record, patientAllergy: '青霉素过敏性休克' })
  expect([running, over].map(({ orderSvcDetail }) => orderSvcDetail.patientAllergy)).toEqual(['青霉素过敏性休克', record.patientAllergy])
  // Another phone of the family still has the form open.
  expect(() => savePerson(patient, { ...record, weight: 60 }, '0')).toThrow('刚刚被更新过')
})

test('what a doctor writes of past illnesses is known to whoever treats the patient, and stands in nobody else’s record', () => {
  const [former, order] = [paidOrder(), paidOrder()]
  const own = ownPerson(patient, 'up1').medicalHistory
  const illnesses = () => knownTo(doctor, ownPerson(patient, 'up1'))!.flatMap(({ question, words }) => (question === 'illnesses' ? [words] : []))
  const words = { diagnosisName: '高血压', diagnosisDesc: '', note: '' }
  for (const [running, medicalHistory] of [
    [former, '高血压'],
    [order, '高血压，冠心病'],
  ] as const) {
    acceptOrder(doctor, running)
    writeCaseRecord(doctor, running, { ...words, medicalHistory })
    // After each round the patient's own words stand beside those of the record just written.
    expect(illnesses()).toEqual(expect.arrayContaining([own, medicalHistory]))
  }
  // An old record that is finished later takes back its own words alone.
  writeCaseRecord(doctor, former, { ...words, medicalHistory: '', note: '少盐' })
  // Emptying the former record removes its “高血压” alone; the words of the other order stay.
  expect(illnesses()).toEqual([own, '高血压，冠心病'])
  expect(ownPerson(patient, 'up1').medicalHistory).toBe(own)
  // A consultation left running would make leaveConsultations refuse in the next test.
  for (const running of [former, order]) finishOrder(running)
})

test('a doctor who leaves ends what runs first, and whoever still waits gets the money back', () => {
  const waiting = place()
  settlePayment(waiting.orderPayId)
  const running = paidOrder()
  acceptOrder(doctor, running)
  expect(() => leaveConsultations(doctor)).toThrow('进行中的咨询')
  // Running consultations are checked before anything is cancelled, so the refusal leaves the
  // waiting order untouched.
  expect(waiting.orderStatus).toBe('ORDER_PAID')
  finishOrder(running)
  leaveConsultations(doctor)
  expect([waiting.orderStatus, isPaid(patient, waiting.orderPayId!)]).toEqual(['ORDER_CLOSE', false])
  doctor.isClosed = true
  expect(place).toThrow('已停止服务')
  // The person is shared by all tests, and the next one orders from this doctor again.
  doctor.isClosed = false
})

test('an order that was sold at once gives back no more than its place', () => {
  const sold = serviceOf('svc-2001-1').usedLimitNum!
  const order = paidOrder()
  // addConsultOrder counts the place itself when an order starts as paid, so the cancellation has
  // exactly one to give back.
  expect(serviceOf('svc-2001-1').usedLimitNum).toBe(sold + 1)
  cancelOrder(doctor, order, { cancelReason: '' }, '')
  expect(serviceOf('svc-2001-1').usedLimitNum).toBe(sold)
})
