import { computed, ref } from 'vue'
import { useEvent } from '@/common/bus'
import { toDate } from '@/common/dates'
import { messageOf } from '@/common/request'
import type { CardType, CurGuestbook, MessageBody } from '@/platform/chat/records'
import { toast } from '@/platform/notices'
import { onShow, usePage } from '@/platform/page'
import { readJson } from '@/platform/socket'
import type { LeaveMessage, LeaveMsgType } from '@/store/imApi'
import { useUser } from '@/store/user'
import { press } from './buttons'
import { cards } from './cards'
import type { ShownMessage } from './messages'
import { useOutbox } from './useOutbox'

const PAGE = 20

/** What is no card that this app knows shows its text. */
function bodyOf({ msgType, msgJson }: LeaveMessage): MessageBody {
  if (msgType === 'LEAVE_MSG_TYPE_IMG') return { type: 'IMAGE', content: { url: msgJson } }
  const card = msgType in cards && readJson<never>(msgJson)
  if (card) return { type: msgType as CardType, content: card }
  return msgType === 'LEAVE_MSG_TYPE_URL' ? { type: msgType, content: { url: msgJson } } : { type: 'TEXT', content: msgJson }
}

/** How a message travels to a board. */
function noteOf({ type, content }: MessageBody): { msgType: LeaveMsgType; msgJson: string } {
  if (type === 'TEXT') return { msgType: 'LEAVE_MSG_TYPE_TXT', msgJson: content }
  if (type === 'IMAGE') return { msgType: 'LEAVE_MSG_TYPE_IMG', msgJson: content.url }
  return { msgType: type as LeaveMsgType, msgJson: JSON.stringify({ templateType: type, ...content }) }
}

/** What the server took from this phone. */
const taken = new Set<string>()

/** The messages of one leave-message board, kept up to date while its page lives. */
export function useBoard({ toUserId, doctorId, ihospDoctorId, isAss, serviceType }: CurGuestbook) {
  const page = usePage()
  const { userInfo, userId } = useUser()
  /** Whoever answers for the owner writes in the owner's name. */
  const self = isAss ? doctorId : userId
  const rows = ref<LeaveMessage[]>([])
  const more = ref(true)

  /** Messages from here that are among the rows by now. */
  const landed = ref(new Set<string>())

  async function load(pageNo = 1) {
    const included = [...taken]
    const { dataList = [] } = await press({ type: 'EventType_QueryLeaveMsg', fromUserId: self, toUserId, pageNo, serviceType })
    const byId = new Map([...rows.value, ...dataList].map(row => [row.id, row]))
    rows.value = [...byId.values()].sort((one, other) => Number(one.id) - Number(other.id))
    landed.value = new Set(included)
    if (pageNo > 1 || rows.value.length <= PAGE) more.value = dataList.length === PAGE
  }

  const older = async () => void (rows.value.length && (await load(Math.floor(rows.value.length / PAGE) + 1)))

  async function deliver(body: MessageBody, key: string) {
    if (!taken.has(key)) await press({ type: 'EventType_addLeaveMsg', fromUserId: self, toUserId, doctorId, ihospDoctorId, serviceType, requestKey: key, ...noteOf(body) })
    taken.add(key)
    await load()
  }
  const outbox = useOutbox(`${toUserId} ${doctorId}`, deliver, '留言板')

  const refresh = () =>
    void load().catch(error => {
      if (rows.value.length) return
      more.value = false
      toast(messageOf(error))
    })
  onShow(refresh)
  useEvent('TIMChat_ChatGlobalCMDMessageEvent', ({ templateType, custom }) => {
    if (templateType !== 'CMD_IHOSP_LEAVE_MSG' || !page.visible) return
    // The board is read again anyway once a message has left from here.
    const isOnItsWay = outbox.items.value.length && readJson<{ fromUserId: string }>(custom)?.fromUserId === self
    if (!isOnItsWay) refresh()
  })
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
      ...outbox.items.value.filter(({ key }) => !landed.value.has(key)).map(outgoing => ({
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
