import type { Sex } from '@/common/identity'
import type { Flag } from '@/common/records'

/** A service that a doctor offers to patients. */
export interface DoctorService {
  id: string
  /** The doctor's user id. */
  doctorId: string
  serviceType: string
  serviceTypeName: string
  imgUrl?: string
  fileList?: { imgUrl?: string }[]
  svcName: string
  svcDesc?: string
  /** How the service runs, with markup. */
  svcFlow?: string
  /** In yuan; 0 is free. */
  price: number
  preferentialPrice?: number | ''
  firstPreferentialPrice?: number | ''
  /** "1" when the price of a user's first order applies. */
  isUseFirstPreferential?: Flag
  /** How long a bought service stays open, in minutes. */
  svcValidLengthMs?: number
  hotFlag?: Flag
  /** How many are on sale; -1 for any number. */
  limitNum: number
  usedLimitNum: number
  sellOutFlag?: Flag
  showFlag?: Flag
  validTimeBegin?: string
  validTimeEnd?: string
  sceneCodeQueryResp?: { sceneQrcodeImgUrl: string }
}

/** Placed, paid, taken on by the doctor, finished, or cancelled. */
export type ConsultOrderStatus = 'ORDER_SUBMIT' | 'ORDER_PAID' | 'ORDER_PROCESSING' | 'ORDER_FINISH' | 'ORDER_CLOSE'

/** A patient's order of a doctor's service. */
export interface ConsultOrder {
  id: string
  orderStatus: ConsultOrderStatus
  servcieType?: 'GROUP_SERVICE' | 'MUTI_MEETING' | 'SINGLE_SERVICE'
  servcieTypeName?: string
  createDate?: string
  orderMoney?: number
  reductionMoney?: number
  realPayMoney?: number
  payDate?: string
  orderPayId?: string
  /** Milliseconds that are left to pay. */
  payCountdown?: number
  orderSvcExpTime?: string
  buyerUserId: string
  enterpriseId?: string
  cancelReason?: string
  cancelReasonRemark?: string
  doctorName?: string
  docHeadImgUrl?: string
  svcName?: string
  svcDesc?: string
  /** The visiting person. */
  userName?: string
  sex?: Sex
  age?: string
  paHeadImgUrl?: string
  orderSvcDetail?: OrderedService
}

export interface OrderedService {
  /** The doctor's user id, and the id in the internet hospital. */
  doctorId: string
  ihospDoctorId: string
  doctorName: string
  hospitalName?: string
  /** 1 when the hospital's name may be shown. */
  hospitalOutShowFlag?: number
  svcName?: string
  groupId?: string
  /** The other doctors of a team service. */
  memberList?: { doctorId: string; ihospDoctorId: string }[]
  userName?: string
  idCard?: string
  contactPhone?: string
  ihospUserPatientId?: string
}
