import { ifThere, isRefused } from '@/common/request'
import { getOrderInfo, queryPatientIhospOrderNotFinish } from '@/features/consultations/api'
import { getImTempByGroup } from '@/features/contacts/sessionApi'
import type { CurChat } from '@/platform/chat/records'
import { useUser } from '@/store/user'
import { getChatInfo } from './api'
import type { ChatInfo, ChatMember } from './records'

// Who meets in a chat. A server without a list of chats leaves that to what they speak of there.

export interface Meeting extends ChatInfo {
  /** The server knows nothing of it, and brings nobody together. */
  isUntold?: true
}

const as = (role: ChatMember['role'], ...ids: (string | undefined)[]) => [...new Set(ids)].flatMap(userId => (userId ? [{ userId, userName: '', role }] : []))

async function inConsultation(id: string): Promise<ChatInfo> {
  const order = await getOrderInfo({ id })
  const { doctorId, doctorName, userName, groupId, memberList = [] } = order.orderSvcDetail ?? order
  const team = memberList.map(({ doctorUserId }) => doctorUserId)
  const name = (order.buyerUserId === useUser().userId ? doctorName : userName) ?? ''
  return { name, groupId, doctorId, members: [...as('PATIENT', order.buyerUserId), ...as('DOCTOR', doctorId, ...team)] }
}

/** Who has just opened a group with a doctor knows of its consultation that alone. */
async function consultationIn({ userId: groupId, orderId, memberList = [] }: CurChat) {
  const doctorId = memberList.at(-1)?.doctorId
  if (orderId || !doctorId) return orderId
  const running = await queryPatientIhospOrderNotFinish({ doctorId, buyerUserId: useUser().userId, groupId, pageNo: 1, pageSize: 100 })
  return running?.find(order => (order.orderSvcDetail ?? order).groupId === groupId)?.id
}

async function inSession(id: string): Promise<ChatInfo | undefined> {
  const session = await getImTempByGroup({ id, userId: useUser().userId }).catch(error => {
    if (isRefused(error)) return null
    throw error
  })
  if (!session) return undefined
  const { groupId, doctorUserId: doctorId, cloudUserId, assistantUserId } = session
  return { name: '', groupId, doctorId, members: [...as('PATIENT', cloudUserId), ...as('DOCTOR', doctorId), ...as('ASSISTANT', assistantUserId)] }
}

/** Doctors talk to patients, unless it was a colleague whom they meant, and everybody else to doctors. */
function byRole({ userId: other, userRole }: CurChat): ChatInfo {
  const { userId, role } = useUser()
  if (role === 'DOCTOR' && userRole === 'DOCTOR') return { name: '', members: as('DOCTOR', userId, other) }
  const [patientId, doctorId] = role === 'DOCTOR' ? [other, userId] : [userId, other]
  return { name: '', doctorId, members: [...as('PATIENT', patientId), ...as('DOCTOR', doctorId)] }
}

export async function whoMeets(chat: CurChat): Promise<Meeting> {
  const { userId: chatId, userName } = chat
  const told = await ifThere(getChatInfo({ chatId }))
  if (told) return told
  const orderId = await consultationIn(chat)
  const found = orderId ? await inConsultation(orderId) : ((await inSession(chatId)) ?? byRole(chat))
  return { ...found, name: userName || found.name || '聊天', isUntold: true }
}
