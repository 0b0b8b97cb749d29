/*
 * Answers for a person's inbox: counts by group, lists, marking as read, and reminders from
 * doctors with what they refer to. Reading goes through messagesOf, which works on the shared
 * userMessages and limits them to the reader; marking goes through markRead, which changes the
 * stored messages and then sends word of it.
 */
import * as api from '@/features/messages/api'
import type { MessageGroup, MessageGroupId, UserMessage } from '@/features/messages/records'
import * as storeApi from '@/store/api'
import { groupPictures, userMessages } from '../engines/notify'
import { postsFor, receivedSend } from '../engines/outreach'
import type { Person } from '../tables/people'
import { answer, pageOf } from '../wiring/answer'
import { paging, text } from '../wiring/fields'
import { tellOfReading } from '../wiring/push'

const groupNames: Record<MessageGroupId, string> = { '1': '系统消息', '41': '用药提醒', '101': '备货提醒', DOCTOR_REMIND: '医生提醒', DOCTOR_DYNAMIC: '医生动态' }

/**
 * A message whose isPast says yes is shown as read through a copy, so the stored one keeps its
 * flag. This happens before the filter on readFlag, which therefore finds past messages among the
 * read ones. Sorting compares sendDate as text, newest first.
 */
const messagesOf = (reader: Person, { msgType, readFlag }: { msgType?: string; readFlag?: string } = {}) =>
  userMessages
    .filter(({ userId }) => userId === reader.id)
    .map(({ isPast, ...message }): UserMessage => (isPast?.() ? { ...message, readFlag: '1' } : message))
    .filter(message => (!msgType || message.msgType === msgType) && (!readFlag || message.readFlag === readFlag))
    .sort((a, b) => b.sendDate.localeCompare(a.sendDate))

function markRead(reader: Person, isMeant: (message: UserMessage) => boolean) {
  const unread = userMessages.filter(message => message.userId === reader.id && message.readFlag === '0' && isMeant(message))
  for (const message of unread) message.readFlag = '1'
  // Word goes out only if something changed, so reading an already read message again causes no
  // push.
  if (unread.length) tellOfReading(reader.id)
}

answer(api.getMessageGroupCnt, (_, caller) =>
  (Object.keys(groupNames) as MessageGroupId[]).map((typeId): MessageGroup => {
    const messages = messagesOf(caller, { msgType: typeId })
    // count holds the unread messages and countAll all of them; a group without messages still
    // appears, with zeros.
    return { typeId, typeName: groupNames[typeId], count: messages.filter(({ readFlag }) => readFlag === '0').length, countAll: messages.length, picPath: groupPictures[typeId] }
  }),
)
answer(api.queryUserMessageList, { msgType: text, readFlag: text, ...paging }, (query, caller) => pageOf(messagesOf(caller, query), query))
answer(storeApi.readAllMes, { msgType: text }, ({ msgType }, caller) => markRead(caller, message => !msgType || message.msgType === msgType))
answer(api.readSingleMes, { id: text }, ({ id }, caller) => markRead(caller, message => message.id === id))

answer(api.queryDoctorRemindList, paging, (query, caller) => {
  const posts = postsFor(caller)
  // Both lookups use the message's dataId. A post the caller cannot see or that is gone leaves
  // docDynamicResp undefined.
  return pageOf(messagesOf(caller, { msgType: 'DOCTOR_REMIND' }), query, msgResp => ({
    msgResp,
    docDynamicResp: posts.find(({ id }) => id === msgResp.dataId),
    docSendResp: receivedSend(msgResp.dataId),
  }))
})
