import { needsOrder } from '@/features/chat/records'
import { isOpen } from '@/features/consultations/records'
import type { MessageBody } from '@/platform/chat/records'
import { personOf, type Person } from '../tables/people'
import { refuse } from '../wiring/answer'
import { addMessage, chatOf, chatOfOrder, describeChat, isLeftAlone, openOrdersIn } from './chats'
import { consultations } from './consultations/orders'
import { pageForStaff } from './consultations/steps'
import { callToWork } from './notify'
import { isSessionOpen } from './tempSessions'

// What people write to each other in a chat: who may, in which consultation it stands, and whom it calls.

/**
 * The order to which a message belongs: the one that its writer names, else the only one that runs. A patient and a doctor may
 * write while that order or a temporary session runs; colleagues always may, among themselves. What comes too late for an order goes to
 * no other.
 */
function placeOfMessage(caller: Person, chatId: string, orderId = '') {
  const chat = chatOf(caller.id, chatId)
  if (isLeftAlone(chat, caller.id)) refuse('对方已注销账号，无法发送消息')
  const running = openOrdersIn(chat)
  const named = orderId ? consultations.find(caller, orderId) : running.length === 1 ? running[0] : undefined
  if (named && chatOfOrder(named) !== chat) refuse('该订单不属于此会话')
  const isRunning = named ? isOpen(named) : !!running.length
  if (isRunning) return { orderId: named?.id }
  if (isSessionOpen(chat)) return {}
  return running.length || needsOrder(describeChat(caller.id, chatId)) ? refuse('会话已结束，请重新发起') : { isAside: true }
}

/** A doctor who uses the app as a patient finds none of her patients' chats there. */
function callStaff(caller: Person, chatId: string, orderId?: string) {
  for (const { userId, role } of describeChat(caller.id, chatId).members) {
    if (role === 'PATIENT' || userId === caller.id) continue
    if (orderId) callToWork(personOf(userId)!, `${caller.userName}给您发来消息，请尽快回复`, { msgUrl: pageForStaff({ id: orderId }) })
    else callToWork(personOf(userId)!, `${caller.userName}给您发来消息，请切换角色后回复`)
  }
}

/** Answers the message as its writer reads it. */
export function write(caller: Person, chatId: string, body: MessageBody, { key, orderId }: { key?: string; orderId?: string } = {}) {
  const place = placeOfMessage(caller, chatId, orderId)
  callStaff(caller, chatId, place.orderId)
  return addMessage(chatOf(caller.id, chatId), caller.id, body, { key, ...place })
}
