import { defineStore } from 'pinia'
import { messageOf } from '@/common/request'
import { rowsOf } from '@/common/records'
import { toDrug, type CatalogDrug } from '@/features/shop/records'
import { toast } from '@/platform/notices'
import { isStillHere, useUser } from '@/store/user'
import { queryOrderCartList, setWished } from './api'
import type { WishCartLine } from './records'

const PAGE = 100

/** The whole cart, however many pages the server makes of it. */
async function readCart(id: string) {
  const lines: WishCartLine[] = []
  for (let pageNo = 1; ; pageNo++) {
    const page = await queryOrderCartList({ pageNo, pageSize: PAGE, id })
    lines.push(...rowsOf(page))
    if (!rowsOf(page).length || pageNo >= (page?.maxPage ?? 1)) return lines
  }
}

/** Drugs whose new number is on its way. */
const sending = new Set<string>()

/** The drugs that the user collects to wish for. */
export const useWishCart = defineStore('wishCart', {
  state: () => ({ lines: [] as WishCartLine[], known: false }),
  getters: {
    total: ({ lines }) => lines.reduce((sum, { drugNum }) => sum + drugNum, 0),
    countOf: ({ lines }) => (drugId: string) => lines.find(line => line.drugId === drugId)?.drugNum ?? 0,
  },
  actions: {
    async reload() {
      const { who } = useUser()
      try {
        const lines = await readCart(who.id)
        if (!isStillHere(who)) return
        // What the user has changed meanwhile is newer than this answer.
        const newer = this.lines.filter(({ drugId }) => sending.has(drugId))
        this.lines = [...newer.filter(({ drugId }) => !lines.some(line => line.drugId === drugId)), ...lines.flatMap(line => (sending.has(line.drugId) ? newer.filter(({ drugId }) => drugId === line.drugId) : [line]))]
        this.known = true
      } catch (error) {
        if (isStillHere(who)) toast(messageOf(error))
      }
    },
    /** Shows the new number at once. The last one of several quick taps is the one that the server keeps. */
    async setCount(drug: CatalogDrug, drugNum: number) {
      const { who } = useUser()
      const { id: drugId } = toDrug(drug)
      if (drugNum === this.countOf(drugId)) return
      const isKnown = this.lines.some(line => line.drugId === drugId)
      if (!drugNum) this.lines = this.lines.filter(line => line.drugId !== drugId)
      else if (isKnown) this.lines = this.lines.map(line => (line.drugId === drugId ? { ...line, drugNum } : line))
      else this.lines = [{ ...drug, id: '', drugId, drugNum }, ...this.lines]
      if (sending.has(drugId)) return
      sending.add(drugId)
      let sent: number | undefined
      try {
        while (isStillHere(who) && sent !== this.countOf(drugId)) {
          sent = this.countOf(drugId)
          await setWished({ cloudUserId: who.id, drugId, drugNum: sent, addFlag: '1' })
        }
        sending.delete(drugId)
      } catch (error) {
        sending.delete(drugId)
        if (!isStillHere(who)) return
        toast(messageOf(error))
        await this.reload()
      }
    },
  },
})
