import { asking, type OrderState, type StateTable } from '@/common/orders'
import type { Flag } from '@/common/records'
import type { DeliveryOrder } from '@/features/delivery/records'
import type { DrugRecord } from '@/features/prescription/basket'
import type { DrugUsage } from '@/common/usage'
import type { CatalogDrug } from '@/features/shop/records'

/** How far the sale of a stocking order is. */
export type SellFlag = 'INIT' | 'DEAL' | 'SELLED' | 'CANCEL'
export type PrescFlag = 'INIT' | 'DEAL' | 'CANCEL'

/** A usage in the words of the stocking service. */
type SentUsage = Omit<DrugUsage, 'firstDoubleFlag'> & { /** "1": the first dose is doubled. */ firstFlag?: Flag }

export interface StockingDrugLine extends SentUsage {
  drugId: string
  drugName: string
  drugFactory?: string
  drugSpec?: string
  drugNum: number
  price?: number
}

/** A delivery as the sale of a stocking order, with its buyer. */
export interface SellOrder extends DeliveryOrder {
  /** The number by which people know it. */
  orderCode: string
  sex?: string
  age?: number | string
}

/** Drugs that a shop keeps ready for one patient. Lists have only some of the fields. */
export interface StockingOrder {
  id: string
  pickingOrderCode?: string
  pickingDate: string
  patientId?: string
  patientName: string
  patientSex?: string
  patientAge?: number | string
  patientPhone?: string
  patientIdcard?: string
  patientAddress?: string
  /** "1" for the patient's first order. */
  firstOrder?: Flag
  diagnosisName?: string
  history?: string
  allergy?: string
  remarks?: string
  doctorId?: string
  doctorName?: string
  hospitalId?: string
  hospitalName?: string
  deptName?: string
  /** Who filed it: a doctor, a shop, a sales representative. */
  dataFrom?: DataFrom
  sellFlag: SellFlag
  prescFlag?: PrescFlag
  favoriteFlag?: Flag
  /** What the sales registered for it come to. */
  sellSumPrice?: string
  sellOrderMstList?: Pick<DeliveryOrder, 'id' | 'state'>[] | null
  createDate?: string
  createName?: string
  createInfo?: string
  orderDate?: string
  orderDealName?: string
  sellStatusChangeDate?: string
  updateDate?: string
  cancelRemarks?: string
  dtl?: StockingDrugLine[]
}

export type DataFrom = '1' | '2' | '3'
export const creators: Record<DataFrom, string> = { 1: '医生', 2: '配送', 3: '厂家' }

/** `isConfirmed`: the shop has registered what the patient gets. */
const sellStates: StateTable<SellFlag, 'isConfirmed' | 'isOver'> = {
  INIT: { text: '待确认', tone: 'due', isConfirmed: false, isOver: false },
  DEAL: { text: '已确认', tone: 'running', isConfirmed: true, isOver: false },
  SELLED: { text: '已销售', tone: 'done', isConfirmed: true, isOver: true },
  CANCEL: { text: '已取消', tone: 'over', isConfirmed: false, isOver: true },
}
/** Some servers write flags in small letters. */
const flagIn = (flag = '') => flag.toUpperCase() as SellFlag
export const sellState = (flag = ''): OrderState => sellStates[flagIn(flag)] ?? { text: flag && '未知', tone: 'over' }

const askStrictly = asking(sellStates, 'sellFlag')
function ask(holds: Parameters<typeof askStrictly>[0]) {
  const isSo = askStrictly(holds)
  return Object.assign(({ sellFlag }: { sellFlag?: string }) => isSo({ sellFlag: flagIn(sellFlag) }), { states: isSo.states })
}
export const isNew = ask(({ isConfirmed, isOver }) => !isConfirmed && !isOver)
export const isConfirmed = ask(({ isConfirmed, isOver }) => isConfirmed && !isOver)
export const isSold = ask(({ isConfirmed, isOver }) => isConfirmed && isOver)
export const isCancelled = ask(({ isConfirmed, isOver }) => !isConfirmed && isOver)
/** Somebody wants the drugs, or has them. */
export const isWanted = ask(({ isConfirmed, isOver }) => isConfirmed || !isOver)

const prescTexts: Record<PrescFlag, string> = { INIT: '待开方', DEAL: '已开方', CANCEL: '处方已取消' }
/** Whether the drugs are prescribed yet, as long as anybody wants them. */
export const prescText = (order: StockingOrder) => (isWanted(order) ? (prescTexts[order.prescFlag?.toUpperCase() as PrescFlag] ?? '') : '')

export const namesOf = ({ dtl }: StockingOrder) => (dtl ?? []).map(({ drugName }) => drugName).join()

/** The tabs of the list, each with the flags that it asks for. Doctors have those without `staff`. */
export const stockingTabs: { label: string; includeSellFlags?: SellFlag[]; includePrescFlags?: PrescFlag[]; staff?: true }[] = [
  { label: '全部' },
  { label: '待确认', includeSellFlags: isNew.states },
  { label: '已确认', includeSellFlags: isConfirmed.states },
  { label: '已销售', includeSellFlags: isSold.states },
  { label: '已取消', includeSellFlags: isCancelled.states },
  { label: '待开方', includeSellFlags: isWanted.states, includePrescFlags: ['INIT'], staff: true },
  { label: '已开方', includeSellFlags: isWanted.states, includePrescFlags: ['DEAL'], staff: true },
]

/** The doctor under whom an order is filed. */
export interface StockingDoctor {
  id: string
  name: string
  hospitalId?: string
  hospitalName?: string
  hospitalDeptName?: string
}

/** A doctor in the lists to choose from. */
export type ListedDoctor = Omit<StockingDoctor, 'name'> & { doctorName: string }

/** A drug of any of the lists from which stocking orders are put together. */
export type ListedDrug = CatalogDrug & Omit<DrugRecord, keyof CatalogDrug | 'firstDoubleFlag'> & SentUsage
