/*
 * Loads the signed-in user's conversation rows and lets a row be opened or removed. Showing the
 * page, a change of the chat's sign-in state and chat events lead to the same reload of one shared
 * list. Opening asks for the row's order first, so that the chat gets its doctors; removing ends
 * with a reload.
 */
import { computed, watch } from 'vue'
import { useEvent } from '@/common/bus'
import { ifThere } from '@/common/request'
import { useLoad } from '@/components/useLoad'
import { useSubmit } from '@/components/useSubmit'
import { whenSeen } from '@/components/whenSeen'
import { getOrderInfo } from '@/features/consultations/api'
import type { ConsultOrder } from '@/features/consultations/records'
import { openChat } from '@/platform/chat'
import { onShow, usePage } from '@/platform/page'
import { isForChat, useOutgoing } from '@/store/outgoing'
import { useTxIm } from '@/store/txIm'
import { delConversation, getConversationList } from './api'
import type { ImConversation } from './records'

/** All doctors of an order, its own one last. */
const doctorsOf = ({ orderSvcDetail: service }: ConsultOrder) => service && [...(service.memberList ?? []), { doctorId: service.doctorId, ihospDoctorId: service.ihospDoctorId }]

/** The signed-in user's conversations, as the chat lists them. */
export function useConversations() {
  const txIm = useTxIm()
  const page = usePage()
  const outgoing = useOutgoing()
  const list = useLoad(async () => (await ifThere(getConversationList({}))) ?? [], { report: false, keep: 'conversations' })

  // While `isLogin` is false the `&&` stops before any request, which is why a change of `isLogin`
  // calls this again. `void` drops the result: callers can wait for the end but get no value.
  const load = async () => void (txIm.isLogin && (await list.reload()))
  onShow(load)
  watch(() => txIm.isLogin, load)
  const hear = whenSeen(load)
  useEvent('TIMChat_ChatGlobalMessageEvent', hear)
  // Of the command events just the one about read messages leads to a reload, as it can change the
  // unread counts.
  useEvent('TIMChat_ChatGlobalCMDMessageEvent', ({ templateType }) => templateType === 'CMD_MESSAGES_READ' && hear())

  /** What the user has written there and couldn't send yet. */
  const unsentIn = ({ userID }: ImConversation) => outgoing.own.filter(({ receiver }) => isForChat(userID)(receiver))

  const remove = useSubmit(async (conversation: ImConversation) => {
    const { conversationID, lastMessageId } = conversation
    await delConversation({ conversationID, lastMessageId })
    // Runs after the deletion has succeeded: if that call throws, the unsent texts for this user
    // are kept.
    unsentIn(conversation).forEach(outgoing.discard)
    await load()
  })

  const open = useSubmit(async (conversation: ImConversation) => {
    const { orderId, userID: userId, showName: userName } = conversation
    const order = orderId ? await getOrderInfo({ id: orderId }) : undefined
    // The user may have left while the order was being fetched; then the row stays as it was and
    // no chat opens over another page.
    if (!page.visible) return
    // Changes the given row in place, so its status is current without a reload.
    if (order) conversation.orderStatus = order.orderStatus
    await openChat({ userId, userName, userRole: 'NORMAL', orderId, memberList: order && doctorsOf(order) })
  })

  /** The list as long as it isn't there: it waits for the chat's sign-in too. */
  const arriving = computed(() => (list.data ? undefined : { data: undefined, error: list.error, busy: !list.error || list.busy, reload: list.reload }))

  return { conversations: computed(() => list.data ?? []), arriving, load, open, remove }
}
