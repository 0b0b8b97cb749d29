import * as agreed from '@/common/agreed'
import { post } from '@/common/api'
import * as base from '@/common/endpoints/base'
import type { Flag, PageQuery, PageResult } from '@/common/records'
import type { Role } from '@/store/records'
import type { DoctorRemindItem, ImConversation, MessageGroup, MessageGroupId, UserMessage } from './records'

/** Whose messages: a person has a message centre in each role. */
export interface Reader {
  appId: 'NORMAL'
  roleId: Role
}

export interface MessageFilter {
  msgType?: MessageGroupId
  /** "0" for the unread alone. */
  readFlag?: Flag
}

/** The app asks by itself: without a network nobody is warned of that. */
export const getMessageGroupCnt = post<Reader, MessageGroup[]>(base.getMessageGroupCnt, 'request', 'userId')
export const queryUserMessageList = post<Reader & PageQuery & MessageFilter & { targetClient: 'NORMAL' }, PageResult<UserMessage>>(base.queryUserMessageList, 'userId')
export const readSingleMes = post<{ id: string }, null>(base.readSingleMes, 'userId')
export const queryDoctorRemindList = post<PageQuery & { id: string }, PageResult<DoctorRemindItem>>(base.queryDoctorRemindList)

/** The signed-in user's chats, the one with the newest message first. */
export const getConversationList = post<object, ImConversation[]>(agreed.getConversationList, 'fullUrlRequest')
/** Takes a chat out of the list until somebody writes again: whatever came after the last message that was seen there stays. */
export const delConversation = post<Pick<ImConversation, 'conversationID' | 'lastMessageId'>, null>(agreed.delConversation, 'fullUrlRequest')
