import { timeStamp } from '@/common/dates'
import type { MessageGroupId, UserMessage } from '@/features/messages/records'
import { newId } from '../tables/ids'
import { sendCommand } from '../wiring/push'

export const groupPictures: Record<MessageGroupId, string> = {
  '1': '/static/imgs/message/01.png',
  DOCTOR_REMIND: '/static/imgs/message/02.png',
  DOCTOR_DYNAMIC: '/static/imgs/message/02.png',
  '41': '/static/imgs/message/03.png',
  '101': '/static/imgs/message/04.png',
}

/** Everybody's message centre, the newest first. */
export const userMessages: UserMessage[] = []

export type News = Pick<UserMessage, 'msgType' | 'msgTitle' | 'msgContent'> & Partial<Omit<UserMessage, 'id' | 'userId'>>

/** Writes a message into a user's message centre, and marks it on their phones. */
export function notify(userId: string, news: News) {
  userMessages.unshift({ id: `m${newId()}`, userId, readFlag: '0', sendDate: timeStamp(), picPath: groupPictures[news.msgType], ...news })
  sendCommand(userId, 'CMD_MESSAGES_NEW', { msgType: news.msgType })
}
