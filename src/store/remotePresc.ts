import { defineStore } from 'pinia'
import { getLeaderDefaultShop } from '@/features/counter/api'
import { getArgConfig } from './api'
import { useUser } from './user'

/** What the pages of a shop's consultation request share. */
export const useRemotePresc = defineStore('remotePresc', {
  of: 'person',
  kept: 'state',
  state: () => ({
    /** The shop of a leader, who may consult for any patient. Empty for everybody else. */
    leaderDefaultShop: '',
    /** "MEETING" asks for the web conference, any other value for the ordinary video room. */
    videoType: '',
  }),
  actions: {
    /** Who leads a shop does so on every page, whichever was opened first, and also while nobody answers. */
    async learnLeader() {
      try {
        this.leaderDefaultShop = await getLeaderDefaultShop({ phone: useUser().loginInfo.mobilePhone ?? '' })
      } catch (error) {
        if (!this.leaderDefaultShop) throw error
      }
      return this.leaderDefaultShop
    },
    async loadVideoType() {
      this.videoType = await getArgConfig({ id: 'VIDEOTYPE' }).catch(() => this.videoType)
    },
  },
})
