import { $calcDate } from '@/common/dates'
import { isSameTalk, nameOfTalk, talkOfOrder, type Talk } from '@/common/talks'
import type { ChatInfo, ChatMember } from '@/features/chat/records'
import { isOpen } from '@/features/consultations/records'
import type { ImConversation } from '@/features/messages/records'
import type { ChatMessage, MessageBody } from '@/platform/chat/records'
import { bondOf } from '../tables/contacts'
import { consultDoctorOf } from '../tables/doctors'
import { newId } from '../tables/ids'
import { personOf, type Person, type ServerRole } from '../tables/people'
import { gone } from '../wiring/answer'
import { send, tellOfReading } from '../wiring/push'
import { escape } from '../wiring/sites'
import { consultations, doctorIn, treats, type StoredOrder } from './consultations/orders'

// One store for every chat: the open chats, the conversation lists and the stored record of an order read from it.

interface StoredMessage extends Omit<ChatMessage, 'chatId' | 'fromUserName' | 'fromUserHeadUrl' | 'subject'> {
  /** Of a line that nobody wrote, but that tells how something stands: whether that is over, and the line no news any more. */
  isPast?: () => boolean
  /** Two colleagues said it to each other, while neither was treated by the other. */
  isAside?: boolean
}

interface Chat extends Talk {
  groupId: string
  name?: string
  /** For whom a group meets, or a session was begun; colleagues among themselves have none. */
  patientId?: string
  members: string[]
  messages: StoredMessage[]
  /** The last message that each member has seen, and the last one before the member deleted the conversation. */
  seen: Record<string, number>
  deleted: Record<string, number>
}

const portraitOf = (userId: string) => consultDoctorOf(userId)?.headImgUrl ?? personOf(userId)?.headImgUrl ?? ''

const chats: Chat[] = []

const newChat = (chat: Pick<Chat, 'pair' | 'name' | 'patientId' | 'members'>) => {
  chats.push({ ...chat, groupId: `g${newId()}`, messages: [], seen: {}, deleted: {} })
  return chats.at(-1)!
}

/** Answers the group's id. */
export const addGroup = (name: string, staff: string[], patientId?: string) =>
  newChat({ name, patientId, members: [...new Set([...staff, ...(patientId ? [patientId] : [])])] }).groupId

/** Everybody may turn to a doctor; a doctor, or an assistant, to colleagues and to those who came to them. */
function mayMeet(one: Person, other: Person) {
  if (other.ihospDoctorId) return true
  const doctors = [one.id, ...(one.assistantOf ?? [])]
  return !!one.ihospDoctorId && (doctors.some(id => bondOf(id, other.id)) || consultations.all.some(order => order.buyerUserId === other.id && treats(one, order)))
}

/** The chat that a user means by another person's id or a group's. */
export function chatOf(userId: string, chatId: string): Chat {
  const found = chats.find(chat => chat.members.includes(userId) && nameOfTalk(chat, userId) === chatId) ?? chats.find(chat => chat.groupId === chatId && mayJoin(userId, chat))
  if (found) return found
  const [one, other] = [personOf(userId), personOf(chatId)]
  if (!one || !other || one === other || !mayMeet(one, other)) gone('会话不存在')
  return newChat({ pair: [userId, chatId], members: [userId, chatId] })
}

// --- chats and orders -------------------------------------------------------------------------------

const isAbout = (chat: Chat, order: StoredOrder) => isSameTalk(talkOfOrder(order), chat)

/** Each order has one chat, where all who treat its patient meet: its group's, or that of its patient and doctor. */
export function chatOfOrder(order: StoredOrder) {
  const { doctorId } = order.orderSvcDetail
  return chatOf(doctorId, nameOfTalk(talkOfOrder(order) ?? gone('会话不存在'), doctorId))
}

/** Brings those together who treat the patient of an order. Whoever orders the same again for the same person meets them where they spoke before. */
export function openGroup({ buyerUserId, orderSvcDetail }: StoredOrder, name: string) {
  const { doctorId, memberList = [], doctorSvcId, ihospUserPatientId } = orderSvcDetail
  const isAlike = ({ buyerUserId: buyer, orderSvcDetail: former }: StoredOrder) =>
    buyer === buyerUserId && former.doctorSvcId === doctorSvcId && former.ihospUserPatientId === ihospUserPatientId && !!former.groupId
  const groupId = consultations.all.find(isAlike)?.orderSvcDetail.groupId ?? addGroup(name, [doctorId, ...memberList.map(({ doctorUserId }) => doctorUserId)], buyerUserId)
  return (orderSvcDetail.groupId = groupId)
}

/** An assistant finds the chat of the doctor's patient, and takes part from then on. */
function mayJoin(userId: string, chat: Chat) {
  const person = personOf(userId)
  return !!person && consultations.all.some(order => isAbout(chat, order) && treats(person, order)) && !!chat.members.push(userId)
}

/** Who no longer serves a doctor leaves the chats with the doctor's patients, but for those that are between two persons, of whom they are one. */
export function leaveChats(assistant: Person, doctorId: string) {
  for (const chat of chats) {
    const isWithPatient = chat.members.includes(doctorId) && chat.members.some(id => isPatientIn(chat, id))
    if (isWithPatient && !chat.pair?.includes(assistant.id)) chat.members = chat.members.filter(id => id !== assistant.id)
  }
}

/** Whether nobody would read what a member writes: all others have left. */
export function isLeftAlone({ members }: Chat, userId: string) {
  const others = members.filter(id => id !== userId)
  return !!others.length && others.every(id => personOf(id)?.isClosed)
}

export const openOrdersIn = (chat: Chat) => consultations.all.filter(order => isOpen(order) && isAbout(chat, order))

/** An order as somebody reads it: an assistant knows the chat of patient and doctor as a group, and writes in the name of one of its doctors. */
export function readBy(userId: string, order: StoredOrder): StoredOrder {
  const { buyerUserId, orderSvcDetail } = order
  return !talkOfOrder(order) || [buyerUserId, orderSvcDetail.doctorId].includes(userId)
    ? order
    : { ...order, authorId: doctorIn(order, personOf(userId)!), orderSvcDetail: { ...orderSvcDetail, groupId: chatOfOrder(order).groupId } }
}

/** A doctor is a patient where they consult a colleague, or a colleague began a session with them as one, and nowhere else. */
const isPatientIn = (chat: Chat, userId: string) =>
  !personOf(userId)?.ihospDoctorId || (consultations.all.find(order => isAbout(chat, order))?.buyerUserId ?? chat.patientId) === userId

const membersOf = (chat: Chat) =>
  chat.members.map((userId): ChatMember => {
    const { userName, ihospDoctorId, assistantOf } = personOf(userId)!
    return { userId, userName, headImgUrl: portraitOf(userId), role: isPatientIn(chat, userId) ? 'PATIENT' : assistantOf ? 'ASSISTANT' : 'DOCTOR', ihospDoctorId }
  })

/** Somebody's name, behind what the reader calls them: a doctor looks for either. */
function nameFor(readerId: string, id: string) {
  const { userName } = personOf(id)!
  const remark = bondOf(readerId, id)?.doctorRemark
  return remark ? `${remark}（${userName}）` : userName
}

/** Two persons see each other's name, those who joined them both. */
const titleOf = ({ name, pair = ['', ''] }: Chat, userId: string) =>
  name ??
  pair
    .filter(id => id !== userId)
    .map(id => nameFor(userId, id))
    .join('、')

export function describeChat(userId: string, chatId: string): ChatInfo {
  const chat = chatOf(userId, chatId)
  return { groupId: chat.pair?.includes(userId) ? undefined : chat.groupId, name: titleOf(chat, userId), members: membersOf(chat) }
}

/**
 * What a member may read. Two colleagues may have talked before one consulted the other, or began a session with them as a patient:
 * that is no business of those who joined them for it.
 */
function heardBy(userId: string, chat: Chat) {
  const { pair, messages } = chat
  if (!pair || pair.includes(userId)) return messages
  const begin = messages.findIndex(({ orderId, body }) => orderId || body.type === 'IHOSP_ORDER_STATUS_CHANGE')
  return begin < 0 ? [] : messages.slice(begin).filter(message => hears(userId, chat, message))
}
const hears = (userId: string, { pair }: Chat, { isAside }: StoredMessage) => !isAside || !pair || pair.includes(userId)

/** For whom an order is, also long after it: a mother's words must never be read as her son's. */
function subjectOf(orderId?: string) {
  const { userName, svcName } = (orderId && consultations.all.find(({ id }) => id === orderId)) || {}
  return userName ? { userName, svcName } : undefined
}

/** A message as a member reads it. */
const shown = (chat: Chat, userId: string, { key, isPast: _, isAside: _aside, ...message }: StoredMessage): ChatMessage => ({
  ...message,
  chatId: nameOfTalk(chat, userId),
  fromUserName: personOf(message.fromUserId)?.userName ?? '',
  fromUserHeadUrl: portraitOf(message.fromUserId),
  subject: subjectOf(message.orderId),
  key: userId === message.fromUserId ? key : undefined,
})

const show = (chat: Chat, message: StoredMessage, isChanged?: true) => {
  for (const member of chat.members) if (hears(member, chat, message)) send(member, { type: 'message', message: { ...shown(chat, member, message), isChanged } })
}

/** Adds a message and brings it to every phone of the members. A message sent twice is kept once. */
export function addMessage(
  chat: Chat,
  fromUserId: string,
  body: MessageBody,
  { time = Date.now(), ...told }: Partial<Pick<StoredMessage, 'key' | 'orderId' | 'time' | 'isPast' | 'isAside'>> = {},
) {
  const { key } = told
  const kept = key && chat.messages.find(message => message.key === key && message.fromUserId === fromUserId)
  if (kept) return shown(chat, fromUserId, kept)
  const message: StoredMessage = { id: newId(), fromUserId, time, body, ...told }
  if (!chat.members.includes(fromUserId)) chat.members.push(fromUserId)
  chat.messages.push(message)
  show(chat, message)
  return shown(chat, fromUserId, message)
}

/** What a patient asked for in a consultation that is over is decided no more: who still wants the drugs asks again. */
export function endRequests(order: StoredOrder) {
  const chat = chatOfOrder(order)
  for (const message of chat.messages) {
    const { type, content } = message.body
    if (message.orderId !== order.id || type !== 'IHOSP_ORDER_SVC_BUY_DRUG' || content.confirmed) continue
    content.ended = true
    show(chat, message, true)
  }
}

/** The open request for the drugs of an advice again, with the way to answer it by the card of a new one. */
export function renewalOf(userId: string, adviceId: string) {
  for (const chat of chats.filter(({ members }) => members.includes(userId))) {
    for (const message of chat.messages) {
      const { type, content } = message.body
      if (type !== 'IHOSP_ORDER_SVC_BUY_DRUG' || content.dataId !== adviceId || content.confirmed || content.ended) continue
      return {
        confirm(card: MessageBody, changed: boolean) {
          Object.assign(content, { confirmed: true, changed })
          show(chat, message, true)
          addMessage(chat, userId, card, { orderId: message.orderId })
        },
      }
    }
  }
  return undefined
}

/** Whoever reads the newest message has seen the chat. */
function see(chat: Chat, userId: string) {
  const latest = chat.messages.at(-1)?.id ?? 0
  if (latest <= (chat.seen[userId] ?? 0)) return
  chat.seen[userId] = latest
  tellOfReading(userId)
}

const PAGE = 20

/** Messages of a chat, the oldest first. */
export function messagesOf(userId: string, { chatId, before, after }: { chatId: string; before?: number; after?: number }) {
  const chat = chatOf(userId, chatId)
  const from = Math.max(after ?? 0, chat.deleted[userId] ?? 0)
  const found = heardBy(userId, chat).filter(({ id }) => id > from && (!before || id < before))
  if (!before) see(chat, userId)
  return (after ? found : found.slice(-PAGE)).map(message => shown(chat, userId, message))
}

/** What was said about an order, and in the temporary sessions before it, which no other record holds, unless the reader has deleted them. */
export function messagesOfOrder(userId: string, order: StoredOrder) {
  const chat = chats.find(found => isAbout(found, order))
  if (!chat) return []
  const last = chat.messages.findLast(({ orderId }) => orderId === order.id)?.id ?? 0
  const isBefore = ({ id, isAside }: StoredMessage) => !isAside && id < last && id > (chat.deleted[userId] ?? 0)
  const found = heardBy(userId, chat).filter(message => (message.orderId ? message.orderId === order.id : isBefore(message)))
  if (found.at(-1) === chat.messages.at(-1)) see(chat, userId)
  return found.map(message => shown(chat, userId, message))
}

const labels: Partial<Record<MessageBody['type'], string>> = {
  IMAGE: '[图片]',
  IHOSP_ORDER_SVC_DETAIL: '[服务申请]',
  IHOSP_ORDER_SVC_DIAG_DRUG: '[用药建议]',
  IHOSP_ORDER_SVC_BUY_DRUG: '[申请续方]',
  IHOSP_ORDER_SVC_DIAG_CHECK: '[检查]',
  IHOSP_ORDER_SVC_DIAG_EXAM: '[检验]',
  IHOSP_ORDER_SVC_DIAGNOSIS: '[病历]',
  IHOSP_UPLOAD_HEALTH_RECORD: '[上传病历]',
  IHOSP_HEALTH_RECORD_SEND: '[就诊人病历]',
}

function preview({ type, content }: MessageBody) {
  if (type === 'TEXT') return escape(content)
  if (type === 'IHOSP_ORDER_STATUS_CHANGE') return escape(content.txt)
  return labels[type] ?? '[消息]'
}

/** The order that a conversation stands for: the open one of which was last spoken. Only without any, and no session, it is that of the last message. */
function orderBehind(chat: Chat, open: StoredOrder[], isInSession: boolean) {
  const running = open.filter(order => isAbout(chat, order))
  if (!running.length) return isInSession ? undefined : consultations.all.find(({ id }) => id === chat.messages.at(-1)!.orderId)
  const last = running.length > 1 && chat.messages.findLast(({ orderId }) => running.some(({ id }) => id === orderId))
  return running.find(({ id }) => last && id === last.orderId) ?? running[0]
}

/** What there is to read for a member. What a person wrote counts until it is read, whatever becomes of the order. */
const newsFor = (userId: string, chat: Chat) => heardBy(userId, chat).filter(({ id, isPast }) => id > (chat.deleted[userId] ?? 0) && !isPast?.())

/** A user's conversations, the one with the newest words first. Who acts as a patient finds none of those who consult them. */
export function conversationsOf(userId: string, role?: ServerRole, isInSession = (_: Talk) => false): ImConversation[] {
  const open = consultations.all.filter(isOpen)
  return chats
    .filter(chat => chat.members.includes(userId) && (role !== 'NORMAL' || isPatientIn(chat, userId)))
    .flatMap(chat => {
      const news = newsFor(userId, chat)
      const last = news.findLast(({ isPast }) => !isPast) ?? news.at(-1)
      return last ? { chat, news, last } : []
    })
    .sort((one, other) => other.last.time - one.last.time)
    .map(({ chat, news, last }) => {
      const id = nameOfTalk(chat, userId)
      const order = orderBehind(chat, open, isInSession(chat))
      return {
        conversationID: `${id === chat.groupId ? 'GROUP' : 'C2C'}${id}`,
        userID: id,
        showName: titleOf(chat, userId),
        faceUrl: id === chat.groupId ? '' : portraitOf(id),
        unreadCount: news.filter(({ id, fromUserId }) => id > (chat.seen[userId] ?? 0) && fromUserId !== userId).length,
        timestamp: $calcDate(last.time),
        lastMessage: preview(last.body),
        lastMessageId: String(chat.messages.at(-1)!.id),
        orderId: order?.id,
        orderStatus: order?.orderStatus,
      }
    })
}

/** Takes a conversation out of the user's list, up to the last message that stood there; a new one brings it back without the old ones. */
export function deleteConversation(userId: string, conversationID: string, last?: number) {
  const chat = chatOf(userId, conversationID.replace(/^(C2C|GROUP)/, ''))
  const until = last ?? chat.messages.at(-1)?.id ?? 0
  chat.deleted[userId] = Math.max(chat.deleted[userId] ?? 0, until)
  chat.seen[userId] = Math.max(chat.seen[userId] ?? 0, until)
  tellOfReading(userId)
}
