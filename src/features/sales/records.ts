import type { DictItem } from '@/common/records'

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

/** A product's figures day by day, the latest last. A day without sales may be empty. */
export interface DrugDaysSales {
  days: string[]
  salesNumber: (number | string | null)[]
  salesAmount: (number | string | null)[]
}

export const measures = { salesNumber: '销售数量', salesAmount: '销售金额' } as const
export type Measure = keyof typeof measures

/** A single sale, or one that was taken back. */
export interface DrugSalesDetail {
  /** "1" for a sale; the dictionary names them all. */
  status: string
  sellPrice: number | string
  drugCnt: number
  packageUnit: string
  pharmcyCreateDate: string
  shopName: string
}

/** Which sales are looked at: the last so many days, yesterday alone at first. */
export const periods: DictItem[] = [
  { value: '1', label: '昨日' },
  { value: '7', label: '最近7日' },
  { value: '30', label: '最近30日' },
  { value: '90', label: '最近三月' },
]

/** A product as its representative keeps it. */
export interface SellerDrug {
  drugId: string
  drugName: string
  drugCatalogName?: string
  spec: string
  factoryName: string
}

/** A shop that sells the representative's products. */
export interface SellerShop {
  shopId: string
  shopName: string
  address?: string
  telephone?: string
}

/** A file of sales that the server prepares. */
export interface SellDataDownload {
  id?: string
  drugNames: string
  queryStartDate: string
  queryEndDate: string
  fileStatus: 'BUILD_COMPLETE' | (string & {})
  fileUrl?: string
}

/** What a shop has of a drug, now or of one batch. */
export interface StockCount {
  count: number
  unit: string
}

/** What a shop has of a drug. */
export interface DrugStock {
  dimDrugId: string
  drugName: string
  spec: string
  factoryName: string
  drugCount?: number
  packageUnit?: string
  price: string
  shopId: string
  shopName: string
  shopDrugDetailList?: StockCount[]
}

export interface DrugBatch {
  shopName: string
  batchNo: string
  effectiveDate: string
  batchCount?: number
  unit: string
}
