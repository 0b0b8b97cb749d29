/** A product of a sales representative with yesterday's figures. */
export interface SellerDrugSales {
  drugId: string
  drugName: string
  spec: string
  factoryName: string
  /** Missing when nothing was sold. */
  salesNumber?: number
  /** In yuan, with two decimals. */
  salesAmount?: string
}

/** What a shop has of a drug. */
export interface DrugStock {
  dimDrugId: string
  drugName: string
  spec: string
  factoryName: string
  drugCount?: number
  packageUnit: string
  price: string
  shopId: string
  shopName: string
  shopDrugDetailList: { count: number; unit: string }[]
}
