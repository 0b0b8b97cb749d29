/*
 * Follows a customer's wish for drugs through the pharmacist's answer to an order, and on to
 * payment, cancellation or refund. Before each test a fresh wish is registered and its id put in a
 * shared variable; orderOf reads that variable, so a test that assigns a new id turns the helper
 * to the new wish. Wishes, orders and messages outlive a single test, which is why lists are
 * searched for particular ids and messages are cleared before they are compared as a whole.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import '../seeds/people'
import { personOf } from '../tables/people'
import { notesOf } from './boards'
import { userMessages } from './notify'
import { giveUp, settle, shopOrders, type StoredOrder } from './shopOrders'
import {
  changeReceiver,
  confirm,
  finish,
  inboxOf,
  leaveWishes,
  orderForCustomer,
  register,
  respond,
  takeBack,
  takeMoney,
  wishes,
  wishesOf,
  wishFor,
  wishOf,
  type Offer,
} from './wishes'

// Vitest lifts this call above the imports, so the engines load with the silent stubs although it
// stands below them.
vi.mock('../wiring/push', () => ({ sendCommand: () => {}, sendCommandTo: () => {}, tellOfReading: () => {} }))

const [customer, stranger, pharmacist, colleague, doctor, colleaguesCustomer] = ['1001', '1002', '2101', '2102', '2001', '3001'].map(id => personOf(id)!)
const receiver = { receiveUserName: '王秀兰', receivePhone: '13800000001', provinceName: '江苏省', addressDetail: '人民路128号' }
const offer: Offer = { ...receiver, deliveryType: 'DELIVERY_MAIL', payMethod: 'ONLINE_PAYMENT', postage: 5, lines: [{ dimDrugId: 'g46', drugNum: 2, sellPrice: 80, shopId: 's1' }] }
/**
 * Goes with the delayed sale, which accepts offline payment only.
 */
const atShop: Offer = { ...offer, deliveryType: 'SELF_RAISE', shopId: 's2', payMethod: 'OFFLINE_PAYMENT', postage: 0 }
const now = { responseState: 'COMMON_SALE' }
const later = { responseState: 'DELAY_SALE' }

/**
 * Asks for one piece while the offer sells two: the order follows the offer, not the wish.
 */
const wish = (by = customer) => register(by, { contactPhone: '13800000001', reqDesc: '血糖试纸', wanted: [{ drugId: 'g46', drugNum: 1 }] })
const ids = (found: { id: string }[]) => found.map(({ id }) => id)

let id: string
const orderOf = () => wishes.find(customer, id).order as StoredOrder
// The void drops the assigned id, so the hook returns nothing for vitest to take as a cleanup
// function.
beforeEach(() => void (id = wish().id))

test('a wish becomes an order, which the customer addresses, confirms and pays', () => {
  expect(ids(inboxOf(pharmacist, 'NORMAL'))).toContain(id)
  respond(pharmacist, id, now, offer)
  expect(() => respond(pharmacist, id, now, offer)).toThrow('该愿望单已响应')
  // An answered wish moves to the FINISH list at once, although its own dealState is still
  // WAIT_PAY.
  expect([ids(inboxOf(pharmacist, 'NORMAL')).includes(id), ids(wishesOf(customer, 'FINISH')).includes(id)]).toEqual([false, true])
  const card = JSON.parse(notesOf(customer, customer.id, pharmacist.id)[0].msgJson)
  expect(card).toEqual({ drugName: '血糖试纸', reserveId: orderOf().id, requireId: id })
  // The receipts are 2 × 80 for the drugs plus 5 postage, 165 in all; the marked price of 88 is
  // shown but not charged.
  expect(wishOf(wishes.find(customer, id))).toMatchObject({
    dealState: 'WAIT_PAY',
    reserveOrderMstResp: { receipts: 165, postage: 5, dtlList: [{ markedPrice: 88, sellPrice: 80 }] },
  })

  // The stored order itself, not a copy: the last assertion reads the changed receiver and state
  // from this same reference.
  const order = orderOf()
  expect(() => changeReceiver(customer, order.id, { ...receiver, addressDetail: '' })).toThrow('请先填写地址')
  changeReceiver(customer, order.id, { ...receiver, receiveUserName: '王小明' })
  confirm(customer, order.id)
  // The receiver is valid this time, so the refusal comes from the confirmation alone.
  expect(() => changeReceiver(customer, order.id, receiver)).toThrow('已确认订单无法修改')
  settle(order)
  expect([wishes.find(customer, id).dealState, order]).toEqual(['FINISH', expect.objectContaining({ dealState: 'WAIT_SHIP', receiveUserName: '王小明', userConfirmFlag: '1' })])
})

test('what is sold later is paid with the pharmacist, and leaves once that has confirmed it', () => {
  expect(() => respond(pharmacist, id, later, offer)).toThrow('延迟销售仅支持线下支付')
  respond(pharmacist, id, later, atShop)
  takeMoney(pharmacist, orderOf().id)
  // The money is taken, yet the order offers no moves: shipping appears only after the pharmacist
  // has finished the wish with true.
  expect([wishes.find(customer, id).dealState, shopOrders.movesOf(orderOf())]).toEqual(['WAIT_CONFIRM', {}])
  finish(pharmacist, id, true, {})
  expect([wishes.find(customer, id).dealState, Object.keys(shopOrders.movesOf(orderOf()))]).toEqual(['FINISH', ['发货']])

  id = wish().id
  respond(pharmacist, id, later, atShop)
  takeMoney(pharmacist, orderOf().id)
  finish(pharmacist, id, false, { remarks: '已在别处购买' })
  // Turning down a sale that is already paid cancels the order and opens a refund that waits for
  // its audit.
  expect(orderOf()).toMatchObject({ dealState: 'CANCELLED', refund: { refundRequest: { refundState: 'WAIT_AUDIT' } } })

  id = wish().id
  respond(pharmacist, id, later, atShop)
  takeMoney(pharmacist, orderOf().id)
  // Once the customer has asked for the money back, the sale can't be confirmed any more;
  // finishing with false is still possible and closes both wish and order.
  giveUp(customer, orderOf(), '4', '')
  expect(() => finish(pharmacist, id, true, {})).toThrow('用户已申请退款')
  finish(pharmacist, id, false, {})
  expect([wishes.find(customer, id).dealState, orderOf().dealState]).toEqual(['FINISH', 'CANCELLED'])
})

test('nothing comes of an order without a word to whoever waits for it', () => {
  // Empties the list as it reads, so each call gives only what was said since the one before.
  const heard = () => userMessages.splice(0).map(({ userId, msgContent }) => [userId, msgContent])
  const ordered = (responded: typeof now, by: Offer) => {
    id = wish().id
    respond(pharmacist, id, responded, by)
    // Throws away the messages of registering and answering, so that the next reading holds only
    // those of the step under test.
    heard()
  }
  ordered(now, offer)
  giveUp(customer, orderOf(), '3', '')
  expect(heard(), 'the customer cancels').toEqual([[pharmacist.id, expect.stringContaining('买错了')]])

  ordered(now, offer)
  // Sets off the payment timeout by its move instead of waiting for it. Both sides hear of it,
  // whereas a customer who cancels isn't told of their own step.
  shopOrders.movesOf(orderOf()).支付超时()
  expect(heard(), 'nobody pays').toEqual([
    [pharmacist.id, expect.stringContaining('超时未支付')],
    [customer.id, expect.stringContaining('超时未支付')],
  ])

  ordered(later, atShop)
  takeMoney(pharmacist, orderOf().id)
  heard()
  finish(pharmacist, id, false, { responseDesc: '已在别处购买' })
  expect(heard(), 'the pharmacist gives the money back').toEqual([[customer.id, expect.stringContaining('已在别处购买')]])
  // The order of the moves matters: audit passed, payout failed, then money arrived. Each gives
  // the customer one message, hence three ids.
  for (const move of ['退款审核通过', '退款失败', '退款到账']) shopOrders.movesOf(orderOf())[move]()
  expect(heard().map(([id]) => id)).toEqual([customer.id, customer.id, customer.id])

  ordered(later, atShop)
  takeMoney(pharmacist, orderOf().id)
  finish(pharmacist, id, false, {})
  heard()
  shopOrders.movesOf(orderOf()).退款驳回()
  expect(heard(), 'the shop keeps the money, and sends the drugs').toEqual([
    [customer.id, expect.stringContaining('驳回')],
    [pharmacist.id, expect.stringContaining('订单继续')],
  ])
})

test('an answer that can’t be sold changes nothing, and one in words ends the wish', () => {
  // Each entry spoils one field of a valid offer, so the reason named can only come from that
  // field. The self-pickup case fails because the base offer has no shopId.
  for (const [bad, reason] of [
    [{ lines: [] }, '请添加药品'],
    [{ lines: [{ ...offer.lines[0], sellPrice: 0 }] }, '填写售价'],
    [{ addressDetail: '' }, '请填写收货地址'],
    [{ deliveryType: 'SELF_RAISE' }, '请选择自提门店'],
  ] as [Partial<Offer>, string][])
    expect(() => respond(pharmacist, id, now, { ...offer, ...bad })).toThrow(reason)
  expect(() => respond(pharmacist, id, now)).toThrow('请填写预约单')
  // After five refused answers the wish is as it was, so an offer has to be checked before
  // anything of it is stored.
  expect(wishOf(wishes.find(customer, id))).toMatchObject({ dealState: 'NORMAL', reserveOrderMstResp: '' })
  respond(pharmacist, id, { responseState: 'OUT_OF_STOCK', responseDesc: '暂时缺货' })
  expect(wishOf(wishes.find(customer, id))).toMatchObject({ dealState: 'FINISH', reserveOrderMstResp: '' })
  // A wish can be taken back only until it is answered, even if the answer brought no order.
  expect(() => takeBack(customer, id)).toThrow('愿望单状态已变更')
})

test('a pharmacist orders for customers of their own, and for those who have none', () => {
  expect(() => orderForCustomer(pharmacist, colleaguesCustomer.id, offer)).toThrow('该用户已绑定药师钱雅文')
  expect(() => orderForCustomer(doctor, customer.id, offer)).toThrow('只有药师可以代客下单')
  expect(() => orderForCustomer(pharmacist, pharmacist.id, offer)).toThrow('不能为自己代客下单')
  orderForCustomer(pharmacist, stranger.id, offer)
  const [order] = shopOrders.of(stranger)
  expect(shopOrders.find(pharmacist, order.id)).toBe(order)
  // An order placed for a customer brings its own wish, which stands among the answered ones from
  // the start.
  expect(wishesOf(stranger, 'FINISH')[0]).toMatchObject({ sourceFrom: 'AGENT_ORDER', dealState: 'WAIT_PAY', order })
})

test('a wish of somebody without a pharmacist stands with all of them, until one has answered', () => {
  // Hides the outer id, so orderOf would still look at the wish registered before the test; the
  // order is fetched by hand further down.
  const { id } = wish(stranger)
  const standsWith = (state: 'NORMAL' | 'FINISH') => [pharmacist, colleague].map(person => ids(inboxOf(person, state)).includes(id))
  expect([standsWith('NORMAL'), userMessages.some(({ userId, msgUrl }) => userId === colleague.id && msgUrl?.endsWith(id))]).toEqual([[true, true], true])
  respond(colleague, id, now, offer)
  expect([standsWith('NORMAL'), standsWith('FINISH')]).toEqual([
    [false, false],
    [false, true],
  ])
  expect(() => respond(pharmacist, id, now, offer)).toThrow('已由钱雅文响应')
  // The late pharmacist learns who answered but gets an empty string for the order, which holds
  // the receiver's phone and address. The one who answered sees it in full.
  expect(wishFor(pharmacist, id), 'who was too late').toMatchObject({ dealUserId: colleague.id, reserveOrderMstResp: '' })
  const { order } = wishes.find(colleague, id)
  expect(wishFor(colleague, id).reserveOrderMstResp).toMatchObject({ id: order!.id, receivePhone: offer.receivePhone })
  expect(() => takeMoney(pharmacist, order!.id)).toThrow('订单不存在')

  const dropped = wish(stranger).id
  leaveWishes(stranger)
  expect(() => respond(pharmacist, dropped, now, offer)).toThrow('用户已取消')
})

test('the customers of a pharmacist who has left turn to the others', () => {
  // One wish stays unanswered and the other is paid but not confirmed, the two states in which
  // somebody still waits for a pharmacist.
  const [open, answered] = [wish(colleaguesCustomer).id, wish(colleaguesCustomer).id]
  respond(colleague, answered, later, atShop)
  takeMoney(colleague, wishes.find(colleague, answered).order!.id)
  expect(ids(inboxOf(pharmacist, 'NORMAL'))).not.toContain(open)
  userMessages.splice(0)
  leaveWishes(colleague)
  expect(userMessages.map(({ userId, msgContent }) => [userId, msgContent])).toEqual([
    [pharmacist.id, '刘芳的愿望单等待响应'],
    [pharmacist.id, '刘芳的愿望单等待销售确认'],
  ])
  // Set by hand on the shared person and put back at the end, because the next test uses the same
  // colleague.
  colleague.isClosed = true
  expect([ids(inboxOf(pharmacist, 'NORMAL')), ids(inboxOf(pharmacist, 'FINISH'))]).toEqual([expect.arrayContaining([open]), expect.arrayContaining([answered])])
  // Another pharmacist may finish the sale, although the one who left had answered it and taken
  // the money.
  finish(pharmacist, answered, true, {})
  expect(wishOf(wishes.find(colleaguesCustomer, open)).dealUserId, 'whom the customer asks').toBeUndefined()
  colleague.isClosed = false
})

test('a wish is nobody else’s business', () => {
  respond(pharmacist, id, now, offer)
  const order = orderOf()
  // A second wish, still unanswered, so that the refusals on it come from who is acting and not
  // from an earlier answer.
  const open = wish().id
  // The steps are wrapped in functions so that each throws inside its own expect. The last differs
  // from the rest: the pharmacist is the right one, but the order is to be paid online.
  for (const step of [
    () => wishes.find(stranger, id),
    () => wishes.find(colleague, id),
    () => respond(customer, open, now, offer),
    () => respond(colleague, open, now, offer),
    () => takeBack(pharmacist, open),
    () => changeReceiver(stranger, order.id, receiver),
    () => confirm(pharmacist, order.id),
    () => takeMoney(customer, order.id),
    () => takeMoney(pharmacist, order.id),
  ])
    expect(step).toThrow()
  takeBack(customer, open)
  expect([...ids(wishesOf(customer, 'NORMAL')), ...ids(wishesOf(customer, 'FINISH'))]).not.toContain(open)
})
