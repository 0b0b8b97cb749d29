import type { Prescribed } from '@/common/agreed'
import type { Sex } from '@/common/identity'
import type { OrderState } from '@/common/orders'
import type { Flag } from '@/common/records'
import { isDosed } from '@/common/usage'

/** A drug of a shop, as prescriptions and consultation requests choose it. */
export interface ShopDrug {
  /** Its key at the remote-prescription platform. */
  dimDrugId: string
  drugName: string
  spec: string
  factoryName: string
  packageUnit: string
  price: string
  approvalNumber?: string
  /** Its code in the medical-insurance catalogue. */
  ybgjGoodsCode?: string
  /** The hospital's own code. */
  hisDrugCode?: string
}

/** A drug's package leaflet. */
export interface DrugLeaflet {
  ibVersion?: string
  spec?: string
  genericName?: string
  factoryName?: string
  approvalNumber?: string
  /** The leaflet's further headings, in their order. */
  extValues?: { name: string; value: string }[]
}

/** How many drugs a prescription may have. */
export const MOST_DRUGS = 5
export const TOO_MANY_DRUGS = `不能超过${MOST_DRUGS}个药品`

/** A drug that the patient wants, as the shop asks for it. */
export interface WantedDrugLine {
  drugId: string
  dimDrugId?: string
  drugName?: string
  commonName?: string
  spec?: string
  factoryName?: string
  packageUnit?: string
  approvalNumber?: string
  price?: string
  drugNum: number
  hisDrugCode?: string
  ybgjGoodsCode?: string
}

/** One drug of a prescription. The three dictionary fields hold labels. */
export interface PrescDrugLine {
  dimDrugId: string
  dosage: string
  dosageUnit?: string
  drugFactory?: string
  drugMethod?: string
  drugName?: string
  drugNum: number
  drugSpec?: string
  firstDoubleFlag: Flag
  frequency?: string
  packageUnits?: string
  price: string
  hisDrugCode?: string
  ybgjGoodsCode?: string
}

export interface PrescFile {
  base64?: string
  /** The file's path, in records that come back. */
  url?: string
  /** Sealed by a doctor or a pharmacist; or the photo of one on paper. */
  fileType: 'DOCTOR_SUBMIT_PRESC' | 'PHARMACIST_SUBMIT_PRESC' | 'SHOP_SUBMIT_PRESC_NO_SIGNATURE_PHOTO'
}

/** A prescription as the doctor's pages build and submit it. */
export interface RemotePresc {
  taskId: string
  diagnosisName: string
  medicalHistory?: string
  patientAllergy?: string
  doctorId: string
  patientId: string
  patientIdcard?: string
  patientName: string
  patientPhone: string
  patientSex?: Sex
  patientSaid?: string
  shopId: string
  shopUserId: string
  totalPrice?: number
  dtlList: PrescDrugLine[]
  prescCode?: string
  prescDate?: string
  dataList?: PrescFile[]
}

/**
 * Why a prescription can't be handed in as it is. The phone asks before the doctor seals it, the server before it counts. That of
 * an outpatient was written at the hospital: here it may have no drugs.
 */
export function faultOf({ diagnosisName, dtlList }: Pick<RemotePresc, 'diagnosisName' | 'dtlList'>, isOutpatient = false) {
  if (!diagnosisName.trim()) return '请先填写诊断信息'
  if (!dtlList.length && !isOutpatient) return '还未选择药品'
  if (dtlList.length > MOST_DRUGS) return TOO_MANY_DRUGS
  const lacking = dtlList.find(line => !line.drugNum || !isDosed(line))
  return lacking && `${lacking.drugName}：药品${lacking.drugNum ? '用法用量' : '数量'}未填写`
}

/** A stored prescription, with its review. */
export interface StoredPresc extends RemotePresc {
  id: string
  patientAge?: number | string
  liverStatus?: string
  kidneyStatus?: string
  /** Empty while no pharmacist has decided. */
  pharmacistAuthStatus: Flag | ''
  pharmacistAuthRemarks: string
}

/** What the pharmacist decided; empty while nobody has. The servers write it as text or as a number, and a refused one must never read as passed. */
export function verdictOf(presc?: { pharmacistAuthStatus?: Flag | '' | 0 | null } | null) {
  const status = String(presc?.pharmacistAuthStatus ?? '')
  return status && (status === '0' ? 'refused' : 'passed')
}

// How a consultation, and the prescription that comes of it, stand for everybody who looks at them.

/** Waiting; accepted; done; ended after the call began, by the requester, by the doctor. */
export type ConnectState = 'WAIT_CONNECT' | 'SUCCESS' | 'FINISH' | 'CONNECTED_OFF' | 'REQUEST_CANCEL' | 'SERVICE_CANCEL'

const phases: Record<ConnectState, 'waiting' | 'talking' | 'done' | 'closed'> = {
  WAIT_CONNECT: 'waiting',
  SUCCESS: 'talking',
  FINISH: 'done',
  CONNECTED_OFF: 'closed',
  REQUEST_CANCEL: 'closed',
  SERVICE_CANCEL: 'closed',
}
export const isWaiting = (state?: ConnectState) => !!state && phases[state] === 'waiting'
export const isTalking = (state?: ConnectState) => !!state && phases[state] === 'talking'
export const isDone = (state?: ConnectState) => !!state && phases[state] === 'done'
export const isClosed = (state: ConnectState) => phases[state] === 'closed'
/** Nothing can happen to the task any more. */
export const isOver = (state: ConnectState) => isDone(state) || isClosed(state)

/**
 * How a task stands, for whoever looks at it: waiting; taken; its prescription with the pharmacist, to be mended, valid, refused
 * for good, or valid without a review; ended in another way.
 */
export type Standing = 'waiting' | 'talking' | 'reviewing' | 'refused' | 'passed' | 'rejected' | 'finished' | 'ended'

/** What the shop asked for. A pharmacist reviews what it holds already: no doctor takes part. */
export type RequestType = 'DOCTOR' | 'REGISTER' | 'PHARMACIST'

/** What tells it. Records and rows hold some of these, and the verdict may come apart from the task. */
export interface Stood extends Partial<Pick<StoredPresc, 'pharmacistAuthStatus'>> {
  connectState?: ConnectState | ''
  remoteAuthFlag?: Flag
  prescId?: string
  requestType?: RequestType
}

/** Nothing where nobody was asked yet. */
export function standingOf({ connectState, remoteAuthFlag, prescId, requestType, ...verdict }: Stood): Standing | undefined {
  const decided = verdictOf(verdict)
  if (!connectState) return decided || undefined
  if (isClosed(connectState)) return 'ended'
  if (isWaiting(connectState)) return 'waiting'
  if (isDone(connectState)) return decided === 'refused' ? 'rejected' : decided || 'finished'
  return decided || (prescId && String(remoteAuthFlag) !== '0' && requestType !== 'PHARMACIST' ? 'reviewing' : 'talking')
}

/** The words for the task, and for its prescription; and whether something is still to come of it. */
export const standings: Record<Standing, { task: OrderState; presc: OrderState; isUnderWay: boolean }> = {
  waiting: { task: { text: '待接诊', tone: 'due' }, presc: { text: '待审核', tone: 'running' }, isUnderWay: true },
  talking: { task: { text: '接诊中', tone: 'running' }, presc: { text: '待审核', tone: 'running' }, isUnderWay: true },
  reviewing: { task: { text: '待审核', tone: 'running' }, presc: { text: '待审核', tone: 'running' }, isUnderWay: true },
  refused: { task: { text: '不通过，待修改', tone: 'due' }, presc: { text: '审核不通过，待修改', tone: 'due' }, isUnderWay: true },
  passed: { task: { text: '已完成', tone: 'done' }, presc: { text: '审核通过', tone: 'done' }, isUnderWay: false },
  rejected: { task: { text: '不通过', tone: 'over' }, presc: { text: '审核不通过', tone: 'over' }, isUnderWay: false },
  finished: { task: { text: '已完成', tone: 'done' }, presc: { text: '已开具', tone: 'done' }, isUnderWay: false },
  ended: { task: { text: '已关闭', tone: 'over' }, presc: { text: '已作废', tone: 'over' }, isUnderWay: false },
}

export const isUnderWay = (standing?: Standing) => !!standing && standings[standing].isUnderWay

/**
 * How a prescription stands. One that was refused before its consultation ended stays refused. One that the shop held before is as
 * it was when its review ends without a verdict: nobody has said anything of it.
 */
export function prescStateOf(stood: Stood, isHeld = false): OrderState | undefined {
  const standing = standingOf(stood)
  if (standing !== 'ended') return standing && standings[standing].presc
  if (verdictOf(stood) === 'refused') return standings.rejected.presc
  return isHeld ? undefined : standings.ended.presc
}

/** The same for whoever reads its record. */
export const recordStateOf = (record: PrescRecord) => prescStateOf({ ...record, prescId: record.id }, record.prescFrom !== 'DOCTOR')

/** A prescription from a shop, as its patient finds it again. */
export interface FormerPresc extends Prescribed, Omit<Stood, 'prescId'> {
  id: string
  prescCode: string
  /** "SHOP" for one that a pharmacist reviewed, the others come from a doctor. */
  prescFrom: string
  doctorName?: string
  pharmacistName?: string
  formatTime: string
  diagnosisName?: string
  dtlList?: { drugName: string; drugSpec?: string; drugFactory?: string; price?: string }[] | null
}

/** Where a pharmacist's task comes from. */
export type PrescFrom = 'DOCTOR' | 'SHOP' | 'THIRD_INTERFACE'

/** A prescription with all that is known of it. */
export interface PrescRecord extends Omit<StoredPresc, 'dataList' | 'pharmacistAuthRemarks'> {
  prescFrom: PrescFrom
  /** "0" for western medicine. */
  prescType?: string
  doctorName?: string
  pharmacistName?: string
  hospitalName?: string
  deptName?: string
  formatPrescDate?: string
  formatPharmacistDate?: string
  createDate?: string
  pharmacistAuthRemarks?: string
  remoteAuthFlag?: Flag
  shopName?: string
  address?: string
  telephone?: string
  /** "1": its patient may ask the same doctor again. */
  returnVisitFlag?: Flag
  connectState?: Stood['connectState']
  dataList?: (Omit<PrescFile, 'fileType'> & { fileType: string })[] | null
}
