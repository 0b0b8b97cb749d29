import { randomInt } from 'node:crypto'
import type { Buying, Rewriting } from '@/common/agreed'
import { addDays, timeStamp, toDate } from '@/common/dates'
import { personHealth } from '@/common/health'
import { $getIdCardInfo, ageToTell } from '@/common/identity'
import { costOf, sumOf } from '@/common/money'
import { isPickUp } from '@/common/orders'
import { isDosed } from '@/common/usage'
import type { DeliveryType } from '@/features/addresses/records'
import { isStopped, type AdviceDrugLine } from '@/features/advice/records'
import {
  isClosed,
  isOpen,
  isRefundable,
  isUnbooked,
  isValid,
  payMethods,
  waitsFor,
  type DrugAdviceOrder,
  type ExpressParcel,
  type PayMethod,
  type PickupPresc,
} from '@/features/advisedDrugs/records'
import { consultDoctorOf } from '../tables/doctors'
import type { ShelfDrug } from '../tables/drugs'
import { newId } from '../tables/ids'
import { everybody, personOf, type Person } from '../tables/people'
import { userPatients } from '../tables/persons'
import { refuse } from '../wiring/answer'
import { devSection } from '../wiring/dev'
import { answeredWhile } from '../wiring/once'
import { sendCommand } from '../wiring/push'
import { nextVersion, rewrite } from '../wiring/versions'
import { addressFor, freightTo } from './addresses'
import { statusOf } from './advice/drugs'
import { drugOf, hasAll } from './catalogue'
import { actsFor } from './consultations/orders'
import { followHealth, knownBy, knownText, type Taker, tellHealth } from './health'
import { notify } from './notify'
import { OrderKind, type Moves } from './orders'
import { asRead, endPayment, openPayment, outdatePayment } from './payments'
import { checkNumber, learnNumber } from './persons'
import { shopSeenFrom } from './shops'

// The drugs that doctors advise: issued by the doctor, booked and paid by the patient, sent or handed over by a pharmacy. What
// pharmacies and the platform do stands on /dev.

const BOOKABLE_DAYS = 1
const PICK_UP_DAYS = 3
const RECEIVED_AFTER_DAYS = 7

const daysFromNow = (days: number) => timeStamp(addDays(new Date(), days))

/** The doctors of a team, by the order that one of them advised. */
const teams = new Map<string, string[]>()

const sides = {
  buyer: ({ id }: Person, order: DrugAdviceOrder) => order.buyerUserId === id,
  doctor: (person: Person, order: DrugAdviceOrder) => actsFor(person, order.doctorId),
  /** Treats the patient together with the doctor, and reads what became of the advice. */
  team: (person: Person, { id, buyerUserId }: DrugAdviceOrder) => buyerUserId !== person.id && !!teams.get(id)?.some(doctorId => actsFor(person, doctorId)),
}

/** Lets the phones of all whom it concerns read it again. */
function show(order: DrugAdviceOrder) {
  for (const person of everybody()) if (Object.values(sides).some(isOn => isOn(person, order))) sendCommand(person.id, 'CMD_ADVISED_DRUGS')
}

export const advisedDrugs = new OrderKind(
  '用药预约单',
  'orderStatus',
  sides,
  {
    book: { by: ['buyer'], from: ['DIAG_DRUG_ORDER_SUBMIT'], to: 'DIAG_DRUG_ORDER_PAID' },
    tellUser: { by: ['buyer'], from: isOpen.states },
    changeShop: { by: ['buyer'], from: isRefundable.states },
    cancel: { by: ['buyer', 'doctor'], from: isRefundable.states, to: 'DIAG_DRUG_ORDER_CLOSE' },
    /** The platform decides about it. */
    askMoneyBack: { by: ['buyer'], from: isRefundable.states },
    send: { from: ['DIAG_DRUG_ORDER_PAID'], to: 'DIAG_DRUG_ORDER_PROCESSING' },
    receive: { by: ['buyer'], from: ['DIAG_DRUG_ORDER_PROCESSING'], to: 'DIAG_DRUG_ORDER_FINISH' },
    handOver: { from: ['DIAG_DRUG_ORDER_PAID'], to: 'DIAG_DRUG_ORDER_FINISH' },
  },
  show,
)

/** An order under its own id, or under that of the doctor's sheet from which it came. */
export function adviceOrderFor(person: Person, id: string, step?: Parameters<typeof advisedDrugs.find>[2]) {
  const written = advisedDrugs.all.find(order => id && order.ihospOrderSvcDiagDrugId === id)
  return advisedDrugs.find(person, written?.id ?? id, step)
}

type Scene = 'CREATE' | 'CANCEL' | 'PAID' | 'DELIVERY' | 'FINISH'
function tell(order: DrugAdviceOrder, scene: Scene, msgContent: string) {
  show(order)
  const msgTitle = ['用药预约', order.userName].filter(Boolean).join('　')
  notify(order.buyerUserId, { msgType: '1', msgTitle, msgContent, sceneId: `IHOSP_DIAG_DRUG_ORDER_${scene}`, dataId: order.id })
}

// --- money ------------------------------------------------------------------------------------------

/** What can be had of the advised drugs. Those that have stopped stay in the order to be read, and nobody pays for them. */
export const soldOf = ({ dtList }: Pick<DrugAdviceOrder, 'dtList'>) => dtList.filter(line => !isStopped(line))

/** What an order costs. */
function count(order: Pick<DrugAdviceOrder, 'dtList' | 'svcFee' | 'expressAmount'>) {
  const amountSum = sumOf(...soldOf(order).map(({ price, drugNum }) => costOf(price, drugNum)))
  return { amountSum, orderMoney: sumOf(amountSum, order.svcFee, order.expressAmount) }
}

// --- the doctor -------------------------------------------------------------------------------------

export type AdvisedDrug = Pick<AdviceDrugLine, 'drugId' | 'drugNum' | 'drugMethod' | 'dosage' | 'dosageUnit' | 'frequency' | 'firstDoubleFlag' | 'freqDetail'>

/** What a drug is and costs stands in the catalogue, whatever a request or a former order says. */
export function adviceLine({ drugId, drugNum, drugMethod, dosage, dosageUnit, frequency, firstDoubleFlag, freqDetail }: AdvisedDrug): AdviceDrugLine {
  const drug = drugOf(drugId)
  const { drugName, spec, factoryName, packageUnit, price, drugImgUrl, otcType } = drug
  return {
    ...{ drugId, drugName, spec, factoryName, brand: factoryName, packageUnits: packageUnit, price, drugImgUrl, otcType, status: statusOf(drug) },
    ...{ drugNum, drugMethod, dosage, dosageUnit, frequency, firstDoubleFlag, freqDetail, drugAmountSum: costOf(price, drugNum) },
  }
}

interface NewAdvice extends Pick<
  DrugAdviceOrder,
  'buyerUserId' | 'doctorId' | 'diagnosisName' | 'svcFee' | 'ihospOrderSvcDiagDrugId' | 'normalSvcDiagDrugId' | 'userName' | 'sex' | 'age'
> {
  lines: AdvisedDrug[]
}

/** A visiting person, as the order of their drugs keeps them. */
function drugUser({ id }: Taker): Partial<DrugAdviceOrder> {
  const record = userPatients.find(person => person.id === id)
  if (!record) return {}
  const { id: ihospUserPatientId, cloudUserId, enterpriseId, dimPatientId, patientSaid, birthday, version, ...person } = record
  return { ihospUserPatientId, ...person, age: ageToTell(record) }
}

/** The lines of an advice, unless they lack what its order needs. */
export function adviceLines(lines: AdvisedDrug[]) {
  if (!lines.length) refuse('请添加药品')
  const dtList = lines.map(adviceLine)
  const unsold = dtList.find(({ price }) => !Number(price))
  if (unsold) refuse(`${unsold.drugName}暂时没有售价，请选择其他药品`)
  const untold = dtList.find(line => !isDosed(line))
  if (untold) refuse(`请先完善${untold.drugName}的用法用量`)
  return dtList
}

const canBeHad = (order: Pick<DrugAdviceOrder, 'dtList'>) => (soldOf(order).length ? '1' : '0')

function draft({ lines, ...content }: NewAdvice): DrugAdviceOrder {
  const dtList = adviceLines(lines)
  const doctor = consultDoctorOf(content.doctorId)
  return {
    id: `da${newId()}`,
    orderStatus: 'DIAG_DRUG_ORDER_SUBMIT',
    createDate: timeStamp(),
    orderDrugFlag: canBeHad({ dtList }),
    orderPayExpTime: daysFromNow(BOOKABLE_DAYS),
    prescId: `dp${newId()}`,
    ihospDoctorId: doctor?.id,
    doctorName: doctor?.doctorName,
    ...content,
    hasSvcFeeFlag: content.svcFee > 0 ? '1' : '0',
    dtList,
    ...count({ dtList, svcFee: content.svcFee }),
  }
}

/** Nobody can book what the chain sells no more. */
export function refuseStopped(lines: AdvisedDrug[]) {
  const stopped = lines.map(adviceLine).find(isStopped)
  if (stopped) refuse(`${stopped.drugName}已停用，请修改后再提交`)
}

/** Issues an advice, which the patient may book for a day. */
export function issueAdvice(taker: Taker, { team, ...advice }: NewAdvice & { /** Who else treats the patient. */ team?: string[] }) {
  if (personOf(advice.buyerUserId)?.isClosed) refuse('患者已注销账号')
  refuseStopped(advice.lines)
  const order = { ...draft(advice), ...drugUser(taker) }
  if (team) teams.set(order.id, team)
  advisedDrugs.add(order)
  tell(order, 'CREATE', `${order.doctorName ?? '医生'}为${order.userName ?? '您'}开具了用药建议，请在24小时内预约`)
  return order
}

// --- the patient ------------------------------------------------------------------------------------

export interface Booking extends Partial<Rewriting>, Buying {
  deliveryType: DeliveryType
  payMethod: PayMethod
  /** A mail address's id, or the id of the shop that hands the drugs over. */
  addressId: string
  assignShopId: string
}

function shopWithDrugs(order: DrugAdviceOrder, shopId: string) {
  const shop = shopSeenFrom(shopId)
  return hasAll(shop, soldOf(order)) ? shop : refuse('该门店药品不足，请选择其他门店')
}

/** Where the drugs go: by mail, or to the shop that hands them over. */
function placeOf(caller: Person, order: DrugAdviceOrder, { deliveryType, payMethod, addressId, readVersion, assignShopId }: Booking) {
  if (deliveryType === 'SELF_RAISE') return { wantShopBeanResp: shopWithDrugs(order, addressId), expressAmount: 0 }
  if (payMethod !== payMethods.online) refuse('送药到家仅支持在线支付')
  const address = addressFor(caller, addressId, readVersion)
  const { receiveUserName, receivePhone, provinceName, cityName, areaName, addressDetail } = address
  return {
    receiveUserName,
    receivePhone,
    provinceName,
    cityName,
    areaName,
    addressDetail,
    expressAmount: freightTo(address),
    assignShopId: assignShopId && shopSeenFrom(assignShopId).id,
  }
}

/** What was chosen before is no longer what the payer saw. */
function recount(order: DrugAdviceOrder) {
  Object.assign(order, count(order))
  outdatePayment(order.orderPayId)
  order.orderPayId = undefined
}

/** Books the advised drugs, or books them anew until they are paid. Answers the payment to make, where it is paid in WeChat. */
export function bookAdvice(caller: Person, order: DrugAdviceOrder, booking: Booking) {
  if (!isUnbooked(order)) refuse('预约单状态已变更，请刷新后重试')
  if (!soldOf(order).length) refuse('药品已停用，请联系医生调整用药')
  const { deliveryType, payMethod, addressId } = booking
  const wanted = { ...order, ...placeOf(caller, order, booking), deliveryType, payMethod, addressId }
  const amount = asRead(
    booking,
    soldOf(order).map(({ drugId, drugNum }) => [drugId, drugNum]),
    count(wanted).orderMoney,
  )
  Object.assign(order, wanted)
  recount(order)
  if (payMethod === payMethods.atShop) {
    order.payStatus = 'WAIT_PAY'
    order.orderPickExpTime = daysFromNow(PICK_UP_DAYS)
    prepare(order)
    return { payMstId: undefined }
  }
  const until = toDate(order.orderPayExpTime!).getTime()
  order.orderPayId = openPayment({ payerId: caller.id, title: order.diagnosisName, amount, until, paid: () => pay(order) })
  answeredWhile(
    () => order.orderPayId,
    () => recount(order),
  )
  return { payMstId: order.orderPayId }
}

/** Books what a doctor often advises, without an advice for the patient. */
export function bookPackage(caller: Person, template: Omit<NewAdvice, 'buyerUserId'>, booking: Booking) {
  const order = draft({ ...template, buyerUserId: caller.id })
  if (order.dtList.some(isStopped)) refuse('药品中有停用的药品，暂时不能下单')
  const payment = bookAdvice(caller, order, booking)
  // Until it is paid no pharmacy prepares it.
  advisedDrugs.add(order, !payment.payMstId)
  return { orderId: order.id, ...payment }
}

const markPaid = (order: DrugAdviceOrder, payChannel: string) =>
  Object.assign(order, { payStatus: 'PAY_SUCCESS', realPayMoney: order.orderMoney, payDate: timeStamp(), payChannel })

function pay(order: DrugAdviceOrder) {
  markPaid(order, '微信支付')
  prepare(order)
}

/** The prescriptions with which patients fetch their drugs, by `prescId`. */
const pickups = new Map<string, PickupPresc>()
/** The code is there once the drugs are booked, and paid where they are paid online. */
export const pickupOf = (order: DrugAdviceOrder): PickupPresc => pickups.get(order.prescId ?? '') ?? { prescStatus: isClosed(order) ? 'CANCEL' : 'INIT', prescExtractCode: '' }

/** No shop hands anything over for the code any more. */
function endPickup({ prescId = '' }: DrugAdviceOrder) {
  const pickup = pickups.get(prescId)
  if (pickup) pickup.prescStatus = 'CANCEL'
}

/** The pharmacy begins to prepare it. */
function prepare(order: DrugAdviceOrder) {
  advisedDrugs.take('book', order)
  order.orderDrugFlag = '0'
  if (order.deliveryType === 'SELF_RAISE') pickups.set(order.prescId!, { prescStatus: 'INIT', prescExtractCode: String(randomInt(1e7, 1e8)) })
  tell(order, 'PAID', `${order.payStatus === 'PAY_SUCCESS' ? '已支付' : '预约成功'}，${nextOf(order)}`)
}

/** What comes next, for the buyer of what was booked: no pharmacy prepares drugs for nobody. */
function nextOf(order: DrugAdviceOrder) {
  const { payStatus, orderPickExpTime } = order
  const lacksUser = waitsFor(order) === 'user'
  if (payStatus !== 'PAY_SUCCESS') return `请${lacksUser ? '完善用药人信息，并' : ''}在${orderPickExpTime}前到店支付取药`
  const then = isPickUp(order) ? '请到店取药' : lacksUser ? '药房开始备货' : '药房正在备货'
  return lacksUser ? `请完善用药人信息，之后${then}` : then
}

/** While no shop has begun to hand the drugs over, another one may do it. */
export function changeShop(order: DrugAdviceOrder, shopId: string) {
  advisedDrugs.take('changeShop', order)
  if (order.deliveryType !== 'SELF_RAISE' || !isValid(pickupOf(order))) refuse('预约单已由门店处理，不能更换门店')
  order.wantShopBeanResp = shopWithDrugs(order, shopId)
  order.addressId = shopId
}

export type DrugUser = Pick<
  DrugAdviceOrder,
  'userName' | 'idCard' | 'contactPhone' | 'patientRelation' | 'tall' | 'weight' | 'patientAllergy' | 'medicalHistory' | 'medicalFamily' | 'liverFun' | 'kidneyFun' | 'attachId'
>

/** Tells who takes the drugs. The identity number knows the sex and the age, and what is told of their health counts everywhere. */
export function completeUser(order: DrugAdviceOrder, { idCard = '', ...user }: DrugUser, readVersion?: string) {
  const version = nextVersion(order, readVersion)
  const [buyer, about, human] = [personOf(order.buyerUserId)!, order.ihospUserPatientId, { ...user, idCard }]
  checkNumber(buyer, about, human)
  advisedDrugs.take('tellUser', order)
  learnNumber(buyer, about, human)
  tellHealth(buyer.id, human, personHealth.read(user), personHealth.read(order))
  const { sex, age } = $getIdCardInfo(idCard)
  Object.assign(order, human, version, { sex, age: String(age) }, personHealth.write(knownBy(buyer.id, human)))
}

/** Who takes the drugs of an order: the buyer may have named somebody else than the doctor had advised. */
const takerIn = ({ idCard, ihospUserPatientId: id }: DrugAdviceOrder) => (idCard ? { idCard } : { id })

/** What is known of the user's health by now stands in an order as long as a pharmacy may read it. */
followHealth(concerns => {
  for (const order of advisedDrugs.all) {
    const human = takerIn(order)
    if (!concerns(human) || !isOpen(order)) continue
    rewrite(order, personHealth.write(knownBy(order.buyerUserId, human)))
    show(order)
  }
})

export function receive(order: DrugAdviceOrder) {
  advisedDrugs.take('receive', order)
  for (const parcel of order.expressList!) parcel.orderStatus = '5'
  tell(order, 'FINISH', '订单已完成，祝您早日康复')
}

/** Unpaid orders are closed at once; for paid ones the platform decides about the money. */
export function cancelAdvice(caller: Person, order: DrugAdviceOrder, reason: Partial<Pick<DrugAdviceOrder, 'cancelReason' | 'cancelReasonRemark'>> = {}) {
  if (!isRefundable(order)) refuse('预约单状态已变更，请刷新后重试')
  if (!isUnbooked(order) && order.buyerUserId !== caller.id) refuse('患者已预约，不能取消')
  if (order.applyCanncelStatus === 'INIT') refuse('退款申请正在处理')
  if (order.buyerUserId === caller.id && !reason.cancelReason) refuse('请选择理由')
  const isPaid = order.payStatus === 'PAY_SUCCESS'
  if (isPaid) advisedDrugs.take('askMoneyBack', order)
  Object.assign(order, reason, { cancelUserId: caller.id })
  if (!isPaid) return close(order, order.buyerUserId === caller.id ? '预约单已取消' : '医生取消了用药建议')
  order.applyCanncelStatus = 'INIT'
}

function close(order: DrugAdviceOrder, why: string) {
  advisedDrugs.take('cancel', order)
  order.orderDrugFlag = '0'
  endPickup(order)
  endPayment(order.orderPayId)
  tell(order, 'CANCEL', why)
}

/** A buyer who leaves wants no drugs any more. What was paid goes back at once; what is on its way arrives. */
export function leaveAdvisedDrugs({ id }: Person) {
  for (const order of advisedDrugs.all.filter(order => order.buyerUserId === id && isRefundable(order))) {
    Object.assign(order, { cancelUserId: id, cancelReason: '患者已注销账号' })
    if (order.payStatus === 'PAY_SUCCESS') refund(order)
    else close(order, '患者已注销账号')
  }
}

// --- pharmacies and the platform --------------------------------------------------------------------

/** A parcel, for those whom its order concerns. It left so many days before its receipt is taken for granted. */
export function advisedParcelFor(caller: Person, mailNumber: string) {
  const order = advisedDrugs.of(caller).find(({ expressList }) => expressList?.some(({ expressNumber }) => expressNumber === mailNumber))
  return order && { left: addDays(toDate(order.autoReceiveDate!), -RECEIVED_AFTER_DAYS), receivePhone: order.receivePhone }
}

function dispatch(order: DrugAdviceOrder) {
  advisedDrugs.take('send', order)
  const { id, shopName, telephone } = shopSeenFrom(order.assignShopId || 's1')
  const parcels: ExpressParcel[] = [{ expressCompanyCode: 'SF', expressNumber: `SF${newId()}`, orderStatus: '3' }]
  if (soldOf(order).length > 1) parcels.push({ expressCompanyCode: 'SHOP_DELIVERY', expressNumber: `${id}-${newId()}`, orderStatus: '4', shopResp: { shopName, telephone } })
  soldOf(order).forEach((line, index) => (line.expressNumber = parcels[index % parcels.length].expressNumber))
  Object.assign(order, { expressList: parcels, autoReceiveDate: daysFromNow(RECEIVED_AFTER_DAYS) })
  tell(order, 'DELIVERY', '药品已出库，请留意收货')
}

function handOver(order: DrugAdviceOrder, pickup: PickupPresc) {
  if (isValid(pickup)) {
    Object.assign(pickup, { prescStatus: 'EXTRACT', extractTime: timeStamp() })
    return show(order)
  }
  pickup.prescStatus = 'SELLED'
  if (order.payStatus !== 'PAY_SUCCESS') markPaid(order, '门店支付')
  advisedDrugs.take('handOver', order)
  tell(order, 'FINISH', '已取药，祝您早日康复')
}

/** The platform lets the money go back; it arrives later. */
function grantRefund(order: DrugAdviceOrder) {
  Object.assign(order, { drawbackStatus: 'DRAWBACK_INIT', drawbackMoney: order.realPayMoney })
  endPickup(order)
  tell(order, 'CANCEL', '退款申请已通过，款项将原路退回')
}

function refuseRefund(order: DrugAdviceOrder) {
  order.applyCanncelStatus = 'FAIL'
  const isReady = waitsFor(order) === 'pharmacy'
  order.rejectReason = isReady ? '药品已配好，无法退款' : '该订单不符合退款条件'
  tell(order, 'CANCEL', `退款申请被驳回：${order.rejectReason}${isReady ? '' : `。${nextOf(order)}`}`)
}

function refund(order: DrugAdviceOrder) {
  Object.assign(order, { applyCanncelStatus: undefined, drawbackStatus: 'DRAWBACK_FINISH' })
  close(order, '退款成功，预约单已取消')
}

advisedDrugs.watch({
  // Whoever prepares the drugs, or hands them over, reads for whom they are.
  describe: order =>
    [
      personOf(order.buyerUserId)?.userName,
      order.diagnosisName,
      `${order.orderMoney}元`,
      order.id,
      ...(waitsFor(order) === 'pharmacy' ? [`用药人${order.userName}`, knownText(takerIn(order))] : []),
    ].join('　'),
  lacks: order => waitsFor(order) === 'user' && '待完善信息',
  moves(order): Moves {
    const { applyCanncelStatus, drawbackStatus, deliveryType } = order
    if (drawbackStatus === 'DRAWBACK_INIT') return { 退款到账: () => refund(order) }
    if (applyCanncelStatus === 'INIT') return { 同意退款: () => grantRefund(order), 拒绝退款: () => refuseRefund(order) }
    if (waitsFor(order) !== 'pharmacy') return {}
    if (deliveryType === 'DELIVERY_MAIL') return { 出库: () => dispatch(order) }
    const pickup = pickupOf(order)
    return { [isValid(pickup) ? '门店备货' : '售出']: () => handOver(order, pickup) }
  },
  deadlines: {
    DIAG_DRUG_ORDER_SUBMIT: { name: '预约超时', at: ({ orderPayExpTime }) => orderPayExpTime, then: order => close(order, '超时未预约，用药建议已失效') },
    DIAG_DRUG_ORDER_PAID: {
      name: '取药超时',
      at: ({ payStatus, orderPickExpTime }) => (payStatus === 'WAIT_PAY' ? orderPickExpTime : undefined),
      then: order => close(order, '超时未取药，预约单已取消'),
    },
    DIAG_DRUG_ORDER_PROCESSING: { name: '收货超时', at: ({ autoReceiveDate }) => autoReceiveDate, then: receive },
  },
})

const unbooked = () => advisedDrugs.all.filter(isUnbooked)

/** The chain stops selling a drug, or sells it again: whoever was advised it, and hasn't booked it yet, reads so and pays for what there is. */
export function sell(drug: ShelfDrug, isSold: boolean) {
  drug.missing = isSold ? undefined : 'OUT_OF_STOCK'
  for (const order of unbooked()) {
    const advised = order.dtList.filter(({ drugId }) => drugId === drug.id)
    if (!advised.length) continue
    for (const line of advised) line.status = statusOf(drug)
    order.orderDrugFlag = canBeHad(order)
    recount(order)
    tell(order, 'CREATE', `医生建议的${drug.drugName}${isSold ? '已恢复销售，可以预约' : '已停用，暂时不能预约'}`)
  }
}

devSection('医生建议的药品', () =>
  [...new Set(unbooked().flatMap(({ dtList }) => dtList.map(({ drugId }) => drugOf(drugId))))].map(drug => {
    const isSold = statusOf(drug) === '1'
    return { text: `${drug.drugName}　${drug.spec}　${isSold ? '在售' : '已停用'}`, moves: { [isSold ? '停售' : '恢复销售']: () => sell(drug, !isSold) } }
  }),
)
