import { defineStore } from 'pinia'
import { $storage } from '@/common/storage'
import type { MailAddress } from '@/features/addresses/records'
import { toDrug, type CatalogDrug, type DrugDetail, type Shop, type ShopDrugLine } from '@/features/shop/records'

/** A drug for the basket: from the catalogue, from a wish, or a line that changes. */
export type Wanted = CatalogDrug & Partial<Pick<Shop, 'shopName'>> & { drugNum?: number | string; shopId?: string }

const nobody = () => ({ contactPhone: '', receivePhone: '', cloudUserId: '', name: '' })
const priceOf = (...written: unknown[]): number | '' => written.map(Number).find(price => price > 0) ?? ''

function toLine(wanted: Wanted): ShopDrugLine {
  const { id: dimDrugId, drugName, factoryName: drugFactory, packageUnit: drugPackage, picture: drugImgUrl, spec, otcType } = toDrug(wanted)
  const { price, markedPrice, sellPrice, drugNum, shopId = '', shopName = '' } = wanted
  return {
    dimDrugId, drugName, drugFactory, drugPackage, drugImgUrl, spec, otcType, shopId, shopName,
    drugNum: drugNum === 0 ? 0 : Number(drugNum) || 1,
    markedPrice: priceOf(price, markedPrice),
    sellPrice: priceOf(price, sellPrice),
  }
}

interface State {
  /** What the user looked for, as the server last told. */
  searchHis: string[]
  /** Where the user last wanted something to go; written when the user chooses, and not otherwise. */
  address?: MailAddress
  /** The drug that the user wants to buy or wishes for. */
  chosenDrug?: DrugDetail
  /** The order that a pharmacist drafts for a customer: its drugs, the shop that hands them over, and the customer. */
  demandDrug: ShopDrugLine[]
  demandShopInfo: Partial<Record<'shopId' | 'shopName' | 'shopAddress', string>>
  bindUser: ReturnType<typeof nobody>
}

/** What the pages of the online shop hand to each other. */
export const useOnlineShop = defineStore('onlineShop', {
  state: (): State => ({
    searchHis: $storage.getData<string[]>('onlineShop-search') ?? [],
    address: undefined,
    chosenDrug: undefined,
    demandDrug: [],
    demandShopInfo: {},
    bindUser: nobody(),
  }),
  actions: {
    setSearchHis(words: string[]) {
      $storage.set('onlineShop-search', words)
      this.searchHis = words
    },
    /** Puts a drug into the draft, in the place of the same one; with a count of 0 it is taken out. */
    setDemandDrug(wanted: Wanted) {
      const line = toLine(wanted)
      const at = this.demandDrug.findIndex(({ dimDrugId }) => dimDrugId === line.dimDrugId)
      if (at < 0 && line.drugNum > 0) this.demandDrug.push(line)
      else if (at >= 0) this.demandDrug.splice(at, 1, ...(line.drugNum > 0 ? [line] : []))
    },
    setSellPrice(dimDrugId: string, sellPrice: number | '') {
      const line = this.demandDrug.find(drug => drug.dimDrugId === dimDrugId)
      if (line) line.sellPrice = sellPrice
    },
    setBind({ mobilePhone, cloudUserId, userName = '' }: { mobilePhone: string; cloudUserId: string; userName?: string }) {
      this.bindUser = { contactPhone: mobilePhone, receivePhone: mobilePhone, cloudUserId, name: userName }
    },
    initBind() {
      this.bindUser = nobody()
    },
  },
})
