/*
 * Runs orders of advised drugs through booking, payment, dispatch, pickup, refund and expiry on
 * the seeded tables, with the clock and `sendCommand` replaced. Each test starts with a newly
 * issued `order`, the same object that the engine keeps, so changes made by the engine show in it
 * at once. The buyer's and doctor's steps are called as functions, those of pharmacies and the
 * platform through `movesOf`. The tables are not reset between tests, so a test has to put back
 * what later ones rely on.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { billText } from '@/common/money'
import { doctorStepsOf, endedBy, stateOf, stepsOf } from '@/features/advisedDrugs/orderSteps'
import { adviceStates, lacksUser, payMethods, refundOf, type DrugAdviceOrder } from '@/features/advisedDrugs/records'
import '../seeds/addresses'
import '../seeds/doctors'
import '../seeds/persons'
import { personOf } from '../tables/people'
import { once } from '../wiring/once'
import { sendCommand } from '../wiring/push'
import { addressesOf } from './addresses'
import {
  adviceOrderFor,
  advisedDrugs,
  bookAdvice,
  bookPackage,
  cancelAdvice,
  changeShop,
  completeUser,
  issueAdvice,
  pickupOf,
  receive,
  sell,
  type Booking,
  type DrugUser,
} from './advisedDrugs'
import { drugOf } from './catalogue'
import { takerOutside } from './health'
import { isPaid, payParams, settlePayment } from './payments'
import { ownPerson, savePerson } from './persons'
import { routeOf } from './routes'

// Hoisted above the imports, so that modules which read the clock while they load already get the
// fixed time.
vi.hoisted(() => vi.useFakeTimers({ now: new Date('2026-03-05T09:00+08:00') }))
// Keeps the rest of the module real; the stub only records whom a command was sent to.
vi.mock('../wiring/push', async original => ({ ...(await original<object>()), sendCommand: vi.fn() }))

const [buyer, stranger, doctor, otherDoctor] = ['1001', '1002', '2001', '2002'].map(id => personOf(id)!)

const byMail: Booking = { deliveryType: 'DELIVERY_MAIL', payMethod: payMethods.online, addressId: addressesOf(buyer)[0].id, assignShopId: 's1' }
/**
 * For a pickup, `addressId` holds the id of a shop, not of a mail address.
 */
const atShop: Booking = { deliveryType: 'SELF_RAISE', payMethod: payMethods.atShop, addressId: 's3', assignShopId: '' }
const drugUser = { userName: '王秀兰', idCard: '11010119680412002X', contactPhone: '13800000001' } as DrugUser
const reason = { cancelReason: 'DIAG_DRUG_BUYER_CANCEL_REASON_01' }

let order: DrugAdviceOrder
beforeEach(() => {
  // `after` moves the clock, so each test has to set it back before the deadlines of its order are
  // computed.
  vi.setSystemTime(new Date('2026-03-05T09:00+08:00'))
  // Every line carries its dosage, because `adviceLines` refuses an advice without it.
  const lines = ['g01', 'g02'].map(drugId => ({ drugId, drugNum: 1, drugMethod: '口服', dosage: 1, dosageUnit: '片', frequency: '每日一次' }))
  order = issueAdvice(takerOutside({ id: 'up2' }), { buyerUserId: buyer.id, doctorId: doctor.id, diagnosisName: '2型糖尿病', svcFee: 5, lines })
})

/** What the patient can do in the list and on the order's own page, and what can happen outside of the app. */
const choices = () => [stepsOf(order, 'list'), stepsOf(order, 'page'), Object.keys(advisedDrugs.movesOf(order))].map(names => names.join(' '))
/**
 * Paying at the shop opens no payment, so there `payMstId` is undefined and the order is booked by
 * `bookAdvice` alone.
 */
const book = (choice: Booking) => settlePayment(bookAdvice(buyer, order, choice).payMstId)
/** Time is judged when somebody looks. */
function after(minutes: number) {
  // Counts from the current fake time, so several calls in one test add up.
  vi.setSystemTime(Date.now() + minutes * 60_000)
  // The answer is ignored; reading the buyer's orders is what makes passed deadlines take effect.
  advisedDrugs.of(buyer)
}

test('paid drugs leave once it is known who takes them, and travel until they count as received', () => {
  expect(choices()).toEqual(['取消 用药建议 去付款', '去支付', '预约超时'])
  book(byMail)
  // Paid, yet without any move: as long as nobody is named who takes the drugs, `waitsFor` doesn't
  // answer 'pharmacy'.
  expect(choices()).toEqual(['取消并退款 用药建议 完善信息', '取消并退款', ''])
  completeUser(order, drugUser)
  // The number holds the birth date 1968-04-12, so on 2026-03-05 the age is still 57. Its 17th
  // digit, 2, is even, which stands for a woman, here sex '2'.
  expect(order).toMatchObject({ idCard: '11010119680412002X', sex: '2', age: '57' })
  expect(choices()).toEqual(['取消并退款 用药建议', '取消并退款', '出库'])
  advisedDrugs.movesOf(order).出库()
  expect(choices()).toEqual(['用药建议 查看物流 确认收货', '确认收货', '收货超时'])
  expect(() => cancelAdvice(buyer, order, reason)).toThrow('状态已变更')

  after(2)
  const { expressNumber } = order.expressList![0]
  // The parcel's start is computed back from `autoReceiveDate` minus seven days, which gives
  // 09:00:00, the moment of dispatch. `slice(11)` cuts off the date.
  expect(routeOf(buyer, expressNumber).map(({ acceptTime }) => acceptTime.slice(11))).toEqual(['09:00:00', '09:01:00'])
  expect(() => routeOf(stranger, expressNumber)).toThrow('没有查到物流信息')

  // Together with the two minutes above this passes `autoReceiveDate`, so the deadline has already
  // called `receive`, and doing it by hand comes too late.
  after(7 * 24 * 60)
  expect(choices()).toEqual(['售后提示 查看物流 用药建议', '', ''])
  expect(() => receive(order)).toThrow('状态已变更')
})

test('what is fetched at a shop is paid there, and can change the shop until one has it ready', () => {
  completeUser(order, drugUser)
  book(atShop)
  expect(choices()).toEqual(['取消 用药建议', '取消', '门店备货 取药超时'])
  // `randomInt(1e7, 1e8)` gives 10000000 to 99999999, so the code has eight digits without
  // padding.
  expect(pickupOf(order).prescExtractCode).toMatch(/^\d{8}$/)
  changeShop(order, 's6')
  advisedDrugs.movesOf(order).门店备货()
  // The first move turned the pickup from 'INIT' to 'EXTRACT', so the shop can no longer be
  // changed, although the order itself is still in the same state.
  expect(() => changeShop(order, 's3')).toThrow('不能更换门店')
  advisedDrugs.movesOf(order).售出()
  // The sale marks the unpaid order as paid with its full `orderMoney`. The shop is still s6, as
  // the refused change stored nothing.
  expect(order).toMatchObject({ orderStatus: 'DIAG_DRUG_ORDER_FINISH', realPayMoney: order.orderMoney, wantShopBeanResp: { id: 's6' } })
  expect(choices()).toEqual(['售后提示 用药建议', '', ''])
})

test('what was chosen last is what is paid, and where it goes', () => {
  const [home, away] = addressesOf(buyer)
  const { payMstId } = bookAdvice(buyer, order, byMail)
  const choice = { ...byMail, addressId: away.id }
  expect(() => bookAdvice(buyer, order, { ...choice, readVersion: '7' })).toThrow('收货地址刚刚被更新过')
  const { payMstId: newer } = bookAdvice(buyer, order, choice)
  // Booking anew calls `recount`, which outdates the former payment, so nobody can pay for the
  // choice that was given up.
  expect(settlePayment(payMstId)).toBe(false)
  expect(settlePayment(newer)).toBe(true)
  // 74.3 is 8 more than the 66.3 on the bill read further below for the same drugs, fee and the
  // first address; the difference is freight.
  expect([home.provinceName, order.provinceName, order.addressDetail, order.realPayMoney]).toEqual(['江苏省', '北京市', away.addressDetail, 74.3])
})

test('a drug that stops leaves an advice that nobody has paid, and comes back with its sale', () => {
  const [metformin, acarbose] = ['g01', 'g02'].map(drugOf)
  const { payMstId } = bookAdvice(buyer, order, byMail)
  sell(acarbose, false)
  // The stopped line stays readable with status '0' but isn't counted: 32.8 for the other drug
  // plus the fee of 5 makes 37.8, with no freight to this address.
  expect(order).toMatchObject({ amountSum: 32.8, orderMoney: 37.8, orderDrugFlag: '1', dtList: [{ status: '1' }, { status: '0' }] })
  expect(settlePayment(payMstId)).toBe(false)

  sell(metformin, false)
  // With no line left to sell, the flag falls to '0' and the step to pay disappears.
  expect([order.orderDrugFlag, choices()[0]]).toEqual(['0', '取消 用药建议'])
  expect(() => bookAdvice(buyer, order, byMail)).toThrow('药品已停用')

  sell(metformin, true)
  book(byMail)
  completeUser(order, drugUser)
  advisedDrugs.movesOf(order).出库()
  // `dispatch` gives parcel numbers to sold lines only, so the drug that was still stopped has
  // none.
  expect([order.realPayMoney, ...order.dtList.map(({ expressNumber }) => !!expressNumber)]).toEqual([37.8, true, false])
  // What was bought stays as it was.
  sell(acarbose, true)
  expect(order.amountSum).toBe(32.8)
})

test('nobody books other drugs than they have read, or at another price, and what was refused leaves the order as it was', () => {
  const acarbose = drugOf('g02')
  const readBill = billText(
    [
      ['g02', 1],
      ['g01', 1],
    ],
    66.3,
  )
  sell(acarbose, false)
  // A copy is needed, since the engine changes `order` in place and comparing it with itself would
  // prove nothing.
  const before = structuredClone(order)
  // The bill still lists g02, which has stopped since it was read.
  expect(() => bookAdvice(buyer, order, { ...byMail, readBill })).toThrow('价格或运费有变动')
  // Here the drugs are right and the sum is wrong: 32.8 plus the fee of 5 is 37.8, not 30.
  expect(() => bookAdvice(buyer, order, { ...atShop, readBill: billText([['g01', 1]], 30) })).toThrow('价格或运费有变动')
  // `bookAdvice` works out the new booking in a copy, and `asRead` throws before that copy is
  // assigned to the order.
  expect(order).toEqual(before)
  const { payMstId = '' } = bookAdvice(buyer, order, { ...byMail, readBill: billText([['g01', 1]], 37.8) })
  sell(acarbose, true)
  // The returning drug changes the sum of the unpaid order, so `recount` has outdated the payment
  // opened for 37.8.
  expect(() => payParams(buyer, payMstId)).toThrow('价格或运费有变动')

  const template = { doctorId: doctor.id, diagnosisName: '2型糖尿病', svcFee: 0, lines: order.dtList }
  const known = advisedDrugs.of(buyer).length
  // Its doctor has doubled the count meanwhile.
  const doubled = { ...template, lines: order.dtList.map(line => ({ ...line, drugNum: 2 })) }
  expect(() =>
    bookPackage(buyer, doubled, {
      ...byMail,
      readBill: billText(
        [
          ['g01', 1],
          ['g02', 1],
        ],
        61.3,
      ),
    }),
  ).toThrow('价格或运费有变动')
  // `bookPackage` adds its order only after `bookAdvice` has passed, so a refused booking leaves
  // no order behind.
  expect(advisedDrugs.of(buyer)).toHaveLength(known)
})

test('money comes back after the platform has agreed, and no drugs leave meanwhile', () => {
  book(byMail)
  expect(() => cancelAdvice(buyer, order)).toThrow('请选择理由')
  expect([lacksUser(order), stateOf(order, adviceStates.DIAG_DRUG_ORDER_PAID).text]).toEqual([true, '待备货'])
  // Forgets the commands sent by issuing and booking, so that the next check sees only those of
  // the cancellation.
  vi.mocked(sendCommand).mockClear()
  cancelAdvice(buyer, order, reason)
  expect(sendCommand).toHaveBeenCalledWith(doctor.id, 'CMD_ADVISED_DRUGS')
  // Nobody prepares it, and nobody has to tell who takes it.
  expect([lacksUser(order), stateOf(order, adviceStates.DIAG_DRUG_ORDER_PAID).text]).toEqual([false, '退款中'])
  completeUser(order, drugUser)
  // The user is known by now, yet 出库 is not offered: an open request leaves the platform's two
  // answers as the only moves.
  expect([refundOf(order), ...choices()]).toEqual(['退款中', '联系客服 用药建议', '联系客服', '同意退款 拒绝退款'])
  expect(() => cancelAdvice(buyer, order, reason)).toThrow('正在处理')
  advisedDrugs.movesOf(order).拒绝退款()
  // Once the request is refused the order goes on where it was, and can be sent.
  expect([refundOf(order), ...choices()]).toEqual(['退款驳回', '联系客服 用药建议', '联系客服', '出库'])

  cancelAdvice(buyer, order, reason)
  advisedDrugs.movesOf(order).同意退款()
  expect([refundOf(order), ...choices()]).toEqual(['退款中', '联系客服 用药建议', '', '退款到账'])
  // Granting a refund only starts it. The payment counts until 退款到账 closes the order and ends it.
  expect(isPaid(buyer, order.orderPayId!)).toBe(true)
  advisedDrugs.movesOf(order).退款到账()
  expect([refundOf(order), order.orderStatus, ...choices()]).toEqual(['退款成功', 'DIAG_DRUG_ORDER_CLOSE', '', '', ''])
  expect(isPaid(buyer, order.orderPayId!)).toBe(false)
})

test('the code of drugs that wait at a shop ends as soon as their money goes back', () => {
  completeUser(order, drugUser)
  book({ ...atShop, payMethod: payMethods.online })
  cancelAdvice(buyer, order, reason)
  // Asking for the money leaves the code usable, since the platform may still refuse; granting it
  // cancels the code before the money has arrived.
  expect(pickupOf(order).prescStatus).toBe('INIT')
  advisedDrugs.movesOf(order).同意退款()
  expect(pickupOf(order).prescStatus).toBe('CANCEL')
})

// Booking by mail doesn't extend the day that began with the advice, so the first two rows share a
// limit. A pickup gets three days from its booking.
test.each([
  ['nobody books', () => {}, 24 * 60, '超时未预约'],
  ['nobody pays', () => void bookAdvice(buyer, order, byMail), 24 * 60, '超时未支付'],
  ['nobody fetches', () => book(atShop), 3 * 24 * 60, '超时未取药'],
])('drugs that %s are given up in time, and say so', (_, step, time, reason) => {
  step()
  // Stops one minute short of the limit; the two minutes below then end one minute past it, so
  // both sides are checked.
  after(time - 1)
  expect(order.orderStatus).not.toBe('DIAG_DRUG_ORDER_CLOSE')
  after(2)
  expect(order).toMatchObject({ orderStatus: 'DIAG_DRUG_ORDER_CLOSE', orderDrugFlag: '0' })
  expect(endedBy(order)).toBe(reason)
  // Matters for the row of the unpaid booking, whose payment `close` has ended; the other two
  // never opened one.
  expect(settlePayment(order.orderPayId)).toBe(false)
})

test('an order is its patient’s and its doctor’s matter alone; the doctor takes back what nobody has booked', () => {
  for (const person of [stranger, otherDoctor]) {
    expect(advisedDrugs.of(person)).toEqual([])
    // Outsiders get the same answer as for an id that doesn't exist. The doctor, who may see the
    // order, is told instead that this step isn't theirs.
    expect(() => adviceOrderFor(person, order.id)).toThrow('预约单不存在')
  }
  expect(() => adviceOrderFor(doctor, order.id, 'receive')).toThrow('您无权处理该订单')
  expect(doctorStepsOf(order)).toEqual(['取消'])
  book(atShop)
  expect(doctorStepsOf(order)).toEqual([])
  expect(() => cancelAdvice(doctor, adviceOrderFor(doctor, order.id))).toThrow('患者已预约')
  cancelAdvice(buyer, order, reason)
  // Nothing was paid, so the buyer's cancellation closes the order at once and no platform has to
  // agree.
  expect([order.orderStatus, pickupOf(order).prescStatus]).toEqual(['DIAG_DRUG_ORDER_CLOSE', 'CANCEL'])
})

test('a corrected booking leaves one order with one payment, unless a shop prepares it already', async () => {
  const template = { doctorId: doctor.id, diagnosisName: '2型糖尿病', svcFee: 0, lines: order.dtList }
  const corrected = (act: (choice: Booking) => { payMstId?: string }) => {
    // One key serves every call of the returned function, so `once` takes the second booking for a
    // correction of the first. A new key for each call would make them separate bookings.
    const requestKey = crypto.randomUUID()
    return (choice: Booking) => once({ address: 'book', userId: buyer.id }, { requestKey, ...choice }, async () => act(choice))
  }
  for (const book of [corrected(choice => bookAdvice(buyer, order, choice)), corrected(choice => bookPackage(buyer, template, choice))]) {
    const first = await book(byMail)
    const known = advisedDrugs.of(buyer).length
    const { payMstId } = await book({ ...byMail, assignShopId: 's3' })
    // The package that was booked first is gone: its correction takes its place instead of
    // standing beside it.
    expect(advisedDrugs.of(buyer)).toHaveLength(known)
    expect([settlePayment(first.payMstId), settlePayment(payMstId)]).toEqual([false, true])
  }
  const book = corrected(choice => bookPackage(buyer, template, choice))
  await book(atShop)
  // A booking paid at the shop is prepared at once and opens no payment, so there is nothing left
  // to correct.
  await expect(book(byMail)).rejects.toThrow('已经提交成功')
})

test('a doctor’s package, too, names who takes it before it leaves the house', () => {
  // Only the dosage and count of the copied line matter; `adviceLine` reads the name and price of
  // g25 from the catalogue.
  const template = { doctorId: doctor.id, diagnosisName: '急性咽炎', svcFee: 0, lines: [{ ...order.dtList[0], drugId: 'g25' }] }
  const { orderId, payMstId } = bookPackage(buyer, template, byMail)
  settlePayment(payMstId)
  const booked = adviceOrderFor(buyer, orderId)
  // A package is drafted without a visiting person, so the order starts with nobody named, and
  // even paid it offers the pharmacy no move.
  expect([lacksUser(booked), stepsOf(booked, 'list').includes('完善信息'), advisedDrugs.movesOf(booked)]).toEqual([true, true, {}])
  completeUser(booked, { ...drugUser, patientAllergy: '青霉素过敏' })
  expect(Object.keys(advisedDrugs.movesOf(booked))).toEqual(['出库'])
})

test('an order tells the health of whoever takes its drugs, and an older form takes back nothing that was told since', () => {
  const tellOf = (id: string, patientAllergy: string) => savePerson(buyer, { ...ownPerson(buyer, id), patientAllergy })
  tellOf('up1', '无')
  // Sets the order up as if it had been advised for up1, with the same allergy text that the form
  // will carry.
  Object.assign(order, { ihospUserPatientId: 'up1', idCard: drugUser.idCard, patientAllergy: '无' })
  const form = { ...drugUser, patientAllergy: '无' }
  tellOf('up1', '青霉素过敏')
  // The news about up1 has also rewritten the open order, so version '0' is outdated. The version
  // is checked before `tellHealth`, so the old '无' doesn't reach the record.
  expect(() => completeUser(order, form, '0')).toThrow('刚刚被更新过')
  expect(ownPerson(buyer, 'up1').patientAllergy).toBe('青霉素过敏')

  // The drugs are for her son after all, of whose allergy the form knows nothing.
  tellOf('up1', '无')
  const [userName, idCard] = ['王小明', '320101201409160032']
  savePerson(buyer, { ...ownPerson(buyer, 'up2'), idCard, patientAllergy: '花生过敏' })
  // The form's '无' equals what the order said already, so it isn't news about anybody. The number
  // leads to up2, whose known allergy is then written into the order.
  completeUser(order, { ...form, userName, idCard }, order.version)
  expect([order.patientAllergy, ownPerson(buyer, 'up2').patientAllergy]).toEqual(['花生过敏', '花生过敏'])
  tellOf('up1', '头孢过敏')
  // Once an order has an identity number, `takerIn` goes by that and no longer by up1, so news
  // about up1 passes it by.
  expect(order.patientAllergy).toBe('花生过敏')
})
