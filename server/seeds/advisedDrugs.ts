/*
 * Makes orders of advised drugs for buyer 1001 by taking them through the engine's own steps.
 * advised issues an order, booked also books and pays it, and a few are then moved on by hand.
 * Their dates are written over afterwards, so that each looks as old as its hoursAgo. The notices
 * that arise on the way are removed at the end.
 */
import { addDays, timeStamp } from '@/common/dates'
import type { DrugAdviceOrder } from '@/features/advisedDrugs/records'
import { addressesOf } from '../engines/addresses'
import { advisedDrugs, bookAdvice, cancelAdvice, issueAdvice, type AdvisedDrug, type Booking } from '../engines/advisedDrugs'
import { takerOutside } from '../engines/health'
import { userMessages } from '../engines/notify'
import { settlePayment } from '../engines/payments'
import { personOf } from '../tables/people'
import './addresses'
import './doctors'
import './persons'

// The drugs that doctors advised to the first visitor, in every state of an order.

const buyer = personOf('1001')!
/**
 * Needs the addresses' seed to have run, which its import above ensures.
 */
const [home] = addressesOf(buyer)
/**
 * Taken before the first order. The last statement removes the surplus from the front of the list:
 * with 3 messages now and 10 then, the first 7 go.
 */
const known = userMessages.length

const usage = { drugMethod: '口服', dosage: 1, dosageUnit: '片', frequency: '每日一次' }
/**
 * more is spread last, so it overrides the usual way of taking a drug.
 */
const line = (drugId: string, drugNum: number, more: Partial<AdvisedDrug> = {}): AdvisedDrug => ({ drugId, drugNum, ...usage, ...more })

/**
 * Without a personId the drugs are for up1, and without a svcFee the fee is 0. hoursAgo may be a
 * fraction.
 */
interface Advice extends Partial<Pick<DrugAdviceOrder, 'svcFee' | 'ihospOrderSvcDiagDrugId'>> {
  hoursAgo: number
  doctorId: string
  personId?: string
  diagnosisName: string
  lines: AdvisedDrug[]
}

function advised({ hoursAgo, personId = 'up1', svcFee = 0, ...advice }: Advice) {
  const order = issueAdvice(takerOutside({ id: personId }), { ...advice, svcFee, buyerUserId: buyer.id })
  const created = Date.now() - hoursAgo * 3_600_000
  // Payment is due one day after creation, so an order 200 hours old ran out 176 hours ago.
  return Object.assign(order, { createDate: timeStamp(created), orderPayExpTime: timeStamp(addDays(new Date(created), 1)) })
}

function booked(advice: Advice, choice: Partial<Booking> = {}) {
  // Issued as if just now, so that its time for payment is still running when it is booked; the
  // real age is put in below.
  const order = advised({ ...advice, hoursAgo: 0 })
  // choice comes last, so an order can replace the usual delivery, payment, address or shop.
  const { payMstId } = bookAdvice(buyer, order, { deliveryType: 'DELIVERY_MAIL', payMethod: 2, addressId: home.id, assignShopId: 's1', ...choice })
  settlePayment(payMstId)
  const bookedAt = timeStamp(Date.now() - advice.hoursAgo * 3_600_000)
  // orderPayExpTime keeps its value from the issue. payDate is set only if the booking gave a
  // payMstId.
  return Object.assign(order, { createDate: bookedAt, ...(payMstId && { payDate: bookedAt }) })
}

const cold = advised({ hoursAgo: 200, doctorId: '2007', diagnosisName: '急性上呼吸道感染', lines: [line('g16', 1, { dosageUnit: '粒', frequency: '每日两次' })] })
// Puts the end of payment back into the future before the order is cancelled; at 200 hours it
// would long have passed.
Object.assign(cold, { orderPayExpTime: timeStamp(addDays(new Date(), 1)) })
cancelAdvice(buyer, cold, { cancelReason: 'DIAG_DRUG_BUYER_CANCEL_REASON_03' })

const received = booked({
  hoursAgo: 300,
  doctorId: '2001',
  diagnosisName: '2型糖尿病',
  lines: [line('g01', 2, { drugMethod: '饭后口服', frequency: '每日两次' }), line('g02', 1, { drugMethod: '嚼服', frequency: '每日三次' })],
})
// The order counts: the second move starts from the state that the first one leaves.
for (const step of ['出库', '收货超时']) advisedDrugs.movesOf(received)[step]()

const sent = booked({
  hoursAgo: 26,
  doctorId: '2002',
  diagnosisName: '原发性高血压',
  svcFee: 5,
  lines: [line('g07', 2), line('g10', 1, { frequency: '每晚一次', freqDetail: '睡前服用' })],
})
advisedDrugs.movesOf(sent).出库()
// Set after the move, so that nothing done in the move can replace it.
sent.autoReceiveDate = timeStamp(addDays(new Date(), 6))

// For an order picked up in person, addressId carries the shop's id s1 instead of an address.
booked(
  { hoursAgo: 20, doctorId: '2001', diagnosisName: '甲状腺功能减退症', lines: [line('g06', 1, { drugMethod: '空腹口服' })] },
  { deliveryType: 'SELF_RAISE', payMethod: 3, addressId: 's1', assignShopId: '' },
)
booked({ hoursAgo: 5, doctorId: '2008', personId: 'up2', diagnosisName: '过敏性鼻炎', lines: [line('g22', 1, { drugMethod: '喷鼻', dosageUnit: '喷' }), line('g24', 1)] })

// The card in the chat of the running consultation leads here.
advised({ hoursAgo: 4.6, doctorId: '2001', diagnosisName: '2型糖尿病', ihospOrderSvcDiagDrugId: 'dd1', lines: [line('g01', 2, { drugMethod: '饭后口服', frequency: '每日两次' })] })
// Issued but not booked, with 23 hours left to pay.
advised({ hoursAgo: 1, doctorId: '2002', diagnosisName: '高脂血症', svcFee: 10, lines: [line('g11', 1, { frequency: '每晚一次' }), line('g12', 2)] })

// What was told about all this has been read long ago.
userMessages.splice(0, userMessages.length - known)
