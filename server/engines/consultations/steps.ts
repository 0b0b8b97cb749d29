import type { Buying } from '@/common/agreed'
import { addDays, timeStamp, toDate } from '@/common/dates'
import { personHealth, UNASKED } from '@/common/health'
import { talkOfOrder } from '@/common/talks'
import type { HealthRecordForm, PlacedOrder } from '@/features/consultations/api'
import {
  type CaseRecord,
  type HealthRecord,
  isBegun,
  isFinished,
  isOpen,
  isOver,
  isSold,
  isTreated,
  isUnpaid,
  isWaiting,
  patientOf,
  type SentReports,
  subjectOf,
} from '@/features/consultations/records'
import type { DoctorService } from '@/features/doctors/records'
import type { MessageBody } from '@/platform/chat/records'
import { newId } from '../../tables/ids'
import { everybody, type Person } from '../../tables/people'
import { doctorServices, drugServices, serviceTeams } from '../../tables/services'
import { refuse } from '../../wiring/answer'
import { answeredWhile } from '../../wiring/once'
import { rewrite } from '../../wiring/versions'
import { addMessage, chatOfOrder, endRequests, openGroup } from '../chats'
import { followHealth, knownBy, write } from '../health'
import { callToWork, notify, type News } from '../notify'
import { asRead, endPayment, openPayment } from '../payments'
import { ownPerson } from '../persons'
import { addHealthRecord, removeHealthRecord, saveHealthRecord } from './healthRecords'
import { addConsultOrder, bindToDoctors, consultations, priceFor, serviceOf, show, type StoredOrder, treats } from './orders'

// The way of a consultation: placed, paid, taken on by the doctor, over. Each step stands in the chat of both sides and in
// the patient's message centre.

const PAY_MINUTES = 30
const MINUTE = 60_000

/** Where those who treat the patient take the order on. */
export const pageForStaff = ({ id }: Pick<StoredOrder, 'id'>) => `/pages/doctorIM/main/detail?id=${id}`

/** A mother may consult for herself and for her son at the same time. */
const tellPatient = (order: StoredOrder, msgContent: string) =>
  notify(order.buyerUserId, { msgType: '1', msgTitle: subjectOf(order), msgContent, sceneId: 'IHOSP_ORDER_STATUS_CHANGE', dataId: order.id })

/** Tells both sides in their chat how the order stands, and the patient in the message centre. A team that was never paid has no chat. */
function tell(order: StoredOrder, txt: string, teller = order.orderSvcDetail.doctorId) {
  if (talkOfOrder(order)) addMessage(chatOfOrder(order), teller, { type: 'IHOSP_ORDER_STATUS_CHANGE', content: { txt } }, { orderId: order.id, isPast: () => isFinished(order) })
  tellPatient(order, txt)
}

/** Brings what one side hands the other into their chat as a card, and into the other side's message centre. */
export function handOver(order: StoredOrder, sender: Person, card: MessageBody, news: Omit<News, 'msgType'>) {
  const chat = chatOfOrder(order)
  const isPatient = sender.id === order.buyerUserId
  addMessage(chat, sender.id, card, { orderId: order.id })
  for (const userId of isPatient ? chat.members : [order.buyerUserId]) if (userId !== sender.id) notify(userId, { msgType: '1', ...news })
}

const endsAfter = (order: StoredOrder, minutes: number) => void (order.orderSvcExpTime = timeStamp(Date.now() + minutes * MINUTE))

// --- the patient ------------------------------------------------------------------------------------

interface Application extends Buying {
  doctorSrvId: string
  userPatientId: string
  patientSaid: string
  recordList: SentReports[]
}

export function placeOrder(caller: Person, { doctorSrvId, userPatientId, patientSaid, recordList, readBill }: Application): PlacedOrder {
  const service = serviceOf(doctorSrvId)
  const { id: patientId } = ownPerson(caller, userPatientId)
  if (service.doctorId === caller.id) refuse('不能购买自己的服务')
  if (service.showFlag !== '1') refuse('该服务已停用')
  if (service.sellOutFlag === '1') refuse('该服务已售罄')
  const own = consultations.of(caller, 'patient').filter(({ orderSvcDetail }) => orderSvcDetail.doctorSvcId === doctorSrvId)
  if (own.some(order => order.orderSvcDetail.ihospUserPatientId === patientId && !isOver(order))) refuse('您有未完成的同一服务订单，请勿重复提交')
  // Each takes a place that others could pay for.
  if (isLimited(service) && own.some(isUnpaid)) refuse('您有待支付的同一服务订单，请先支付或取消，请勿重复提交')

  const amount = asRead({ readBill }, [[doctorSrvId, 1]], priceFor(service, caller.id))
  const order = addConsultOrder({ buyerUserId: caller.id, serviceId: doctorSrvId, patientId, patientSaid, orderStatus: 'ORDER_SUBMIT' })
  const record = recordList.length ? addHealthRecord({ ihospUserPatientId: patientId, orderId: order.id, patientSaid, recordList }) : undefined
  order.patientHrRecord = record
  sell(order, 1)
  function makeRoom() {
    sell(order, -1)
    if (record) removeHealthRecord(record)
  }
  // What costs nothing reaches its doctor at once, and can't be corrected any more.
  answeredWhile(() => order.orderStatus, order.realPayMoney ? makeRoom : undefined)
  if (!order.realPayMoney) {
    begin(order)
    return { isPay: '0', orderId: order.id, groupId: order.orderSvcDetail.groupId }
  }
  endsAfter(order, PAY_MINUTES)
  order.orderPayId = openPayment({ payerId: caller.id, title: service.svcName, amount, until: Date.now() + PAY_MINUTES * MINUTE, paid: () => begin(order) })
  return { isPay: '1', orderId: order.id, payMstId: order.orderPayId }
}

const isLimited = ({ limitNum = -1 }: DoctorService) => limitNum >= 0

/** Counts a sold service, or gives its place back. */
function sell({ orderSvcDetail }: StoredOrder, number: 1 | -1) {
  const service = serviceOf(orderSvcDetail.doctorSvcId!)
  const { limitNum = -1, usedLimitNum = 0 } = service
  service.usedLimitNum = usedLimitNum + number
  if (isLimited(service)) service.sellOutFlag = service.usedLimitNum >= limitNum ? '1' : '0'
}

const picturesOf = ({ recordList = [] }: Partial<HealthRecord> = {}) => recordList.flatMap(({ fileList }) => fileList)

/** A patient waits for one of those who treat them. An assistant is in no chat before opening it, and hears of it here, as whoever is off work does. */
function callStaff(order: StoredOrder) {
  const { members } = chatOfOrder(order)
  const msgContent = `${order.userName}购买了${order.svcName}，请在24小时内接诊`
  const news = { msgUrl: pageForStaff(order), isPast: () => !isWaiting(order) }
  for (const person of everybody().filter(person => treats(person, order))) {
    if (members.includes(person.id)) callToWork(person, msgContent, news)
    else notify(person.id, { msgType: '1', msgTitle: '咨询订单', msgContent, ...news })
  }
}

/** The money is there, or none is asked for: the doctor hears of the patient. */
function begin(order: StoredOrder) {
  consultations.take('begin', order)
  const { orderSvcDetail, buyerUserId, svcName = '', realPayMoney = 0, userName = '', sex = '1', age = '' } = order
  Object.assign(order, { orderSvcExpTime: undefined, payDate: timeStamp() })
  bindToDoctors(order)
  if (orderSvcDetail.memberList) openGroup(order, `${userName}的${svcName}`)
  const bussContent = {
    svcName,
    orderMoney: realPayMoney,
    patientInfo: { patientName: userName, patientSex: sex, patientAge: age },
    patientSaid: orderSvcDetail.patientSaid ?? '',
    patientAllergy: orderSvcDetail.patientAllergy,
  }
  const imageList = picturesOf(order.patientHrRecord).map(({ thumbnailUrl, originFileUrl }) => ({ thumbnailUrl, orgUrl: originFileUrl }))
  addMessage(
    chatOfOrder(order),
    buyerUserId,
    { type: 'IHOSP_ORDER_SVC_DETAIL', content: { bussTitle: '您有一条新的服务申请', bussContent, dataId: order.id, imageList } },
    { orderId: order.id },
  )
  callStaff(order)
  tellPatient(order, '申请已提交，请等待医生接诊')
}

/** A health record. Those who share a running consultation get it at once, with the patient's words as they are now. */
export function handInRecord(caller: Person, form: Required<HealthRecordForm>) {
  const record = saveHealthRecord(caller, form)
  const order = consultations.all.find(({ id }) => id === record.orderId)
  if (!order) return record
  const { id: dataId, patientSaid } = record
  if (caller.id === order.buyerUserId) {
    order.orderSvcDetail.patientSaid = patientSaid
    order.orderSvcDiagnosisResp = { ...order.orderSvcDiagnosisResp, patientSaid }
  }
  // Whoever was asked for it is asked no more.
  show(order)
  if (!isOpen(order)) return record
  const { userName: patientName = '', sex: patientSex, age: patientAge, weight: patientWeight, tall: patientTall } = order.orderSvcDetail
  const imageList = picturesOf(record).map(({ id, originFileUrl }) => ({ id, url: originFileUrl }))
  const bussContent = { patientName, patientSex, patientAge, patientWeight, patientTall, patientSaid }
  handOver(
    order,
    caller,
    { type: 'IHOSP_HEALTH_RECORD_SEND', content: { dataId, orderId: order.id, bussContent, imageList } },
    {
      msgTitle: '就诊人病历',
      msgContent: `${caller.userName}上传了${patientName}的病历`,
      msgUrl: `/pages/patientIM/file/detail?id=${dataId}&orderId=${order.id}`,
    },
  )
  return record
}

// --- both sides -------------------------------------------------------------------------------------

interface CancelReason {
  /** A code of the dictionary, or words where none fits. */
  cancelReason: string
  cancelReasonRemark?: string
}

const refundOf = ({ realPayMoney }: StoredOrder) => (realPayMoney ? '，费用将原路退回' : '')

function close(order: StoredOrder, reason: CancelReason) {
  const wasPaid = isSold(order)
  consultations.take('cancel', order)
  Object.assign(order, reason, !wasPaid && { realPayMoney: 0 })
  sell(order, -1)
  endPayment(order.orderPayId)
  return wasPaid
}

/** Ends an order that hasn't begun. What was paid goes back. `why` is the reason as the other side reads it. */
export function cancelOrder(caller: Person, order: StoredOrder, { cancelReason, cancelReasonRemark }: CancelReason, why: string) {
  const byDoctor = treats(caller, order)
  if (!cancelReason && !byDoctor) refuse('请填写取消原因')
  const wasPaid = close(order, { cancelReason: cancelReason || '医生取消', cancelReasonRemark })
  if (byDoctor) tell(order, `医生取消了接诊${why && `：${why}`}${refundOf(order)}`)
  else if (wasPaid) tell(order, `患者取消了订单${refundOf(order)}`)
}

/** What a patient tells of their health counts in the orders that aren't over. While a consultation runs, its doctor hears of it in the chat. */
followHealth(concerns => {
  for (const order of consultations.all.filter(order => !isOver(order) && concerns(patientOf(order)))) {
    const former = personHealth.facts(order.orderSvcDetail)
    const now = personHealth.write(knownBy(order.buyerUserId, patientOf(order)))
    const news = Object.entries(personHealth.facts(now)).filter(([name, words]) => words !== former[name])
    Object.assign(order.orderSvcDetail, now)
    show(order)
    if (!news.length || !isOpen(order)) continue
    // That one answer is taken back doesn't say that nothing is known: others may have told more.
    const texts = news.map(([name, words]) => `${name} ${words === UNASKED ? `删去了“${former[name]}”` : words}`)
    const txt = `${order.userName}的健康信息已更新：${texts.join('，')}`
    addMessage(chatOfOrder(order), order.buyerUserId, { type: 'IHOSP_ORDER_STATUS_CHANGE', content: { txt } }, { orderId: order.id })
  }
})

/** Nothing is advised or decided in it any more. */
function end(order: StoredOrder) {
  consultations.take('finish', order)
  order.orderSvcDetail.endDiagnosisTime = timeStamp()
  endRequests(order)
}

/** A patient who leaves gives up what runs; what hasn't begun is paid back. The doctor hears of both. */
function leaveAsPatient(order: StoredOrder) {
  const why = '患者已注销账号'
  if (isTreated(order)) {
    end(order)
    tell(order, `${why}，问诊已结束`, order.buyerUserId)
  } else if (close(order, { cancelReason: why })) tell(order, `${why}，订单已取消${refundOf(order)}`, order.buyerUserId)
}

/** A doctor who leaves the app first ends what runs, for which patients have paid; those who still wait get their money back. */
export function leaveConsultations(person: Person) {
  const open = consultations.all.filter(order => !isOver(order))
  const own = open.filter(({ orderSvcDetail }) => orderSvcDetail.doctorId === person.id)
  if (own.some(isTreated)) refuse('您还有进行中的咨询，请先结束服务再注销账号')
  const why = '医生已停止服务'
  for (const order of own) cancelOrder(person, order, { cancelReason: why }, why)
  for (const order of open) if (order.buyerUserId === person.id) leaveAsPatient(order)
  const isColleague = ({ orderSvcDetail: { doctorId, memberList = [] } }: StoredOrder) =>
    doctorId !== person.id && memberList.some(({ doctorUserId }) => doctorUserId === person.id)
  for (const order of open.filter(isColleague)) if (isOpen(order)) tell(order, `${person.userName}医生已停止服务，团队的其他医生继续为您解答`)
}

/** Nobody buys from a doctor who has left, nor the service of a team that promises them. The team's own doctor may offer it again. */
export function leaveServices(doctor: Person) {
  for (const service of [...doctorServices, ...drugServices]) {
    const team = serviceTeams.get(service.id)
    const isOwn = service.doctorId === doctor.id
    if (!isOwn && !team?.includes(doctor.id)) continue
    service.showFlag = '0'
    if (isOwn || !team) continue
    serviceTeams.set(
      service.id,
      team.filter(id => id !== doctor.id),
    )
    const msgContent = `${doctor.userName}医生已停止服务，“${service.svcName}”不再出售。您可以在“我的服务”中重新启用`
    notify(service.doctorId, { msgType: '1', msgTitle: '我的服务', msgContent, msgUrl: '/pages/doctorIM/me/serviceType' })
  }
}

// --- the doctor -------------------------------------------------------------------------------------

export function acceptOrder(caller: Person, order: StoredOrder) {
  consultations.take('accept', order)
  order.orderSvcDiagnosisResp = { ...order.orderSvcDiagnosisResp, beginDiagnosisTime: timeStamp() }
  endsAfter(order, serviceOf(order.orderSvcDetail.doctorSvcId!).svcValidLengthMs ?? 1440)
  tell(order, `${caller.assistantOf ? `医生助理${caller.userName}` : '医生'}已接诊，可以开始沟通了`, caller.id)
}

export function finishOrder(order: StoredOrder) {
  end(order)
  tell(order, '问诊已结束')
}

export function writeCaseRecord(caller: Person, order: StoredOrder, words: Pick<CaseRecord, 'diagnosisName' | 'medicalHistory' | 'diagnosisDesc' | 'note'>, readVersion?: string) {
  if (!isBegun(order)) refuse('接诊后才能填写病历')
  const former = order.orderSvcDiagnosisResp
  const written = rewrite<CaseRecord>({ ...former, id: former?.id ?? `cr${newId()}` }, words, readVersion)
  // The same words once more, after a lost answer, are no news.
  if (former?.id && written.version === former.version) return
  order.orderSvcDiagnosisResp = written
  const { medicalHistory } = words
  write(written.id!, patientOf(order), personHealth.read({ medicalHistory }), { begun: personHealth.read(order.orderSvcDetail) })
  const txt = `医生${former?.id ? '更新' : '填写'}了${order.userName}的病历`
  handOver(
    order,
    caller,
    { type: 'IHOSP_ORDER_SVC_DIAGNOSIS', content: { txt, dataId: order.id } },
    { msgTitle: '病历', msgContent: txt, msgUrl: `/pages/doctorImPublic/jiezhen/writingRecords?orderId=${order.id}&canBack=true` },
  )
}

// --- time ---------------------------------------------------------------------------------------------

const ACCEPTED_WITHIN_DAYS = 1

/** No doctor has taken the patient on. The doctor hears of it in the chat, the patient in the message centre as well. */
function giveUp(order: StoredOrder) {
  const cancelReason = '超过24小时没有医生接诊'
  close(order, { cancelReason })
  tell(order, `${cancelReason}，订单已自动取消${refundOf(order)}`, order.buyerUserId)
}

/** No doctor has heard of it. */
function lapse(order: StoredOrder) {
  close(order, { cancelReason: '超时未支付' })
  tellPatient(order, '超时未支付，订单已自动取消')
}

const expires = ({ orderSvcExpTime }: StoredOrder) => orderSvcExpTime

consultations.watch({
  describe: order => `${order.userName}　${order.doctorName}　${order.svcName}　${order.id}`,
  deadlines: {
    ORDER_SUBMIT: { name: '时间到', at: expires, then: lapse },
    ORDER_PAID: { name: '时间到', at: ({ payDate }) => payDate && timeStamp(addDays(toDate(payDate), ACCEPTED_WITHIN_DAYS)), then: giveUp },
    ORDER_PROCESSING: { name: '时间到', at: expires, then: finishOrder },
  },
})
