import type { Sex } from '@/common/identity'
import { asking, type StateTable } from '@/common/orders'
import type { Flag } from '@/common/records'
import type { Authored, Kept, Versioned, Writable } from '@/common/agreed'
import type { UserPatient } from '@/features/persons/records'

/** Whom the patient talks to: a team, doctors of several departments, or one doctor. */
export type ServiceForm = 'GROUP_SERVICE' | 'MUTI_MEETING' | 'SINGLE_SERVICE'

/** Placed, paid, taken on by the doctor, finished, or cancelled. */
export type ConsultOrderStatus = 'ORDER_SUBMIT' | 'ORDER_PAID' | 'ORDER_PROCESSING' | 'ORDER_FINISH' | 'ORDER_CLOSE'

/** `isSold`: paid for, and not cancelled. `isBegun`: the doctor has taken the patient on. */
export const consultStates: StateTable<ConsultOrderStatus, 'isSold' | 'isBegun' | 'isOver', { mark: string }> = {
  ORDER_SUBMIT: { text: '待付款', tone: 'due', mark: 'daifukuan', isSold: false, isBegun: false, isOver: false },
  ORDER_PAID: { text: '待接诊', tone: 'due', mark: 'daifukuan', isSold: true, isBegun: false, isOver: false },
  ORDER_PROCESSING: { text: '进行中', tone: 'running', mark: 'yifukuan', isSold: true, isBegun: true, isOver: false },
  ORDER_FINISH: { text: '已完成', tone: 'done', mark: 'yifukuan', isSold: true, isBegun: true, isOver: true },
  ORDER_CLOSE: { text: '已取消', tone: 'over', mark: 'yiquxiao', isSold: false, isBegun: false, isOver: true },
}
const ask = asking(consultStates, 'orderStatus')
export const isUnpaid = ask(({ isSold, isOver }) => !isSold && !isOver)
export const isSold = ask(({ isSold }) => isSold)
/** The doctor has it, and it isn't over. */
export const isOpen = ask(({ isSold, isOver }) => isSold && !isOver)
/** Waits for its doctor. */
export const isWaiting = ask(({ isSold, isBegun, isOver }) => isSold && !isBegun && !isOver)
/** The doctor has taken the patient on, perhaps long ago. */
export const isBegun = ask(({ isBegun }) => isBegun)
export const isTreated = ask(({ isBegun, isOver }) => isBegun && !isOver)
export const isFinished = ask(({ isSold, isOver }) => isSold && isOver)
export const isCancelled = ask(({ isSold, isOver }) => !isSold && isOver)
export const isOver = ask(({ isOver }) => isOver)

/** Money has come in, which goes back where the order is cancelled. What costs nothing was never paid. */
export const isPaid = ({ payDate, realPayMoney }: Pick<ConsultOrder, 'payDate' | 'realPayMoney'>) => !!payDate && !!realPayMoney

/** The reasons to cancel that need words of the patient's or doctor's own. */
export const openReasons: string[] = ['BUYER_CANCEL_05', 'DOCTOR_CANCEL_06']

/** A patient's order of a doctor's service. A list names the doctor and the team's chat beside the order, its detail in `orderSvcDetail`. */
export interface ConsultOrder extends Authored, Kept, Partial<Pick<OrderedService, 'doctorId' | 'ihospDoctorId' | 'groupId' | 'memberList'>> {
  id: string
  orderStatus: ConsultOrderStatus
  servcieType?: ServiceForm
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
  /** What the doctor wrote down, with the patient's own words. */
  orderSvcDiagnosisResp?: CaseRecord
  patientHrRecord?: HealthRecord
}

/** The ordered service, the doctor, and the visiting person as they were told then. */
export interface OrderedService extends Partial<
  Pick<UserPatient, 'sex' | 'age' | 'tall' | 'weight' | 'liverFun' | 'kidneyFun' | 'patientAllergy' | 'medicalHistory' | 'medicalFamily' | 'patientSaid'>
> {
  /** The doctor's user id, and the id in the internet hospital. */
  doctorId: string
  ihospDoctorId: string
  doctorName: string
  hospitalName?: string
  /** 1 when the hospital's name may be shown. */
  hospitalOutShowFlag?: Flag
  doctorSvcId?: string
  svcName?: string
  servcieType?: ServiceForm
  endDiagnosisTime?: string
  groupId?: string
  /** The doctors of a team service. */
  memberList?: TeamMember[]
  userName?: string
  idCard?: string
  contactPhone?: string
  ihospUserPatientId?: string
}

/** For whom a consultation is, and what was ordered. */
export const subjectOf = ({ userName, svcName, orderSvcDetail }: Partial<ConsultOrder>) =>
  [userName ?? orderSvcDetail?.userName, svcName ?? orderSvcDetail?.svcName].filter(Boolean).join('　')

/** In whose name somebody of the doctor's side writes: each of a team in their own, an assistant in the doctor's. */
export function authorIn({ authorId, orderSvcDetail, doctorId, memberList }: ConsultOrder, userId: string) {
  const team = orderSvcDetail?.memberList ?? memberList ?? []
  return authorId ?? (team.some(({ doctorUserId }) => doctorUserId === userId) ? userId : (orderSvcDetail?.doctorId ?? doctorId ?? ''))
}

/** Whom an order is about, to those who treat them. Who consults for nobody else is the patient. */
export const patientOf = ({ buyerUserId, orderSvcDetail }: Pick<ConsultOrder, 'buyerUserId' | 'orderSvcDetail'>) => ({
  id: orderSvcDetail?.ihospUserPatientId || buyerUserId,
  idCard: orderSvcDetail?.idCard,
})
/** Whom somebody treats who works on an order: nobody, where it is their own. */
export const treatedBy = (order: ConsultOrder, userId: string) => (order.buyerUserId === userId ? null : patientOf(order))

export interface TeamMember {
  doctorUserId: string
  doctorId: string
  ihospDoctorId: string
  doctorName?: string
  headImgUrl?: string
  professionalTitle?: string
  hospitalDeptName?: string
  deptName?: string
  hospitalName?: string
}

/** What a doctor writes down of a consultation. */
export interface CaseRecord extends Versioned {
  id?: string
  diagnosisName?: string
  /** Past illnesses. */
  medicalHistory?: string
  /** How the present one went. */
  diagnosisDesc?: string
  /** What the patient is to mind. */
  note?: string
  beginDiagnosisTime?: string
  /** The patient's own words. */
  patientSaid?: string
}

/** Tests, images, a hospital's summary, and whatever else a patient photographs for a doctor. */
export type ReportType = 'EXAM' | 'MRI' | 'OUT_HOSPITAL' | 'OTHER'

interface StoredPicture {
  /** The id of the uploaded file. */
  id: string
  originFileUrl: string
  thumbnailUrl?: string
}

/** What a patient hands a doctor about an illness. */
export interface HealthRecord extends Versioned, Writable {
  id: string
  ihospUserPatientId?: string
  /** The order that it was written for. */
  orderId?: string
  patientSaid?: string
  createDate?: string
  recordList?: { recordType: ReportType; fileList: StoredPicture[] }[]
}

/** A visiting person with the newest health record. */
export interface HealthRecordSummary extends Pick<UserPatient, 'id' | 'userName' | 'sex' | 'age' | 'contactPhone' | 'keeperName'> {
  patientSaid?: string
  updateTimeStr: string
  /** "0" while the newest record is unread. */
  readFlag: Flag
}

/** Pictures of one kind as they are sent. */
export interface SentReports {
  recordType: ReportType
  fileIdList: string[]
}

/** A check or test that a doctor can order, with what belongs to it. */
export interface CheckItem {
  id: string
  checkName: string
  children?: { id: string; checkName: string }[]
}

/** Tests and checks, each with a catalogue of its own. */
export type CheckType = '1' | '2'

/** Checks or tests that a doctor ordered in a consultation. */
export interface OrderCheckAdvice {
  id: string
  createDate: string
  dtlList: OrderedCheck[]
}

export interface OrderedCheck {
  checkItemName: string
  /** The part of the body, or what belongs to a test. */
  subCheckItemName?: string
  checkMethodName?: string
  remarks?: string
}

// --- its cards in chats -----------------------------------------------------------------------------

interface ServiceApplication {
  svcName: string
  orderMoney: number | string
  patientInfo: { patientName: string; patientSex: string; patientAge: string }
  patientSaid: string
  /** As it was known when the patient applied. */
  patientAllergy?: string
}

interface SentHealthRecord {
  patientName: string
  patientSex?: string
  patientAge?: string
  patientWeight?: number | string
  patientTall?: number | string
  patientSaid?: string
}

/** What the doctor wrote down, in a line. */
interface Noted {
  txt: string
  dataId: string
}

declare module '@/platform/chat/records' {
  interface MessageContents {
    IHOSP_ORDER_SVC_DETAIL: RecordCard<ServiceApplication> & { imageList?: { thumbnailUrl?: string; orgUrl?: string }[] }
    IHOSP_ORDER_SVC_DIAG_CHECK: Noted
    IHOSP_ORDER_SVC_DIAG_EXAM: Noted
    /** The case record of an order. */
    IHOSP_ORDER_SVC_DIAGNOSIS: Noted
    IHOSP_UPLOAD_HEALTH_RECORD: { dataId: string }
    IHOSP_HEALTH_RECORD_SEND: RecordCard<SentHealthRecord> & { orderId: string; imageList?: { id?: string; url?: string }[] }
  }
}
