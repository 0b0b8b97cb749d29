import { defineStore } from 'pinia'
import { now } from '@/common/clock'

const MOST = 25

/** What the user looked for, the last first. The phone keeps it. */
export const useSearches = defineStore('searches', {
  kept: { entries: 'drug_history_search' },
  state: () => ({ entries: [] as { id: number; name: string }[] }),
  actions: {
    add(name: string) {
      if (!this.entries.some(entry => entry.name === name)) this.entries = [{ id: now().getTime(), name }, ...this.entries].slice(0, MOST)
    },
  },
})
