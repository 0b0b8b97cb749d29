import { defineStore } from 'pinia'
import { nameOfTalk, talkOfOrder } from '@/common/talks'
import type { ConsultOrder } from '@/features/consultations/records'
import type { SentDrug } from '@/features/shop/records'
import type { CurChat, CurGuestbook } from '@/platform/chat/records'
import type { BoundPharmacist } from './records'
import { useUser } from './user'

// The chats and boards that several features lead to; see platform/chat for how they are opened.

/** The chat and the board that were opened last, also before a restart. */
export const useChats = defineStore('chats', {
  kept: { chat: 'txChat', board: 'txGuestbook' },
  state: () => ({ chat: null as CurChat | null, board: null as CurGuestbook | null }),
})

/** The chat of a consultation order, which works on that order. */
export function orderChat(order: ConsultOrder): CurChat {
  const { userName, doctorId = '', doctorName, ihospDoctorId = '', memberList } = order.orderSvcDetail ?? order
  const { userId } = useUser()
  const talk = talkOfOrder(order)
  return {
    // Lists don't tell the doctor's side who the doctor is: there everybody speaks with the patient.
    userId: talk ? nameOfTalk(talk, userId) || order.buyerUserId : '',
    userName: userId === order.buyerUserId ? doctorName : userName,
    userRole: 'NORMAL',
    orderId: order.id,
    memberList: [...(memberList || []), { doctorId, ihospDoctorId }],
  }
}

/** The board between a customer and the customer's own pharmacist, where a drug card may be sent along. */
export const pharmacistBoard = ({ doctorUserId, doctorName }: Omit<BoundPharmacist, 'id'>, drug?: SentDrug): CurGuestbook => ({
  toUserId: doctorUserId,
  toUserName: doctorName || '专属药师',
  doctorId: doctorUserId,
  serviceType: 'DRUGSE',
  drug,
})
