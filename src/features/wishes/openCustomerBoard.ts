import { openGuestbook } from '@/platform/chat'
import { useUser } from '@/store/user'
import type { WishOrder } from './records'

type Known = Pick<WishOrder, 'cloudUserId' | 'userName' | 'mobilePhone'>

/** Opens the board between the pharmacist and a customer. */
export const openCustomerBoard = ({ cloudUserId, userName, mobilePhone }: Known) =>
  openGuestbook({ toUserId: cloudUserId, doctorId: useUser().userId, toUserName: userName || mobilePhone || cloudUserId, serviceType: 'DRUGSE' })
