/*
 * Connects the chat, conversation and temporary session endpoints with the engines that keep their
 * state. Messages from a phone come through answerChat, are checked by the readers defined here
 * and then go to write; everything else comes through answer with its fields listed. The chat's
 * description is completed here with the doctor, for which doctorOf combines members, people and
 * sessions. A reminder to upload a record starts from a running order and is sent by handOver.
 */
import * as api from '@/features/chat/api'
import { storedRow, type ChatInfo, type ChatMember } from '@/features/chat/records'
import { isOver } from '@/features/consultations/records'
import * as session from '@/features/contacts/sessionApi'
import { delConversation, getConversationList } from '@/features/messages/api'
import type { MessageBody } from '@/platform/chat/records'
import { renewAdvice } from '../engines/advice/sheets'
import { addGroup, addMessage, chatOf, chatOfOrder, conversationsOf, deleteConversation, describeChat, messagesOf, messagesOfOrder } from '../engines/chats'
import { consultations, doctorIn, runningOrderOf } from '../engines/consultations/orders'
import { handOver } from '../engines/consultations/steps'
import * as sessions from '../engines/tempSessions'
import { write } from '../engines/writing'
import { personOf, type Person } from '../tables/people'
import { answer, pageOf, refuse } from '../wiring/answer'
import { amount, count, filled, flag, keyOf, listOf, oneOf, optional, paging, record, text } from '../wiring/fields'
import { filePath } from '../wiring/files'
import { answeredWhile } from '../wiring/once'
import { answerChat } from '../wiring/push'

// --- chats ------------------------------------------------------------------------------------------

/** The doctor whom a patient consults in a chat, of a team the first who hasn't left; to an assistant, whom they assist. Alone with the patient, an assistant speaks for the doctor of their session. */
function doctorOf(caller: Person, chatId: string, { members }: ChatInfo) {
  const doctors = members.filter(({ role }) => role === 'DOCTOR')
  // Only isClosed takes a member out; one for whom no person is found still counts as there.
  const isThere = ({ userId }: ChatMember) => !personOf(userId)?.isClosed
  // The order of the choices matters. With doctors A (closed), B and C, an assistant of C gets C
  // and anybody else gets B. If all are closed, A is still returned, so an old chat keeps its
  // doctor.
  const doctor = doctors.find(member => isThere(member) && caller.assistantOf?.includes(member.userId)) ?? doctors.find(isThere) ?? doctors[0]
  const assistant = members.find(({ role }) => role === 'ASSISTANT')
  // Only a chat with a patient and an assistant but no doctor goes on from here. Without a doctor,
  // other chats give undefined.
  if (doctor || !assistant || members.every(({ role }) => role !== 'PATIENT')) return doctor?.userId
  // The latest session decides, because an assistant may assist several doctors; only without one
  // does the first of them stand in.
  return sessions.latestIn(chatOf(caller.id, chatId))?.doctorUserId ?? personOf(assistant.userId)?.assistantOf?.[0]
}

/**
 * A picture may come without its width or height.
 */
const size = optional(amount)
/** Texts and pictures are all that a phone may send by itself. */
const bodies = {
  TEXT: record({ type: oneOf('TEXT'), content: filled }),
  IMAGE: record({ type: oneOf('IMAGE'), content: record({ url: filePath, original: optional(filePath), width: size, height: size }) }),
}
/**
 * The value is read twice: first for its type alone, which has to be a key of bodies before it can
 * choose a reader, then as a whole by that reader.
 */
const messageBody = (value: unknown): MessageBody => bodies[record({ type: keyOf(bodies) })(value).type](value)

/**
 * These readers are applied by hand below, because answerChat is given no list of fields as answer
 * is.
 */
const pageOfMessages = record({ chatId: text, before: optional(count), after: optional(count) })
const newMessage = record({ chatId: text, key: text, orderId: optional(text), body: messageBody })

answerChat({
  messages: ({ id }, query) => messagesOf(id, pageOfMessages(query)),
  send(caller, message) {
    // Only the checked fields are used from here on, never the raw message.
    const { chatId, key, orderId, body } = newMessage(message)
    return write(caller, chatId, body, { key, orderId })
  },
})

// The chats engine is handed the test for open sessions as a function, so it is this call that
// joins the two.
answer(getConversationList, (_, { id }, { role }) => conversationsOf(id, role, sessions.isSessionOpen))
answer(delConversation, { conversationID: text, lastMessageId: optional(count) }, ({ conversationID, lastMessageId }, { id }) =>
  deleteConversation(id, conversationID, lastMessageId),
)
answer(api.getChatInfo, { chatId: text }, ({ chatId }, caller) => {
  // The description comes first, since doctorOf chooses among its members.
  const info = describeChat(caller.id, chatId)
  return { ...info, doctorId: doctorOf(caller, chatId, info) }
})
answer(api.createChatGroup, { name: text, members: listOf(text) }, ({ name, members }, caller) => {
  // All refusals come before addGroup, so that a refused request leaves no group behind.
  if (!caller.ihospDoctorId) refuse('只有医生和助理可以创建群聊')
  const invited = members.map(id => personOf(id))
  // An unknown id gives undefined, which fails here too, so everybody who reaches the next check
  // is a known person.
  if (invited.some(person => !person?.ihospDoctorId)) refuse('只能邀请医生和助理')
  if (invited.some(person => person?.isClosed)) refuse('所选医生已注销账号，请重新选择')
  // The caller is put in front of the invited members, and an empty name is replaced by a general
  // one.
  const groupId = addGroup(name || '医生群聊', [caller.id, ...members])
  // The notice can only follow addGroup, as the chat is found by the new id.
  addMessage(chatOf(caller.id, groupId), caller.id, { type: 'IHOSP_ORDER_STATUS_CHANGE', content: { txt: `${caller.userName}创建了群聊` } })
  return { groupId }
})

answer(api.queryImMsgByOrderIdPageList, { id: text, ...paging }, ({ id, ...query }, caller) => {
  const order = consultations.find(caller, id)
  // The messages are turned round before they are cut into pages; reversing afterwards would only
  // turn each page within itself.
  return pageOf(messagesOfOrder(caller.id, order).map(storedRow).reverse(), query)
})

// --- what a chat offers -----------------------------------------------------------------------------

answer(api.remindHealthRecordUpload, { id: text }, ({ id }, caller) => {
  const order = runningOrderOf(caller, id, '提醒上传病历')
  const chat = chatOfOrder(order)
  // Once the patient has written, a reminder is another one.
  answeredWhile(() => chat.messages.length)
  const msgUrl = `/pages/patientIM/file/add?isGetPatientByPatitent=true&patientId=${order.buyerUserId}&orderId=${id}`
  // The version is kept as it is now, for isPast to compare with later. If it is 3 and the patient
  // hands in 4, the reminder is past; with no record yet it is undefined, and the first version
  // ends it. The end of the order does so as well.
  const former = order.patientHrRecord?.version
  const isPast = () => isOver(order) || order.patientHrRecord?.version !== former
  // The chat message carries only the order's id, while the notice beside it has the text, the
  // page to open and the test for when it is out of date.
  handOver(
    order,
    caller,
    { type: 'IHOSP_UPLOAD_HEALTH_RECORD', content: { dataId: id } },
    { msgTitle: '上传病历', msgContent: `${personOf(doctorIn(order, caller))?.userName}医生请您上传${order.userName}的病历`, msgUrl, isPast },
  )
})
answer(api.confirmBuyDrugService, { id: text }, ({ id }, caller) => renewAdvice(caller, id))
// Every advice of this server has the newer page; ids of orders belong to the older one.
answer(api.judgeImDiagDrugDtlPage, { id: text }, ({ id }) => (consultations.all.some(order => order.id === id) ? 'old' : 'new'))

// --- temporary sessions -----------------------------------------------------------------------------

const parties = { cloudUserId: text, doctorUserId: text }

answer(session.getTempSessionUseCount, parties, (between, caller) => sessions.checkUseCount(caller, between))
for (const latest of [session.getSingleDocLatestImTemp, session.getSingleAssLatestImTemp, session.getSinglePatientLatestImTemp]) {
  // One handler serves all three endpoints, since the pair is just the caller and the other
  // person, whichever side is asking.
  answer(latest, { targetUserId: text }, ({ targetUserId }, caller) => sessions.latestIn({ pair: [caller.id, targetUserId] }))
}
answer(session.getGroupLatestImTemp, parties, ({ cloudUserId, doctorUserId }, caller) => sessions.latestGroup(caller.id, cloudUserId, doctorUserId))
answer(session.getImTempByGroup, { id: text }, ({ id }, caller) => sessions.latestIn(chatOf(caller.id, id)))
answer(session.getTempSessionOutTimeLength, () => sessions.SESSION_MINUTES)
answer(session.saveImTempSessionDoctor, parties, (between, caller) => sessions.startSession(caller, between))
// The assistant and the group count only if isGroup is '1'. Otherwise they are read but dropped,
// and the call is the same as the doctor's above.
answer(session.saveImTempSessionAss, { ...parties, assistantUserId: text, isGroup: flag, groupId: text }, ({ isGroup, assistantUserId, groupId, ...between }, caller) =>
  sessions.startSession(caller, between, isGroup === '1' ? { assistantUserId, groupId } : undefined),
)
