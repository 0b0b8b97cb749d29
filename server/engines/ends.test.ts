/*
 * Tests what remains when an account or an assistant's service ends, on the seeded people and
 * tables. The first test reads source text: a module that keeps a collection must be imported by
 * ends.ts or be listed in unshared. The others build orders, tasks, chats and notes through the
 * engines, call endAccount or endAssistance, and look at the same objects again. Nothing is reset
 * between tests, so their order counts: the clerk and the assistant serve in earlier tests and
 * lose their accounts only in the last two.
 */
import { readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import '../seeds'
import { addPatient, personOf } from '../tables/people'
import { advisePatient } from './advice/sheets'
import { advisedDrugs, bookAdvice, issueAdvice } from './advisedDrugs'
import { addNote } from './boards'
import { chatOf, conversationsOf, messagesOfOrder } from './chats'
import { addHealthRecord, markRead, recordFor } from './consultations/healthRecords'
import { addConsultOrder, consultations, serviceOf } from './consultations/orders'
import { acceptOrder, placeOrder } from './consultations/steps'
import { ownDoctors } from './doctors'
import { endAccount, endAssistance } from './ends'
import { takerOutside } from './health'
import { userMessages } from './notify'
import { isPaid, settlePayment } from './payments'
import { keepPatient } from './patients'
import { bindPerson, savePerson } from './persons'
import { prescRecordOf } from './prescRecords'
import { plansOf, savePlan } from './plans'
import { place, shopOrders } from './shopOrders'
import { fileStocking } from './stocking'
import { review } from './tasks/prescriptions'
import { allTasks, goOnDuty, recall, takeReview, type Task } from './tasks/steps'
import { inboxOf, orderForCustomer, register } from './wishes'

const [doctor, colleague, assistant, pharmacist, clerk] = ['2001', '2002', '2003', '2101', '3001'].map(id => personOf(id)!)
/**
 * Takes the first match, so it relies on userMessages holding the newest first.
 */
const newest = (userId: string) => userMessages.find(message => message.userId === userId)?.msgContent

// --- the list ---------------------------------------------------------------------------------------

/** Where things are kept that nobody else waits for or meets. */
const unshared = {
  'what the chain has': 'tables/drugs tables/storefront tables/sales tables/dictionaries engines/pages engines/prescriptionPdf',
  'what only its user reads': 'engines/addresses engines/catalogue engines/marks engines/sales engines/certificates engines/credentials features/links features/account',
  'what was told to those who treat somebody, or written in an order that ends':
    'engines/advice/sheets engines/consultations/checks engines/consultations/healthRecords engines/health engines/partnerHospital engines/partnerWritten engines/tasks/lines engines/payments engines/rooms tables/prescRecords',
  'what the engine of the same name closes': 'tables/delivery tables/doctors tables/outreach tables/plans tables/services engines/consultations/orders',
}

test('whatever the server keeps of people says what becomes of it when somebody leaves', () => {
  // With ?raw and eager the glob yields the source of each module as a string, without running it.
  // Tests are left out, as their own collections end with the run.
  const modules = import.meta.glob<string>(['../{tables,engines,features}/**/*.ts', '!**/*.test.ts'], { query: '?raw', import: 'default', eager: true })
  // Matches a declaration at the very start of a line, so collections inside functions don't
  // count. In doctors.ts, "const bound = new Map" is found, while "export const boundDoctorsOf =
  // (" is not.
  const keeps = /^(export )?(const|let) \w+(: [^=]+)? = (new (Map|Set|OrderKind)\b|\[\]|marks\()/m
  const list = readFileSync(new URL('ends.ts', import.meta.url), 'utf8')
  // The keys of unshared are reasons for the reader; only the values count, as paths parted by
  // single spaces.
  const known = Object.values(unshared).join(' ').split(' ')
  const found = Object.keys(modules)
    .filter(path => keeps.test(modules[path]))
    .map(path => path.replace(/^\.\.?\/|\.ts$/g, ''))
  // A module of this folder may come without its folder name, hence the second look with
  // "engines/" before it. The slash and the closing quote make the path match the whole end of an
  // import: "chats" is found in './chats' but wouldn't be in './chatsOf'.
  const forgotten = found.filter(path => !list.includes(`/${path}'`) && !known.includes(path) && !known.includes(`engines/${path}`))
  // Comparing with an empty list, rather than a length, makes a failure print the paths that still
  // need a decision.
  expect(forgotten, 'neither closed by ends.ts nor named above').toEqual([])
})

// --- a patient --------------------------------------------------------------------------------------

const line = { drugId: 'g01', drugNum: 2, drugMethod: '饭后口服', dosage: 1, dosageUnit: '片', frequency: '每日两次' }
const advice = { diagnosisName: '2型糖尿病', svcFee: 0, lines: [line] }

test('who cancels the account gets back what is held, and nobody on the other side goes on waiting', () => {
  const patient = addPatient('田雨', '13912340000', 'x')
  const personId = savePerson(patient, { id: '', userName: '田雨', idCard: '110101199003070011', contactPhone: patient.mobilePhone, sex: '1' } as never)
  bindPerson(patient, personId, doctor.id)

  // Returns the record kept by consultations, not the answer of placeOrder, so that its
  // orderStatus can be read again after the ending.
  const consult = (doctorSrvId: string) => consultations.find(patient, placeOrder(patient, { doctorSrvId, userPatientId: personId, patientSaid: '', recordList: [] }).orderId)
  // Three orders for three outcomes: the first is paid but not accepted, the second paid and
  // accepted, the third never paid.
  const [waiting, running, unpaid] = ['svc-2001-1', 'svc-2001-2', 'svc-2002-1'].map(consult)
  for (const { orderPayId } of [waiting, running]) settlePayment(orderPayId)
  acceptOrder(doctor, running)

  advisePatient(doctor, doctor.id, personId, advice)
  // Read before issueAdvice adds the next sheet, so that the first entry is the one just advised,
  // which stays unbooked.
  const [open] = advisedDrugs.of(patient)
  const booked = issueAdvice(takerOutside({}), { ...advice, diagnosisName: '高血压', buyerUserId: patient.id, doctorId: doctor.id })
  bookAdvice(patient, booked, { deliveryType: 'SELF_RAISE', payMethod: 2, addressId: 's1', assignShopId: '' })
  settlePayment(booked.orderPayId)

  // The line is borrowed from the first shop order, with its logisticsType blanked.
  const bought = place({
    cloudUserId: patient.id,
    payMethod: 'ONLINE_PAYMENT',
    deliveryType: 'DELIVERY_MAIL',
    lines: [{ ...shopOrders.all[0].dtlList[0], logisticsType: undefined }],
  })
  settlePayment(bought.payOrderId)
  const wish = register(patient, { contactPhone: patient.mobilePhone, reqDesc: '血糖试纸', wanted: [] })
  const told = { drugName: '二甲双胍片', drugPatientId: `p${patient.id}`, notifyCycle: 'day', notifyLevel: '1', notifyEffTime: '2020-01-01 00:00:00' } as const
  savePlan(patient, { ...told, drugNotifySetDtlReqList: [{ dosage: '1', dosageUnit: '片', notifyTimes: '08:00' }] } as Parameters<typeof savePlan>[1])
  // The clerk's patient has a record of its own, and the stocking order hangs on that kept.id, not
  // on the account. Only name, card number and phone number link the two.
  const kept = keepPatient(clerk, { userName: '田雨', idCard: '110101199003070011', mobilePhone: patient.mobilePhone })
  const stocking = fileStocking(clerk, {
    ...{ dataFrom: '2', doctorId: doctor.id, patientId: kept.id, patientAddress: '人民路1号', diagnosisName: '高血压' },
    dtl: [{ dimDrugId: 'g01', drugNum: 1, drugMethod: '口服', dosage: 1, dosageUnit: '片', frequency: '每日一次' }],
  })
  const payments = [waiting.orderPayId, booked.orderPayId, bought.payOrderId].map(id => id!)
  // Without this, the three false answers after the ending would prove nothing, as an unpaid order
  // gives false too.
  expect(payments.map(id => isPaid(patient, id))).toEqual([true, true, true])

  // Whoever claims to be the patient ends nothing of hers.
  endAccount(Object.assign(addPatient('田雨', '13912340001', 'x'), { idCard: '110101199003070011' }))
  // The account just ended had the same name and card number but another phone number. Were those
  // two enough for a match, the order would read CANCEL already.
  expect(stocking.sellFlag).toBe('INIT')
  endAccount(patient)

  expect(payments.map(id => isPaid(patient, id))).toEqual([false, false, false])
  // The accepted consultation finishes instead of closing, and so its payment isn't among those
  // expected back.
  expect([waiting, running, unpaid].map(({ orderStatus }) => orderStatus)).toEqual(['ORDER_CLOSE', 'ORDER_FINISH', 'ORDER_CLOSE'])
  // The conversation outlives the account and counts as unread, so the doctor comes upon the news.
  expect(conversationsOf(doctor.id).find(({ userID }) => userID === patient.id)?.unreadCount).toBeGreaterThan(0)
  // Searching the message as JSON keeps the test independent of the field that holds the text.
  expect(JSON.stringify(messagesOfOrder(doctor.id, waiting).at(-1))).toContain('患者已注销账号，订单已取消，费用将原路退回')
  expect([open, booked].map(({ orderStatus }) => orderStatus)).toEqual(['DIAG_DRUG_ORDER_CLOSE', 'DIAG_DRUG_ORDER_CLOSE'])
  expect(bought).toMatchObject({ dealState: 'CANCELLED', refund: { refundRequest: { refundState: 'SUCCESS' } } })
  expect([inboxOf(pharmacist, 'NORMAL').includes(wish), plansOf(patient)]).toEqual([false, []])
  expect(stocking).toMatchObject({ sellFlag: 'CANCEL', cancelRemarks: '患者已注销账号' })
  expect(newest(clerk.id)).toContain('田雨的备货单已取消')
  // From here on, each way to start something new with her is tried from the other side, and must
  // be refused.
  expect(() => advisePatient(doctor, doctor.id, personId, advice)).toThrow('请先选择就诊人')
  expect(() => issueAdvice(takerOutside({}), { ...advice, buyerUserId: patient.id, doctorId: doctor.id })).toThrow('患者已注销账号')
  const offer = { payMethod: 'ONLINE_PAYMENT', deliveryType: 'SELF_RAISE', lines: [{ dimDrugId: 'g01', drugNum: 1, sellPrice: 30, shopId: 's1' }] }
  expect(() => orderForCustomer(pharmacist, patient.id, offer as Parameters<typeof orderForCustomer>[2])).toThrow('该用户已注销账号')
  // The cancelled order stays on record, and the refused offer has left no second one.
  expect(shopOrders.of(patient, 'buyer')).toEqual([bought])
})

// --- who serves them --------------------------------------------------------------------------------

test('a dismissed assistant neither reads nor writes in the chats of the doctor’s patients', () => {
  // Her other doctor, whom the assistant goes on serving, doesn't treat this one.
  const patientId = savePerson(personOf('1001')!, { id: '', userName: '王建国', sex: '1', age: '60', contactPhone: '13800000001' })
  const { id } = addConsultOrder({ buyerUserId: '1001', serviceId: 'svc-2002-1', patientId, orderStatus: 'ORDER_PROCESSING' })
  const { groupId } = chatOf(colleague.id, '1001')
  // Shows that the assistant could open the chat before; otherwise the refusal below might have
  // another cause.
  expect(chatOf(assistant.id, groupId).groupId).toBe(groupId)
  const record = addHealthRecord({ orderId: id, patientSaid: '头晕', recordList: [] })
  // Finding the record here proves access to it, and marking it read shows that having read it
  // once gives no lasting right.
  markRead(assistant, [recordFor(assistant, record.id)])
  endAssistance(assistant, colleague)
  // The refusals say that the thing doesn't exist, not that it is forbidden.
  expect(() => recordFor(assistant, record.id)).toThrow('病历不存在')
  expect(() => chatOf(assistant.id, groupId)).toThrow('会话不存在')
  expect(() => consultations.find(assistant, id)).toThrow('咨询订单不存在')
  expect([newest(assistant.id), newest(colleague.id)]).toEqual(['您已不再担任林晓雯医生的助理', '周敏已不再担任您的助理'])
})

test('a doctor who leaves is sold no longer, owes nobody a prescription, and keeps the name on what was signed', async () => {
  const leaver = personOf('2005')!
  const patient = personOf('1001')!
  const written = allTasks().find(({ doctorId, stage }) => doctorId === leaver.id && stage === 'waiting')!
  const signed = allTasks().find(({ doctorId, stage }) => doctorId === leaver.id && stage === 'passed')!
  // Makes another task from the signed one, at the wanted stage. The id and the prescription are
  // new, so that what happens to the copy doesn't touch the original, which is checked later for
  // the name it keeps. It is looked up again to hold the very object in the list.
  const as = (id: string, stage: Task['stage']) => {
    recall({ ...signed, id, stage, prescId: `p${id}`, presc: { ...signed.presc!, id: `p${id}` } })
    return allTasks().find(task => task.id === id)!
  }
  const [refused, reviewed] = [as('refused', 'refused'), as('reviewed', 'reviewing')]
  addNote(patient, { fromUserId: patient.id, toUserId: leaver.id, doctorId: leaver.id, msgType: 'LEAVE_MSG_TYPE_TXT', msgJson: '在吗？' })

  endAccount(leaver)

  // What waits for his hand is declined, be it unwritten or sent back to him. What he has signed
  // stays in review.
  expect([written, refused, reviewed].map(({ stage }) => stage)).toEqual(['declined', 'declined', 'reviewing'])
  expect(newest(patient.id)).toBe('马建平已停止服务，无法再回复您的留言')
  // The team's service belongs to another doctor, who is told that it went off sale.
  expect([serviceOf('svc-2001-7').showFlag, newest(doctor.id)]).toEqual(['0', expect.stringContaining('代谢病专家团队咨询（3天）”不再出售')])
  // ownDoctors also gathers ids from consultations, which leaveDoctors doesn't touch; those drop
  // out only if consultDoctorOf finds nobody.
  expect(ownDoctors(patient).map(({ cloudUserId }) => cloudUserId)).not.toContain(leaver.id)
  expect(await prescRecordOf(clerk, signed)).toMatchObject({ doctorName: '马建平', returnVisitFlag: '0' })
  // What he signed before is reviewed, but there is nobody to mend it.
  goOnDuty('PHARMACIST', pharmacist.id)
  takeReview(pharmacist, reviewed.id)
  review(pharmacist, reviewed.id, { passed: false, reason: '剂量过大' })
  // The failed review ends in 'declined', since 'refused' would leave the task waiting for him.
  expect(reviewed.stage).toBe('declined')
})

test('a clerk who leaves keeps no doctor waiting, and what was signed is reviewed for the shop', () => {
  // Serves as the pattern for two tasks, given to a doctor whom no earlier test has ended.
  const task = allTasks().find(({ id }) => id === 'old4')!
  const [waiting, signed] = (['waiting', 'reviewing'] as const).map(stage => {
    recall({ ...task, id: `clerk-${stage}`, stage, doctorId: doctor.id })
    return allTasks().find(({ id }) => id === `clerk-${stage}`)!
  })
  endAccount(clerk)
  // Only the unsigned task is withdrawn, which frees the doctor from writing it.
  expect([waiting, signed].map(({ stage }) => stage)).toEqual(['withdrawn', 'reviewing'])
})

test('a doctor hears of the assistant who leaves', () => {
  const before = userMessages.length
  endAccount(assistant)
  // New messages stand in front, so the difference in length cuts out what this ending sent: with
  // 10 before and 13 now, the first 3. An older message of the same wording can't pass for it.
  expect(userMessages.slice(0, userMessages.length - before).find(({ userId }) => userId === doctor.id)?.msgContent).toBe('周敏已不再担任您的助理')
})
