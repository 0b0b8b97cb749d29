import { defineStore } from 'pinia'
import type { Command } from '@/common/agreed'
import { emit } from '@/common/bus'
import { now } from '@/common/clock'
import type { CmdMessage } from '@/common/push'
import { existing } from '@/common/request'
import { chatUrl } from '@/common/settings'
import { userLogin, userLogout } from '@/platform/chat/client'
import type { ChatEvent, ChatMessage } from '@/platform/chat/records'
import { untilAnswered } from '@/platform/patience'
import type { SocketState } from '@/platform/socket'
import { getTencentImSig } from './api'
import type { Who } from './records'
import { isStillHere } from './user'

declare module '@/common/bus' {
  interface AppEvents {
    /** A chat message arrived; null when the connection is back and some may have been missed. */
    TIMChat_ChatGlobalMessageEvent: ChatMessage | null
    /** A command of the chat server. */
    TIMChat_ChatGlobalCMDMessageEvent: { templateType: Command; custom: string }
  }
}

const netStatuses: Record<SocketState, number> = { open: 0, connecting: 1, lost: 2 }

let signedIn = ''
/** Whose signature was asked for last. */
let asked: Who | undefined

/** The connection of the chat, over which the push messages come too. */
export const useTxIm = defineStore('txIm', {
  state: () => ({
    isLogin: false,
    /** 0 connected, 1 connecting, 2 lost. */
    netStatus: 0,
    /** 1 logged in, 2 logging in, 3 failed. */
    loginStatus: 1,
    /** -1 normal, 0 signed in on another phone, 1 could not reconnect, 2 signature expired. */
    userStatus: -1,
  }),
  actions: {
    /** Signs the user in to the chat, however often it takes. A living connection is kept; a lost one may need the new signature. */
    async initTxSig(who: Who) {
      const turn = (asked = { ...who })
      const isWanted = () => asked === turn && isStillHere(who)
      const sign = async () => {
        try {
          return existing(await getTencentImSig({ id: who.id }))
        } catch (error) {
          if (isWanted() && !this.isLogin) this.loginStatus = 3
          throw error
        }
      }
      const signature = await untilAnswered(sign, isWanted)
      if (!signature || !isWanted()) return
      if (signedIn === who.id && this.isLogin && this.netStatus !== netStatuses.lost) return
      signedIn = who.id
      userLogin(signature, { address: chatUrl, onEvent: event => this.receive(event), onState: state => this.follow(state) })
    },

    follow(state: SocketState) {
      this.netStatus = netStatuses[state]
      // The server may have refused an ended session, which a request finds out.
      if (state === 'lost') void getTencentImSig({ id: signedIn }).catch(() => {})
      if (state !== 'open') return
      const restored = this.isLogin
      Object.assign(this, { isLogin: true, loginStatus: 1, userStatus: -1 })
      // At the start too: a page may have read its record before the first connection stood.
      emit('pushRestored')
      if (restored) emit('TIMChat_ChatGlobalMessageEvent', null)
    },

    receive(event: ChatEvent) {
      if (event.type === 'message') return emit('TIMChat_ChatGlobalMessageEvent', event.message)
      const { custom } = event
      const templateType = event.templateType as Command
      if (templateType === 'CMD_MVRX_MSG') {
        const message: CmdMessage = JSON.parse(JSON.parse(custom).txt)
        emit('vzWebScoketUpdate', { time: now().getTime(), ...message })
      }
      if (templateType === 'CMD_MVRX_DIVUDU' || templateType === 'CMD_MVRX_DIVUDU_FINISH') return emit('vzDivuduWebScoketUpdate')
      emit('TIMChat_ChatGlobalCMDMessageEvent', { templateType, custom })
    },

    loginOut() {
      signedIn = ''
      userLogout()
      this.$reset()
    },
  },
})
