import type { Versioned } from '@/common/agreed'
import type { Sex } from '@/common/identity'
import { asking, type StateTable } from '@/common/orders'
import type { Flag } from '@/common/records'
import type { DeliveryType } from '@/features/addresses/records'
import type { AdviceDrugLine } from '@/features/advice/records'
import type { UserPatient } from '@/features/persons/records'
import type { PrescriptionShop, Shop } from '@/features/shop/records'

// A doctor's drug advice, which the patient books, pays and receives.

/** Issued, booked, on its way, received, and closed. */
export type AdviceOrderStatus = 'DIAG_DRUG_ORDER_SUBMIT' | 'DIAG_DRUG_ORDER_PAID' | 'DIAG_DRUG_ORDER_PROCESSING' | 'DIAG_DRUG_ORDER_FINISH' | 'DIAG_DRUG_ORDER_CLOSE'

/** `isBooked`: its patient has taken it. `isSent`: it has left the pharmacy. */
export const adviceStates: StateTable<AdviceOrderStatus, 'isBooked' | 'isSent' | 'isOver', { mark: string }> = {
  DIAG_DRUG_ORDER_SUBMIT: { text: '待预约', tone: 'due', mark: 'shijian', isBooked: false, isSent: false, isOver: false },
  DIAG_DRUG_ORDER_PAID: { text: '备货中', tone: 'running', mark: 'beihuo', isBooked: true, isSent: false, isOver: false },
  DIAG_DRUG_ORDER_PROCESSING: { text: '已出库', tone: 'running', mark: 'songyaodaojia', isBooked: true, isSent: true, isOver: false },
  DIAG_DRUG_ORDER_FINISH: { text: '已完成', tone: 'done', mark: 'xuanzhong', isBooked: true, isSent: true, isOver: true },
  DIAG_DRUG_ORDER_CLOSE: { text: '已取消', tone: 'over', mark: 'yiquxiao', isBooked: false, isSent: false, isOver: true },
}
const ask = asking(adviceStates, 'orderStatus')
export const isUnbooked = ask(({ isBooked, isOver }) => !isBooked && !isOver)
export const isBooked = ask(({ isBooked }) => isBooked)
/** Booked, and with its pharmacy. */
export const isPrepared = ask(({ isBooked, isSent }) => isBooked && !isSent)
export const isOnTheWay = ask(({ isSent, isOver }) => isSent && !isOver)
export const isReceived = ask(({ isSent, isOver }) => isSent && isOver)
export const isClosed = ask(({ isBooked, isOver }) => !isBooked && isOver)
export const isOpen = ask(({ isOver }) => !isOver)
/** Nothing has left the pharmacy: it can be given up, and what was paid goes back. */
export const isRefundable = ask(({ isSent, isOver }) => !isSent && !isOver)

/** In WeChat, or at the shop. */
export const payMethods = { online: 2, atShop: 3 } as const
export type PayMethod = (typeof payMethods)[keyof typeof payMethods]

/** A parcel of a courier, or one that a shop brings by itself. */
export interface ExpressParcel {
  /** A value of the dictionary of couriers, or "SHOP_DELIVERY". */
  expressCompanyCode: string
  expressNumber: string
  /** How far it is: "1" to "6". */
  orderStatus: string
  shopResp?: Pick<Shop, 'shopName' | 'telephone'>
}

/** The person who takes the drugs. */
type DrugUser = Partial<
  Pick<
    UserPatient,
    'userName' | 'idCard' | 'contactPhone' | 'patientRelation' | 'tall' | 'weight' | 'patientAllergy' | 'medicalHistory' | 'medicalFamily' | 'liverFun' | 'kidneyFun' | 'attachId'
  >
> & { sex?: Sex; age?: string }

export interface DrugAdviceOrder extends DrugUser, Versioned {
  id: string
  orderStatus: AdviceOrderStatus
  createDate: string
  buyerUserId: string
  /** The doctor's user id, and the id in the internet hospital. */
  doctorId: string
  ihospDoctorId?: string
  doctorName?: string
  /** For whom the doctor advised it; empty when a patient booked a drug package. */
  ihospUserPatientId?: string
  /** The advice of a consultation that it stems from. */
  ihospOrderSvcDiagDrugId?: string
  /** The often-used advice whose drugs it took. */
  normalSvcDiagDrugId?: string
  diagnosisName: string
  /** 1 while the patient can still book it. */
  orderDrugFlag: Flag

  dtList: AdviceDrugLine[]
  /** Amounts in yuan: the drugs, the service, the freight, all together, and what was paid. */
  amountSum: number
  svcFee: number
  hasSvcFeeFlag?: Flag
  expressAmount?: number
  orderMoney: number
  realPayMoney?: number
  drawbackMoney?: number

  deliveryType?: DeliveryType
  /** A mail address's id, or the id of the shop that hands it over. */
  addressId?: string
  receiveUserName?: string
  receivePhone?: string
  provinceName?: string
  cityName?: string
  areaName?: string
  addressDetail?: string
  /** The shop that sends a mail order. */
  assignShopId?: string
  wantShopBeanResp?: PrescriptionShop
  prescId?: string
  /** Read beside the order; see `withPickup`. */
  pickup?: PickupPresc
  expressList?: ExpressParcel[]
  autoReceiveDate?: string
  /** Until when it is to be fetched, where it is paid at the shop. */
  orderPickExpTime?: string

  payMethod?: PayMethod
  payStatus?: 'WAIT_PAY' | 'PAY_SUCCESS'
  payChannel?: string
  payDate?: string
  orderPayId?: string
  /** Until when it is to be booked and paid. */
  orderPayExpTime?: string

  cancelReason?: string
  cancelReasonRemark?: string
  cancelUserId?: string
  /** The patient's request for the money: with the platform, or refused. */
  applyCanncelStatus?: 'INIT' | 'FAIL'
  rejectReason?: string
  drawbackStatus?: 'DRAWBACK_INIT' | 'DRAWBACK_FINISH'
}

/** The code is valid; a shop took it; the drugs were sold; it was cancelled. */
export type PickupStatus = 'INIT' | 'EXTRACT' | 'SELLED' | 'CANCEL'

/** With what a patient fetches the drugs at a shop. */
export interface PickupPresc {
  prescStatus: PickupStatus
  prescExtractCode: string
  extractTime?: string
}

/** `isValid`: the code gets the drugs, at whatever shop. */
export const pickupStates: StateTable<PickupStatus, 'isValid', { mark: string }> = {
  INIT: { text: '待提取', tone: 'due', mark: 'daodianquyao', isValid: true },
  EXTRACT: { text: '已提取', tone: 'running', mark: 'daodianquyao', isValid: false },
  SELLED: { text: '已完成', tone: 'done', mark: 'xuanzhong', isValid: false },
  CANCEL: { text: '已取消', tone: 'over', mark: 'yiquxiao', isValid: false },
}
export const isValid = asking(pickupStates, 'prescStatus')(({ isValid }) => isValid)

/** A payment in the app is open for it: paying is all that is left to do. */
export const awaitsPayment = (order: DrugAdviceOrder) => isUnbooked(order) && !!order.orderPayId && Number(order.payMethod) === payMethods.online

/** To be booked, or its buyer's money, or the money's way back; who takes the drugs; the pharmacy, which has all it needs; the patient's receipt. */
type Awaited = 'booking' | 'payment' | 'refund' | 'user' | 'pharmacy' | 'receipt'

/** The one place that says what an order waits for; nothing once it is over. */
export function waitsFor(order: DrugAdviceOrder): Awaited | undefined {
  if (isUnbooked(order)) return awaitsPayment(order) ? 'payment' : 'booking'
  if (refundOf(order) === '退款中') return 'refund'
  if (isPrepared(order)) return lacksUser(order) ? 'user' : 'pharmacy'
  return isOnTheWay(order) ? 'receipt' : undefined
}

/** How a refund stands; nothing where none was asked for. */
export function refundOf(order: DrugAdviceOrder) {
  const { drawbackStatus, applyCanncelStatus } = order
  if (drawbackStatus) return drawbackStatus === 'DRAWBACK_FINISH' ? '退款成功' : '退款中'
  if (!isPrepared(order) || !applyCanncelStatus) return undefined
  return applyCanncelStatus === 'INIT' ? '退款中' : '退款驳回'
}

/** Nobody knows yet who takes the drugs, be it a doctor's package or an advice: the pharmacy waits, unless the money goes back. */
export const lacksUser = (order: DrugAdviceOrder) => !order.idCard && refundOf(order) !== '退款中'
