/*
 * Sets up what users find at the start: a running, a finished and a waiting consultation, and the
 * notes between customer 1001 and a pharmacist and a doctor. Each consultation order is made
 * first, because its messages, sheets and advice carry its id. talk then writes the chat and sets
 * how far each side has read, and addNotes does the same for the board by replaying the notes in
 * order. Times are given in hours before loading.
 */
import { timeStamp } from '@/common/dates'
import { isFinished } from '@/features/consultations/records'
import type { MessageBody } from '@/platform/chat/records'
import type { LeaveMsgType } from '@/store/boardApi'
import { drugAdvice } from '../engines/advice/sheets'
import { addNote, notesOf } from '../engines/boards'
import { addMessage, chatOf } from '../engines/chats'
import { addSheet } from '../engines/consultations/checks'
import { healthRecords } from '../engines/consultations/healthRecords'
import { addConsultOrder, consultations } from '../engines/consultations/orders'
import { personOf } from '../tables/people'
import { shops } from '../tables/shops'
import './consultations'
import './persons'

// What the first visitors find: consultations in several states, and the board of a customer's pharmacist.

const HOUR = 3_600_000
const ago = (hours: number) => Date.now() - hours * HOUR

const PATIENT = '1001'
const text = (content: string): MessageBody => ({ type: 'TEXT', content })
/**
 * Messages of this type are the ones for which talk passes an isPast.
 */
const notice = (txt: string): MessageBody => ({ type: 'IHOSP_ORDER_STATUS_CHANGE', content: { txt } })

/**
 * Lines have to stand oldest first, since talk takes the last one for the newest.
 */
type Line = [hoursAgo: number, from: string, body: MessageBody]

function talk(doctorId: string, orderId: string, lines: Line[], patientId = PATIENT) {
  const chat = chatOf(patientId, doctorId)
  // A function and not a value, so it tells the order's state at the time it is called: a notice
  // in a running consultation becomes past once that is finished.
  const isPast = () => consultations.all.some(order => order.id === orderId && isFinished(order))
  for (const [hours, from, body] of lines) addMessage(chat, from, body, { orderId, time: ago(hours), isPast: body.type === 'IHOSP_ORDER_STATUS_CHANGE' ? isPast : undefined })
  // The patient has seen everything. There must be at least one message in the chat by now, or
  // at(-1) has no id to give.
  chat.seen[patientId] = chat.messages.at(-1)!.id
  // The doctor has seen up to their own last message, or nothing if they never wrote. In the
  // running chat that is the advice of 4.6 hours ago, which leaves the patient's four later lines
  // unseen.
  chat.seen[doctorId] = chat.messages.findLast(({ fromUserId }) => fromUserId === doctorId)?.id ?? 0
}

/**
 * The card that opens a consultation. The patient's details default to those of 1001's patient, so
 * a consultation for someone else must pass its own.
 */
const application = (orderId: string, svcName: string, orderMoney: number, patientSaid: string, patientName = '王秀兰', patientSex = '2', patientAge = '58'): MessageBody => ({
  type: 'IHOSP_ORDER_SVC_DETAIL',
  content: { bussTitle: '您有一条新的服务申请', bussContent: { svcName, orderMoney, patientInfo: { patientName, patientSex, patientAge }, patientSaid }, dataId: orderId },
})

/**
 * Two boxes at 32.80 make the 65.60 that the chat cards and the advice below state as their sum.
 * Whoever changes price or number here must change those as well.
 */
const metformin = { drugName: '二甲双胍片', spec: '0.5g*48片', drugPrice: '32.80', drugNum: 2, packageUnits: '盒' }

/**
 * Created 6 hours ago, the same as the first line of its chat.
 */
const running = addConsultOrder({
  buyerUserId: PATIENT,
  serviceId: 'svc-2001-1',
  patientId: 'up1',
  patientSaid: '2型糖尿病5年，空腹血糖偏高一周',
  orderStatus: 'ORDER_PROCESSING',
  created: new Date(ago(6)),
})
// The cards lead to records by id, so these must agree with what is added further down: hr1 is the
// health record, dd1 the drug advice, and the two sheets are found by the order's id.
talk('2001', running.id, [
  [6, PATIENT, application(running.id, '图文咨询（48小时）', 39, '最近一周空腹血糖偏高，早晨测量在8.5左右，想请医生看看是否需要调整用药。')],
  [5.9, '2001', notice('医生已接诊，可以开始沟通了')],
  [5.8, '2001', text('您好，我是陈志远医生。最近饮食和运动有变化吗？')],
  [5.7, PATIENT, text('陈医生好，最近聚餐比较多，晚饭后散步也少了。')],
  [5.6, '2001', { type: 'IHOSP_UPLOAD_HEALTH_RECORD', content: { dataId: running.id } }],
  [
    5.2,
    PATIENT,
    {
      type: 'IHOSP_HEALTH_RECORD_SEND',
      content: {
        dataId: 'hr1',
        orderId: running.id,
        bussContent: { patientName: '王秀兰', patientSex: '2', patientAge: '58', patientWeight: 58, patientTall: 160, patientSaid: '2型糖尿病5年，空腹血糖偏高一周' },
      },
    },
  ],
  [4.9, '2001', text('看到了。我给您开一个糖化血红蛋白检验，再把用药调整一下。')],
  [4.8, '2001', { type: 'IHOSP_ORDER_SVC_DIAG_EXAM', content: { txt: '医生为您开具了检验单：糖化血红蛋白', dataId: running.id } }],
  [4.7, '2001', { type: 'IHOSP_ORDER_SVC_DIAG_CHECK', content: { txt: '医生为您开具了检查单：眼底照相（眼部，常规），备注：请提前散瞳，当天不要开车', dataId: running.id } }],
  [4.6, '2001', { type: 'IHOSP_ORDER_SVC_DIAG_DRUG', content: { bussTitle: '2型糖尿病', bussContent: { dtList: [metformin], amountSum: '65.60' }, dataId: 'dd1' } }],
  [1.3, PATIENT, text('家里只剩最后一盒了。')],
  [1.3, PATIENT, { type: 'IMAGE', content: { url: '/static/seed/drug-01.png', width: 400, height: 400 } }],
  [1.2, PATIENT, { type: 'IHOSP_ORDER_SVC_BUY_DRUG', content: { bussTitle: '患者申请续方，请确认', bussContent: { dtList: [metformin], amountSum: '65.60' }, dataId: 'dd1' } }],
  [1, PATIENT, text('陈医生，这个药饭前吃还是饭后吃？')],
])

// The chat's cards and the matching order among the advised drugs both refer to dd1. createDate is
// that of the card, 4.6 hours ago. The sum is a number here but text in the cards.
drugAdvice.push({
  id: 'dd1',
  orderId: running.id,
  createDate: timeStamp(ago(4.6)),
  diagnosisName: '2型糖尿病',
  doctorId: '2001',
  doctorName: '陈志远',
  buyerUserId: PATIENT,
  ihospUserPatientId: 'up1',
  patientName: '王秀兰',
  sex: '2',
  age: '58',
  amountSum: 65.6,
  sellFlag: '0',
  dtlList: [{ ...metformin, drugId: 'g01', price: metformin.drugPrice, factoryName: '恒安制药', drugMethod: '饭后口服', dosage: 1, dosageUnit: '片', frequency: '每日两次' }],
})

const finished = addConsultOrder({
  buyerUserId: PATIENT,
  serviceId: 'svc-2002-1',
  patientId: 'up1',
  patientSaid: '体检发现血压偏高，最高148/92。',
  orderStatus: 'ORDER_FINISH',
  created: new Date(ago(240)),
})
// The doctor has the last word, so both sides have seen the whole chat.
talk('2002', finished.id, [
  [240, PATIENT, application(finished.id, '图文咨询（48小时）', 39, '体检发现血压偏高，最高148/92。')],
  [239, '2002', text('建议先连续测量一周血压，早晚各一次，并减少盐的摄入。')],
  [200, PATIENT, text('好的，谢谢林医生。')],
  [199, '2002', notice('问诊已结束')],
])

running.patientHrRecord = {
  id: 'hr1',
  ihospUserPatientId: 'up1',
  orderId: running.id,
  createDate: timeStamp(ago(5.2)),
  patientSaid: '2型糖尿病5年，空腹血糖偏高一周',
  recordList: [{ recordType: 'EXAM', fileList: [{ id: 'sample-1', originFileUrl: '/static/imgs/file/sample-1.png' }] }],
}
// The list and the order hold the same object, so a change through one shows in the other.
healthRecords.unshift(running.patientHrRecord)
// The times and names of both sheets repeat those in the messages of 4.8 and 4.7 hours ago; keep
// them in step.
addSheet(running.id, 'test', [{ checkItemName: '糖化血红蛋白' }], timeStamp(ago(4.8)))
addSheet(running.id, 'check', [{ checkItemName: '眼底照相', subCheckItemName: '眼部', checkMethodName: '常规', remarks: '请提前散瞳，当天不要开车' }], timeStamp(ago(4.7)))

/**
 * Paid but not yet taken on. No patientId is given, so the patient's details stand only in the
 * card below.
 */
const waiting = addConsultOrder({
  buyerUserId: '1002',
  serviceId: 'svc-2001-1',
  patientSaid: '父亲有糖尿病史，想咨询如何预防。',
  orderStatus: 'ORDER_PAID',
  created: new Date(ago(0.5)),
})
// The last argument puts this into the chat of 1002 with the doctor instead of 1001's. As the
// doctor has written nothing there, their seen mark stays at 0 and the application is new to them.
talk('2001', waiting.id, [[0.5, '1002', application(waiting.id, '图文咨询（48小时）', 39, '父亲有糖尿病史，想咨询如何预防。', '李建国', '1', '41')]], '1002')

const PHARMACIST = '2101'
/**
 * The first shop's data goes into the RECOMMEND_SHOP note below; id is the shop's.
 */
const { id, shopName, address, workTime, telephone } = shops[0]

/**
 * A string is stored as it stands, an object as its JSON text.
 */
type Note = [hoursAgo: number, from: string, msgType: LeaveMsgType, content: string | object]

function addNotes(doctorId: string, notes: Note[]) {
  for (const [hours, fromUserId, msgType, content] of notes) {
    // One side is always PATIENT, so the receiver follows from the sender. doctorId stays the same
    // whichever way a note goes.
    const toUserId = fromUserId === PATIENT ? doctorId : PATIENT
    const msgJson = typeof content === 'string' ? content : JSON.stringify(content)
    const writer = personOf(fromUserId)!
    // Who answered had read what came before.
    notesOf(writer, fromUserId, toUserId)
    // Comes after the reading above, so a new note is not counted among those its writer had read.
    addNote(writer, { fromUserId, toUserId, doctorId, msgType, msgJson }, ago(hours))
  }
}

// Oldest first, because each note marks the earlier ones as read by its writer. The customer last
// wrote 20 hours ago, so the pharmacist's two notes after that are left unread. w1 ties the
// request for test strips to its reply.
addNotes(PHARMACIST, [
  [51, PHARMACIST, 'LEAVE_MSG_TYPE_IMGTXT', { url: '/static/seed/doctor-05.png', text: '欢迎关注药师赵明华，用药前后有疑问都可以问我。' }],
  [50, PHARMACIST, 'LEAVE_MSG_TYPE_TXT', '王阿姨您好，我是您的专属药师赵明华，用药问题随时给我留言。'],
  [49.5, PHARMACIST, 'LEAVE_MSG_TYPE_URL', { title: '我不在时，随访药师也能在线解答', url: '', resourceAccessType: 'IMYunSuiFang' }],
  [49, PATIENT, 'LEAVE_MSG_TYPE_TXT', '赵药师，家里的二甲双胍快吃完了，店里有货吗？'],
  [
    48,
    PHARMACIST,
    'ONLINE_MEDICINE_DRAGINFO',
    {
      templateType: 'ONLINE_MEDICINE_DRAGINFO',
      id: 'g01',
      otcType: 'Rx',
      drugName: metformin.drugName,
      price: metformin.drugPrice,
      spec: metformin.spec,
      packageUnit: '盒',
      factoryName: '恒安制药',
      productImgUrl: '/static/seed/drug-01.png',
    },
  ],
  [47.9, PHARMACIST, 'RECOMMEND_SHOP', { templateType: 'RECOMMEND_SHOP', id, shopName, address, workTime, telephone }],
  [20, PATIENT, 'DRUG_SEARCH_ONLINE_REQUEST', { drug: {}, imgs: [], spec: '想找一款进口的血糖试纸，50片装', type: 'order', dataId: 'w1' }],
  [4, PHARMACIST, 'DRUG_SEARCH_ONLINE_RESERVE', { drugName: '血糖试纸 50片装', requireId: 'w1' }],
  [3, PHARMACIST, 'LEAVE_MSG_TYPE_TXT', '试纸明天到货，到店后我通知您。'],
])

const DOCTOR = '2002'

// The customer's reply of 31 hours ago leaves one unread note here, the doctor's of 30 hours ago.
addNotes(DOCTOR, [
  [32, DOCTOR, 'LEAVE_MSG_TYPE_URL', { title: '在家量血压，这五步别做错', url: '/pages/doctorIM/message/articleDetail?id=da2' }],
  [31, PATIENT, 'LEAVE_MSG_TYPE_TXT', '谢谢林医生，我照着量一周。'],
  [30, DOCTOR, 'LEAVE_MSG_TYPE_TXT', '王女士，最近血压控制得怎么样？有问题可以随时给我留言。'],
])
