import { defineStore } from 'pinia'
import { watch } from 'vue'
import type { Command } from '@/common/agreed'
import { on } from '@/common/bus'
import { toDate } from '@/common/dates'
import { gathered } from '@/common/gathered'
import { newest } from '@/common/newest'
import { rowsOf } from '@/common/records'
import { renewal } from '@/common/renewal'
import { getConversationList, getMessageGroupCnt, type Reader } from '@/features/messages/api'
import type { MessageGroup, MessageGroupId, UserMessage } from '@/features/messages/records'
import type { BoardService } from '@/platform/chat/records'
import { localNotice } from '@/platform/device'
import { $simpleToast } from '@/platform/notices'
import type { PageLink } from '@/platform/pages'
import { readJson } from '@/platform/socket'
import { areTabsSeen, setTabBadge } from '@/platform/stack'
import { readAllMes } from './api'
import { queryAssistantLeaveMsgPageList, queryLeaveMsgPageList, type LeaveMessage, type NewLeaveMessage } from './boardApi'
import { isStillHere, useUser } from './user'

/** The messages of one board's owner. */
export interface LeaveMsgGroup {
  doctorId: string
  doctorName: string
  messageList: LeaveMessage[]
}

export interface LeaveMsgSummary {
  /** Whose boards these are, where it isn't all of them. */
  service?: BoardService
  unReadNum: number
  list: LeaveMsgGroup[]
  /** The latest unread message. */
  lastMessage: LeaveMessage | null
}

/** One group for each owner, in the order in which the owners first appear. */
export function summaryOf(rows: LeaveMessage[]): LeaveMsgSummary {
  const groups = new Map<string, LeaveMsgGroup>()
  for (const row of rows) {
    const group = groups.get(row.doctorUserId) ?? { doctorId: row.doctorUserId, doctorName: row.doctorName, messageList: [] }
    group.messageList.push(row)
    groups.set(row.doctorUserId, group)
  }
  const unread = rows.filter(({ unReadCnt }) => unReadCnt)
  const latest = (one: LeaveMessage | null, other: LeaveMessage) => (one && toDate(one.sendTime) >= toDate(other.sendTime) ? one : other)
  return {
    unReadNum: unread.reduce((sum, { unReadCnt }) => sum + unReadCnt, 0),
    list: [...groups.values()],
    lastMessage: unread.reduce<LeaveMessage | null>(latest, null),
  }
}

/** The answer to an older question would bring back what has been read since. */
const [askBoards, askNotices, askChats] = [newest(), newest(), newest()]

/** The signed-in person, as the message centre is asked for them. */
export const messageReader = (): Reader => ({ appId: 'NORMAL', roleId: useUser().role })

const isSomebodyHere = () => !!useUser().userId
const renewChats = renewal(() => useMessages().readChats(), isSomebodyHere)
/** Something came or was read in the chats, and nobody has counted since. */
let isCountDue = false

/** What reached the user and waits to be read. */
export const useMessages = defineStore('messages', {
  state: () => ({
    /** The last message of each board. */
    boards: [] as LeaveMessage[],
    /** Unread messages in chats. */
    unreadChats: 0,
    /** The notices of the message centre, by their kinds. */
    groups: [] as MessageGroup[],
  }),
  getters: {
    /** The boards of pharmacists, or those of the internet hospital's doctors. */
    ofService:
      ({ boards }) =>
      (service: BoardService): LeaveMsgSummary => ({ service, ...summaryOf(boards.filter(({ serviceType = 'DRUGSE' }) => serviceType === service)) }),
    leaveMsg: ({ boards }) => summaryOf(boards),
    unread(): number {
      return this.leaveMsg.unReadNum + this.unreadChats
    },
    unreadNotices: ({ groups }) => groups.reduce((sum, { count }) => sum + count, 0),
  },
  actions: {
    async loadBoards() {
      const { who, isAssistant } = useUser()
      if (!who.id) return []
      // All of them: an old board may have waited longest.
      const query = { cloudUserId: who.id, pageNo: 1, pageSize: 0 }
      const isNews = askBoards()
      const boards = rowsOf(await (isAssistant ? queryAssistantLeaveMsgPageList : queryLeaveMsgPageList)(query))
      if (isStillHere(who) && isNews()) this.boards = boards
      return boards
    },
    async loadNotices() {
      const { who } = useUser()
      const isNews = askNotices()
      const groups = who.id ? ((await getMessageGroupCnt(messageReader())) ?? []) : []
      if (isStillHere(who) && isNews()) this.groups = groups
      return groups
    },
    /** Marks all notices as read, or those of a kind. */
    async readNotices(msgType?: MessageGroupId) {
      await readAllMes({ ...messageReader(), msgType })
      await this.loadNotices().catch(() => {})
    },
    /** The tabs alone show the number. Below other pages it waits for the way back: it takes the whole list, which is long for doctors. */
    async countChats() {
      isCountDue = !areTabsSeen()
      if (!isCountDue) await renewChats()
    },
    async readChats() {
      const { who } = useUser()
      const isNews = askChats()
      const chats = await getConversationList({})
      if (isStillHere(who) && isNews()) this.unreadChats = rowsOf(chats).reduce((sum, chat) => sum + chat.unreadCount, 0)
    },
  },
})

/** Those of doses tell their users more. */
const DOSES: MessageGroupId = '41'

/** As a badge shows it; none for nothing. */
export const badgeText = (count: number) => (count ? (count > 99 ? '99+' : String(count)) : undefined)

let started = false

/** With what a notice comes, or is over: others may have done what it asked for. */
const notices: Command[] = [
  'CMD_ADVISED_DRUGS',
  'CMD_DOCTOR_NEWS',
  'CMD_MESSAGES_NEW',
  'CMD_MESSAGES_READ',
  'CMD_CONSULTATIONS',
  'CMD_DELIVERY',
  'CMD_DRUG_PLANS',
  'CMD_ONLINE_SHOP',
  'CMD_STOCKING',
]

/** Keeps up with what arrives, and marks the tabs that lead to it: that of the messages; for doctors their home, and where their message centre is. */
export function followMessages() {
  if (started) return
  started = true
  const user = useUser()
  const messages = useMessages()
  const loadBoards = gathered(renewal(() => messages.loadBoards(), isSomebodyHere))
  const countChats = gathered(messages.countChats)
  const loadNotices = gathered(renewal(() => messages.loadNotices(), isSomebodyHere))
  on('pushRestored', () => {
    loadBoards()
    countChats()
    loadNotices()
  })
  on('TIMChat_ChatGlobalCMDMessageEvent', ({ templateType }) => notices.includes(templateType) && loadNotices())
  on('TIMChat_ChatGlobalCMDMessageEvent', loadBoards)
  on('TIMChat_ChatGlobalMessageEvent', countChats)
  on('TIMChat_ChatGlobalCMDMessageEvent', ({ templateType }) => templateType === 'CMD_MESSAGES_READ' && countChats())
  // Who doesn't see the app finds among the phone's notices what others write, in chats and on boards, and what became of the own affairs.
  const tell = (...link: PageLink) => document.hidden && void localNotice('您有一条新消息', link)
  const tellOfWriter = (from?: string) => tell('/pages/doctorIM/pushMessage', { from })
  on('TIMChat_ChatGlobalMessageEvent', message => message && !message.isChanged && message.fromUserId !== user.userId && tellOfWriter(message.chatId))
  on('TIMChat_ChatGlobalCMDMessageEvent', ({ templateType, custom }) => {
    if (templateType !== 'CMD_IHOSP_LEAVE_MSG') return
    const { fromUserId, toUserId, doctorId } = readJson<Partial<NewLeaveMessage>>(custom) ?? {}
    // Whoever answers in the owner's name hears of the customer, not of the others' answers.
    if (toUserId === user.userId || (toUserId === doctorId && fromUserId !== user.userId)) tellOfWriter(fromUserId)
  })
  on('TIMChat_ChatGlobalCMDMessageEvent', ({ templateType, custom }) => {
    const isDose = readJson<Partial<UserMessage>>(custom)?.msgType === DOSES
    if (templateType === 'CMD_MESSAGES_NEW' && !isDose) tell('/pages/new-message/index')
  })
  // A dose is due: its user is told now, whatever is on the screen.
  on('TIMChat_ChatGlobalCMDMessageEvent', ({ templateType, custom }) => {
    if (templateType !== 'CMD_DRUG_NOTIFY') return
    const { txt }: { txt: string } = JSON.parse(custom)
    if (document.hidden) void localNotice(txt, ['/pages/drug-remind/index', { tabIndex: '1' }])
    else $simpleToast(txt, 'bottom', 5000)
  })
  watch(areTabsSeen, () => isCountDue && countChats())
  watch(() => user.isAssistant, loadBoards)
  const mark = (tab: number, count: number) => setTabBadge(tab, badgeText(count))
  watch(
    () => [messages.unread, messages.unreadNotices],
    ([written, noticed]) => {
      if (user.role !== 'DOCTOR') return mark(1, written + noticed)
      mark(0, written)
      mark(2, noticed)
    },
  )
}
