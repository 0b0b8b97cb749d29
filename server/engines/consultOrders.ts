/*
 * Keeps the consultation orders in one array in memory and decides who may find them and how they
 * move on. addConsultOrder builds an order from a service, its doctor and the patient; orderFor
 * and openOrders then select by buyer, doctor or assistant. They hand out the stored objects
 * themselves, so a status that moveOrder sets shows everywhere at once.
 */
import { timeStamp } from '@/common/dates'
import type { ConsultOrder, ConsultOrderStatus } from '@/features/consultations/records'
import { consultDoctorOf } from '../seeds/doctors'
import { userPatients } from '../seeds/patients'
import { doctorServices } from '../seeds/services'
import { refuse } from '../wiring/answer'
import { newId } from '../wiring/ids'
import { personOf, type Person } from '../wiring/people'

// The patients' orders of the doctors' services, the newest first.

export type StoredOrder = ConsultOrder & { orderSvcDetail: NonNullable<ConsultOrder['orderSvcDetail']> }

/**
 * Newest means last added: a created date in the past changes createDate, not the place in the
 * list.
 */
export const consultOrders: StoredOrder[] = []

const OPEN: ConsultOrderStatus[] = ['ORDER_PAID', 'ORDER_PROCESSING']

/** Whether somebody acts for a doctor: the doctor, or an assistant. */
export const actsFor = (person: Person, doctorId: string) => person.id === doctorId || !!person.assistantOf?.includes(doctorId)

/** The order, for those whom it concerns. */
export function orderFor(person: Person, orderId: string) {
  const order = consultOrders.find(({ id }) => id === orderId)
  // A stranger's order and an unknown id get the same answer, so the reply doesn't tell that the
  // order exists.
  if (!order || (order.buyerUserId !== person.id && !actsFor(person, order.orderSvcDetail.doctorId))) return refuse('订单不存在')
  return order
}

/** The open orders between a patient and a doctor or the doctor's assistant, or those of a team's chat. */
export function openOrders(buyerUserId: string, staffId: string, groupId?: string) {
  const staff = personOf(staffId)
  // A group id decides alone, whoever the buyer and the staff are. Without one, an unknown staffId
  // matches nothing.
  return consultOrders.filter(
    ({ orderStatus, buyerUserId: buyer, orderSvcDetail }) =>
      OPEN.includes(orderStatus) && (groupId ? orderSvcDetail.groupId === groupId : buyer === buyerUserId && !!staff && actsFor(staff, orderSvcDetail.doctorId)),
  )
}

/** Moves an order on; a step that its state doesn't allow is refused. */
export function moveOrder(order: ConsultOrder, from: ConsultOrderStatus[], to: ConsultOrderStatus) {
  // Checked before the status is written: a second move from ORDER_PAID to ORDER_PROCESSING finds
  // ORDER_PROCESSING and is refused.
  if (!from.includes(order.orderStatus)) refuse('订单状态已变更，请刷新后重试')
  order.orderStatus = to
}

interface NewOrder {
  buyerUserId: string
  serviceId: string
  patientId?: string
  orderStatus: ConsultOrderStatus
  created?: Date
}

export function addConsultOrder({ buyerUserId, serviceId, patientId, orderStatus, created = new Date() }: NewOrder) {
  const service = doctorServices.find(({ id }) => id === serviceId) ?? refuse('服务不存在')
  const doctor = consultDoctorOf(service.doctorId)!
  // Without a patient the order is for the buyer, whose name, sex and phone stand in below; age
  // and idCard then stay undefined.
  const patient = userPatients.find(({ id }) => id === patientId)
  const buyer = personOf(buyerUserId)!
  const { doctorName, hospitalName, hospitalOutShowFlag } = doctor
  const order: StoredOrder = {
    id: `co${newId()}`,
    orderStatus,
    servcieType: 'SINGLE_SERVICE',
    servcieTypeName: service.serviceTypeName,
    createDate: timeStamp(created),
    orderMoney: service.price,
    reductionMoney: 0,
    realPayMoney: service.price,
    buyerUserId,
    enterpriseId: '1',
    doctorName,
    docHeadImgUrl: doctor.headImgUrl,
    svcName: service.svcName,
    svcDesc: service.svcDesc,
    userName: patient?.userName ?? buyer.userName,
    sex: patient?.sex ?? (buyer.sex as ConsultOrder['sex']),
    age: patient?.age,
    orderSvcDetail: {
      doctorId: service.doctorId,
      ihospDoctorId: doctor.id,
      doctorName,
      hospitalName,
      hospitalOutShowFlag,
      svcName: service.svcName,
      userName: patient?.userName ?? buyer.userName,
      idCard: patient?.idCard,
      contactPhone: patient?.contactPhone ?? buyer.mobilePhone,
      ihospUserPatientId: patient?.id,
    },
  }
  consultOrders.unshift(order)
  return order
}
