import { expect, test } from 'vitest'
import '../seeds'
import { personOf } from '../tables/people'
import { chatOf, readBy } from './chats'
import { consultations } from './consultations/orders'
import { placeOrder } from './consultations/steps'
import { settlePayment } from './payments'

test('a team that isn’t paid yet finds no way into what patient and doctor tell each other alone', () => {
  const [patient, doctor, colleague] = ['1001', '2001', '2002']
  const { groupId: alone } = chatOf(doctor, patient)
  const { orderId } = placeOrder(personOf(patient)!, { doctorSrvId: 'svc-2001-7', userPatientId: 'up1', patientSaid: '', recordList: [] })
  const order = consultations.find(personOf(colleague)!, orderId)
  expect(readBy(colleague, order).orderSvcDetail.groupId).toBeUndefined()
  expect(() => chatOf(colleague, alone)).toThrow('会话不存在')

  settlePayment(order.orderPayId)
  const { groupId = '' } = readBy(colleague, order).orderSvcDetail
  expect(chatOf(colleague, groupId).members).toContain(patient)
  expect(() => chatOf(colleague, alone)).toThrow('会话不存在')
})
