import { defineStore } from 'pinia'
import type { SellerShop } from '@/features/sales/records'

const MOST_SEARCHES = 10

/** What the phone keeps for whoever files stocking orders. */
export const useStocking = defineStore('stocking', {
  of: 'person',
  kept: 'state',
  state: () => ({
    /** What was looked for, the latest first. */
    searches: [] as string[],
    /** The shop among whose doctors a representative chooses. */
    shop: undefined as SellerShop | undefined,
  }),
  actions: {
    remember(text: string) {
      if (text.trim()) this.searches = [text, ...this.searches.filter(other => other !== text)].slice(0, MOST_SEARCHES)
    },
  },
})
