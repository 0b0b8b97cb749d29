import { timeStamp } from '@/common/dates'
import { patientOf, stockingHealth } from '@/common/health'
import { ageToTell } from '@/common/identity'
import { sumOf, yuan } from '@/common/money'
import { flagOf } from '@/common/records'
import { isGivenUp, isOpen, isTaken } from '@/features/delivery/records'
import type { PatientInfo } from '@/features/persons/records'
import type { NewStocking } from '@/features/stocking/api'
import { isNew, isWanted, type DataFrom, type ListedDoctor, type SellOrder, type StockingDrugLine, type StockingOrder } from '@/features/stocking/records'
import type { Delivery } from '../tables/delivery'
import { newId, numberFrom } from '../tables/ids'
import { everybody, type Person } from '../tables/people'
import { patients } from '../tables/persons'
import { refuse } from '../wiring/answer'
import { sendCommandTo } from '../wiring/push'
import { drugOf } from './catalogue'
import { clerksOf, deliveries } from './delivery'
import { notify } from './notify'
import { OrderKind, type Moves } from './orders'
import { isListed, keepsPatient, patientFor } from './patients'
import { checkReader, isAbout, isProved, knownText, letRead, takeBack, takerFor, takerOutside, write } from './health'

// Drugs that a shop keeps ready for a patient: filed by a doctor, the shop or a representative, and sold by the shop's deliveries.

export interface Stocking extends StockingOrder {
  creatorId: string
  shopId: string
  /** Of the representative who filed it. */
  factoryId?: string
  dtl: StockingDrugLine[]
  /** Who marked it. */
  markedBy: Set<string>
  /** The deliveries that were registered as its sales. */
  sellOrderIds: string[]
}

export const salesOf = ({ sellOrderIds }: Stocking) => deliveries.all.filter(({ id }) => sellOrderIds.includes(id))
const finishedSalesOf = (order: Stocking) => salesOf(order).filter(isTaken)

/** A delivery as the sale of an order: it goes to the order's patient. */
export const saleFor =
  ({ patientSex: sex, patientAge: age }: Stocking) =>
  (sale: Delivery): SellOrder => ({ ...sale, orderCode: sale.id, sex, age })

export const stockings = new OrderKind(
  '备货单',
  'sellFlag',
  {
    doctor: ({ id }: Person, order: Stocking) => order.doctorId === id,
    creator: ({ id }: Person, order: Stocking) => order.creatorId === id,
    shop: ({ shopId }: Person, order: Stocking) => !!shopId && order.shopId === shopId,
    maker: ({ factoryId }: Person, order: Stocking) => !!factoryId && order.factoryId === factoryId,
  },
  {
    cancel: { by: ['doctor', 'creator', 'shop', 'maker'], from: isNew.states, to: 'CANCEL' },
    register: { by: ['shop'], from: ['INIT'], to: 'DEAL' },
    sell: { from: ['DEAL'], to: 'SELLED' },
    reopen: { from: ['DEAL'], to: 'INIT' },
  },
  show,
)
stockings.watch({
  // Whoever prescribes outside of the app reads for whom it is.
  describe: order => [order.pickingOrderCode, order.patientName, lacksPresc(order) && knownText(patientOf(order))].filter(Boolean).join('　'),
  moves: (order): Moves => (lacksPresc(order) ? { 开方: () => prescribe(order) } : {}),
  deadlines: {
    DEAL: {
      name: '配送结束',
      at: order => (salesOf(order).every(sale => !isOpen(sale)) ? timeStamp() : undefined),
      then(order) {
        if (finishedSalesOf(order).length) {
          stockings.take('sell', order)
          order.sellStatusChangeDate = timeStamp()
        } else {
          // The patient took none of it: it waits for another delivery.
          stockings.take('reopen', order)
          Object.assign(order, { sellOrderIds: [], orderDate: undefined, orderDealName: undefined, updateDate: timeStamp() })
          tell(order, undefined, '药品未被收下，备货单重新等待确认', { isPast: () => !isNew(order) })
        }
      },
    },
  },
})

/** An order as somebody reads it. */
export function stockingFor(caller: Person, order: Stocking) {
  const { creatorId: _creator, shopId: _shop, factoryId: _factory, markedBy, sellOrderIds: _sales, ...told } = order
  return {
    ...told,
    favoriteFlag: flagOf(markedBy.has(caller.id)),
    sellSumPrice: yuan(sumOf(...finishedSalesOf(order).map(({ totalAmt }) => totalAmt))),
    sellOrderMstList: salesOf(order).map(({ id, state }) => ({ id, state })),
  }
}

// --- whose drugs which shop keeps -------------------------------------------------------------------

/** The shop that keeps the drugs of a hospital's patients. */
const shopOfHospital: Record<string, string> = { h1: 's1', h2: 's2', h3: 's1' }

const listedDoctor = ({ id, userName: doctorName, hospitalId, hospitalName, hospitalDeptName }: Person): ListedDoctor => ({
  id,
  doctorName,
  hospitalId,
  hospitalName,
  hospitalDeptName,
})
const doctors = () => everybody().filter(({ doctorServiceType }) => doctorServiceType === 'DOCTOR')
/** The doctors of somebody's department; a pharmacy's serves the whole hospital. */
export function colleaguesOf({ hospitalId, hospitalDeptId }: Person) {
  const inHospital = doctors().filter(doctor => doctor.hospitalId === hospitalId)
  const inDepartment = inHospital.filter(doctor => doctor.hospitalDeptId === hospitalDeptId)
  return (inDepartment.length ? inDepartment : inHospital).map(listedDoctor)
}
export const doctorsOfShop = (shopId: string) =>
  doctors()
    .filter(({ hospitalId = '' }) => shopOfHospital[hospitalId] === shopId)
    .map(listedDoctor)

// --- filing -----------------------------------------------------------------------------------------

/** Which role files it; somebody may have several. */
const roles: Record<DataFrom, (person: Person) => unknown> = { 1: ({ ihospDoctorId }) => ihospDoctorId, 2: ({ shopId }) => shopId, 3: ({ factoryId }) => factoryId }
const creatorText: Record<DataFrom, (person: Person) => string | undefined> = {
  1: ({ hospitalName, hospitalDeptName = '' }) => `${hospitalName}${hospitalDeptName}`,
  2: ({ shopName }) => shopName,
  3: ({ factoryName }) => factoryName,
}

/** Doctors have drugs kept ready for whoever stands on their lists, or in an order that was filed under their names. Anybody can type a number into either. */
letRead((caller, concerns) => {
  if (!caller.ihospDoctorId) return false
  const orders = stockings.of(caller)
  const listed = patients.filter(isListed(caller, 'work'))
  const own = [caller.id, ...orders.map(({ id }) => id)]
  return [...listed.map(named), ...orders.map(patientOf)].some(patient => concerns(patient) && isProved(patient, own))
})

const named = ({ id, idCard, userName, mobilePhone: contactPhone }: PatientInfo) => ({ id, idCard, userName, contactPhone })

/** A patient of the caller's list, or of an order that concerns the caller and is filed anew. */
function patientOfOrder(caller: Person, id: string) {
  const former = keepsPatient(caller, id) ? undefined : stockings.of(caller).find(({ patientId }) => patientId === id)
  if (!former) return patientFor(caller, id)
  const { patientName: userName, patientPhone: mobilePhone = '', patientIdcard: idCard, patientSex: sex, patientAge: age } = former
  return { id, userName, mobilePhone, idCard, sex, age }
}

/** What a drug is and costs stands in the catalogue. */
function lineOf({ dimDrugId, ...line }: NewStocking['dtl'][number]): StockingDrugLine {
  const { drugName, spec: drugSpec, factoryName: drugFactory, price } = drugOf(dimDrugId)
  if (!(Number(line.dosage) > 0) || !line.dosageUnit || !line.drugMethod || !line.frequency) refuse('填写完整的药品用法用量')
  return { ...line, drugId: dimDrugId, drugName, drugSpec, drugFactory, price: Number(price) || 0 }
}

/** Somebody's orders, for one patient or for all: whoever filed another has a record of their own of the same person. */
export function stockingsOf(caller: Person, patientId: string, ...as: Parameters<typeof stockings.of>[1][]) {
  const found = stockings.of(caller, ...as)
  const isTheirs = patientId && isAbout(named(patientOfOrder(caller, patientId)))
  return isTheirs ? found.filter(order => isTheirs(patientOf(order))) : found
}

type Filed = Pick<NewStocking, 'dataFrom' | 'patientAddress' | 'diagnosisName' | 'dtl'> & Partial<NewStocking>

export function fileStocking(caller: Person, { dataFrom, doctorId, patientId, dtl, patientAddress, diagnosisName, history, allergy, remarks }: Filed) {
  if (!roles[dataFrom](caller)) refuse('您无权添加备货单')
  if (!patientId) refuse('请选择患者')
  if (!dtl.length) refuse('填写药品信息')
  const doctor = doctors().find(({ id }) => id === doctorId) ?? refuse(doctorId ? '该医生已停止服务，请重新选择' : '请选择医生')
  const patient = patientOfOrder(caller, patientId!)
  // A representative reads of nobody's health: the shop does, before it sells.
  const taker = dataFrom === '3' ? takerOutside(named(patient)) : takerFor(caller, named(patient))
  const lines = dtl.map(lineOf)
  const id = newId()
  const now = timeStamp()
  write(`bh${id}`, taker, stockingHealth.read({ history, allergy }))
  return stockings.add({
    id: `bh${id}`,
    pickingOrderCode: numberFrom('BH', id),
    pickingDate: now,
    patientId: patient.id,
    patientName: patient.userName,
    patientSex: patient.sex,
    patientAge: ageToTell(patient),
    patientPhone: patient.mobilePhone,
    patientIdcard: patient.idCard,
    firstOrder: stockings.all.some(other => other.patientIdcard === patient.idCard) ? '0' : '1',
    ...{ patientAddress, diagnosisName, history, allergy, remarks, dataFrom },
    doctorId: doctor.id,
    doctorName: doctor.userName,
    hospitalId: doctor.hospitalId,
    hospitalName: doctor.hospitalName,
    deptName: doctor.hospitalDeptName,
    sellFlag: 'INIT',
    prescFlag: 'INIT',
    createDate: now,
    createName: caller.userName,
    createInfo: creatorText[dataFrom](caller),
    updateDate: now,
    dtl: lines,
    creatorId: caller.id,
    shopId: dataFrom === '2' ? caller.shopId! : (shopOfHospital[doctor.hospitalId ?? ''] ?? 's1'),
    factoryId: dataFrom === '3' ? caller.factoryId : undefined,
    markedBy: new Set<string>(),
    sellOrderIds: [],
  })
}

function show(order: Stocking) {
  sendCommandTo([...concernedBy(order), ...makersOf(order)], 'CMD_STOCKING')
}

/** Who reads an order: its doctor, whoever filed it, and the clerks of its shop. */
const concernedBy = ({ doctorId = '', creatorId, shopId }: Stocking) => [...new Set([doctorId, creatorId, ...clerksOf(shopId).map(({ id }) => id)])].filter(Boolean)

/** The representatives of the factory that filed it. */
const makersOf = ({ factoryId }: Stocking) => everybody().flatMap(person => (factoryId && person.factoryId === factoryId ? [person.id] : []))

/** Writes to everybody but the one who did it. */
function tell(order: Stocking, actor: string | undefined, what: string, { whom = concernedBy(order), isPast }: { whom?: string[]; isPast?: () => boolean } = {}) {
  const news = { msgType: '101', msgTitle: '备货提醒', msgContent: `${order.patientName}的${what}`, msgUrl: `/pages/stocking/detail?id=${order.id}`, isPast } as const
  for (const userId of new Set(whom)) if (userId !== actor) notify(userId, news)
}

const shopOf = ({ shopId }: Stocking) => clerksOf(shopId).map(({ id }) => id)
const lacksPresc = (order: Stocking) => order.prescFlag === 'INIT' && isWanted(order)

/** Lets the shop know that an order waits for it, and the doctor under whose name somebody else has filed it. */
export function tellOfNew(order: Stocking) {
  const { creatorId, doctorId = '' } = order
  tell(order, creatorId, '备货单等待确认', { whom: shopOf(order), isPast: () => !isNew(order) })
  tell(order, creatorId, '备货单等待您开方', { whom: [doctorId], isPast: () => !lacksPresc(order) })
}

/** The doctor has prescribed what the shop keeps ready. */
function prescribe(order: Stocking) {
  order.prescFlag = 'DEAL'
  show(order)
  tell(order, order.doctorId, '备货单已开方')
}

function end(order: Stocking, cancelRemarks: string, actor = '') {
  stockings.take('cancel', order)
  takeBack(order.id)
  Object.assign(order, { cancelRemarks, updateDate: timeStamp() })
  tell(order, actor, `备货单已取消${cancelRemarks && `：${cancelRemarks}`}`)
}

export const cancelStocking = (caller: Person, id: string, cancelRemarks: string) => end(stockings.find(caller, id, 'cancel'), cancelRemarks, caller.id)

/** A shop keeps nothing ready any more for a patient who has left, or for whom the doctor who has left would still have to prescribe. */
export function leaveStockings({ id, userName, idCard, mobilePhone }: Person) {
  // Only the telephone has proved whose account it is; anybody may write another's name and number into theirs.
  const isPatient = ({ patientIdcard, patientPhone, patientName }: Stocking) => patientPhone === mobilePhone && (idCard ? patientIdcard === idCard : patientName === userName)
  for (const order of stockings.all.filter(isNew)) {
    if (isPatient(order)) end(order, '患者已注销账号')
    else if (order.doctorId === id && order.prescFlag === 'INIT') end(order, '医生已停止服务')
  }
}

// --- selling ----------------------------------------------------------------------------------------

/** The deliveries to the patient of an order that the shop may register for it. Some know the patient by name and telephone alone, which a family may share. */
export function registrable(clerk: Person, id: string) {
  const order = stockings.find(clerk, id, 'register')
  const { patientIdcard, patientPhone, patientName, orderDealName } = order
  if (!isNew(order)) refuse(orderDealName ? `该备货单已由${orderDealName}确认` : '该备货单已取消')
  const registered = new Set(stockings.all.flatMap(({ sellOrderIds }) => sellOrderIds))
  const clerks = new Set(clerksOf(clerk.shopId).map(({ id }) => id))
  return deliveries.all.filter(delivery => {
    const isTheirs = delivery.idCard ? delivery.idCard === patientIdcard : delivery.telephone === patientPhone && delivery.patientName === patientName
    return isTheirs && clerks.has(delivery.senderId) && !registered.has(delivery.id) && !isGivenUp(delivery)
  })
}

export function registerSales(clerk: Person, id: string, wanted: string[]) {
  const order = stockings.find(clerk, id, 'register')
  checkReader(clerk, patientOf(order))
  const found = registrable(clerk, id)
  if (!wanted.length) refuse('请先选择订单')
  if (wanted.some(sale => !found.some(({ id }) => id === sale))) refuse('所选订单不属于该患者，或已登记')
  stockings.take('register', order)
  Object.assign(order, { sellOrderIds: [...new Set(wanted)], orderDate: timeStamp(), orderDealName: clerk.userName, updateDate: timeStamp() })
  tell(order, clerk.id, '备货单已由门店确认', { whom: [order.doctorId ?? '', order.creatorId].filter(Boolean), isPast: () => isNew(order) })
}
