import type { CurGuestbook, DrugCard } from '@/platform/chat/records'
import type { BoundPharmacist } from './user'

/** The board between a customer and the customer's own pharmacist, where a drug card may be sent along. */
export const pharmacistBoard = ({ doctorUserId, doctorName }: BoundPharmacist, drug?: DrugCard): CurGuestbook => ({
  toUserId: doctorUserId,
  toUserName: doctorName || '专属药师',
  doctorId: doctorUserId,
  serviceType: 'DRUGSE',
  drug,
})
