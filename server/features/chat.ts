import * as chat from '@/features/chat/api'
import { storedRow } from '@/features/chat/records'
import * as session from '@/features/chat/sessionApi'
import * as orders from '@/features/consultations/api'
import * as doctors from '@/features/doctors/api'
import type { AssistantInfo, TeamDoctor } from '@/features/doctors/records'
import type { ChatInfo, MessageBody } from '@/platform/chat/records'
import * as user from '@/store/api'
import * as board from '@/store/boardApi'
import { renewAdvice } from '../engines/advice/sheets'
import { boardsOf, boardsOfAssistant, leaveNote, notesOf } from '../engines/boards'
import { addGroup, addMessage, chatOf, chatOfOrder, conversationsOf, deleteConversation, describeChat, messagesOf, messagesOfOrder, openOrdersIn, readBy } from '../engines/chats'
import { actsFor, consultations, openOrders, runningOrderOf } from '../engines/consultations/orders'
import { acceptOrder, finishOrder } from '../engines/consultations/steps'
import { noteFields, readNote } from '../engines/notes'
import { notify } from '../engines/notify'
import * as sessions from '../engines/tempSessions'
import { colleaguesOf, consultDoctorOf } from '../tables/doctors'
import { everybody, personOf, publicRecord, type Person } from '../tables/people'
import { doctorServices } from '../tables/services'
import { answer, pageOf, refuse } from '../wiring/answer'
import { amount, count, filled, flag, keyOf, listOf, oneOf, optional, paging, record, text } from '../wiring/fields'
import { filePath } from '../wiring/files'
import { answerChat } from '../wiring/push'

// --- signing in -------------------------------------------------------------------------------------

answer(user.getTencentImSig, (_, { id }) => ({ sdkappid: 1, userId: id, sig: `sig-${id}` }))
/** What a pharmacist's card tells to customers. */
function pharmacistCard(id: string): doctors.DoctorInfo {
  const pharmacist = personOf(id)
  if (pharmacist?.doctorServiceType !== 'PHARMACIST') return refuse('没有找到该药师')
  const { userName, headImgUrl } = pharmacist
  return { id, userName, doctorName: userName, headImgUrl, mobilePhone: '', weChat: `chenghe_${id}`, weChatQrcodeUrl: '/static/imgs/online-medicine/tengxunQRCode.png' }
}
answer(doctors.getDoctorInfo, { id: text }, ({ id }, caller) => (id && id !== caller.id ? pharmacistCard(id) : publicRecord(caller)))
answer(user.getDoctorAssistantByUserId, (_, { assistantOf }) => ({ assistantRoleFlag: assistantOf ? '1' : '0' }))

const assistantRecord = ({ id, userName, headImgUrl, mobilePhone, hospitalName, hospitalDeptName }: Person): AssistantInfo => ({
  id: `a${id}`, userId: id, doctorId: id, doctorName: userName, headImgUrl, mobilePhone, hospitalName, hospitalDeptName,
})
answer(user.getIhospAssistantByUserId, (_, caller) => assistantRecord(caller))

// --- chats ------------------------------------------------------------------------------------------

/** The doctor whom a patient consults in a chat. Alone with the patient, an assistant speaks for the doctor of their session. */
function doctorOf(caller: Person, chatId: string, { members }: ChatInfo) {
  const doctor = members.find(({ role }) => role === 'DOCTOR')
  const assistant = members.find(({ role }) => role === 'ASSISTANT')
  if (doctor || !assistant || members.every(({ role }) => role !== 'PATIENT')) return doctor?.userId
  return sessions.latestIn(chatOf(caller.id, chatId))?.doctorUserId ?? personOf(assistant.userId)?.assistantOf?.[0]
}

/**
 * The order to which a message belongs: the one that its writer names, else the only one that runs. A patient and a doctor may
 * write while an order or a temporary session runs; colleagues always may.
 */
function orderOfMessage(caller: Person, chatId: string, orderId = '') {
  const chat = chatOf(caller.id, chatId)
  const running = openOrdersIn(chat)
  if (!running.length && !sessions.isSessionOpen(chat) && describeChat(caller.id, chatId).members.some(({ role }) => role === 'PATIENT')) refuse('会话已结束，请重新发起')
  const named = orderId ? consultations.find(caller, orderId) : running.length === 1 ? running[0] : undefined
  return !named || chatOfOrder(named) === chat ? named?.id : refuse('该订单不属于此会话')
}

const size = optional(amount)
/** Texts and pictures are all that a phone may send by itself. */
const bodies = {
  TEXT: record({ type: oneOf('TEXT'), content: filled }),
  IMAGE: record({ type: oneOf('IMAGE'), content: record({ url: filePath, original: optional(filePath), width: size, height: size }) }),
}
const messageBody = (value: unknown): MessageBody => bodies[record({ type: keyOf(bodies) })(value).type](value)

const pageOfMessages = record({ chatId: text, before: optional(count), after: optional(count) })
const newMessage = record({ chatId: text, key: text, orderId: optional(text), body: messageBody })
const newGroup = record({ name: text, members: listOf(text) })

answerChat({
  conversations: ({ id }) => conversationsOf(id),
  deleteConversation: ({ id }, conversationID) => deleteConversation(id, text(conversationID)),
  describe(person, chatId) {
    const info = describeChat(person.id, text(chatId))
    return { ...info, doctorId: doctorOf(person, text(chatId), info) }
  },
  messages: ({ id }, query) => messagesOf(id, pageOfMessages(query)),
  send(caller, message) {
    const { chatId, key, orderId, body } = newMessage(message)
    return addMessage(chatOf(caller.id, chatId), caller.id, body, { key, orderId: orderOfMessage(caller, chatId, orderId) })
  },
  createGroup(caller, group) {
    const { name, members } = newGroup(group)
    if (!caller.ihospDoctorId) refuse('只有医生和助理可以创建群聊')
    if (members.some(id => !personOf(id)?.ihospDoctorId)) refuse('只能邀请医生和助理')
    const groupId = addGroup(name || '医生群聊', [caller.id, ...members])
    addMessage(chatOf(caller.id, groupId), caller.id, { type: 'IHOSP_ORDER_STATUS_CHANGE', content: { txt: `${caller.userName}创建了群聊` } })
    return { groupId }
  },
})

answer(chat.queryImMsgByOrderIdPageList, { id: text, ...paging }, ({ id, ...query }, caller) => {
  consultations.find(caller, id)
  return pageOf(messagesOfOrder(caller.id, id).map(storedRow).reverse(), query)
})

// --- consultation orders ----------------------------------------------------------------------------

answer(orders.queryPatientIhospOrderNotFinish, { buyerUserId: text, doctorId: text, groupId: text, ...paging }, ({ buyerUserId, doctorId, groupId, ...query }, caller) => {
  if (!groupId && caller.id !== buyerUserId && !actsFor(caller, doctorId)) refuse('您无权查看该订单')
  const found = groupId ? openOrdersIn(chatOf(caller.id, groupId)) : openOrders(buyerUserId, doctorId)
  return pageOf(found.map(order => readBy(caller.id, order)), query).dataList
})

answer(orders.beginOrderSvc, { orderId: text }, ({ orderId }, caller) => acceptOrder(caller, consultations.find(caller, orderId, 'accept')))
answer(orders.finishOrder, { orderMstId: text }, ({ orderMstId }, caller) => finishOrder(consultations.find(caller, orderMstId, 'finish')))

answer(orders.getDoctorOrderNum, (_, caller) => {
  const own = consultations.of(caller, 'staff')
  const states = [...new Set(own.map(({ orderStatus }) => orderStatus))]
  return { orderNumResp: states.map(orderStatus => ({ orderStatus, orderNum: own.filter(order => order.orderStatus === orderStatus).length })) }
})

answer(chat.remindHealthRecordUpload, { id: text }, ({ id }, caller) => {
  const order = runningOrderOf(caller, id, '提醒上传病历')
  addMessage(chatOfOrder(order), caller.id, { type: 'IHOSP_UPLOAD_HEALTH_RECORD', content: { dataId: id } }, { orderId: id })
  notify(order.buyerUserId, { msgType: 'DOCTOR_REMIND', msgTitle: '上传病历', msgContent: `${order.doctorName}医生请您上传病历`, sceneId: 'IHOSP_ORDER_STATUS_CHANGE', dataId: id })
})
answer(chat.confirmBuyDrugService, { id: text }, ({ id }, caller) => renewAdvice(caller, id))
// Every advice of this server has the newer page; ids of orders belong to the older one.
answer(chat.judgeImDiagDrugDtlPage, { id: text }, ({ id }) => (consultations.all.some(order => order.id === id) ? 'old' : 'new'))

// --- what a doctor offers, and who stands beside ----------------------------------------------------

/** One entry for each kind that patients find. */
answer(doctors.getDoctorServiceTypeList, { doctorId: text }, ({ doctorId }) => {
  const offered = doctorServices.filter(service => service.doctorId === doctorId && service.showFlag === '1')
  return [...new Map(offered.map(({ serviceType, serviceTypeName }) => [serviceType, { serviceType, serviceTypeName }])).values()]
})

function colleague(userId: string, teamName: string): TeamDoctor {
  const { doctorName, headImgUrl, deptName, hospitalName } = consultDoctorOf(userId)!
  return { doctorId: userId, doctorName, headImgUrl, deptName, teamName, hospitalName }
}
answer(doctors.queryExpertTeamDoctorByDoctorList, { userId: text }, ({ userId }) => {
  const { teamName = '', members = {} } = colleaguesOf.get(userId) ?? {}
  return Object.fromEntries(Object.entries(members).map(([letter, ids]) => [letter, ids.map(id => colleague(id, teamName))]))
})
/** With their telephone numbers, for colleagues alone. */
answer(doctors.queryIhospAssistantByDoctor, { doctorUserId: text }, ({ doctorUserId }, { ihospDoctorId }) =>
  ihospDoctorId ? everybody().filter(({ assistantOf }) => assistantOf?.includes(doctorUserId)).map(assistantRecord) : refuse('您无权查看该医生的助理'),
)

// --- leave messages ---------------------------------------------------------------------------------

answer(board.addLeaveMsg, noteFields, (note, caller) => leaveNote(caller, readNote(note)))
answer(board.queryLeaveMsgDtPageList, { fromUserId: text, toUserId: text, ...paging }, ({ fromUserId, toUserId, ...query }, caller) => pageOf(notesOf(caller, fromUserId, toUserId), query))
answer(board.queryLeaveMsgPageList, { cloudUserId: text, serviceType: text, ...paging }, (query, caller) => pageOf(boardsOf(caller, query), query))
answer(board.queryAssistantLeaveMsgPageList, { ihospDoctorId: text, ...paging }, (query, caller) => pageOf(boardsOfAssistant(caller, query.ihospDoctorId), query))

// --- temporary sessions -----------------------------------------------------------------------------

const parties = { cloudUserId: text, doctorUserId: text }

answer(session.getTempSessionUseCount, parties, (between, caller) => sessions.checkUseCount(caller, between))
for (const latest of [session.getSingleDocLatestImTemp, session.getSingleAssLatestImTemp, session.getSinglePatientLatestImTemp]) {
  answer(latest, { targetUserId: text }, ({ targetUserId }, caller) => sessions.latestBetween(caller.id, targetUserId))
}
answer(session.getGroupLatestImTemp, parties, ({ cloudUserId, doctorUserId }, caller) => sessions.latestGroup(caller.id, cloudUserId, doctorUserId))
answer(session.getImTempByGroup, { id: text }, ({ id }, caller) => sessions.latestIn(chatOf(caller.id, id)))
answer(session.getTempSessionOutTimeLength, () => sessions.SESSION_MINUTES)
answer(session.saveImTempSessionDoctor, parties, (between, caller) => sessions.startSession(caller, between))
answer(session.saveImTempSessionAss, { ...parties, assistantUserId: text, isGroup: flag }, ({ isGroup, assistantUserId, ...between }, caller) => sessions.startSession(caller, between, isGroup === '1' ? assistantUserId : undefined))
