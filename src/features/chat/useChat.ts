import { computed, ref, shallowRef } from 'vue'
import { useEvent } from '@/common/bus'
import { renewal } from '@/common/renewal'
import { isOutOfReach, messageOf } from '@/common/request'
import { $simpleToast } from '@/common/ui'
import { whenLookedAt } from '@/components/whenLookedAt'
import { whenSeen } from '@/components/whenSeen'
import { readMessages, SignedOut } from '@/platform/chat/client'
import type { ChatMessage, CurChat } from '@/platform/chat/records'
import { onShow, usePage, useSeen } from '@/platform/page'
import { untilAnswered } from '@/platform/patience'
import { useMessages } from '@/store/messages'
import { useUser } from '@/store/user'
import { merged, wordingOf, type ShownMessage } from './messages'
import { useOutbox } from './useOutbox'
import { whoMeets, type Meeting } from './whoMeets'

const PAGE = 20

/** The messages of one chat, kept up to date while its page lives. What is written belongs to the consultation that is chosen at that moment. */
export function useChat(chat: CurChat) {
  const { userId: chatId } = chat
  const page = usePage()
  const { userId, role } = useUser()
  const info = ref<Meeting>()
  const messages = shallowRef<ChatMessage[]>([])
  const more = ref(true)

  const outbox = useOutbox(() => ({ chatId, orderId: chat.orderId }), {
    read: messages,
    wording({ key, time, body, receiver }) {
      const me = members.value.find(member => member.userId === userId)
      return { key, time, body, orderId: 'orderId' in receiver ? receiver.orderId : undefined, own: true, sender: senderOf(userId, me?.userName, me?.headImgUrl) }
    },
  })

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

  const readInfo = async () => void (info.value = await whoMeets(chat))
  /** Without its members a chat has neither its order nor its tools. */
  const isUnknown = ref(false)
  async function describe() {
    await untilAnswered(readInfo, () => true, 3)
    isUnknown.value = !info.value
  }

  const load = renewal(async () => {
    try {
      arriving = catchUp()
      await Promise.all([info.value || describe(), arriving])
      // An assistant joined.
      const writer = messages.value.at(-1)?.fromUserId
      if (writer && !info.value?.isUntold && !info.value?.members.some(member => member.userId === writer)) await describe()
      void useMessages().countChats()
    } catch (error) {
      if (error instanceof SignedOut) return
      // Without any message the list itself offers to ask again.
      if (complete) throw error
      $simpleToast(messageOf(error))
    } finally {
      arriving = undefined
    }
  }, useSeen())
  const hear = whenLookedAt(load)
  useEvent('TIMChat_ChatGlobalMessageEvent', message => {
    if (message && message.chatId !== chatId) return
    if (message) merge([message])
    hear()
  })

  /** An assistant who no longer serves the doctor has no business here. */
  async function leaveIfRefused(error: unknown) {
    if (!isOutOfReach(error)) throw error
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
    // Whoever joins the patient comes to treat them.
    return { userId: id, name, picture, isDoctor: info.value ? member?.role !== 'PATIENT' : role === 'DOCTOR', ihospDoctorId: member?.ihospDoctorId }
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

  return {
    info,
    isUnknown,
    load,
    more,
    older,
    outbox,
    /** Those that arrived, and below them those on their way. */
    shown: computed((): ShownMessage[] => [...messages.value.map(wording.value), ...outbox.shown.value]),
  }
}
