/*
 * Keeps the orders that clerks bring to patients, and the exchanges by which an order passes from
 * one clerk to another. A clerk's step goes through take, which finds the order for that clerk,
 * holds it back while a colleague has to answer, and moves it on. handOver adds an open exchange;
 * settleExchange answers it and, on acceptance, changes the sender. Access, lists and history are
 * all read from the shared exchanges, so an answered one stays there.
 */
import { timeStamp } from '@/common/dates'
import { costOf, sumOf } from '@/common/money'
import { flagOf } from '@/common/records'
import { isGivenUp, isOnTheWay, isOpen, isPacked, waitsFor, type DeliveryOrderLine, type ExchangeKind } from '@/features/delivery/records'
import { codesNeeded } from '@/features/delivery/traceCodes'
import { exchanges, type Delivery, type Exchange } from '../tables/delivery'
import { everybody, personOf, type Person } from '../tables/people'
import { shops } from '../tables/shops'
import { gone, refuse } from '../wiring/answer'
import { sendCommandTo } from '../wiring/push'
import { knownText } from './health'
import { notify } from './notify'
import { OrderKind, type Moves } from './orders'

// What clerks bring to patients, and how they hand it over to each other.

const openExchangeOf = (order: Delivery) => exchanges.find(exchange => exchange.order === order && !exchange.answer)
/**
 * A named receiver goes before the shop. An exchange with a named receiver has no inShopId, so
 * comparing shops there would match any person without a shop.
 */
const isFor = ({ id, shopId }: Person, { inUserId, inShopId }: Exchange) => (inUserId ? inUserId === id : inShopId === shopId)

export const deliveries = new OrderKind(
  '配送单',
  'state',
  {
    sender: ({ id }: Person, order: Delivery) => order.senderId === id,
    // Holds only while the exchange is open: the first answer ends it for all clerks of the shop
    // who were asked.
    receiver(person: Person, order: Delivery) {
      const exchange = openExchangeOf(order)
      return !!exchange && isFor(person, exchange)
    },
    /** Had it, or was asked to take it: looks up what became of it. */
    former: ({ id }: Person, order: Delivery) => exchanges.some(exchange => exchange.order === order && [exchange.outUserId, exchange.answer?.userId].includes(id)),
  },
  {
    deal: { from: ['ORDER_WAIT_DEAL'], to: 'ORDER_WAIT_SELLER_SEND_GOODS' },
    trace: { by: ['sender'], from: ['ORDER_WAIT_SELLER_SEND_GOODS'] },
    start: { by: ['sender'], from: ['ORDER_WAIT_SELLER_SEND_GOODS'], to: 'ORDER_WAIT_BUYER_CONFIRM_GOODS' },
    change: { by: ['sender'], from: ['ORDER_WAIT_BUYER_CONFIRM_GOODS'] },
    refuse: { by: ['sender'], from: ['ORDER_WAIT_BUYER_CONFIRM_GOODS'], to: 'ORDER_TRADE_CLOSED' },
    sign: { by: ['sender'], from: ['ORDER_WAIT_BUYER_CONFIRM_GOODS'], to: 'ORDER_TRADE_FINISHED' },
    handOver: { by: ['sender'], from: [...isPacked.states, ...isOnTheWay.states] },
    answer: { by: ['receiver'], from: [...isPacked.states, ...isOnTheWay.states] },
    cancel: { from: ['ORDER_WAIT_DEAL', 'ORDER_WAIT_SELLER_SEND_GOODS'], to: 'ORDER_TRADE_CANCEL' },
  },
  show,
)
type Step = Parameters<typeof deliveries.take>[0]

/** Lets everybody read it again who has it, had it, or is asked to take it. */
function show(order: Delivery) {
  // Takes in the answered exchanges too, so that former holders and every clerk of a shop that was
  // asked see the change.
  const concerned = exchanges
    .filter(exchange => exchange.order === order)
    .flatMap(({ outUserId, inUserId, inShopId, answer }) => [outUserId, inUserId, answer?.userId, ...clerksOf(inShopId).map(({ id }) => id)])
  sendCommandTo([order.senderId, ...concerned], 'CMD_DELIVERY')
}

const pageOf = ({ id }: Delivery) => `/pages/shop/order/detail?id=${id}`

const outcomeOf = ({ userId, isAccepted }: NonNullable<Exchange['answer']>) => `${personName(userId)}${isAccepted ? '已接单' : '已拒单'}`

/** An order for a clerk. Of several who were asked to take it over, the others learn who has answered. */
export function deliveryFor(clerk: Person, id: string, step?: Step) {
  // An answered exchange alone is no reason to refuse: whoever accepted is now the sender, and
  // whoever declined still counts as former. Only those who were asked and did not answer have no
  // tie left, and they read the outcome instead of hearing that there is no such order.
  const answered = exchanges.find(exchange => exchange.order.id === id && exchange.answer && isFor(clerk, exchange))
  if (answered && !deliveries.of(clerk).includes(answered.order)) refuse(outcomeOf(answered.answer!))
  return deliveries.find(clerk, id, step)
}

deliveries.watch({
  // Whoever packs the drugs reads for whom they are.
  describe: ({ id, patientName, idCard }) => [id, patientName, knownText({ idCard })].filter(Boolean).join('　'),
  moves: (order): Moves => (waitsFor(order) === 'drugs' ? { 备好药品: () => pack(order) } : {}),
})

function move(step: Step, order: Delivery) {
  // Remembered because some steps, such as trace or handOver, name no new state; stateTime then
  // keeps the time of the last real change.
  const { state } = order
  deliveries.take(step, order)
  if (order.state !== state) order.stateTime = timeStamp()
}

/** Whoever brings the drugs has waited for them. */
function pack(order: Delivery) {
  move('deal', order)
  notify(order.senderId, { msgType: '1', msgTitle: '配送提醒', msgContent: `${order.patientName}的药品已备好，请配送`, msgUrl: pageOf(order), isPast: () => !isPacked(order) })
}

/** Takes a clerk's step. Until a colleague has answered, nobody moves what is handed over. */
export function take(step: Step, clerk: Person, id: string) {
  const order = deliveryFor(clerk, id, step)
  // handOver comes through here as well, so an order on offer cannot be offered again. That keeps
  // it to one open exchange, on which openExchangeOf relies.
  if (waitsFor(order) === 'colleague' && step !== 'trace' && step !== 'answer') refuse('订单正在转单，请等待对方处理')
  move(step, order)
  return order
}

export const lineOf = ({ orderInfoDtlList }: Delivery, id: string) => orderInfoDtlList?.find(line => line.id === id) ?? gone('药品不存在')

/**
 * Lines and total change together here; setting the lines directly would leave an outdated
 * totalAmt.
 */
export function setLines(order: Delivery, lines: DeliveryOrderLine[]) {
  order.orderInfoDtlList = lines
  order.totalAmt = sumOf(...lines.map(({ price, drugCnt }) => costOf(price, drugCnt)))
}

/**
 * A count of 1.5 means that a package was opened, a count of 2 does not. In isUsed, two lines of
 * the same drug with 0.5 each may therefore share a code, while 0.5 and 2 may not.
 */
const isOpened = ({ drugCnt }: DeliveryOrderLine) => !Number.isInteger(drugCnt)

/** Whether a code names a package that went with another line. What nobody took is on the shelf again, and an opened package may serve two. */
export const isUsed = (code: string, line: DeliveryOrderLine) =>
  deliveries.all
    .filter(order => !isGivenUp(order))
    .flatMap(({ orderInfoDtlList }) => orderInfoDtlList ?? [])
    .some(
      other => other !== line && other.drugTracCodeList?.slice(0, codesNeeded(other)).includes(code) && !(isOpened(other) && isOpened(line) && other.drugName === line.drugName),
    )

// --- from one clerk to another ----------------------------------------------------------------------

export const clerksOf = (shopId?: string) => everybody().filter(person => person.shopId === shopId && person.roles.some(({ id }) => id === 'SENDER'))
const shopName = (id?: string) => shops.find(shop => shop.id === id)?.shopName ?? ''
const personName = (id?: string) => personOf(id)?.userName ?? ''
const receiverOf = ({ inUserId, inShopId }: Exchange) => (inUserId ? personName(inUserId) : shopName(inShopId))

export function handOver(clerk: Person, id: string, { toUserId, shopId }: { toUserId: string; shopId: string }) {
  // A named receiver is looked for in the clerk's own shop only; otherwise everybody who delivers
  // for the chosen shop is asked. An empty result is refused below, so no offer goes out that
  // nobody could answer.
  const colleagues = clerksOf(toUserId ? clerk.shopId : shopId).filter(({ id }) => id !== clerk.id && (!toUserId || id === toUserId))
  if (!toUserId && !shopId) refuse('请选择转单对象')
  if (shopId && clerk.isShopManager === '0') refuse('您不是店长，不能跨店转单')
  if (!colleagues.length || (shopId && shopId === clerk.shopId)) refuse('对方无法接单，请选择其他对象')
  // Comes after the checks above, so that a refused hand-over leaves the order as it was.
  const order = take('handOver', clerk, id)
  order.exchangeStatus = 'EXCHANGING'
  const exchange: Exchange = { order, outUserId: clerk.id, at: timeStamp(), ...(toUserId ? { inUserId: toUserId } : { inShopId: shopId }) }
  // Put in front, so the list runs from the newest to the oldest; stepsOf turns it round. It also
  // has to be in the list before show looks there for the receivers.
  exchanges.unshift(exchange)
  for (const { id: userId } of colleagues)
    notify(userId, {
      msgType: '1',
      msgTitle: '转单提醒',
      msgContent: `${clerk.userName}把${order.patientName}的配送单转给您，请确认是否接单`,
      msgUrl: `${pageOf(order)}&state=EXCHANGE_IN`,
      // One answer settles the reminders of all who were asked.
      isPast: () => !!exchange.answer,
    })
  show(order)
}

export function answerExchange(clerk: Person, id: string, isAccepted: boolean) {
  const order = take('answer', clerk, id)
  settleExchange(order, clerk, isAccepted)
}

function settleExchange(order: Delivery, receiver: Person, isAccepted: boolean) {
  // Callers make sure that an exchange is open: answerExchange by the receiver's right,
  // leaveDeliveries by looking first.
  const exchange = openExchangeOf(order)!
  exchange.answer = { isAccepted, userId: receiver.id, at: timeStamp() }
  order.exchangeStatus = undefined
  if (isAccepted) order.senderId = receiver.id
  notify(exchange.outUserId, {
    msgType: '1',
    msgTitle: '转单提醒',
    msgContent: `${receiver.userName}${isAccepted ? '已接下' : '没有接下'}${order.patientName}的配送单`,
    msgUrl: pageOf(order),
  })
  show(order)
}

const isManager = ({ isShopManager }: Person) => isShopManager !== '0'

/**
 * Whoever leaves the app leaves no delivery behind: what nobody else could answer goes back, and what is under way goes to a
 * colleague, the shop's manager first, or to another shop where there is none.
 */
export function leaveDeliveries(clerk: Person) {
  // Managers come first, and the sort keeps the order among equals.
  const others = (clerks: Person[]) => clerks.filter(({ id }) => id !== clerk.id).sort((one, other) => Number(isManager(other)) - Number(isManager(one)))
  const colleagues = others(clerksOf(clerk.shopId))
  // Declines for the leaver what was offered to them by name, or to a shop where they are the only
  // clerk. An offer to a shop with other clerks stays open for those.
  for (const exchange of exchanges) if (!exchange.answer && isFor(clerk, exchange) && (exchange.inUserId || !colleagues.length)) settleExchange(exchange.order, clerk, false)
  const [heir] = colleagues.length ? colleagues : others(shops.flatMap(({ id }) => clerksOf(id)))
  const open = deliveries.all.filter(order => order.senderId === clerk.id && isOpen(order))
  // With nobody left to inherit, the orders keep their sender.
  for (const order of heir ? open : []) {
    const offered = openExchangeOf(order)
    // If the heir is among those asked, the offer counts as accepted. Otherwise it stays open and
    // the heir becomes its giver, so that the answer reaches them and a refusal leaves the order
    // with them.
    if (offered && isFor(heir, offered)) settleExchange(order, heir, true)
    else if (offered) offered.outUserId = heir.id
    order.senderId = heir.id
    notify(heir.id, {
      msgType: '1',
      msgTitle: '转单提醒',
      msgContent: `${clerk.userName}的账号已注销，${order.patientName}的配送单转由您处理`,
      msgUrl: pageOf(order),
    })
    show(order)
  }
}

/** What became of an order's exchanges, the oldest first. */
export const stepsOf = (order: Delivery) =>
  exchanges
    .filter(exchange => exchange.order === order)
    .toReversed()
    .flatMap(exchange => {
      // An order that was accepted once and is on offer again gives three entries: offer, answer,
      // offer.
      const { outUserId, at, answer } = exchange
      return [
        { operateTime: at, orderExchangeDes: `${personName(outUserId)}转单给${receiverOf(exchange)}` },
        ...(answer ? [{ operateTime: answer.at, orderExchangeDes: outcomeOf(answer) }] : []),
      ]
    })

/**
 * The first two hold open exchanges, the last the answered ones, and those only for the giver and
 * whoever answered, not for others who were asked.
 */
const lists: Record<ExchangeKind, (person: Person, exchange: Exchange) => boolean> = {
  EXCHANGE_IN: (person, exchange) => !exchange.answer && isFor(person, exchange),
  EXCHANGE_OUT: ({ id }, { answer, outUserId }) => !answer && outUserId === id,
  HOSTORY: ({ id }, { answer, outUserId }) => !!answer && [outUserId, answer.userId].includes(id),
}
export const exchangesOf = (person: Person, kind: ExchangeKind) => exchanges.filter(exchange => lists[kind](person, exchange))

/**
 * While the exchange is open, the receiver may be shown as a shop; the answer puts the clerk's
 * name there and adds isAccept.
 */
export function exchangeRow(exchange: Exchange) {
  const { order, outUserId, answer } = exchange
  const { id: orderId, orderTime, patientName, telephone, address } = order
  return {
    orderId,
    orderTime,
    patientName,
    telephone,
    address,
    exchangeOutUserName: personName(outUserId),
    exchangeInUserName: answer ? personName(answer.userId) : receiverOf(exchange),
    ...(answer && { isAccept: flagOf(answer.isAccepted) }),
  }
}
