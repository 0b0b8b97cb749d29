import { useEvent } from '@/common/bus'
import { toDate } from '@/common/dates'
import { enterpriseId } from '@/common/settings'
import { isOwners, type CardType, type CurGuestbook, type MessageBody } from '@/platform/chat/records'
import { readJson } from '@/platform/socket'
import { queryLeaveMsgDtPageList, type LeaveMessage } from '@/store/boardApi'
import { useMessages } from '@/store/messages'
import { useUser } from '@/store/user'
import { cards } from './cards'
import { useLog } from './useLog'

/** What is no card that this app knows shows its text. */
function bodyOf({ msgType, msgJson }: LeaveMessage): MessageBody {
  if (msgType === 'LEAVE_MSG_TYPE_IMG') return { type: 'IMAGE', content: { url: msgJson } }
  const card = msgType in cards && readJson<never>(msgJson)
  if (card) return { type: msgType as CardType, content: card }
  return msgType === 'LEAVE_MSG_TYPE_URL' ? { type: msgType, content: { url: msgJson } } : { type: 'TEXT', content: msgJson }
}

/** The messages of one leave-message board. */
export function useBoard(board: CurGuestbook) {
  const { toUserId, doctorId, ihospDoctorId, serviceType } = board
  const { userInfo, userId } = useUser()
  /** Whoever answers for the owner writes in the owner's name. */
  const self = isOwners(board) ? doctorId : userId

  const log = useLog<LeaveMessage>({
    receiver: { fromUserId: self, toUserId, doctorId, ihospDoctorId, serviceType },
    self: { userId: self, name: userInfo.userName ?? '', picture: userInfo.headImgUrl, isDoctor: self === doctorId },
    pageSize: 20,
    async query(page) {
      // From the other side to this one, as the server wants it.
      const asked = { fromUserId: toUserId, toUserId: self, ownerId: doctorId, ...page, serviceType }
      const found = await queryLeaveMsgDtPageList({ ...asked, enterpriseId: serviceType === 'DRUGSE' ? undefined : enterpriseId })
      useMessages()
        .loadBoards()
        .catch(() => {})
      return found
    },
    wording: row => ({
      key: row.id,
      time: toDate(row.sendTime).getTime(),
      body: bodyOf(row),
      own: row.fromUserId === self,
      sender: { userId: row.fromUserId, name: row.fromUserName, picture: row.fromUserHeadUrl, isDoctor: row.fromUserId === row.doctorUserId, ihospDoctorId: row.ihospDoctorId },
    }),
  })

  useEvent('TIMChat_ChatGlobalCMDMessageEvent', ({ templateType, custom }) => {
    if (templateType !== 'CMD_IHOSP_LEAVE_MSG') return
    // The board is read again anyway once a message has left from here.
    const isOnItsWay = log.outbox.waiting.value.length && readJson<{ fromUserId: string }>(custom)?.fromUserId === self
    if (!isOnItsWay) log.hear()
  })

  return log
}
