/*
 * Checks who may read which chat, what counts as unread and what deleting a conversation leaves
 * behind, by calling the engines directly on the seeded people. Orders open the way into a chat,
 * messages go in through addMessage or an order's steps, and the conversation lists show the
 * outcome. Chats and orders live in module state that no test here resets, so later tests work on
 * what earlier ones left.
 */
import { expect, test } from 'vitest'
import { untold } from '@/common/health'
import '../seeds'
import { personOf } from '../tables/people'
import { askForDrugs } from './advice/sheets'
import { addMessage, chatOf, conversationsOf, deleteConversation, messagesOf, messagesOfOrder, openOrdersIn, readBy } from './chats'
import { addConsultOrder, consultations } from './consultations/orders'
import { acceptOrder, finishOrder, placeOrder } from './consultations/steps'
import { takeBack, tellHealth } from './health'
import { settlePayment } from './payments'

test('a team that isn’t paid yet finds no way into what patient and doctor tell each other alone', () => {
  const [patient, doctor, colleague] = ['1001', '2001', '2002']
  const { groupId: alone } = chatOf(doctor, patient)
  const { orderId } = placeOrder(personOf(patient)!, { doctorSrvId: 'svc-2001-7', userPatientId: 'up1', patientSaid: '', recordList: [] })
  const order = consultations.find(personOf(colleague)!, orderId)
  // No talk belongs to the unpaid order yet, so readBy hands back the stored order as it is,
  // without a group.
  expect(readBy(colleague, order).orderSvcDetail.groupId).toBeUndefined()
  expect(() => chatOf(colleague, alone)).toThrow('会话不存在')

  settlePayment(order.orderPayId)
  const { groupId = '' } = readBy(colleague, order).orderSvcDetail
  expect(chatOf(colleague, groupId).members).toContain(patient)
  // Had this call found the chat, it would also have made the colleague a lasting member, since
  // mayJoin pushes whoever it lets in.
  expect(() => chatOf(colleague, alone)).toThrow('会话不存在')
})

test('who joins a doctor and a patient reads nothing of what the two told each other as colleagues', () => {
  const [both, doctor, assistant] = ['2010', '2001', '2003']
  const say = (content: string) => addMessage(chatOf(both, doctor), both, { type: 'TEXT', content })
  // This line has neither an order id nor isAside. Only its place before the first message with an
  // order keeps it from those who join later.
  say('主任的那位病人怎么样了')
  const order = addConsultOrder({ buyerUserId: both, serviceId: 'svc-2001-1', orderStatus: 'ORDER_PROCESSING' })
  addMessage(chatOf(both, doctor), both, { type: 'TEXT', content: '我起了皮疹' }, { orderId: order.id })
  // As colleagues they go on as before.
  addMessage(chatOf(both, doctor), both, { type: 'TEXT', content: '周三的会诊改到四点' }, { isAside: true })
  const { groupId } = chatOf(doctor, both)
  const texts = (userId: string, chatId: string) => [messagesOf(userId, { chatId }), messagesOfOrder(userId, order)].map(found => found.map(({ body }) => body.content))
  // Asking by the group's id lets the assistant in through mayJoin. heardBy starts at the rash
  // message, the first with an order id, and drops the aside after it, so one of three texts is
  // left.
  expect(texts(assistant, groupId)).toEqual([['我起了皮疹'], ['我起了皮疹']])
  expect(texts(doctor, both)[0]).toEqual(['主任的那位病人怎么样了', '我起了皮疹', '周三的会诊改到四点'])
})

test('a request for drugs is spoken of in a group of its own, where the next one finds what was said, and which is no business of a colleague', () => {
  const [patient, doctor] = ['1001', '2001'].map(id => personOf(id)!)
  const ask = (personId = 'up1') => askForDrugs(patient, doctor.id, personId, { diagnosisName: '', lines: [] })
  const groupId = ask()
  const [order, ...others] = openOrdersIn(chatOf(patient.id, groupId))
  expect([order.buyerUserId, others]).toEqual([patient.id, []])
  expect(openOrdersIn(chatOf(patient.id, doctor.id))).not.toContain(order)
  expect(chatOf('2003', groupId), 'the doctor’s assistant').toBe(chatOf(doctor.id, groupId))
  expect(() => chatOf('2002', groupId)).toThrow('会话不存在')
  finishOrder(order)
  // The first request is finished by now, yet its group is found again, since openGroup also
  // searches orders that are over. It compares the patient id too, so up2 gets another group.
  expect([ask(), ask('up2')]).toEqual([groupId, expect.not.stringContaining(groupId)])
})

test('nothing that is written in somebody’s name takes away what they have yet to read', () => {
  const [patient, doctor] = ['1001', '2007']
  const order = addConsultOrder({ buyerUserId: patient, serviceId: 'svc-2007-1', patientId: 'up1', orderStatus: 'ORDER_PROCESSING' })
  const chat = chatOf(patient, doctor)
  const unread = (userId: string, other: string) => conversationsOf(userId).find(({ userID }) => userID === other)?.unreadCount
  addMessage(chat, doctor, { type: 'TEXT', content: '先停用二甲双胍' }, { orderId: order.id })
  // The health line goes out in the patient's name. It adds nothing to the patient's own count,
  // and must not mark the doctor's line as read either, so one stays.
  tellHealth(patient, { id: 'up1' }, { ...untold(), allergies: { has: '1', words: '海鲜' } })
  expect(unread(patient, doctor)).toBe(1)
  // The time runs out, and the end stands there in the doctor's name.
  addMessage(chat, patient, { type: 'TEXT', content: '全身起皮疹，喘不上气' }, { orderId: order.id })
  const before = unread(doctor, patient)
  finishOrder(order)
  expect([before, unread(doctor, patient)]).toEqual([2, 2])
})

test('a patient who takes an allergy back says that, and not that none was ever told', () => {
  const [patient, doctor] = ['1001', '2007']
  addConsultOrder({ buyerUserId: patient, serviceId: 'svc-2007-1', patientId: 'up1', orderStatus: 'ORDER_PROCESSING' })
  tellHealth(patient, { id: 'up1' }, { ...untold(), allergies: { has: '1', words: '虾蟹过敏' } })
  takeBack(patient)
  expect(JSON.stringify(chatOf(patient, doctor).messages.at(-1)!.body)).toContain('过敏史 删去了“虾蟹过敏”')
})

test('what was written while somebody deleted a conversation waits there to be read', () => {
  const [patient, doctor] = ['1001', '2001']
  const chat = chatOf(patient, doctor)
  const say = (content: string) => addMessage(chat, patient, { type: 'TEXT', content })
  const found = () => conversationsOf(doctor).find(({ userID }) => userID === patient)
  say('谢谢医生')
  // Taken before the second message, this is the list as the doctor still sees it.
  const { conversationID, lastMessageId } = found()!
  say('我吃错药了')
  // With message ids 40 and 41, say, the mark is set to 40, and 41 stays above both deleted and
  // seen: one unread line.
  deleteConversation(doctor, conversationID, Number(lastMessageId))
  expect(found()).toMatchObject({ lastMessage: '我吃错药了', unreadCount: 1 })
  deleteConversation(doctor, conversationID)
  expect(found()).toBeUndefined()
})

test('what a person wrote counts until it is read, whatever becomes of the order; how that stood is no news once it is over', () => {
  const [patient, doctor] = ['1001', '2010']
  const rowFor = (userId: string, other: string) => conversationsOf(userId).find(({ userID }) => userID === other)
  const order = addConsultOrder({ buyerUserId: patient, serviceId: 'svc-2010-1', orderStatus: 'ORDER_PAID' })
  const chat = chatOf(patient, doctor)
  acceptOrder(personOf(doctor)!, order)
  expect(rowFor(patient, doctor)).toMatchObject({ unreadCount: 1 })
  addMessage(chat, doctor, { type: 'TEXT', content: '请今天就去医院急诊' }, { orderId: order.id })
  finishOrder(order)
  // The doctor's words are the only unread line: the one about the acceptance is past by now, and
  // conversationsOf prefers lines without isPast as the last message.
  expect(rowFor(patient, doctor)).toMatchObject({ orderStatus: 'ORDER_FINISH', lastMessage: '请今天就去医院急诊', unreadCount: 1 })
  // Called for its side effect: reading without a before marks the chat as seen.
  messagesOf(patient, { chatId: doctor })
  expect(rowFor(patient, doctor)).toMatchObject({ unreadCount: 0 })
  // Nobody finds a conversation again that they deleted, only to read that it is over.
  const next = addConsultOrder({ buyerUserId: patient, serviceId: 'svc-2010-1', orderStatus: 'ORDER_PROCESSING' })
  deleteConversation(patient, doctor)
  // A line about the end is newer than the deleted mark, yet already past, so it doesn't bring the
  // row back.
  finishOrder(next)
  expect(rowFor(patient, doctor)).toBeUndefined()
})
