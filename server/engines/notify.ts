import { timeStamp } from '@/common/dates'
import type { MessageGroupId, UserMessage } from '@/features/messages/records'
import { newId } from '../tables/ids'
import type { Person } from '../tables/people'
import { sendCommand } from '../wiring/push'
import { rolesInUse } from '../wiring/sessions'

export const groupPictures: Record<MessageGroupId, string> = {
  '1': '/static/imgs/message/01.png',
  DOCTOR_REMIND: '/static/imgs/message/02.png',
  DOCTOR_DYNAMIC: '/static/imgs/message/02.png',
  '41': '/static/imgs/message/03.png',
  '101': '/static/imgs/message/04.png',
}

interface Asking {
  /** Of one that asks for a step which others may take, too: whether nobody waits for it any more, and the message is no news. */
  isPast?: () => boolean
}

/** Everybody's message centre, the newest first. */
export const userMessages: (UserMessage & Asking)[] = []

export type News = Pick<UserMessage, 'msgType' | 'msgTitle' | 'msgContent'> & Partial<Omit<UserMessage, 'id' | 'userId'>> & Asking

/** Writes a message into a user's message centre, and marks it on their phones. */
export function notify(userId: string, news: News) {
  userMessages.unshift({ id: `m${newId()}`, userId, readFlag: '0', sendDate: timeStamp(), picPath: groupPictures[news.msgType], ...news })
  sendCommand(userId, 'CMD_MESSAGES_NEW', { msgType: news.msgType })
}

/** Whoever uses the app as a patient alone finds in none of that role's lists what waits for them at work. */
function isOffWork({ id, defaultRole }: Person) {
  const roles = rolesInUse(id)
  return (roles.length ? roles : [defaultRole]).every(role => role === 'NORMAL')
}

/** Tells whoever is off work of somebody who waits for them there; once, until it is read. Without an address of its own it leads to the change of role. */
export function callToWork(person: Person, msgContent: string, { msgUrl = '/pages/me/components/role', ...news }: Partial<News> = {}) {
  const isTold = userMessages.some(({ userId, readFlag, ...message }) => userId === person.id && readFlag === '0' && message.msgContent === msgContent && message.msgUrl === msgUrl)
  if (isOffWork(person) && !isTold) notify(person.id, { msgType: '1', msgTitle: '工作提醒', msgContent, msgUrl, ...news })
}
