import { addMinutes, timeStamp } from '@/common/dates'
import { ageToTell } from '@/common/identity'
import { sumOf } from '@/common/money'
import {
  type ConsultOrder,
  type ConsultOrderStatus,
  isBegun,
  isCancelled,
  isOpen,
  isOver,
  isSold,
  isTreated,
  isUnpaid,
  isWaiting,
  patientOf,
  type TeamMember,
} from '@/features/consultations/records'
import type { DoctorService } from '@/features/doctors/records'
import type { UserPatient } from '@/features/persons/records'
import { bindContact } from '../../tables/contacts'
import { consultDoctorOf } from '../../tables/doctors'
import { newId } from '../../tables/ids'
import { everybody, personOf, type Person } from '../../tables/people'
import { userPatients } from '../../tables/persons'
import { doctorServices, drugServices, serviceTeams } from '../../tables/services'
import { gone, refuse } from '../../wiring/answer'
import { sendCommandTo } from '../../wiring/push'
import { letRead } from '../health'
import { OrderKind } from '../orders'

// The patients' orders of the doctors' services. What comes with each step is in steps.ts.

export type StoredOrder = ConsultOrder & { orderSvcDetail: NonNullable<ConsultOrder['orderSvcDetail']> }

/** Whether somebody acts for a doctor: the doctor, or an assistant. */
export const actsFor = (person: Person, doctorId: string) => person.id === doctorId || !!person.assistantOf?.includes(doctorId)

/** Drugs are advised in a doctor's name alone: assistants, clerks and pharmacists have accounts of the same role. */
export const refuseNoDoctor = (id: string) => void (personOf(id)?.doctorServiceType === 'DOCTOR' || refuse('您没有权限开用药建议'))

/**
 * As which doctor somebody treats the patient of an order: as themselves, or as the one whom they assist, of a team first its own
 * doctor. Nobody treats their own.
 */
export function doctorIn({ buyerUserId, orderSvcDetail: { doctorId, memberList = [] } }: StoredOrder, person: Person) {
  if (buyerUserId === person.id) return undefined
  const team = [doctorId, ...memberList.map(({ doctorUserId }) => doctorUserId)]
  return [person.id, ...team].find(id => team.includes(id) && id !== buyerUserId && actsFor(person, id))
}
export const treats = (person: Person, order: StoredOrder) => !!doctorIn(order, person)

/** Lets the phones of all whom an order concerns read it again: assistants are in no chat where its steps stand. */
export function show(order: StoredOrder) {
  const staff = everybody().filter(person => treats(person, order))
  sendCommandTo([order.buyerUserId, ...staff.map(({ id }) => id)], 'CMD_CONSULTATIONS')
}

export const consultations = new OrderKind(
  '咨询订单',
  'orderStatus',
  { patient: ({ id }: Person, order: StoredOrder) => order.buyerUserId === id, staff: treats },
  {
    begin: { from: ['ORDER_SUBMIT'], to: 'ORDER_PAID' },
    accept: { by: ['staff'], from: ['ORDER_PAID'], to: 'ORDER_PROCESSING' },
    treat: { by: ['staff'], from: isTreated.states },
    /** Also after the end: what a doctor was still writing then isn't lost. */
    write: { by: ['staff'], from: isBegun.states },
    finish: { by: ['staff'], from: ['ORDER_PROCESSING'], to: 'ORDER_FINISH' },
    cancel: { by: ['patient', 'staff'], from: [...isUnpaid.states, ...isWaiting.states], to: 'ORDER_CLOSE' },
  },
  show,
)

export const soldBy = (doctorId: string) => consultations.all.filter(order => order.orderSvcDetail.doctorId === doctorId && isSold(order))

/** Whether somebody treats the patient of an order, or has done so. */
export const hasTreated = (person: Person, order: StoredOrder) => treats(person, order) && isSold(order)

/** An order whose patient somebody treats now: the tools of a chat work on no other. */
export function runningOrderOf(person: Person, orderId: string, task: string) {
  const order = consultations.find(person, orderId, 'treat')
  return isTreated(order) ? order : refuse(`问诊不在进行中，无法${task}`)
}

letRead((caller, concerns) => consultations.all.some(order => isOpen(order) && treats(caller, order) && concerns(patientOf(order))))

/** An order as its people read it: how to reach the patient, and what was told of their health, is for those who treat them. */
export function readableBy({ id }: Person, order: StoredOrder): StoredOrder {
  if (order.buyerUserId === id || isSold(order)) return order
  const { idCard, contactPhone, tall, weight, patientSaid, patientAllergy, medicalHistory, medicalFamily, liverFun, kidneyFun, ...orderSvcDetail } = order.orderSvcDetail
  return { ...order, orderSvcDetail, orderSvcDiagnosisResp: undefined, patientHrRecord: undefined }
}

/** Whose account an order comes from, for those who treat a person of that name for several. */
export function keeperOf({ id }: Person, { buyerUserId, userName, orderSvcDetail: { doctorId } }: StoredOrder) {
  const isAnother = (other: StoredOrder) => other.buyerUserId !== buyerUserId && other.userName === userName && other.orderSvcDetail.doctorId === doctorId
  return id !== buyerUserId && consultations.all.some(isAnother) ? personOf(buyerUserId)?.userName : undefined
}

/** An order as lists show it. */
export function listed({ orderSvcDetail, orderSvcDiagnosisResp: _case, patientHrRecord: _record, ...order }: StoredOrder) {
  const { doctorId, ihospDoctorId, groupId } = orderSvcDetail
  return { ...order, doctorId, ihospDoctorId, groupId }
}

/** Who consults doctors is in their contacts from then on. */
export function bindToDoctors({ buyerUserId, orderSvcDetail: { doctorId, memberList = [] } }: StoredOrder, since?: Date) {
  for (const id of [doctorId, ...memberList.map(({ doctorUserId }) => doctorUserId)]) bindContact(id, buyerUserId, 'CONSULT', since)
}

/** The open orders between a patient and a doctor. */
export const openOrders = (buyerUserId: string, doctorId: string) =>
  consultations.all.filter(order => isOpen(order) && order.buyerUserId === buyerUserId && order.orderSvcDetail.doctorId === doctorId)

// --- services ---------------------------------------------------------------------------------------

export const serviceOf = (id: string) => [...doctorServices, ...drugServices].find(service => service.id === id) ?? gone('服务不存在')

/** The doctors of a team service; nothing for a service of one doctor. */
const teamOf = ({ id }: DoctorService) =>
  serviceTeams.get(id)?.map((userId): TeamMember => {
    const { id: ihospDoctorId, doctorId, doctorName, headImgUrl, professionalTitle, hospitalDeptName, deptName, hospitalName } = consultDoctorOf(userId)!
    return { doctorUserId: userId, doctorId, ihospDoctorId, doctorName, headImgUrl, professionalTitle, hospitalDeptName, deptName, hospitalName }
  })

/** Whether a user's order of this service would be the first one. */
export const isFirstOrder = ({ id }: DoctorService, userId?: string) =>
  !consultations.all.some(order => order.buyerUserId === userId && order.orderSvcDetail.doctorSvcId === id && !isCancelled(order))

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
const ownRecord = (person: Person): Partial<UserPatient> => ({
  userName: person.userName,
  sex: person.sex as UserPatient['sex'],
  contactPhone: person.mobilePhone,
  age: ageToTell(person),
})

/** What an order tells of the person it is for. */
export function patientIn(person: Partial<UserPatient>) {
  const { userName = '', idCard, contactPhone, sex, tall, weight, liverFun, kidneyFun, patientAllergy, medicalHistory, medicalFamily } = person
  return { userName, idCard, contactPhone, sex, age: ageToTell(person), tall, weight, liverFun, kidneyFun, patientAllergy, medicalHistory, medicalFamily }
}

/** Whoever treats a person goes by what was corrected meanwhile, such as an age. Their health has a source of its own. */
export function correctPatient(person: UserPatient) {
  for (const order of consultations.all) {
    if (order.orderSvcDetail.ihospUserPatientId !== person.id || isOver(order)) continue
    const { liverFun, kidneyFun, patientAllergy, medicalHistory, medicalFamily, ...identity } = patientIn(person)
    const { userName, sex, age } = Object.assign(order.orderSvcDetail, identity)
    Object.assign(order, { userName, sex, age })
  }
}

export function addConsultOrder({ buyerUserId, serviceId, patientId, patientSaid, orderStatus, created = new Date() }: NewOrder) {
  const service = serviceOf(serviceId)
  if (personOf(service.doctorId)?.isClosed) refuse('该医生已停止服务')
  const doctor = consultDoctorOf(service.doctorId)!
  const patient = patientIn(userPatients.find(({ id }) => id === patientId) ?? ownRecord(personOf(buyerUserId)!))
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
    reductionMoney: sumOf(service.price, -realPayMoney),
    realPayMoney,
    // One that begins in a later state was paid at once.
    ...(isSold({ orderStatus }) && { payDate: timeStamp(created), orderPayId: realPayMoney ? `pay${newId()}` : undefined }),
    buyerUserId,
    enterpriseId: '1',
    doctorName,
    docHeadImgUrl: doctor.headImgUrl,
    svcName: service.svcName,
    svcDesc: service.svcDesc,
    userName: patient.userName,
    sex: patient.sex,
    age: patient.age,
    paHeadImgUrl: personOf(buyerUserId)!.headImgUrl,
    orderSvcExpTime: isTreated({ orderStatus }) ? timeStamp(addMinutes(created, service.svcValidLengthMs ?? 0)) : undefined,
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
      ...patient,
      ihospUserPatientId: patientId,
      patientSaid,
    },
    orderSvcDiagnosisResp: { patientSaid },
  }
  if (isSold(order)) {
    bindToDoctors(order, created)
    // What is sold at once counts like what is paid later: either may give its place back.
    service.usedLimitNum = (service.usedLimitNum ?? 0) + 1
  }
  return consultations.add(order, !isUnpaid(order))
}
