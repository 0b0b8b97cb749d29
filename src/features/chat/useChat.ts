import { computed, ref, shallowRef } from 'vue'
import { useEvent } from '@/common/bus'
import { isOutOfReach, messageOf } from '@/common/request'
import { $simpleToast } from '@/common/ui'
import { whenSeen } from '@/components/whenSeen'
import { readMessages } from '@/platform/chat/client'
import type { ChatMessage } from '@/platform/chat/records'
import { onShow, usePage } from '@/platform/page'
import { untilAnswered } from '@/platform/patience'
import { useMessages } from '@/store/messages'
import type { Outgoing } from '@/store/outgoing'
import { useUser } from '@/store/user'
import { getChatInfo } from './api'
import { merged, wordingOf, type ShownMessage } from './messages'
import type { ChatInfo } from './records'
import { useOutbox } from './useOutbox'

const PAGE = 20

/** The messages of one chat, kept up to date while its page lives. What is written belongs to the consultation that is chosen at that moment. */
export function useChat(chatId: string, orderId: () => string | undefined) {
  const page = usePage()
  const { userId, role } = useUser()
  const info = ref<ChatInfo>()
  const messages = shallowRef<ChatMessage[]>([])
  const more = ref(true)

  const outbox = useOutbox(() => ({ chatId, orderId: orderId() }))

  function merge(found: ChatMessage[]) {
    messages.value = merged(messages.value, found)
    outbox.settle(found)
  }

  /** Up to here nothing is missing. A single message that arrives by itself doesn't tell that. */
  let complete: number | undefined
  /** Fetches what came since; the server takes it as seen. */
  async function catchUp() {
    const found = await readMessages({ chatId, after: complete })
    if (!complete) more.value = found.length === PAGE
    complete = found.at(-1)?.id ?? complete
    merge(found)
  }

  /** The first messages are on their way. */
  let arriving: Promise<void> | undefined
  async function older() {
    if (!complete) return arriving ?? catchUp()
    const found = await readMessages({ chatId, before: messages.value[0]?.id })
    merge(found)
    more.value = found.length === PAGE
  }

  const readInfo = async () => void (info.value = await getChatInfo({ chatId }))
  /** Without its members a chat has neither its order nor its tools. */
  const isUnknown = ref(false)
  async function describe() {
    await untilAnswered(readInfo, () => true, 3)
    isUnknown.value = !info.value
  }

  async function load() {
    try {
      arriving = catchUp()
      await Promise.all([info.value || describe(), arriving])
      // An assistant joined.
      const writer = messages.value.at(-1)?.fromUserId
      if (writer && !info.value?.members.some(member => member.userId === writer)) await describe()
      void useMessages().countChats()
    } catch (error) {
      if (!complete) $simpleToast(messageOf(error))
    } finally {
      arriving = undefined
    }
  }
  const hear = whenSeen(load)
  useEvent('TIMChat_ChatGlobalMessageEvent', message => {
    if (message && message.chatId !== chatId) return
    if (message) merge([message])
    hear()
  })

  /** An assistant who no longer serves the doctor has no business here. */
  async function leaveIfRefused(error: unknown) {
    if (!isOutOfReach(error)) return
    $simpleToast('您已不在该会话中')
    await page.close()
  }
  const checkMembers = whenSeen(() => readInfo().catch(leaveIfRefused))
  useEvent('TIMChat_ChatGlobalCMDMessageEvent', ({ templateType }) => templateType === 'CMD_CONSULTATIONS' && checkMembers())
  onShow(() => {
    // A chat that lay below a tool's page has heard nothing of them.
    if (info.value) checkMembers()
    void load()
  })

  const members = computed(() => info.value?.members ?? [])
  const senderOf = (id: string, name = '', picture?: string) => {
    const member = members.value.find(member => member.userId === id)
    return { userId: id, name, picture, isDoctor: member ? member.role !== 'PATIENT' : role === 'DOCTOR', ihospDoctorId: member?.ihospDoctorId }
  }
  const shownOutgoing = ({ key, time, body, receiver }: Outgoing): ShownMessage => {
    const me = members.value.find(member => member.userId === userId)
    return { key, time, body, orderId: 'orderId' in receiver ? receiver.orderId : undefined, own: true, sender: senderOf(userId, me?.userName, me?.headImgUrl) }
  }
  /** Another one for other members: they tell who is a doctor. */
  const wording = computed(
    () =>
      members.value &&
      wordingOf<ChatMessage>(({ id, time, body, fromUserId, fromUserName, fromUserHeadUrl, key, orderId, subject }) => ({
        key: key ?? id,
        time,
        body,
        orderId,
        subject,
        own: fromUserId === userId,
        sender: senderOf(fromUserId, fromUserName, fromUserHeadUrl),
      })),
  )
  const hasArrived = ({ key }: Outgoing) => !!messages.value.findLast(message => message.key === key)

  return {
    info,
    isUnknown,
    load,
    more,
    older,
    outbox,
    /** Those that arrived, and below them those on their way. */
    shown: computed((): ShownMessage[] => [
      ...messages.value.map(wording.value),
      ...outbox.sent.value.filter(item => !hasArrived(item)).map(shownOutgoing),
      ...outbox.waiting.value.map(outgoing => ({ ...shownOutgoing(outgoing), outgoing })),
    ]),
  }
}
