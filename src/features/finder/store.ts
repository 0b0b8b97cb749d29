import { defineStore } from 'pinia'
import { rowsOf } from '@/common/records'
import { renewal } from '@/common/renewal'
import { messageOf } from '@/common/request'
import { $simpleToast } from '@/common/ui'
import { toDrug, type CatalogDrug } from '@/features/shop/records'
import { isStillHere, useUser } from '@/store/user'
import { deleteOrderCart, queryOrderCartList, setWished } from './api'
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

const renew = renewal(
  async isAgain => {
    const { who } = useUser()
    try {
      await useOnlineMedicine().read()
    } catch (error) {
      if (!isAgain && isStillHere(who)) $simpleToast(messageOf(error))
      throw error
    }
  },
  () => !!useUser().userId,
)

/** New numbers that are on their way, by user and drug. */
const sending = new Map<string, Promise<unknown>>()

/** The drugs that the user collects to wish for. The phone keeps them, and shows at once what it knew. */
export const useOnlineMedicine = defineStore('onlineMedicine', {
  kept: { drugs: 'drugs' },
  state: () => ({ drugs: [] as WishCartLine[], known: false }),
  getters: {
    total: ({ drugs }) => drugs.reduce((sum, { drugNum }) => sum + drugNum, 0),
    countOf:
      ({ drugs }) =>
      (id: string) =>
        drugs.find(({ drugId }) => drugId === id)?.drugNum ?? 0,
  },
  actions: {
    async read() {
      const { who } = useUser()
      const found = await readCart(who.id)
      if (!isStillHere(who)) return
      // What the user is changing is newer than this answer.
      const isChanging = ({ drugId }: WishCartLine) => sending.has(`${who.id} ${drugId}`)
      const changing = new Map(this.drugs.filter(isChanging).map(line => [line.drugId, line]))
      const known = found.flatMap(line => (isChanging(line) ? (changing.get(line.drugId) ?? []) : line))
      this.drugs = [...[...changing.values()].filter(line => !known.includes(line)), ...known]
      this.known = true
    },
    /** For whoever shows what is known meanwhile. */
    reload: () => renew(),
    /** Shows the new number at once. The last one of several quick taps is the one that the server keeps. */
    async push(drug: CatalogDrug, drugNum: number) {
      const { who } = useUser()
      const { id: drugId } = toDrug(drug)
      if (drugNum === this.countOf(drugId)) return
      const place = this.drugs.findIndex(line => line.drugId === drugId)
      if (!drugNum) this.drugs = this.drugs.toSpliced(place, 1)
      else if (place < 0) this.drugs = [{ ...drug, id: '', drugId, drugNum }, ...this.drugs]
      else this.drugs = this.drugs.with(place, { ...this.drugs[place], drugNum })

      const key = `${who.id} ${drugId}`
      if (sending.has(key)) return
      const send = async () => {
        for (let sent: number | undefined; isStillHere(who) && sent !== this.countOf(drugId);) {
          sent = this.countOf(drugId)
          await setWished({ cloudUserId: who.id, drugId, drugNum: sent, addFlag: '1' })
        }
      }
      const isSent = send().finally(() => sending.delete(key))
      sending.set(key, isSent)
      try {
        await isSent
      } catch (error) {
        if (!isStillHere(who)) return
        $simpleToast(messageOf(error))
        await this.reload()
      }
    },
    /** Takes drugs out, also those that have only just come: their numbers arrive first, and then the server tells its lines' ids. */
    async remove(drugIds: string[]) {
      await Promise.allSettled(sending.values())
      await this.read()
      const ids = this.drugs.filter(({ drugId }) => drugIds.includes(drugId)).map(({ id }) => id)
      if (ids.length) await deleteOrderCart({ ids })
      await this.reload()
    },
  },
})
