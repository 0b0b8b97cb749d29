/*
 * Checks how drug advice is given, asked for and renewed, by driving the engines over seeded
 * people and orders. The records live in module-level lists that aren't reset between tests, so
 * consultations, requests and finished orders of one test are still there in the next, and the
 * order of the tests matters. New records go to the front, which is why index 0 stands for what
 * was just written. Where a test ends with a bare call, passing means that the call didn't throw.
 */
import { beforeEach, expect, test } from 'vitest'
import { isUnbooked } from '@/features/advisedDrugs/records'
import '../../seeds/advisedDrugs'
import '../../seeds/consultations'
import { addPerson, personOf, type Person } from '../../tables/people'
import { adviceOrderFor, advisedDrugs, cancelAdvice, sell } from '../advisedDrugs'
import type { MessageBody } from '@/platform/chat/records'
import { drugOf } from '../catalogue'
import { addGroup, addMessage, chatOf, openGroup } from '../chats'
import { addConsultOrder, consultations } from '../consultations/orders'
import { finishOrder } from '../consultations/steps'
import { knownTo } from '../health'
import { userMessages } from '../notify'
import { advisablePatients, bindPerson, ownPerson, patientsOf, removePerson, savePerson } from '../persons'
import { adviseInConsultation, advisePatient, askForDrugs, drugAdvice, drugAdviceBy, drugAdviceOf, renewAdvice } from './sheets'

/**
 * 2003 is an assistant who may act for 2001 and has no right to advise in their own name.
 */
const [patient, doctor, assistant] = ['1001', '2001', '2003'].map(id => personOf(id)!)
/**
 * The usage equals that of the patient's former order for this diagnosis, so a renewal with it
 * counts as unchanged unless a test alters something.
 */
const metformin = { drugId: 'g01', drugNum: 2, drugMethod: '饭后口服', dosage: 1, dosageUnit: '片', frequency: '每日两次' }
const advice = { diagnosisName: '2型糖尿病', svcFee: 0, lines: [metformin] }

/** What waits to be booked isn't advised again. */
beforeEach(() => advisedDrugs.of(patient, 'buyer').forEach(order => isUnbooked(order) && cancelAdvice(doctor, order)))

test('a patient asks for drugs of a former order, and has no say in the fee or the doses; what the doctor gives stands where all advice stands', () => {
  const wanted = { diagnosisName: '2型糖尿病', svcFee: 0.01, lines: [{ drugId: 'g01', drugNum: 3, dosage: 9, drugMethod: '注射' }] }
  // Both refusals come before a consultation is opened, so they don't block the valid request
  // below. The first has the wrong diagnosis, the second the wrong family member.
  expect(() => askForDrugs(patient, doctor.id, 'up1', { ...wanted, diagnosisName: '失眠' })).toThrow('没有找到原来的用药建议')
  expect(() => askForDrugs(patient, doctor.id, 'up2', wanted)).toThrow('没有找到原来的用药建议')

  askForDrugs(patient, doctor.id, 'up1', wanted)
  const [{ id, orderId = '' }] = drugAdvice
  // The request carries this orderId too, but is left out as long as no doctor has advised it.
  expect(drugAdviceOf(patient, orderId)).toEqual([])
  const notice = userMessages.find(({ userId, msgTitle }) => userId === doctor.id && msgTitle === '申请用药')!
  // The notice is past once the consultation is over or holds an issued advice; here the renewal
  // brings that about.
  expect(notice.isPast!()).toBe(false)
  renewAdvice(doctor, id)
  expect(notice.isPast!()).toBe(true)
  const [order] = advisedDrugs.of(patient)
  // Of the request just the drug and the number 3 survive. The fee of 0.01, the dose of 9 and the
  // method give way to those of the former order.
  expect(order).toMatchObject({ orderStatus: 'DIAG_DRUG_ORDER_SUBMIT', svcFee: 0, dtList: [{ drugNum: 3, dosage: 1, drugMethod: '饭后口服', frequency: '每日两次' }] })
  // The order keeps the id of its sheet, which ties the two together in the consultation's list
  // and in the doctor's.
  for (const list of [drugAdviceOf(patient, orderId), drugAdviceBy(doctor, doctor.id)]) expect(list[0].id).toBe(order.ihospOrderSvcDiagDrugId)
})

// The last column is what renewAdvice should report: diagnosis, fee and the terms of the lines are
// compared, and a difference in one of them is enough.
test.each([
  ['as it was', {}, false],
  ['for another illness', { diagnosisName: '糖耐量异常' }, true],
  ['for a fee', { svcFee: 5 }, true],
  ['with a remark', { lines: [{ ...metformin, freqDetail: '监测血糖' }] }, true],
])('a patient who asked for drugs again reads whether they come %s', (_, change, changed) => {
  // Takes the request that the test before left behind, the same one for each row.
  const { id } = drugAdvice.find(({ isRequest }) => isRequest)!
  const request = chatOf(doctor.id, addGroup('续方', [doctor.id, patient.id]))
  // A fresh card in a new group gives each row a request still to be answered, though an earlier
  // row has already renewed the same sheet.
  addMessage(request, patient.id, { type: 'IHOSP_ORDER_SVC_BUY_DRUG', content: { dataId: id } } as MessageBody)
  // The request was for 3, so the first row, which adds no change, must come out as unchanged.
  renewAdvice(doctor, id, { ...advice, lines: [{ ...metformin, drugNum: 3 }], ...change })
  // The chat holds exactly two messages: the patient's card, now marked, and the doctor's answer.
  expect(request.messages.map(({ body }) => body.content)).toMatchObject([{ changed }, { bussTitle: changed ? '医生已调整用药' : '医生已确认续方' }])
})

test('doctor and assistant who send the same advice in the same moment give it once, whichever way they take', () => {
  const { id } = addConsultOrder({ buyerUserId: patient.id, serviceId: 'svc-2001-1', patientId: 'up1', orderStatus: 'ORDER_PROCESSING' })
  // The four sheets differ in one term each, so none may be taken for a repetition of those sent
  // before it.
  const given = [{}, { dosage: 2 }, { firstDoubleFlag: '1' as const }, { freqDetail: '监测血糖' }].map(change => ({ ...advice, lines: [{ ...metformin, drugNum: 6, ...change }] }))
  const ways = [(sheet: typeof advice) => adviseInConsultation(assistant, id, sheet), (sheet: typeof advice) => advisePatient(doctor, doctor.id, 'up1', sheet)]
  const [send] = ways
  for (const sheet of given) {
    send(sheet)
    // The first sending succeeded and waits to be booked, so both ways must now refuse, whoever of
    // the two calls. toThrow needs only a part of the message.
    for (const again of ways) expect(() => again(sheet)).toThrow('患者已有相同的用药建议')
  }
})

test('a grandmother whom two of her family keep gets the same drugs once, and neither learns what the other was advised', () => {
  const her = { id: '', userName: '冯桂英', sex: '2' as const, idCard: '320101195511030041', contactPhone: '13900001004' }
  // Each user saves the same details as a record of their own, so the two ids differ although they
  // mean one person.
  const [daughter, son] = [patient, personOf('1002')!].map(user => {
    const id = savePerson(user, her)
    bindPerson(user, id, doctor.id)
    return { user, id }
  })
  const { lines } = advice
  advisePatient(doctor, doctor.id, daughter.id, advice)
  // The buyer and the record differ from those of the waiting order, yet the doctor is refused, as
  // both records are about the same woman.
  expect(() => advisePatient(doctor, doctor.id, son.id, advice)).toThrow('患者已有相同的用药建议')
  // A finished order no longer waits to be booked, so it stops blocking the son's. It also becomes
  // the former order on which the daughter's request rests.
  advisedDrugs.all[0].orderStatus = 'DIAG_DRUG_ORDER_FINISH'
  advisePatient(doctor, doctor.id, son.id, advice)
  // The son's order is waiting now. The daughter's request still goes through, since a patient is
  // checked against their own orders alone; a refusal would tell her of his.
  askForDrugs(daughter.user, doctor.id, daughter.id, { ...advice, lines })
  expect(() => renewAdvice(doctor, drugAdvice[0].id)).toThrow('患者已有相同的用药建议')
  // Index 0 is the son's order, because the request added a sheet but no order. With it cancelled,
  // the same renewal succeeds.
  cancelAdvice(doctor, advisedDrugs.all[0])
  renewAdvice(doctor, drugAdvice[0].id)
})

test('a request that its doctor left open ends with the consultation: whoever asks again gets the drugs once', () => {
  const wanted = { diagnosisName: '2型糖尿病', lines: [{ drugId: 'g01', drugNum: 3 }] }
  // Running consultations are finished first, since askForDrugs refuses a second request for the
  // same person while the first is open.
  const ask = () => {
    for (const order of consultations.of(patient, 'patient')) if (order.orderStatus === 'ORDER_PROCESSING') finishOrder(order)
    askForDrugs(patient, doctor.id, 'up1', wanted)
    return drugAdvice[0].id
  }
  // The second call ends the consultation of the first, so left is closed and open can still be
  // answered.
  const [left, open] = [ask(), ask()]
  expect(() => renewAdvice(doctor, left)).toThrow('该续方申请已处理')
  renewAdvice(doctor, open)
  // As long as they wait to be booked she needn't ask once more, nor does she get them so.
  expect(ask).toThrow('您已有相同的用药建议待预约，请直接预约')
  // With the waiting order gone she may ask again. The refused attempt opened no consultation, as
  // that check comes first.
  cancelAdvice(doctor, advisedDrugs.all[0])
  const next = ask()
  // The doctor gives the same 3 packs beside the consultation, so confirming the request would
  // give them twice.
  advisePatient(doctor, doctor.id, 'up1', { ...advice, lines: [{ ...metformin, drugNum: 3 }] })
  expect(() => renewAdvice(doctor, next)).toThrow('患者已有相同的用药建议')
})

test('of two former orders for one illness the patient gets the one that they tapped, with its dose and its fee', () => {
  for (const order of consultations.of(patient, 'patient')) if (order.orderStatus === 'ORDER_PROCESSING') finishOrder(order)
  // Just dose and fee vary, so these alone can tell the former orders apart.
  const statin = (dosage: number, svcFee: number) => ({ diagnosisName: '高脂血症', svcFee, lines: [{ ...metformin, drugId: 'g10', dosage }] })
  const given = [statin(1, 0), statin(2, 0), statin(2, 9)]
  for (const former of given) {
    advisePatient(doctor, doctor.id, 'up1', former)
    // Unless finished, the second would block the third: their lines are the same, and the fee
    // doesn't count among the terms.
    advisedDrugs.all[0].orderStatus = 'DIAG_DRUG_ORDER_FINISH'
  }
  for (const wanted of given) {
    askForDrugs(patient, doctor.id, 'up1', wanted)
    const [{ svcFee, dtlList, orderId = '' }] = drugAdvice
    // A matching fee scores the number of lines plus one, each line taken alike scores one. For
    // dose 2 and fee 0 the three orders score 2, 3 and 1, so the second is chosen.
    expect({ svcFee, dosage: dtlList[0].dosage }).toEqual({ svcFee: wanted.svcFee, dosage: wanted.lines[0].dosage })
    // Closes the request, or the next round would be refused as already asked.
    finishOrder(consultations.find(patient, orderId))
  }
})

test('what a patient adds to a renewal was never advised them: no tap makes it an advice, only the doctor’s own word on how it is taken', () => {
  for (const order of consultations.of(patient, 'patient')) if (order.orderStatus === 'ORDER_PROCESSING') finishOrder(order)
  // Its leaflet knows how it is usually taken.
  const levothyroxine = { drugId: 'g06', drugNum: 1, dosage: 1, drugMethod: '口服', dosageUnit: '片', frequency: '每日一次' }
  askForDrugs(patient, doctor.id, 'up1', { diagnosisName: '2型糖尿病', lines: [{ drugId: 'g01', drugNum: 2 }, levothyroxine] })
  const [{ id, dtlList }] = drugAdvice
  // The first dose comes from the former order. The second is undefined although the patient sent
  // 1, because this drug was never advised them.
  expect(dtlList.map(({ dosage }) => dosage)).toEqual([1, undefined])
  const given = advisedDrugs.all.length
  expect(() => renewAdvice(doctor, id)).toThrow('请先完善左甲状腺素钠片的用法用量')
  // The refusal comes before an order is made, and the request stays open for the doctor's own
  // version below.
  expect(advisedDrugs.all).toHaveLength(given)
  renewAdvice(doctor, id, { ...advice, lines: [metformin, { ...levothyroxine, dosage: 0.5 }] })
  expect(advisedDrugs.all[0].dtList.map(({ dosage }) => dosage)).toEqual([1, 0.5])
})

test('a drug that stopped after it was picked is advised on no way', () => {
  const { id } = addConsultOrder({ buyerUserId: patient.id, serviceId: 'svc-2001-1', patientId: 'up1', orderStatus: 'ORDER_PROCESSING' })
  // Spares the consultation just opened, which one of the three ways needs to be running.
  for (const order of consultations.of(patient, 'patient')) if (order.id !== id && order.orderStatus === 'ORDER_PROCESSING') finishOrder(order)
  askForDrugs(patient, doctor.id, 'up1', { diagnosisName: '2型糖尿病', lines: [{ drugId: 'g01', drugNum: 2 }] })
  const [request, given] = [drugAdvice[0].id, advisedDrugs.all.length]
  sell(drugOf('g01'), false)
  const other = { ...advice, diagnosisName: '糖耐量异常', lines: [{ ...metformin, drugNum: 5 }] }
  // In the consultation, beside it, and as the answer to a request: each must notice the stop
  // itself.
  const ways = [() => adviseInConsultation(doctor, id, other), () => advisePatient(doctor, doctor.id, 'up1', other), () => renewAdvice(doctor, request)]
  for (const advise of ways) expect(advise).toThrow('二甲双胍片已停用')
  expect(advisedDrugs.all).toHaveLength(given)
  // The catalogue is shared with the tests that follow, so the drug goes back on sale. The request
  // can then be renewed, as the refused attempt didn't use it up.
  sell(drugOf('g01'), true)
  renewAdvice(doctor, request)
})

test('all doctors of a team read what became of their advice, and nobody else does', () => {
  const order = addConsultOrder({ buyerUserId: patient.id, serviceId: 'svc-2001-7', patientId: 'up1', orderStatus: 'ORDER_PROCESSING' })
  const { id } = order
  openGroup(order, '团队')
  adviseInConsultation(doctor, id, { ...advice, lines: [{ ...metformin, drugNum: 7 }] })
  const [colleague, stranger] = ['2005', '2006'].map(userId => personOf(userId)!)
  // 8 instead of 7, because equal lines would be refused: the check for repetition covers the
  // orders of the whole team.
  adviseInConsultation(colleague, id, { ...advice, lines: [{ ...metformin, drugNum: 8 }] })
  // One entry is expected, so the doctor's advice in the same consultation must not turn up under
  // the colleague.
  expect(drugAdviceBy(colleague, colleague.id), 'stands in the name of who wrote it').toMatchObject([{ doctorName: colleague.userName, orderId: id }])
  expect(drugAdviceBy(doctor, doctor.id)[0]).toMatchObject({ doctorName: doctor.userName, orderId: id })
  expect(adviceOrderFor(colleague, drugAdvice[0].id)).toMatchObject({ orderStatus: 'DIAG_DRUG_ORDER_SUBMIT', buyerUserId: patient.id })
  // The stranger is told that the order doesn't exist, not that it is forbidden.
  expect(() => adviceOrderFor(stranger, drugAdvice[0].id)).toThrow('用药预约单不存在')
})

test('drugs are advised in a doctor’s name alone, and a number is no dose', () => {
  expect(() => advisePatient(assistant, assistant.id, 'up1', advice)).toThrow('您没有权限开用药建议')
  // The assistant now acts for the doctor, so the refusal is about the usage: a dose of 1 without
  // method, unit or frequency isn't enough.
  for (const part of ['drugMethod', 'dosageUnit', 'frequency']) {
    expect(() => advisePatient(assistant, doctor.id, 'up1', { ...advice, lines: [{ ...metformin, [part]: '' }] })).toThrow('请先完善二甲双胍片的用法用量')
  }
})

test('whoever orders drugs for somebody reads what they can’t bear, judged as the doctor for whom they act', () => {
  const [amoxicillin] = [{ drugId: 'g25', drugNum: 1, drugMethod: '口服', dosage: 1, dosageUnit: '粒', frequency: '每日两次' }]
  const [her, infection] = [ownPerson(patient, 'up1'), { diagnosisName: '急性咽炎', svcFee: 0, lines: [amoxicillin] }]
  // Gives true when the allergy is among what the person may read. Without the right to read,
  // knownTo throws, so those cases expect an error and not false.
  const reads = (person: Person) => knownTo(person, her).some(({ words }) => words === '青霉素过敏')
  const [colleague, stranger, hers] = ['2005', '2006', '2007'].map(id => personOf(id)!)
  for (const order of consultations.of(patient, 'patient')) if (order.orderStatus === 'ORDER_PROCESSING') finishOrder(order)

  // A team's member has an assistant, who serves none of the others.
  const helper = addPerson({
    id: 'helper',
    userName: '何苗',
    mobilePhone: '13800009999',
    passwordHash: '',
    as: ['DOCTOR'],
    ihospDoctorId: '59999',
    doctorServiceType: 'ASSISTANT',
    assistantOf: [colleague.id],
  })
  // The consultation is booked with doctor 2001's team, so the helper's access rests solely on
  // assisting a member of it.
  const order = addConsultOrder({ buyerUserId: patient.id, serviceId: 'svc-2001-7', patientId: 'up1', orderStatus: 'ORDER_PROCESSING' })
  const groupId = openGroup(order, '团队')
  expect([reads(helper), chatOf(helper.id, groupId).groupId]).toEqual([true, groupId])
  adviseInConsultation(helper, order.id, infection)
  // The advice stands in the name of the member whom the helper serves, not of the helper or of
  // the doctor whose service was booked.
  expect(drugAdvice[0]).toMatchObject({ doctorId: colleague.id, doctorName: colleague.userName })

  // Once it is over both may go on, as long as her family keeps her.
  finishOrder(order)
  expect(reads(helper)).toBe(true)
  // Two packs, since the order for one still waits to be booked and would make this a repetition.
  advisePatient(helper, colleague.id, 'up1', { ...infection, lines: [{ ...amoxicillin, drugNum: 2 }] })
  expect(() => reads(stranger)).toThrow('无权')
  expect(() => advisePatient(stranger, stranger.id, 'up1', infection)).toThrow('请先选择就诊人')

  // Nobody treats their own, nor has an assistant do it.
  const son = savePerson(hers, { id: '', userName: '郭小宇', sex: '1', age: '9', patientAllergy: '青霉素过敏' })
  bindPerson(hers, son, hers.id)
  // From here on the helper serves this mother instead of the colleague, so the checks at the end
  // use the colleague directly.
  helper.assistantOf = [hers.id]
  for (const person of [hers, helper]) {
    expect(() => advisePatient(person, hers.id, son, infection)).toThrow('请先选择就诊人')
    expect(() => knownTo(person, { id: son })).toThrow('无权')
    // The child must be missing from both lists, although he was bound to her as a patient above.
    expect([advisablePatients(person, hers.id, ''), patientsOf(person, hers.id)].flat().map(({ id }) => id)).not.toContain(son)
  }
  // Takes away what the right to go on rested on. The removal lasts, so a test placed after this
  // one couldn't use up1.
  removePerson(patient, 'up1')
  expect(() => reads(colleague)).toThrow('无权')
  expect(() => advisePatient(colleague, colleague.id, 'up1', infection)).toThrow('请先选择就诊人')
})
