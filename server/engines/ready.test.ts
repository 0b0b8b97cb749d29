/*
 * Walks orders through payment, rejected refunds, prescribing and shipping, and after the steps
 * compares what the order waits for, the state on its page, the buyer's newest notice and the
 * moves open to the shop. The first two tests drive a table of steps through a loop; the third
 * does the same by hand for advised drugs. The steps build on one another, since a step acts on
 * the order as the one before left it. Notices and the hospital switch are shared by the whole
 * module, while the push module is replaced by functions that do nothing.
 */
import { expect, test, vi } from 'vitest'
import { stateOf as adviceStateOf } from '@/features/advisedDrugs/orderSteps'
import { adviceStates, payMethods, waitsFor as adviceWaitsFor } from '@/features/advisedDrugs/records'
import { stateOf } from '@/features/shopOrders/orderSteps'
import { waitsFor } from '@/features/shopOrders/records'
import '../seeds/addresses'
import '../seeds/doctors'
import '../seeds/persons'
import { personOf } from '../tables/people'
import { addressesOf } from './addresses'
import { advisedDrugs, bookAdvice, cancelAdvice, completeUser, issueAdvice, type DrugUser } from './advisedDrugs'
import { takerOutside } from './health'
import { userMessages } from './notify'
import { ask } from './partnerHospital'
import { settlePayment } from './payments'
import { checkout, giveUp, hospitalPrescribes, masterOf, prescribe, settle, shopOrders, type StoredOrder } from './shopOrders'
import { finish, register, respond, takeMoney, wishes } from './wishes'

vi.mock('../wiring/push', () => ({ sendCommand: () => {}, sendCommandTo: () => {}, tellOfReading: () => {} }))

// Whatever an order waits for, its page, the newest notice and /dev say the same, and nothing is called ready that isn't.

const [buyer, pharmacist, doctor] = ['1001', '2101', '2001'].map(id => personOf(id)!)
const taker = { username: '王秀兰', idCard: '11010119680412002X', contactPhone: '13800000001', diagnosis: '2型糖尿病' }
/**
 * The first hit is the newest notice, because userMessages holds the latest one at its head.
 */
const heard = () => userMessages.find(({ userId }) => userId === buyer.id)?.msgContent

/**
 * After the step come the four expected values, in the same order in which readings returns them;
 * the comparison goes by position.
 */
type Told = [step: () => unknown, awaited: string, state: string, notice: string | RegExp, moves: string[]]
const readings = (order: StoredOrder) => [waitsFor(masterOf(order), hospitalPrescribes.on), stateOf(masterOf(order)).text, heard(), Object.keys(shopOrders.movesOf(order))]
/**
 * Returns a step instead of acting at once, so that the refund is asked for only when the loop
 * gets there. The rejection follows immediately: the order waits for the same thing as before, but
 * the buyer gets a new notice whose ending names what comes next.
 */
const askForMoney = (order: StoredOrder) => () => {
  giveUp(buyer, order, '3', '')
  shopOrders.movesOf(order).退款驳回()
}

test('a prescription drug that is sent home', () => {
  const [{ id: addressId }] = addressesOf(buyer)
  const order = checkout(buyer, { addressId, payable: 57, postage: 6, wanted: [{ dimDrugId: 'g02', drugNum: 2 }] })
  const steps: Told[] = [
    [() => settle(order), 'user', '待发货', '支付成功，请完善用药人信息，之后药房将为您发货', []],
    [askForMoney(order), 'user', '待发货', '退款申请已被驳回：该订单不符合退款条件。请完善用药人信息，之后药房将为您发货', []],
    [
      () => {
        // These lines bring the order to the hospital without any new notice, which is why the row
        // still expects the text of the earlier rejection.
        Object.assign(hospitalPrescribes, { on: true })
        order.divuduInquiryStatus = '0'
        ask(order, taker)
      },
      'hospital',
      '待发货',
      /^退款申请已被驳回/,
      [],
    ],
    [() => (order.divuduInquiryStatus = '99'), 'verdict', '待发货', /^退款申请已被驳回/, []],
    [askForMoney(order), 'verdict', '待发货', '退款申请已被驳回：该订单不符合退款条件。处方开具失败，请联系药师或申请退款', []],
    [() => prescribe(order, taker), 'pharmacy', '待发货', /处方开具失败/, ['发货']],
    [askForMoney(order), 'pharmacy', '待发货', '退款申请已被驳回：药品已备好，无法退款。药房将为您发货', ['发货']],
    [() => shopOrders.movesOf(order).发货(), 'receipt', '已发货', '药品已发货，请留意收货', []],
  ]
  for (const [step, ...told] of steps) {
    step()
    // toEqual would compare a RegExp with the string itself and fail, so patterns become matchers
    // first.
    expect(readings(order)).toEqual(told.map(part => (part instanceof RegExp ? expect.stringMatching(part) : part)))
  }
  // The switch is one object shared by all tests here; the next ones expect it off.
  Object.assign(hospitalPrescribes, { on: false })
})

test('what was paid ahead, and is fetched at a pharmacy', () => {
  const { id } = register(buyer, { contactPhone: '13800000001', reqDesc: '维生素', wanted: [] })
  const lines = [{ dimDrugId: 'g31', drugNum: 1, sellPrice: 42.5, shopId: 's3' }]
  const offer = { deliveryType: 'SELF_RAISE', payMethod: 'OFFLINE_PAYMENT', shopId: 's3', receiveUserName: '王秀兰', receivePhone: '13800000001', postage: 0, lines } as const
  respond(pharmacist, id, { responseState: 'DELAY_SALE' }, { ...offer, lines })
  // The pharmacist's reply has put an order on the wish, so the wish is read again to get hold of
  // it.
  const order = wishes.find(buyer, id).order!
  const steps: Told[] = [
    [() => takeMoney(pharmacist, order.id), 'sale', '待销售确认', '支付成功，药师确认销售后将通知您', []],
    [askForMoney(order), 'sale', '待销售确认', '退款申请已被驳回：该订单不符合退款条件。药师确认销售后将通知您', []],
    [
      () => {
        // askForMoney would reject at once; here the request stays open, so that the unsold finish
        // falls between the asking and the rejection.
        giveUp(buyer, order, '3', '')
        // Nobody sells it any more, until the money stays after all.
        finish(pharmacist, id, false, {})
        shopOrders.movesOf(order).退款驳回()
      },
      'sale',
      '待销售确认',
      '退款申请已被驳回：该订单不符合退款条件。药师确认销售后将通知您',
      [],
    ],
    [() => finish(pharmacist, id, true, {}), 'pharmacy', '待提取', '药师已确认销售，请到店取药', ['发货']],
  ]
  for (const [step, ...told] of steps) {
    step()
    expect(readings(order)).toEqual(told)
  }
})

test('drugs that a doctor advised for a child without a number', () => {
  const lines = [{ drugId: 'g01', drugNum: 1, drugMethod: '口服', dosage: 1, dosageUnit: '片', frequency: '每日一次' }]
  const advise = () => issueAdvice(takerOutside({ id: 'up2' }), { buyerUserId: buyer.id, doctorId: doctor.id, diagnosisName: '2型糖尿病', svcFee: 0, lines })
  // Two advices with the same content, one to be mailed and paid online, the other to be fetched
  // and paid at the shop.
  const [sent, fetched] = [advise(), advise()]
  const told = (order: typeof sent) => [adviceWaitsFor(order), adviceStateOf(order, adviceStates[order.orderStatus]).text, heard(), Object.keys(advisedDrugs.movesOf(order))]

  const [{ id: addressId }] = addressesOf(buyer)
  // Booking yields the payment's id, and settling that payment is what makes the advice paid.
  settlePayment(bookAdvice(buyer, sent, { deliveryType: 'DELIVERY_MAIL', payMethod: payMethods.online, addressId, assignShopId: '' }).payMstId)
  expect(told(sent)).toEqual(['user', '待备货', '已支付，请完善用药人信息，之后药房开始备货', []])
  cancelAdvice(buyer, sent, { cancelReason: 'DIAG_DRUG_BUYER_CANCEL_REASON_01' })
  advisedDrugs.movesOf(sent).拒绝退款()
  expect(told(sent)).toEqual(['user', '待备货', '退款申请被驳回：该订单不符合退款条件。请完善用药人信息，之后药房开始备货', []])
  // The taker's record says username where completeUser wants userName.
  const { username: userName, idCard, contactPhone } = taker
  completeUser(sent, { userName, idCard, contactPhone } as DrugUser)
  expect(told(sent).slice(0, 2)).toEqual(['pharmacy', '备货中'])

  // For an order that is fetched, addressId carries the shop's id. No payment is settled, so the
  // shop is left with the move for a missed pickup.
  bookAdvice(buyer, fetched, { deliveryType: 'SELF_RAISE', payMethod: payMethods.atShop, addressId: 's3', assignShopId: '' })
  expect(told(fetched)).toEqual(['user', '待备货', expect.stringMatching(/^预约成功，请完善用药人信息，并在.*前到店支付取药$/), ['取药超时']])
})
