import { defineStore } from 'pinia'
import { getArgConfig } from './api'

/** What the pages of a shop's consultation request share. */
export const useRemotePresc = defineStore('remotePresc', {
  of: 'person',
  kept: true,
  state: () => ({
    /** The shop of a leader, who may consult for any patient. Empty for everybody else. */
    leaderDefaultShop: '',
    /** "MEETING" asks for the web conference, any other value for the ordinary video room. */
    videoType: '',
  }),
  actions: {
    async loadVideoType() {
      this.videoType = await getArgConfig({ id: 'VIDEOTYPE' }).catch(() => this.videoType)
    },
  },
})
