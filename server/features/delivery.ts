/*
 * Answers the calls of the clerk who brings orders to patients: listing them, the steps from
 * setting out to signature or refusal, and passing an order to another clerk. Reading goes through
 * deliveryFor, while a step goes through take, which is given the step's name, the clerk and the
 * order's id and returns the order to work on. The handlers then change that shared order in
 * place, so later calls see the result. Lines of an order are replaced through setLines, and trace
 * codes are written with the version that the clerk had read.
 */
import { timeStamp } from '@/common/dates'
import { isIdCardForm } from '@/common/identity'
import { objectionTo, ranges } from '@/common/numbers'
import { flagOf } from '@/common/records'
import { finds } from '@/common/search'
import { getSenderOrderSumByUserId } from '@/features/account/api'
import * as api from '@/features/delivery/api'
import { isOpen } from '@/features/delivery/records'
import { codesNeeded, NO_CODE } from '@/features/delivery/traceCodes'
import { answerExchange, clerksOf, deliveries, deliveryFor, exchangeRow, exchangesOf, handOver, isUsed, lineOf, setLines, stepsOf, take } from '../engines/delivery'
import { prescribingHospitals } from '../tables/delivery'
import { shops } from '../tables/shops'
import { answer, pageOf, refuse } from '../wiring/answer'
import { amount, filled, flag, idNumber, listOf, oneOf, optional, paging, suited, text } from '../wiring/fields'
import { filePath } from '../wiring/files'
import { rewrite } from '../wiring/versions'

answer(api.queryDrugOrderListBySender, { hisFlag: text, state: text, keyword: text, ...paging }, ({ hisFlag, state, keyword, ...query }, clerk) => {
  // Empty filters let everything pass. With hisFlag '0' only open orders are left, with any other
  // value only those that are no longer open.
  const found = deliveries
    .of(clerk, 'sender')
    .filter(order => (!state || order.state === state) && (!hisFlag || isOpen(order) === (hisFlag === '0')) && finds(keyword, order.id, order.patientName, order.telephone))
  return pageOf(found, query)
})
answer(getSenderOrderSumByUserId, (_, clerk) => ({ senderOrderSum: deliveries.of(clerk, 'sender').length }))
answer(api.getOrderDrugInfoForSender, { id: text }, ({ id }, clerk) => {
  const order = deliveryFor(clerk, id)
  // Orders are compared as objects, not by id. This works only as long as both lookups hand out
  // the very same order; with a copy the flag would stay off.
  return { ...order, askedFlag: flagOf(exchangesOf(clerk, 'EXCHANGE_IN').some(exchange => exchange.order === order)) }
})

// --- a clerk's steps --------------------------------------------------------------------------------

answer(api.startSend, { id: text }, ({ id }, clerk) => void take('start', clerk, id))

const line = { orderDTLId: text, orderMSTId: text }
answer(
  api.editDltTraceCode,
  {
    ...line,
    readVersion: text,
    traceCodeList: listOf(
      suited(text, code => code.length === NO_CODE.length, '追溯码长度不对，请输入正确的追溯码'),
      1000,
    ),
  },
  (asked, clerk) => {
    const codes = asked.traceCodeList
    // NO_CODE stands for a pack without a code and may be repeated, so it is left out of the tests
    // for duplicates and used codes. It still counts towards the number of codes.
    const real = codes.filter(code => code !== NO_CODE)
    // A set drops repeats: two equal codes leave a set of one, and 1 < 2 is refused. One real code
    // beside two NO_CODE passes.
    if (new Set(real).size < real.length) refuse('追溯码不能重复')
    const found = lineOf(take('trace', clerk, asked.orderMSTId), asked.orderDTLId)
    if (codes.length !== codesNeeded(found)) refuse('输入追溯码数量和药品数量不一致')
    if (real.some(code => isUsed(code, found))) refuse('追溯码已存在，请勿使用重复的追溯码')
    // Reached only when each check has passed, so a refused list leaves the line's former codes as
    // they were.
    rewrite(found, { drugTracCodeList: codes }, asked.readVersion)
  },
)
answer(api.updateDLT, { ...line, cnt: amount }, ({ orderMSTId, orderDTLId, cnt }, clerk) => {
  const order = take('change', clerk, orderMSTId)
  const changed = lineOf(order, orderDTLId)
  if (cnt < 1) refuse('数量不能小于1')
  // The number can only go down, and the limit is the present one, not the one first ordered: once
  // 10 has become 6, 7 is refused.
  if (cnt > changed.drugCnt) refuse(`数量不能大于${changed.drugCnt}`)
  setLines(
    order,
    order.orderInfoDtlList!.map(line => (line === changed ? { ...line, drugCnt: cnt } : line)),
  )
})
answer(api.deleteDTL, line, ({ orderMSTId, orderDTLId }, clerk) => {
  const order = take('change', clerk, orderMSTId)
  const deleted = lineOf(order, orderDTLId)
  // An order keeps at least one line. Whoever takes nothing at all has to go through the refusal
  // below, which also records the reason and the time.
  if (order.orderInfoDtlList!.length === 1) refuse('至少保留一种药品，全部不收请选择拒收')
  setLines(
    order,
    order.orderInfoDtlList!.filter(line => line !== deleted),
  )
})
/**
 * Empty is tested first because the temperature is optional and Number('') is 0, which would be
 * judged as a real reading.
 */
const temperature = suited(text, written => !written || !objectionTo(Number(written), ranges.temperature), '请填写正确的温度')
answer(api.refusedOrderBySender, { orderId: text, refusedRemarks: filled, refusedTime: filled, temperature }, ({ orderId, ...words }, clerk) => {
  const order = take('refuse', clerk, orderId)
  // An empty temperature makes the last part an empty string, so the note has two lines without it
  // and three with it.
  order.dealInfo = `拒收原因：${words.refusedRemarks}\n拒收时间：${words.refusedTime}${words.temperature && `\n当时温度：${words.temperature}°C`}`
})
/** The order's number was written elsewhere, and whoever hands the drugs over can't mend it. */
const writtenCard = suited(idNumber, isIdCardForm, '请输入正确的身份证号')
answer(
  api.confirmOrderBySender,
  { id: text, idCard: optional(writtenCard), hospitalId: text, deptId: text, clVerifyImage: optional(filePath) },
  ({ id, idCard, hospitalId, deptId, clVerifyImage }, clerk) => {
    const order = take('sign', clerk, id)
    // Names come from the table, never from the client. The department is looked up within its
    // hospital, so one that belongs to another isn't found. Whatever isn't found is written as
    // undefined and replaces an earlier value.
    const hospital = prescribingHospitals.find(hospital => hospital.id === hospitalId)
    const department = hospital?.departments.find(({ id }) => id === deptId)
    Object.assign(order, {
      idCard,
      clVerifyImage,
      hospitalId: hospital?.id,
      hospitalName: hospital?.name,
      deptId: department?.id,
      deptName: department?.name,
      stateTime: timeStamp(),
    })
  },
)

answer(api.queryHospitalList, { name: text, ...paging }, ({ name, ...query }) =>
  pageOf(
    prescribingHospitals.filter(hospital => finds(name, hospital.name)),
    query,
    ({ id, name }) => ({ id, name }),
  ),
)
answer(api.queryDeptByHospitalId, { id: text }, ({ id }) => prescribingHospitals.find(hospital => hospital.id === id)?.departments ?? [])

// --- from clerk to clerk ----------------------------------------------------------------------------

answer(api.querySenderList, (_, clerk) => clerksOf(clerk.shopId).flatMap(({ id, userName }) => (id === clerk.id ? [] : [{ id, userName }])))
answer(api.queryShopList, (_, clerk) => shops.flatMap(({ id, shopName }) => (id === clerk.shopId ? [] : [{ id, shopName }])))
// Passing an order on takes two calls: this one offers it to a clerk of a shop, and
// ExchangeCallBack settles the offer, where '1' accepts.
answer(api.submitExchangeOrder, { orderId: text, shopId: text, toUserId: text }, ({ orderId, ...to }, clerk) => handOver(clerk, orderId, to))
answer(api.ExchangeCallBack, { orderId: text, result: flag }, ({ orderId, result }, clerk) => answerExchange(clerk, orderId, result === '1'))
answer(api.queryListByType, { type: oneOf('EXCHANGE_IN', 'EXCHANGE_OUT', 'HOSTORY'), keyword: text, ...paging }, ({ type, keyword, ...query }, clerk) =>
  pageOf(
    exchangesOf(clerk, type).filter(({ order }) => finds(keyword, order.id, order.patientName, order.telephone)),
    query,
    exchangeRow,
  ),
)
answer(api.getprocessByOrderId, { id: text }, ({ id }, clerk) => stepsOf(deliveryFor(clerk, id)))
