import type { ConsultOrder } from '@/features/consultations/records'
import { openChat } from '@/platform/chat'
import type { CurGuestbook, DrugCard } from '@/platform/chat/records'
import { useUser, type BoundPharmacist } from './user'

// The ways into a chat or board that several features share.

/** Opens the chat of a consultation order: the team's group, else the other side. */
export function openOrderChat({ buyerUserId, doctorName, userName, orderSvcDetail }: ConsultOrder) {
  const { doctorId = '', ihospDoctorId = '', groupId, memberList = [] } = orderSvcDetail ?? {}
  const asPatient = useUser().userId === buyerUserId
  return openChat({
    userId: groupId || (asPatient ? doctorId : buyerUserId),
    userName: asPatient ? (orderSvcDetail?.doctorName ?? doctorName) : userName,
    userRole: 'NORMAL',
    memberList: [...memberList, { doctorId, ihospDoctorId }],
  })
}

/** The board between a customer and the customer's own pharmacist, where a drug card may be sent along. */
export const pharmacistBoard = ({ doctorUserId, doctorName }: BoundPharmacist, drug?: DrugCard): CurGuestbook => ({
  toUserId: doctorUserId,
  toUserName: doctorName || '专属药师',
  doctorId: doctorUserId,
  serviceType: 'DRUGSE',
  drug,
})
