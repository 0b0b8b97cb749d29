import { defineStore } from 'pinia'
import { emit } from '@/common/bus'
import { toDate } from '@/common/dates'
import type { CmdMessage } from '@/common/push'
import { messageOf } from '@/common/request'
import { enterpriseId } from '@/common/settings'
import { $storage } from '@/common/storage'
import { userLogin, userLogout } from '@/platform/chat/client'
import type { ChatEvent, ChatMessage, CurChat, CurGuestbook } from '@/platform/chat/records'
import { onNetworkChange } from '@/platform/network'
import { toast } from '@/platform/notices'
import type { SocketState } from '@/platform/socket'
import { setTabBadge } from '@/platform/stack'
import * as api from './imApi'
import { isStillHere, useUser, type Role, type Who } from './user'

export type ImRole = Role | 'PHARMACIST'

declare module '@/common/bus' {
  interface AppEvents {
    /** A chat message arrived; null when the connection is back and some may have been missed. */
    TIMChat_ChatGlobalMessageEvent: ChatMessage | null
    /** A command of the chat server, such as "CMD_IHOSP_LEAVE_MSG" for a new leave message. */
    TIMChat_ChatGlobalCMDMessageEvent: { templateType: string; custom: string }
  }
}

/** The messages of one board's owner. */
export interface LeaveMsgGroup {
  doctorId: string
  doctorName: string
  messageList: api.LeaveMessage[]
}

export interface LeaveMsgSummary {
  unReadNum: number
  list: LeaveMsgGroup[]
  /** The latest unread message. */
  lastMessage: api.LeaveMessage | null
}

interface State {
  txSign: api.TxSign | null
  isLogin: boolean
  /** 0 connected, 1 connecting, 2 lost. */
  netStatus: number
  /** 1 logged in, 2 logging in, 3 failed. */
  loginStatus: number
  /** -1 normal, 0 signed in on another phone, 1 could not reconnect, 2 signature expired. */
  userStatus: number
  role: ImRole | ''
  isPh: boolean
  isAss: boolean
  assInfo: Partial<api.AssistantInfo>
  /** The chat and the board that were opened last, also before a restart. */
  curChat: CurChat | null
  curGuestbook: CurGuestbook | null
  /** What the doctor of the open chat offers, or the signed-in doctor. */
  serviceList: api.ServiceKind[]
  /** Paid consultations that wait for the doctor. */
  newJieZhenNum: number
  /** Unread leave messages. */
  messageBoard: number
  leaveMsg: LeaveMsgSummary
}

const netStatuses: Record<SocketState, number> = { open: 0, connecting: 1, lost: 2 }
const noMessages = (): LeaveMsgSummary => ({ unReadNum: 0, list: [], lastMessage: null })

/** One group for each owner, in the order in which the owners first appear. */
export function summaryOf(rows: api.LeaveMessage[]): LeaveMsgSummary {
  const groups = new Map<string, LeaveMsgGroup>()
  for (const row of rows) {
    const group = groups.get(row.doctorUserId) ?? { doctorId: row.doctorUserId, doctorName: row.doctorName, messageList: [] }
    group.messageList.push(row)
    groups.set(row.doctorUserId, group)
  }
  const unread = rows.filter(({ unReadCnt }) => unReadCnt)
  const latest = (one: api.LeaveMessage | null, other: api.LeaveMessage) => (one && toDate(one.sendTime) >= toDate(other.sendTime) ? one : other)
  return {
    unReadNum: unread.reduce((sum, { unReadCnt }) => sum + unReadCnt, 0),
    list: [...groups.values()],
    lastMessage: unread.reduce<api.LeaveMessage | null>(latest, null),
  }
}

let signedIn = ''

/** The bridge between the chat and the app. */
export const useTxIm = defineStore('txIm', {
  state: (): State => ({
    txSign: null,
    isLogin: false,
    netStatus: 0,
    loginStatus: 1,
    userStatus: -1,
    role: '',
    isPh: false,
    isAss: false,
    assInfo: {},
    curChat: $storage.getData<CurChat>('txChat'),
    curGuestbook: $storage.getData<CurGuestbook>('txGuestbook'),
    serviceList: [],
    newJieZhenNum: 0,
    messageBoard: 0,
    leaveMsg: noMessages(),
  }),
  actions: {
    /** Signs the user in to the chat, from where the push messages come too. A living connection is kept. */
    async initTxSig(who: Who) {
      const { id, role } = who
      if (role === 'DOCTOR') void this.loadAssistant(who)
      const txSign = await api.getTencentImSig({ id }).catch(() => null)
      const doctor = txSign && role === 'DOCTOR' ? await api.getDoctorInfo({ id }).catch(() => null) : null
      if (!isStillHere(who)) return
      if (!txSign) return this.isLogin ? undefined : this.awaitNetwork(who)
      this.txSign = txSign
      this.isPh = doctor?.doctorServiceType === 'PHARMACIST'
      this.role = this.isPh ? 'PHARMACIST' : role
      if (signedIn === id && this.isLogin) return
      signedIn = id
      userLogin({ onEvent: event => this.receive(event), onState: state => this.follow(state) })
    },

    /** Nothing came of the sign-in; the next network is the next chance. */
    awaitNetwork(who: Who) {
      this.loginStatus = 3
      const stop = onNetworkChange(connected => {
        if (!connected) return
        stop()
        if (isStillHere(who)) void this.initTxSig(who)
      })
    },

    async loadAssistant(who: Who) {
      const found = await api.getDoctorAssistantByUserId({ id: who.id }).catch(() => null)
      if (!found || !isStillHere(who)) return
      this.isAss = found.assistantRoleFlag === '1'
      if (this.isAss) void this.getLeaveMessageList()
      const record = this.isAss && (await api.getIhospAssistantByUserId({ id: who.id }).catch(() => null))
      if (record && isStillHere(who)) this.assInfo = record
    },

    follow(state: SocketState) {
      this.netStatus = netStatuses[state]
      // The server may have refused an ended session, which a request finds out.
      if (state === 'lost') void api.getTencentImSig({ id: signedIn }).catch(() => {})
      if (state !== 'open') return
      const restored = this.isLogin
      Object.assign(this, { isLogin: true, loginStatus: 1, userStatus: -1 })
      void this.getLeaveMessageList()
      // At the start too: a page may have read its record before the first connection stood.
      emit('pushRestored')
      if (restored) emit('TIMChat_ChatGlobalMessageEvent', null)
    },

    receive(event: ChatEvent) {
      if (event.type === 'message') return emit('TIMChat_ChatGlobalMessageEvent', event.message)
      const { templateType, custom } = event
      if (templateType === 'CMD_MVRX_MSG') {
        const message: CmdMessage = JSON.parse(JSON.parse(custom).txt)
        emit('vzWebScoketUpdate', { time: Date.now(), ...message })
      }
      if (/^CMD_MVRX_DIVUDU(_FINISH)?$/.test(templateType)) return emit('vzDivuduWebScoketUpdate')
      void this.getLeaveMessageList()
      emit('TIMChat_ChatGlobalCMDMessageEvent', { templateType, custom })
    },

    loginOut() {
      signedIn = ''
      userLogout()
      this.isLogin = false
    },

    setChat(chat: CurChat) {
      $storage.set('txChat', chat)
      this.curChat = chat
    },
    setGuestbook(board: CurGuestbook) {
      $storage.set('txGuestbook', board)
      this.curGuestbook = board
    },

    // --- consultation orders ------------------------------------------------------------------------

    /** The open orders between a patient and a doctor, or those of a group. */
    getOrders: async (parties: { doctorId: string; buyerUserId: string; groupId?: string }) =>
      (await api.queryPatientIhospOrderNotFinish({ ...parties, pageNo: 1, pageSize: 100 })) ?? [],

    /** Ends the consultation; answers whether the server did. */
    finishOrder(orderMstId: string) {
      return this.move(api.finishOrder({ orderMstId }))
    },
    /** Takes on a paid order. */
    changeOrderStatus(orderId: string) {
      return this.move(api.beginOrderSvc({ orderId }))
    },
    move: (step: Promise<unknown>) =>
      step.then(
        () => true,
        error => {
          toast(messageOf(error))
          return false
        },
      ),

    async getNewJieZhenNum() {
      const { userId } = useUser()
      if (!userId) return
      const counts = await api.getDoctorOrderNum({ doctorId: userId }).catch(() => null)
      if (!counts) return
      const paid = (counts.orderNumResp ?? []).filter(({ orderStatus }) => orderStatus === 'ORDER_PAID')
      this.newJieZhenNum = paid.length === 1 ? Number(paid[0].orderNum) : 0
    },
    async getAssNewJieZhenNum() {
      const query = { orderStatus: 'ORDER_PAID', pageNo: 1, pageSize: 0 }
      const found = await api.queryAssistantIhospOrderList(query).catch(() => null)
      if (found) this.newJieZhenNum = found.totalResults ?? 0
    },

    async getService(doctorId: string) {
      return (this.serviceList = (await api.getDoctorServiceTypeList({ doctorId })) ?? [])
    },

    /** The doctor's expert team by initials, the doctor's assistants among those under "#". */
    async getExpertTeamDoctor(doctorId: string) {
      const [team, assistants] = await Promise.all([
        api.queryExpertTeamDoctorByDoctorList({ userId: doctorId }),
        api.queryIhospAssistantByDoctor({ doctorUserId: doctorId }),
      ])
      const rows = (assistants ?? []).map(({ doctorId, doctorName, headImgUrl, hospitalName }): api.TeamDoctor => ({ doctorId, doctorName, headImgUrl, hospitalName, isAss: 1 }))
      return { ...team, '#': [...(team?.['#'] ?? []), ...rows] }
    },

    // --- leave messages -----------------------------------------------------------------------------

    /** A page of the board between the two, the newest messages first. */
    async queryMessageBoardList({ fromUserId, toUserId, pageNo, serviceType }: Pick<api.NewLeaveMessage, 'fromUserId' | 'toUserId' | 'serviceType'> & { pageNo: number }) {
      const page = await api.queryLeaveMsgDtPageList({ fromUserId: toUserId, toUserId: fromUserId, pageNo, pageSize: 20, serviceType, enterpriseId: serviceType === 'DRUGSE' ? undefined : enterpriseId })
      void this.getLeaveMessageList()
      return page
    },

    /** Leaves a message. An open board shows it by itself. */
    addMessageBoard: api.addLeaveMsg,

    /** Counts the unread leave messages again. */
    async getLeaveMessageList() {
      const { role, userId } = useUser()
      if (role === 'NORMAL') return this.calcMessage(api.queryLeaveMsgPageList({ cloudUserId: userId, serviceType: 'DRUGSE', pageNo: 1, pageSize: 0 }))
      if (role !== 'DOCTOR') return
      const query = { cloudUserId: userId, serviceType: 'DRUGSE' as const, pageNo: 1, pageSize: 10 }
      return this.calcMessage(this.isAss ? api.queryAssistantLeaveMsgPageList(query) : api.queryLeaveMsgPageList(query))
    },
    async calcMessage(reply: ReturnType<typeof api.queryLeaveMsgPageList>) {
      const { who } = useUser()
      const page = await reply.catch(() => null)
      if (!page || !isStillHere(who)) return
      this.leaveMsg = summaryOf(page.dataList ?? [])
      this.setMessageBoard(this.leaveMsg.unReadNum)
    },
    /** The count stands on the tab that leads to the boards: the messages of customers, the home of pharmacists. */
    setMessageBoard(count: number) {
      this.messageBoard = count
      const badge = count ? String(count) : undefined
      if (useUser().role === 'NORMAL') setTabBadge(1, badge)
      else if (this.isPh) setTabBadge(0, badge)
    },
  },
})
