import { addMinutes, timeStamp } from '@/common/dates'
import type { ConsultOrder, ConsultOrderStatus, TeamMember } from '@/features/consultations/records'
import type { DoctorService } from '@/features/doctors/records'
import type { UserPatient } from '@/features/persons/records'
import { consultDoctorOf } from '../../tables/doctors'
import { newId } from '../../tables/ids'
import { personOf, type Person } from '../../tables/people'
import { userPatients } from '../../tables/persons'
import { doctorServices, drugServices, serviceTeams } from '../../tables/services'
import { refuse } from '../../wiring/answer'

// The patients' orders of the doctors' services, the newest first. The steps that lead from one state to the next are in
// steps.ts.

export type StoredOrder = ConsultOrder & { orderSvcDetail: NonNullable<ConsultOrder['orderSvcDetail']> }

export const consultOrders: StoredOrder[] = []

const OPEN: ConsultOrderStatus[] = ['ORDER_PAID', 'ORDER_PROCESSING']
export const isOpen = ({ orderStatus }: ConsultOrder) => OPEN.includes(orderStatus)

/** Whether somebody acts for a doctor: the doctor, or an assistant. */
export const actsFor = (person: Person, doctorId: string) => person.id === doctorId || !!person.assistantOf?.includes(doctorId)

/** Whether somebody treats the patient of an order: its doctor, the doctor's assistant, or one of the team. */
export const treats = (person: Person, { orderSvcDetail: { doctorId, memberList = [] } }: StoredOrder) =>
  actsFor(person, doctorId) || memberList.some(({ doctorUserId }) => doctorUserId === person.id)

/** Whether an order was paid for and not cancelled. */
export const isSold = ({ orderStatus }: ConsultOrder) => !['ORDER_SUBMIT', 'ORDER_CLOSE'].includes(orderStatus)

export const soldBy = (doctorId: string) => consultOrders.filter(order => order.orderSvcDetail.doctorId === doctorId && isSold(order))

/** Whether somebody treats the patient of an order, or has done so. */
export const hasTreated = (person: Person, order: StoredOrder) => treats(person, order) && isSold(order)

/** The order, for those whom it concerns. */
export function orderFor(person: Person, orderId: string) {
  const order = consultOrders.find(({ id }) => id === orderId)
  return order && (order.buyerUserId === person.id || treats(person, order)) ? order : refuse('订单不存在')
}

/** The order, for those who treat its patient. */
export function orderOfDoctor(person: Person, orderId: string) {
  const order = orderFor(person, orderId)
  return treats(person, order) ? order : refuse('您无权处理该订单')
}

/** The same, while it runs: the tools of a chat work on no other. */
export function runningOrderOf(person: Person, orderId: string, task: string) {
  const order = orderOfDoctor(person, orderId)
  return order.orderStatus === 'ORDER_PROCESSING' ? order : refuse(`问诊不在进行中，无法${task}`)
}

/** The orders whose patients somebody treats. */
export const ordersOf = (person: Person) => consultOrders.filter(order => treats(person, order))

/** An order as lists show it. */
export function listed({ orderSvcDetail, orderSvcDiagnosisResp: _case, patientHrRecord: _record, ...order }: StoredOrder): ConsultOrder {
  const { doctorId, ihospDoctorId, groupId } = orderSvcDetail
  return { ...order, doctorId, ihospDoctorId, groupId }
}

/** The open orders between a patient and a doctor. */
export const openOrders = (buyerUserId: string, doctorId: string) =>
  consultOrders.filter(order => isOpen(order) && order.buyerUserId === buyerUserId && order.orderSvcDetail.doctorId === doctorId)

/** Moves an order on; a step that its state doesn't allow is refused. */
export function moveOrder(order: ConsultOrder, from: ConsultOrderStatus[], to: ConsultOrderStatus) {
  if (!from.includes(order.orderStatus)) refuse('订单状态已变更，请刷新后重试')
  order.orderStatus = to
}

// --- services ---------------------------------------------------------------------------------------

export const serviceOf = (id: string) => [...doctorServices, ...drugServices].find(service => service.id === id) ?? refuse('服务不存在')

/** The doctors of a team service; nothing for a service of one doctor. */
const teamOf = ({ id }: DoctorService) =>
  serviceTeams.get(id)?.map((userId): TeamMember => {
    const { id: ihospDoctorId, doctorId, doctorName, headImgUrl, professionalTitle, hospitalDeptName, deptName, hospitalName } = consultDoctorOf(userId)!
    return { doctorUserId: userId, doctorId, ihospDoctorId, doctorName, headImgUrl, professionalTitle, hospitalDeptName, deptName, hospitalName }
  })

/** Whether a user's order of this service would be the first one. */
export const isFirstOrder = ({ id }: DoctorService, userId?: string) =>
  !consultOrders.some(({ buyerUserId, orderStatus, orderSvcDetail }) => buyerUserId === userId && orderSvcDetail.doctorSvcId === id && orderStatus !== 'ORDER_CLOSE')

/** What a user pays for a service, in yuan. */
export function priceFor(service: DoctorService, userId: string) {
  const { price, preferentialPrice = '', firstPreferentialPrice = '' } = service
  if (firstPreferentialPrice !== '' && isFirstOrder(service, userId)) return firstPreferentialPrice
  return preferentialPrice === '' ? price : preferentialPrice
}

// --- new orders -------------------------------------------------------------------------------------

interface NewOrder {
  buyerUserId: string
  serviceId: string
  patientId?: string
  patientSaid?: string
  orderStatus: ConsultOrderStatus
  created?: Date
}

/** A user who consults for nobody else is the patient. */
const ownRecord = ({ userName, sex, mobilePhone }: Person): Partial<UserPatient> => ({ userName, sex: sex as UserPatient['sex'], contactPhone: mobilePhone })

export function addConsultOrder({ buyerUserId, serviceId, patientId, patientSaid, orderStatus, created = new Date() }: NewOrder) {
  const service = serviceOf(serviceId)
  const doctor = consultDoctorOf(service.doctorId)!
  const { userName = '', idCard, contactPhone, sex, age, tall, weight, liverFun, kidneyFun, patientAllergy, medicalHistory, medicalFamily } =
    userPatients.find(({ id }) => id === patientId) ?? ownRecord(personOf(buyerUserId)!)
  const { doctorName, hospitalName, hospitalOutShowFlag } = doctor
  const memberList = teamOf(service)
  const servcieType = memberList ? 'GROUP_SERVICE' : 'SINGLE_SERVICE'
  const realPayMoney = priceFor(service, buyerUserId)
  const order: StoredOrder = {
    id: `co${newId()}`,
    orderStatus,
    servcieType,
    servcieTypeName: service.serviceTypeName,
    createDate: timeStamp(created),
    orderMoney: service.price,
    reductionMoney: Math.round((service.price - realPayMoney) * 100) / 100,
    realPayMoney,
    // One that begins in a later state was paid at once.
    ...(orderStatus !== 'ORDER_SUBMIT' && { payDate: timeStamp(created), orderPayId: realPayMoney ? `pay${newId()}` : undefined }),
    buyerUserId,
    enterpriseId: '1',
    doctorName,
    docHeadImgUrl: doctor.headImgUrl,
    svcName: service.svcName,
    svcDesc: service.svcDesc,
    userName,
    sex,
    age,
    paHeadImgUrl: personOf(buyerUserId)!.headImgUrl,
    orderSvcExpTime: orderStatus === 'ORDER_PROCESSING' ? timeStamp(addMinutes(created, service.svcValidLengthMs ?? 0)) : undefined,
    orderSvcDetail: {
      doctorId: service.doctorId,
      ihospDoctorId: doctor.id,
      doctorName,
      hospitalName,
      hospitalOutShowFlag,
      doctorSvcId: serviceId,
      svcName: service.svcName,
      servcieType,
      memberList,
      userName,
      idCard,
      contactPhone,
      ihospUserPatientId: patientId,
      sex, age, tall, weight, liverFun, kidneyFun, patientAllergy, medicalHistory, medicalFamily, patientSaid,
    },
    orderSvcDiagnosisResp: { patientSaid },
  }
  consultOrders.unshift(order)
  return order
}
