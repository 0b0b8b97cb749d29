import { computed, ref } from 'vue'
import { useEvent } from '@/common/bus'
import { toDate } from '@/common/dates'
import type { CurGuestbook, MessageBody } from '@/platform/chat/records'
import { onShow, usePage } from '@/platform/page'
import type { LeaveMessage, LeaveMsgType } from '@/store/imApi'
import { useUser } from '@/store/user'
import { press } from './buttons'
import type { ShownMessage } from './messages'
import { useOutbox } from './useOutbox'

const PAGE = 20

/** A card that can't be read leaves its text. */
function bodyOf({ msgType, msgJson }: LeaveMessage): MessageBody {
  if (msgType === 'LEAVE_MSG_TYPE_TXT') return { type: 'TEXT', content: msgJson }
  if (msgType === 'LEAVE_MSG_TYPE_IMG') return { type: 'IMAGE', content: { url: msgJson } }
  try {
    return { type: msgType, content: JSON.parse(msgJson) }
  } catch {
    return { type: 'TEXT', content: msgJson }
  }
}

/** How a message travels to a board. */
function noteOf({ type, content }: MessageBody): { msgType: LeaveMsgType; msgJson: string } {
  if (type === 'TEXT') return { msgType: 'LEAVE_MSG_TYPE_TXT', msgJson: content }
  if (type === 'IMAGE') return { msgType: 'LEAVE_MSG_TYPE_IMG', msgJson: content.url }
  return { msgType: type as LeaveMsgType, msgJson: JSON.stringify({ templateType: type, ...content }) }
}

/** The messages of one leave-message board, kept up to date while its page lives. */
export function useBoard({ toUserId, doctorId, ihospDoctorId, isAss, serviceType }: CurGuestbook) {
  const page = usePage()
  const { userInfo, userId } = useUser()
  /** Whoever answers for the owner writes in the owner's name. */
  const self = isAss ? doctorId : userId
  const rows = ref<LeaveMessage[]>([])
  const more = ref(false)

  async function load(pageNo = 1) {
    const { dataList = [] } = await press({ type: 'EventType_QueryLeaveMsg', fromUserId: self, toUserId, pageNo, serviceType })
    const byId = new Map([...rows.value, ...dataList].map(row => [row.id, row]))
    rows.value = [...byId.values()].sort((one, other) => Number(one.id) - Number(other.id))
    if (pageNo > 1 || rows.value.length <= PAGE) more.value = dataList.length === PAGE
  }

  const older = () => load(Math.floor(rows.value.length / PAGE) + 1)

  const outbox = useOutbox(async body => {
    await press({ type: 'EventType_addLeaveMsg', fromUserId: self, toUserId, doctorId, ihospDoctorId, serviceType, ...noteOf(body) })
    await load()
  }, '留言板')

  const refresh = () => void load().catch(() => {})
  onShow(refresh)
  useEvent('TIMChat_ChatGlobalCMDMessageEvent', ({ templateType }) => templateType === 'CMD_IHOSP_LEAVE_MSG' && page.visible && refresh())
  useEvent('pushRestored', refresh)

  return {
    more,
    older,
    outbox,
    shown: computed((): ShownMessage[] => [
      ...rows.value.map(row => ({
        key: row.id,
        time: toDate(row.sendTime).getTime(),
        body: bodyOf(row),
        own: row.fromUserId === self,
        sender: { userId: row.fromUserId, name: row.fromUserName, picture: row.fromUserHeadUrl, isDoctor: row.fromUserId === row.doctorUserId, ihospDoctorId: row.ihospDoctorId },
      })),
      ...outbox.items.value.map(outgoing => ({
        key: outgoing.key,
        time: outgoing.time,
        body: outgoing.body,
        own: true,
        sender: { userId: self, name: userInfo?.userName ?? '', picture: userInfo?.headImgUrl, isDoctor: self === doctorId },
        outgoing,
      })),
    ]),
  }
}
