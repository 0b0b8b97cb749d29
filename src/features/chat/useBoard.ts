import { computed, ref, shallowRef } from 'vue'
import { useEvent } from '@/common/bus'
import { toDate } from '@/common/dates'
import { rowsOf } from '@/common/records'
import { messageOf } from '@/common/request'
import { enterpriseId } from '@/common/settings'
import { whenSeen } from '@/components/whenSeen'
import type { CardType, CurGuestbook, MessageBody } from '@/platform/chat/records'
import { toast } from '@/platform/notices'
import { onShow } from '@/platform/page'
import { readJson } from '@/platform/socket'
import { queryLeaveMsgDtPageList, type LeaveMessage } from '@/store/boardApi'
import { useMessages } from '@/store/messages'
import { useUser } from '@/store/user'
import { cards } from './cards'
import { merged, wordingOf, type ShownMessage } from './messages'
import type { Outgoing } from './outgoing'
import { useOutbox } from './useOutbox'

const PAGE = 20

/** What is no card that this app knows shows its text. */
function bodyOf({ msgType, msgJson }: LeaveMessage): MessageBody {
  if (msgType === 'LEAVE_MSG_TYPE_IMG') return { type: 'IMAGE', content: { url: msgJson } }
  const card = msgType in cards && readJson<never>(msgJson)
  if (card) return { type: msgType as CardType, content: card }
  return msgType === 'LEAVE_MSG_TYPE_URL' ? { type: msgType, content: { url: msgJson } } : { type: 'TEXT', content: msgJson }
}

/** The messages of one leave-message board, kept up to date while its page lives. */
export function useBoard({ toUserId, doctorId, ihospDoctorId, isAss, serviceType }: CurGuestbook) {
  const { userInfo, userId } = useUser()
  /** Whoever answers for the owner writes in the owner's name. */
  const self = isAss ? doctorId : userId
  const rows = shallowRef<LeaveMessage[]>([])
  const more = ref(true)
  const outbox = useOutbox(() => ({ fromUserId: self, toUserId, doctorId, ihospDoctorId, serviceType }))

  async function load(pageNo = 1) {
    const included = pageNo === 1 ? [...outbox.sent.value] : []
    // From the other side to this one, as the server wants it.
    const query = { fromUserId: toUserId, toUserId: self, pageNo, pageSize: PAGE, serviceType, enterpriseId: serviceType === 'DRUGSE' ? undefined : enterpriseId }
    const dataList = rowsOf(await queryLeaveMsgDtPageList(query))
    void useMessages().loadBoards()
    rows.value = merged(rows.value, dataList)
    outbox.settle(dataList)
    outbox.sent.value = outbox.sent.value.filter(item => !included.includes(item))
    if (pageNo > 1 || rows.value.length <= PAGE) more.value = dataList.length === PAGE
  }

  const older = async () => void (rows.value.length && (await load(Math.floor(rows.value.length / PAGE) + 1)))

  const refresh = () =>
    load().catch(error => {
      if (rows.value.length) return
      more.value = false
      toast(messageOf(error))
    })
  onShow(refresh)
  const hear = whenSeen(refresh)
  useEvent('TIMChat_ChatGlobalCMDMessageEvent', ({ templateType, custom }) => {
    if (templateType !== 'CMD_IHOSP_LEAVE_MSG') return
    // The board is read again anyway once a message has left from here.
    const isOnItsWay = outbox.waiting.value.length && readJson<{ fromUserId: string }>(custom)?.fromUserId === self
    if (!isOnItsWay) hear()
  })
  useEvent('messageSent', () => outbox.sent.value.length && refresh())
  useEvent('pushRestored', hear)

  const shownOutgoing = ({ key, time, body }: Outgoing): ShownMessage => ({
    key,
    time,
    body,
    own: true,
    sender: { userId: self, name: userInfo.userName ?? '', picture: userInfo.headImgUrl, isDoctor: self === doctorId },
  })

  const wording = wordingOf<LeaveMessage>(row => ({
    key: row.id,
    time: toDate(row.sendTime).getTime(),
    body: bodyOf(row),
    own: row.fromUserId === self,
    sender: { userId: row.fromUserId, name: row.fromUserName, picture: row.fromUserHeadUrl, isDoctor: row.fromUserId === row.doctorUserId, ihospDoctorId: row.ihospDoctorId },
  }))

  return {
    more,
    older,
    outbox,
    shown: computed((): ShownMessage[] => [
      ...rows.value.map(wording),
      ...outbox.sent.value.map(shownOutgoing),
      ...outbox.waiting.value.map(outgoing => ({ ...shownOutgoing(outgoing), outgoing })),
    ]),
  }
}
