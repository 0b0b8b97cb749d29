import { defineStore } from 'pinia'
import { post } from '@/common/api'
import { emit } from '@/common/bus'
import * as base from '@/common/endpoints/base'
import type { CmdMessage } from '@/common/push'
import { openSocket, type Socket, type SocketState } from '@/platform/socket'
import type { Role, UserInfo } from './user'

export type ImRole = Role | 'PHARMACIST'

/** The sign-in record of the chat, also used for video rooms. */
export interface TxSign {
  sdkappid: number
  userId: string
  sig: string
}

export interface AssistantInfo {
  id: string
  userId: string
  userName: string
}

export const getTencentImSig = post<{ id: string }, TxSign>(base.getTencentImSig, 'fullUrlRequest')
export const getDoctorInfo = post<{ id: string }, UserInfo>(base.getDoctorInfo, 'fullUrlRequest')
export const getDoctorAssistantByUserId = post<{ id: string }, { assistantRoleFlag: string }>(base.getDoctorAssistantByUserId, 'fullUrlRequest')
export const getIhospAssistantByUserId = post<{ id: string }, AssistantInfo>(base.getIhospAssistantByUserId, 'fullUrlRequest')

/** What the server sends over the chat connection. */
export type ImEvent = { type: 'command'; templateType: string; custom: string }

interface State {
  txSign: TxSign | null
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
  assInfo: Partial<AssistantInfo>
  enterpriseId: string
}

const netStatuses: Record<SocketState, number> = { open: 0, connecting: 1, lost: 2 }

let socket: Socket | undefined
let socketUser = ''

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
    enterpriseId: '1',
  }),
  actions: {
    /** Signs the user in to the chat, from where the push messages come too. A living connection is kept. */
    async initTxSig({ id, role }: { id: string; role: Role }) {
      void this.loadAssistant(id)
      const txSign = await getTencentImSig({ id }).catch(() => null)
      if (!txSign) return void (this.loginStatus = 3)
      const doctor = role === 'DOCTOR' ? await getDoctorInfo({ id }).catch(() => null) : null
      this.txSign = txSign
      this.isPh = doctor?.doctorServiceType === 'PHARMACIST'
      this.role = this.isPh ? 'PHARMACIST' : role
      if (socketUser !== id) this.loginOut()
      socketUser = id
      socket ??= openSocket<ImEvent>('/im', { onMessage: event => this.receive(event), onState: state => this.follow(state) })
    },

    async loadAssistant(id: string) {
      const found = await getDoctorAssistantByUserId({ id }).catch(() => null)
      if (!found) return
      this.isAss = found.assistantRoleFlag === '1'
      if (this.isAss) this.assInfo = (await getIhospAssistantByUserId({ id }).catch(() => null)) ?? this.assInfo
    },

    follow(state: SocketState) {
      this.netStatus = netStatuses[state]
      if (state !== 'open') return
      if (this.isLogin) emit('pushRestored')
      Object.assign(this, { isLogin: true, loginStatus: 1, userStatus: -1 })
    },

    receive({ templateType, custom }: ImEvent) {
      if (templateType !== 'CMD_MVRX_MSG') return
      const message: CmdMessage = JSON.parse(JSON.parse(custom).txt)
      emit('vzWebScoketUpdate', { time: Date.now(), ...message })
    },

    loginOut() {
      socket?.close()
      socket = undefined
      this.isLogin = false
    },
  },
})
