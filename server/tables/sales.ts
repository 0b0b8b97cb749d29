/** A single sale in a shop, or one that was taken back. */
export interface Sale {
  drugId: string
  shopId: string
  /** "1" for a sale, "2" for one that was taken back. */
  status: '1' | '2'
  drugCnt: number
  /** In ms. */
  time: number
}

/** The newest first. */
export const sales: Sale[] = []

/** The files that representatives asked for. */
export const downloads: { id: string; sellerId: string; drugIds: string[]; drugNames: string; queryStartDate: string; queryEndDate: string; askedAt: number }[] = []
