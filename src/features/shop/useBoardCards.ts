import { useDraft } from '@/platform/page'
import { addLeaveMsg, type LeaveMsgType } from '@/store/boardApi'
import { useUser } from '@/store/user'

/** Shows drugs and pharmacies to the customer on whose board a pharmacist is: each of a page's once, however often it was tried. */
export function useBoardCards(toUserId: string) {
  const attempt = useDraft('attempt', '')
  const { userId } = useUser()
  return <Card extends { id: string }>(msgType: LeaveMsgType, card: Card) => {
    attempt.value ||= crypto.randomUUID()
    const msgJson = JSON.stringify({ templateType: msgType, ...card })
    return addLeaveMsg({ doctorId: userId, fromUserId: userId, toUserId, msgType, msgJson, serviceType: 'DRUGSE', key: `${attempt.value} ${card.id}` })
  }
}
