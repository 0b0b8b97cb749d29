/** A pharmacy of the chain. */
export interface Shop {
  id: string
  shopName: string
  address: string
  /** Metres from the position sent with the request; empty when the server knows none. */
  distance?: number | string
  workTime?: string
  telephone?: string
  /** BD-09. */
  longitude?: number
  latitude?: number
  description?: string
  /** "1" for a designated pharmacy of the medical insurance. */
  insuranced?: string
  drugKindCnt?: number
  /** The main picture's path. */
  files?: string
  imgAttachList?: { originFileUrl: string }[]
  phList?: { doctorName: string; qrcodeUrl: string }[]
  companyId?: string
}

/** A pharmacy as the orders name it. */
export type PrescriptionShop = Shop & { shopId: string }

export type OtcType = 'Rx处方' | 'Rx' | 'OTC' | '甲类OTC' | 'OTC_A' | '乙类OTC' | 'OTC_B' | 'OTHER' | ''

const otcLabels: Record<string, string> = { Rx: '处方药', Rx处方: '处方药', OTC_A: '甲类OTC', OTC_B: '乙类OTC' }

/** What a drug's class is called; one without a name here stands for itself. */
export const getOTCType = (otcType = '') => otcLabels[otcType] ?? otcType

/** A drug of the catalogue. Each list keeps the names of its server; all share these. */
export interface CatalogDrug {
  id: string
  drugName: string
  tradeName?: string
  spec: string
  factoryName: string
  packageUnit: string
  /** "补货中" marks a drug that is not sold for now. */
  price: string
  orgPrice?: string
  otcType: OtcType
  drugImgUrl: string
  drugDisease?: string
}

/** How far a place is: nothing when unknown, metres below a kilometre. */
export function distanceText(distance?: number | string | null) {
  const metres = Number(distance)
  if (!metres) return ''
  return metres < 1000 ? `${distance}m` : `${(metres / 1000).toFixed(2)}km`
}
