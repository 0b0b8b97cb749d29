/*
 * Exercises the time-limited talks between doctor, assistant, colleague and patient on seeded
 * people. Sessions live in a module-level array, so those begun by one test are still there in the
 * next and count towards the daily limit of their pair. The consult helper carries an order up to
 * acceptance; the tests then finish it or start sessions, and read the effect through the chat
 * functions: who may write, which messages belong to an order, who counts as the patient.
 */
import { expect, test, vi } from 'vitest'
import '../seeds'
import { bindContact } from '../tables/contacts'
import { personOf } from '../tables/people'
import { addGroup, addMessage, chatOf, conversationsOf, describeChat, messagesOfOrder } from './chats'
import { consultations } from './consultations/orders'
import { acceptOrder, finishOrder, placeOrder, writeCaseRecord } from './consultations/steps'
import { settlePayment } from './payments'
import { isSessionOpen, SESSION_MINUTES, startSession } from './tempSessions'

const [patient, doctor, member, assistant, both] = ['1001', '2001', '2002', '2003', '2010'].map(id => personOf(id)!)
const parties = { cloudUserId: patient.id, doctorUserId: doctor.id }

/**
 * Pays only if placing the order left an orderPayId. The accepting doctor is read from the order,
 * so the helper works for svc-2002-1 as well as for the default service.
 */
function consult(caller = patient, doctorSrvId = 'svc-2001-4', userPatientId = 'up2') {
  const { orderId } = placeOrder(caller, { doctorSrvId, userPatientId, patientSaid: '', recordList: [] })
  const order = consultations.find(caller, orderId)
  if (order.orderPayId) settlePayment(order.orderPayId)
  acceptOrder(personOf(order.orderSvcDetail.doctorId)!, order)
  return order
}

test('a talk begins again where it was, whoever of its members does it, and for nobody else', () => {
  const team = consult(patient, 'svc-2001-7')
  finishOrder(team)
  const { groupId = '' } = team.orderSvcDetail
  // The caller also passes as assistant, and by default as the doctor too. With doctor.id as
  // second argument the member is refused in checkUseCount already, before the group is looked at.
  const begin = (who = member, doctorUserId = who.id) => startSession(who, { ...parties, doctorUserId }, { groupId, assistantUserId: who.id })
  expect(begin()?.groupId).toBe(groupId)
  expect(isSessionOpen(chatOf(doctor.id, groupId))).toBe(true)
  expect(() => begin(member, doctor.id)).toThrow('您无权发起该会话')
  expect(() => begin(personOf('2007'))).toThrow('无法发起会话')

  // An assistant who has joined the two speaks there in the doctor's name.
  const alone = chatOf(doctor.id, patient.id)
  // The groupId here names the chat of two. samePlace answers with an empty place for a chat that
  // has a pair, so the session carries no groupId and opens the talk of the two.
  expect(startSession(assistant, parties, { groupId: chatOf(assistant.id, alone.groupId).groupId, assistantUserId: assistant.id })?.groupId).toBeUndefined()
  expect(isSessionOpen(alone)).toBe(true)
})

test('what was said in a session stands in the record of the consultation that follows, and a late case record doesn’t close the next session', () => {
  // Only Date is faked: moving the clock ends the session by its timestamp, without its timer
  // firing.
  vi.useFakeTimers({ toFake: ['Date'] })
  const withMember = { ...parties, doctorUserId: member.id }
  const chat = chatOf(member.id, patient.id)
  const say = (content: string) => addMessage(chat, member.id, { type: 'TEXT', content })
  startSession(member, withMember)
  say('每晚改为半片')
  vi.setSystemTime(Date.now() + (SESSION_MINUTES + 1) * 60_000)
  const order = consult(patient, 'svc-2002-1')
  finishOrder(order)
  say('以后再说')
  const record = messagesOfOrder(patient.id, order).map(({ body }) => body.content)
  expect([record.includes('每晚改为半片'), record.includes('以后再说')]).toEqual([true, false])

  startSession(member, withMember)
  writeCaseRecord(member, order, { diagnosisName: '糖尿病', medicalHistory: '', diagnosisDesc: '', note: '' })
  const rowOf = (isOpen?: typeof isSessionOpen) => conversationsOf(patient.id, 'NORMAL', isOpen).find(({ userID }) => userID === member.id)
  // The finished order shows in the row until isSessionOpen is passed in; then the running session
  // hides its status, which proves that the late record left the session open.
  expect([rowOf()?.orderStatus, rowOf(isSessionOpen)?.orderStatus]).toEqual(['ORDER_FINISH', undefined])
  vi.useRealTimers()
})

test('a doctor to whom a colleague writes as to a patient finds the talk as one, without ever having consulted them', () => {
  const colleague = personOf('2006')!
  bindContact(colleague.id, both.id, 'SCAN')
  startSession(colleague, { cloudUserId: both.id, doctorUserId: colleague.id })
  expect(conversationsOf(both.id, 'NORMAL').map(({ userID }) => userID)).toContain(colleague.id)
  expect(describeChat(colleague.id, both.id).members.map(({ role }) => role)).toEqual(['DOCTOR', 'PATIENT'])
})

test('a doctor who consults a colleague is the patient there, whom the colleague may write to again, and a colleague everywhere else', () => {
  const order = consult(both, 'svc-2001-4', 'up6')
  finishOrder(order)
  const patientIn = (chatId: string) => describeChat(doctor.id, chatId).members.find(({ role }) => role === 'PATIENT')?.userId
  const asPatient = { cloudUserId: both.id, doctorUserId: doctor.id }
  startSession(doctor, asPatient)
  expect(isSessionOpen(chatOf(both.id, doctor.id))).toBe(true)
  const groupId = addGroup('病例讨论', [doctor.id, both.id])
  // Both are members, but the group was made without a patient, so samePlace doesn't find both.id
  // as its patientId and refuses.
  expect(() => startSession(doctor, asPatient, { groupId })).toThrow('无法发起会话')
  expect([patientIn(both.id), patientIn(groupId)]).toEqual([both.id, undefined])
})
