import { sumOf, yuan } from '@/common/money'
import { flagOf } from '@/common/records'
import { nameOf, termsOf, type ConsultDrugAdvice } from '@/features/advice/records'
import { isBooked, isPrepared, isReceived, isUnbooked, type DrugAdviceOrder } from '@/features/advisedDrugs/records'
import { isOpen, isOver, patientOf } from '@/features/consultations/records'
import type { MessageBody } from '@/platform/chat/records'
import { newId } from '../../tables/ids'
import { personOf, type Person } from '../../tables/people'
import { forbid, gone, refuse } from '../../wiring/answer'
import { adviceLine, advisedDrugs, issueAdvice, refuseStopped, type AdvisedDrug } from '../advisedDrugs'
import { drugOf } from '../catalogue'
import { openGroup, renewalOf } from '../chats'
import { actsFor, addConsultOrder, consultations, doctorIn, refuseNoDoctor, runningOrderOf, treats } from '../consultations/orders'
import { handOver, pageForStaff } from '../consultations/steps'
import { isAbout, type Taker, takerFor } from '../health'
import { advisable, ownPerson } from '../persons'
import { statusOf } from './drugs'

// The drugs that doctors advise: each sheet, the newest first, becomes an order that the patient may book.

interface StoredAdvice extends ConsultDrugAdvice {
  buyerUserId: string
  /** The visiting person's record, where there is one. */
  ihospUserPatientId?: string
  /** The consultation in which it was written. */
  orderId?: string
  /** A patient asks for these drugs; no doctor has advised them yet. */
  isRequest?: boolean
}

export const drugAdvice: StoredAdvice[] = []

/** While its drugs wait to be booked, and once nothing comes of them, no pharmacy is busy with an advice. */
const sellFlagOf = (order: DrugAdviceOrder) => (isBooked(order) ? flagOf(!isPrepared(order)) : undefined)

/** A sheet as its order stands now, or with the drugs that have stopped since a patient asked for them. */
function current(sheet: StoredAdvice): StoredAdvice {
  const order = advisedDrugs.all.find(({ ihospOrderSvcDiagDrugId }) => ihospOrderSvcDiagDrugId === sheet.id)
  if (order) return { ...sheet, dtlList: order.dtList, amountSum: order.amountSum, sellFlag: sellFlagOf(order) }
  return { ...sheet, dtlList: sheet.dtlList.map(line => ({ ...line, status: statusOf(drugOf(line.drugId)) })) }
}

/** A sheet as it is read. */
export const toldOf = ({ buyerUserId, orderId, isRequest, ...sheet }: StoredAdvice) => sheet

const issued = (wanted: (sheet: StoredAdvice) => boolean) => drugAdvice.filter(sheet => !sheet.isRequest && wanted(sheet)).map(current)

export function drugAdviceOf(caller: Person, orderId: string) {
  consultations.find(caller, orderId)
  return issued(sheet => sheet.orderId === orderId)
}

export const drugAdviceBy = (caller: Person, doctorId: string) => (actsFor(caller, doctorId) ? issued(sheet => sheet.doctorId === doctorId) : forbid('您无权查看该医生的用药建议'))

/** A sheet, for its patient and for those who treat the patient. */
export function drugSheetFor(caller: Person, id: string) {
  const found = drugAdvice.find(sheet => sheet.id === id)
  const concerns = ({ buyerUserId, doctorId, orderId }: StoredAdvice) =>
    buyerUserId === caller.id || actsFor(caller, doctorId) || consultations.all.some(order => order.id === orderId && treats(caller, order))
  return found && concerns(found) ? current(found) : gone('用药建议不存在')
}

// --- writing ----------------------------------------------------------------------------------------

export interface Advice extends Pick<DrugAdviceOrder, 'diagnosisName' | 'svcFee' | 'normalSvcDiagDrugId'> {
  lines: AdvisedDrug[]
}

type About = Pick<StoredAdvice, 'buyerUserId' | 'doctorId' | 'ihospUserPatientId' | 'orderId' | 'patientName' | 'sex' | 'age'>

/**
 * Doctor, assistant and colleagues may give the same advice in the same moment, in the consultation, beside it, or as the answer to a
 * request, also to two of a family who both keep their grandmother: the patient would get and take the drugs twice. Who asks for drugs
 * themselves reads so in words of their own, and hears of no orders but theirs.
 */
function refuseTwice({ buyerUserId, ihospUserPatientId, doctorId }: Pick<StoredAdvice, 'buyerUserId' | 'ihospUserPatientId' | 'doctorId'>, { lines }: Advice, ownReason?: string) {
  const isOwn = (order: DrugAdviceOrder) => order.buyerUserId === buyerUserId && order.ihospUserPatientId === ihospUserPatientId
  const concerns = isAbout({ id: ihospUserPatientId })
  const isForSame = (order: DrugAdviceOrder) => isOwn(order) || (!ownReason && concerns({ id: order.ihospUserPatientId }))
  if (advisedDrugs.of(personOf(doctorId)!, 'doctor', 'team').some(order => isUnbooked(order) && isForSame(order) && termsOf(order.dtList) === termsOf(lines)))
    refuse(ownReason ?? '患者已有相同的用药建议待预约，无需重复开具')
}

/** `about` may be a patient's request, of which nothing else goes into the advice that answers it. */
function write(taker: Taker, { buyerUserId, doctorId, ihospUserPatientId, orderId, patientName, sex, age }: About, advice: Advice) {
  const id = String(newId())
  const team = consultations.all.find(order => order.id === orderId)?.orderSvcDetail.memberList?.map(({ doctorUserId }) => doctorUserId)
  const about: About = { buyerUserId, doctorId, ihospUserPatientId, orderId, patientName, sex, age }
  refuseTwice(about, advice)
  const { createDate, doctorName, amountSum, dtList } = issueAdvice(taker, { ...advice, buyerUserId, doctorId, userName: patientName, sex, age, ihospOrderSvcDiagDrugId: id, team })
  const { lines, ...head } = advice
  const sheet: StoredAdvice = { ...about, ...head, id, createDate, doctorName, amountSum, dtlList: dtList }
  drugAdvice.unshift(sheet)
  return sheet
}

type DrugCard = 'IHOSP_ORDER_SVC_DIAG_DRUG' | 'IHOSP_ORDER_SVC_BUY_DRUG'
const cardOf = ({ id: dataId, dtlList, amountSum, svcFee }: StoredAdvice, bussTitle: string, type: DrugCard = 'IHOSP_ORDER_SVC_DIAG_DRUG'): MessageBody => ({
  type,
  content: {
    bussTitle,
    bussContent: {
      dtList: dtlList.map(({ drugName, spec = '', price, drugNum, packageUnits = '', status }) => ({
        drugName: nameOf({ drugName, status }),
        spec,
        drugPrice: String(price),
        drugNum,
        packageUnits,
      })),
      svcFee,
      amountSum: yuan(sumOf(amountSum, svcFee)),
    },
    dataId,
  },
})

/** Whoever treats the patient advises drugs, as long as the consultation runs. */
export function adviseInConsultation(caller: Person, orderId: string, advice: Advice) {
  const order = runningOrderOf(caller, orderId, '开具用药建议')
  const {
    buyerUserId,
    orderSvcDetail: { ihospUserPatientId, userName: patientName, sex, age },
  } = order
  const doctorId = doctorIn(order, caller)!
  const sheet = write(takerFor(caller, patientOf(order)), { buyerUserId, doctorId, orderId, ihospUserPatientId, patientName, sex, age }, advice)
  handOver(order, caller, cardOf(sheet, advice.diagnosisName), {
    msgTitle: '用药建议',
    msgContent: `${sheet.doctorName}医生为${patientName}开具了用药建议：${advice.diagnosisName}`,
    sceneId: 'IHOSP_ORDER_SVC_DRUG',
    dataId: sheet.id,
  })
}

/** Advises drugs to one of the doctor's patients, without a consultation. */
export function advisePatient(caller: Person, doctorId: string, personId: string, advice: Advice) {
  refuseNoDoctor(doctorId)
  const person = advisable(caller, doctorId).find(({ id }) => id === personId) ?? refuse('请先选择就诊人')
  refuseTwice({ buyerUserId: person.cloudUserId, ihospUserPatientId: personId, doctorId }, advice)
  issueAdvice(takerFor(caller, person), { ...advice, buyerUserId: person.cloudUserId, doctorId })
}

/** Gives a patient the drugs of an advice again, as they were or as the doctor changed them. */
export function renewAdvice(caller: Person, id: string, changed?: Advice) {
  const { dtlList: lines, ...asked } = drugSheetFor(caller, id)
  const request = actsFor(caller, asked.doctorId) && asked.buyerUserId !== caller.id ? renewalOf(caller.id, id) : undefined
  if (!request) return refuse('该续方申请已处理')
  const { diagnosisName, svcFee = 0, normalSvcDiagDrugId } = asked
  const advice = changed ?? { diagnosisName, svcFee, normalSvcDiagDrugId, lines }
  const isChanged = advice.diagnosisName !== diagnosisName || advice.svcFee !== svcFee || termsOf(lines) !== termsOf(advice.lines)
  const taker = takerFor(caller, { id: asked.ihospUserPatientId ?? asked.buyerUserId })
  request.confirm(cardOf(write(taker, asked, advice), isChanged ? '医生已调整用药' : '医生已确认续方'), isChanged)
}

// --- asking -----------------------------------------------------------------------------------------

/** The drugs that a patient wants, with what the order that had them says: its diagnosis, its fee, and how each is taken. */
export interface WantedDrugs extends Pick<Advice, 'diagnosisName'> {
  svcFee?: number
  lines: (Pick<AdvisedDrug, 'drugId' | 'drugNum'> & Partial<AdvisedDrug>)[]
}

const isTakenAlike = (one: AdvisedDrug, other: WantedDrugs['lines'][number]) => termsOf([{ ...one, drugNum: 0 }]) === termsOf([{ ...other, drugNum: 0 }])

/**
 * The fee and the usage stay as the doctor had them, whatever a request says. A drug that the doctor never advised this patient has no
 * usage: nobody can confirm it before the doctor has said how it is taken.
 */
function asBefore(caller: Person, doctorId: string, personId: string, { diagnosisName, svcFee: fee, lines }: WantedDrugs): Advice {
  const finished = advisedDrugs.of(caller, 'buyer').filter(order => isReceived(order) && order.doctorId === doctorId && order.ihospUserPatientId === personId)
  /** Of several for one diagnosis the patient means the one that says the same. */
  const likeness = ({ svcFee, dtList }: DrugAdviceOrder) =>
    (svcFee === fee ? lines.length + 1 : 0) + lines.filter(line => dtList.some(advised => isTakenAlike(advised, line))).length
  const [former = refuse('没有找到原来的用药建议')] = finished.filter(order => order.diagnosisName === diagnosisName).toSorted((one, other) => likeness(other) - likeness(one))
  const advised = [former, ...finished].flatMap(({ dtList }) => dtList)
  const usageOf = (drugId: string) => advised.find(line => line.drugId === drugId)
  const { svcFee, normalSvcDiagDrugId } = former
  return { diagnosisName, svcFee, normalSvcDiagDrugId, lines: lines.map(({ drugId, drugNum }) => ({ ...usageOf(drugId), drugId, drugNum })) }
}

/**
 * A patient asks a doctor for drugs: those of a former order, or whatever the doctor advises. Answers the chat where the doctor
 * decides.
 */
export function askForDrugs(caller: Person, doctorId: string, personId: string, wanted: WantedDrugs) {
  if (doctorId === caller.id) refuse('不能向自己申请用药')
  const [serviceId, patientId] = [`drugs-${doctorId}`, ownPerson(caller, personId).id]
  const isAsked = consultations.all.some(order => isOpen(order) && order.orderSvcDetail.doctorSvcId === serviceId && order.orderSvcDetail.ihospUserPatientId === patientId)
  if (isAsked) refuse('您已有进行中的用药申请，请勿重复提交')
  const asked = wanted.lines.length ? asBefore(caller, doctorId, patientId, wanted) : undefined
  if (asked) {
    refuseStopped(asked.lines)
    // Its doctor couldn't confirm it.
    refuseTwice({ buyerUserId: caller.id, ihospUserPatientId: patientId, doctorId }, asked, '您已有相同的用药建议待预约，请直接预约')
  }
  const order = addConsultOrder({ buyerUserId: caller.id, serviceId, patientId, orderStatus: 'ORDER_PROCESSING' })
  const { userName: patientName = '', sex, age } = order
  const groupId = openGroup(order, `${patientName}向${order.doctorName}医生申请用药`)
  const isPast = () => isOver(order) || issued(({ orderId }) => orderId === order.id).length > 0
  const news: Parameters<typeof handOver>[3] = { msgTitle: '申请用药', msgContent: `${patientName}向您申请用药`, msgUrl: pageForStaff(order), isPast }
  if (!asked) {
    const patientInfo = { patientName, patientSex: sex ?? '1', patientAge: age ?? '' }
    handOver(
      order,
      caller,
      {
        type: 'IHOSP_ORDER_SVC_DETAIL',
        content: { bussTitle: '患者申请用药', bussContent: { svcName: '申请用药', orderMoney: 0, patientInfo, patientSaid: '' }, dataId: order.id },
      },
      news,
    )
    return groupId
  }
  const { lines, ...head } = asked
  const dtlList = lines.map(adviceLine)
  const amountSum = sumOf(...dtlList.map(({ drugAmountSum }) => drugAmountSum))
  const sheet: StoredAdvice = {
    ...head,
    id: String(newId()),
    createDate: order.createDate!,
    buyerUserId: caller.id,
    doctorId,
    ihospUserPatientId: patientId,
    orderId: order.id,
    patientName,
    sex,
    age,
    amountSum,
    dtlList,
    isRequest: true,
  }
  drugAdvice.unshift(sheet)
  handOver(order, caller, cardOf(sheet, '患者申请续方，请确认', 'IHOSP_ORDER_SVC_BUY_DRUG'), news)
  return groupId
}
