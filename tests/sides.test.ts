/*
 * Checks what people see who stand on both sides, such as a doctor who is a customer or a
 * pharmacist who buys. Requests sent through ask set the scene quickly, and the pages then have to
 * show the right side: its tools, its cards and its messages. The ids in those requests must
 * belong to the phone that sends them and to the person on the other end, since the side follows
 * from them. Consultations go through consult, which needs a person stored by keep and also pays
 * when there is something to pay.
 */
import type { Page } from 'playwright-core'
import { test } from 'vitest'
import { saveDiagDrugOrder } from '@/features/advice/api'
import { addIhospSvcOrder, beginOrderSvc, finishOrder, type ServiceOrder } from '@/features/consultations/api'
import { payOrder } from '@/features/payments/api'
import { addDoctorPatientRel, addOrEditUserPatient } from '@/features/persons/api'
import { submitRequireOrderByPatient, type NewWish } from '@/features/shop/api'
import { response, type PreparedOrder } from '@/features/wishes/api'
import { addLeaveMsg } from '@/store/boardApi'
import { answer, arrivesAt, ask, goOnDuty, hears, look, openPage, phoneOf, seen, tap, useApp, write } from './app'

// Whose side somebody is on follows from the board, the order or the advice, in whichever role they use the app.

useApp()

test('a doctor who asks a pharmacist as a customer reads the answer among her messages, and asks on', async () => {
  const [doctor, pharmacist] = await Promise.all([phoneOf('doctorWithoutSeal'), phoneOf('pharmacist')])
  // The pharmacist's id stands in doctorId too: this field names who is asked, whatever the
  // profession.
  await ask(doctor, addLeaveMsg, { fromUserId: '2002', toUserId: '2101', doctorId: '2101', msgType: 'LEAVE_MSG_TYPE_TXT', msgJson: '家母的药还有吗' })
  await tap(pharmacist, /药事服务/)
  await tap(pharmacist, /林晓雯.*家母的药还有吗/)
  await write(pharmacist, '有，给您留着')
  await tap(doctor, /患者留言/)
  await tap(doctor, /赵明华.*有，给您留着/)
  await hears(doctor, '有，给您留着')
  await write(doctor, '今晚来取')
  await hears(pharmacist, '今晚来取')
  await look(doctor, 'doctor as customer')
  // The button belongs to the tools of a customer, and she has it although she uses the app as a
  // doctor.
  await seen(doctor).getByRole('toolbar').getByRole('button', { name: '在线找药' }).waitFor()
})

test('a pharmacist who wishes for something herself pays for it from her colleague’s card', async () => {
  const [buyer, pharmacist] = await Promise.all([phoneOf('colleague'), phoneOf('pharmacist')])
  // The id of the wish is needed below, where the colleague's answer refers to it.
  const id = await ask(buyer, submitRequireOrderByPatient, {
    contactPhone: '13800000022',
    reqDesc: '血糖试纸',
    fileList: [],
    dtlList: [{ drugId: 'g46', drugNum: 1 }],
  } as unknown as NewWish)
  // One piece at 88 without postage makes the 88 to pay, so the sum agrees with the line that
  // follows.
  const receiver = { receiveUserName: '钱雅文', receivePhone: '13800000022', deliveryType: 'SELF_RAISE', shopId: 's1', payMethod: 'ONLINE_PAYMENT', payable: 88, postage: 0 }
  const resMst = { ...receiver, dtlList: [{ dimDrugId: 'g46', drugNum: 1, sellPrice: '88', shopId: 's1' }] }
  await ask(pharmacist, response, { id, responseState: 'COMMON_SALE', resMst: resMst as unknown as PreparedOrder & { dtlList: [] } })
  await tap(buyer, /药事服务/)
  await tap(buyer, /赵明华/)
  await tap(buyer, /查看预约/)
  await arrivesAt(buyer, '订单详情')
  await look(buyer, 'pharmacist as buyer')
  // The page is the same kind for both sides of an order; the button to pay shows that she is
  // taken for the buyer.
  await seen(buyer).getByRole('button', { name: /支付/ }).waitFor()
})

test('a clerk who was advised drugs books them without changing her role', async () => {
  const [shop, doctor] = await Promise.all([phoneOf('shop'), phoneOf('doctor')])
  const person = await ask(shop, addOrEditUserPatient, { userName: '刘小宝', sex: '1', contactPhone: '13800000031', age: '9' } as never)
  // The person is joined to the doctor before the doctor gives advice for them. The id is made a
  // string, as both requests carry it in that form.
  await ask(shop, addDoctorPatientRel, { addType: 'SCAN_ADD', doctorId: '2001', ihospUserPatientId: String(person) })
  const line = { drugId: 'g01', drugNum: 1, drugMethod: '口服', dosage: 1, dosageUnit: '片', frequency: '每日一次' }
  await ask(doctor, saveDiagDrugOrder, { doctorId: '2001', ihospUserPatientId: String(person), diagnosisName: '糖尿病', dtList: [line] } as never)
  await openPage(shop, 'pages/patientIM/drugRemind/index')
  await tap(shop, '用药建议')
  await look(shop, 'clerk advice')
  await tap(shop, '预约药品')
  // She gets to the booking form from the advice itself, with no step in between that changes the
  // role.
  await arrivesAt(shop, '填写预约单')
})

/**
 * Stores a person under the user's account and gives the id as a string, as consult takes it.
 */
const keep = async (user: Page, userName: string) => String(await ask(user, addOrEditUserPatient, { userName, sex: '1', contactPhone: '13800000002', age: '41' } as never))
async function consult(patient: Page, doctorSrvId: string, userPatientId: string) {
  const order = { doctorSrvId, userPatientId, patientSaid: '全身起皮疹', recordList: [] }
  const { orderId, payMstId } = await ask(patient, addIhospSvcOrder, order as unknown as ServiceOrder)
  // Without a payment record there is nothing to pay and the order is complete. Otherwise the next
  // lines ask for the payment's data and confirm it.
  if (!payMstId) return orderId
  const { prepayid, appPaySign: sign } = await ask(patient, payOrder, { id: payMstId })
  // Runs inside the page, so the short address leads to the app's own server. The body is handed
  // over as an argument because code in the page can't see the variables of the test.
  await patient.evaluate(body => fetch('/weixin/pay', { method: 'POST', body }), JSON.stringify({ prepayid, sign }))
  return orderId
}
/**
 * The names must match exactly: 病历 is a doctor's tool and 上传病历 a patient's, and a loose match
 * would take the one for the other.
 */
const offers = (page: Page, ...tools: string[]) => Promise.all(tools.map(name => seen(page).getByRole('button', { name, exact: true }).waitFor()))

test('a doctor who changes to her own affairs is told who waits, hears of her patients there, and treats them from there', async () => {
  const [doctor, patient] = await Promise.all([phoneOf('doctorAndPatient'), phoneOf('newcomer')])
  await goOnDuty(doctor, 'doctor')
  await openPage(doctor, 'pages/me/set')
  await tap(doctor, '切换用户身份')
  await tap(doctor, '患者')
  await doctor.getByRole('alertdialog').getByText('排队中的患者需要另选医生').waitFor()
  await answer(doctor, '切换身份')
  // The tab bar is sought on the whole page, outside of what seen covers. Waiting for this button
  // also shows that the change of role is done.
  const messages = doctor.locator('.tab-bar').getByRole('button', { name: '消息' })
  await messages.waitFor()
  // Ordered only after the doctor has changed sides, so the news has to find her in the patient's
  // role.
  await consult(patient, 'svc-2010-1', await keep(patient, '李建国'))
  await messages.click()
  await tap(doctor, /系统提示/)
  await look(doctor, 'off work')
  await tap(doctor, /李建国购买了/)
  await tap(doctor, '立即接诊')
  await offers(doctor, '病历', '结束问诊')
  await look(doctor, 'at work')
  // Going back from the consultation must lead through the pages she came by, so treating somebody
  // has not thrown her out of her own affairs.
  for (const title of ['订单详情', '系统消息']) {
    await doctor.goBack()
    await arrivesAt(doctor, title)
  }
  await openPage(patient, 'pages/message/index')
  await tap(patient, /唐雨桐/)
  await write(patient, '我喘不上气')
  await tap(doctor, /李建国给您发来消息/)
  await tap(doctor, '继续服务')
  await hears(doctor, '我喘不上气')
})

test('two doctors who consult each other are each the doctor in one consultation and the patient in the other, and colleagues once both are over', async () => {
  const [one, other] = await Promise.all([phoneOf('doctor'), phoneOf('secondDoctor')])
  // The two orders cross: in asked the first doctor is the patient, in treated the second. Each is
  // begun below, and finished later, by the one who is the doctor in it.
  const asked = await consult(one, 'svc-2005-1', await keep(one, '陈志远'))
  const treated = await consult(other, 'svc-2001-4', await keep(other, '马建平'))
  await ask(other, beginOrderSvc, { orderId: asked })
  await ask(one, beginOrderSvc, { orderId: treated })
  const opens = async (page: Page, path: string, id: string, step: string) => {
    await openPage(page, `${path}?id=${id}`)
    await tap(page, step)
  }
  await opens(one, 'pages/doctorIM/main/detail', treated, '继续服务')
  await offers(one, '病历', '用药建议')
  // The same phone now opens the other consultation and must offer a patient's tools, moments
  // after it offered a doctor's.
  await opens(one, 'pages/patientIM/presc/detail', asked, '咨询医生')
  await offers(one, '上传病历', '医生服务')
  await opens(other, 'pages/doctorIM/main/detail', asked, '继续服务')
  await offers(other, '病历', '用药建议')
  await ask(other, finishOrder, { orderMstId: asked })
  await ask(one, finishOrder, { orderMstId: treated })
  // Both phones still show the consultation asked, one as its patient and the other as its doctor.
  // With both orders finished, what they write there must go on reaching the other.
  await write(one, '下周的会诊几点')
  await hears(other, '下周的会诊几点')
  await write(other, '周三两点')
  await hears(one, '周三两点')
})

test('two pharmacists who are each other’s customers find both boards, and a clerk reads the answer without changing her role', async () => {
  const [one, other, clerk] = await Promise.all([phoneOf('pharmacist'), phoneOf('colleague'), phoneOf('shop')])
  // The one who is asked is also named as doctorId, so the two questions below belong to two
  // boards, although the same two people write.
  const asks = (page: Page, fromUserId: string, toUserId: string, msgJson: string) =>
    ask(page, addLeaveMsg, { fromUserId, toUserId, doctorId: toUserId, msgType: 'LEAVE_MSG_TYPE_TXT', msgJson })
  await asks(one, '2101', '2102', '有血糖仪吗')
  await asks(other, '2102', '2101', '有维生素吗')
  await tap(one, /药事服务/)
  // One question came from the colleague and one was her own; both must be found in the same list,
  // each leading to its own board.
  for (const words of ['有维生素吗', '有血糖仪吗']) {
    await arrivesAt(one, '药事服务')
    await tap(one, new RegExp(words))
    await hears(one, words)
    await one.goBack()
  }
  await openPage(clerk, 'pages/message/index')
  await tap(clerk, /药事服务/)
  await write(clerk, '有布洛芬吗')
  await tap(other, /药事服务/)
  await arrivesAt(other, '药事服务')
  await tap(other, /有布洛芬吗/)
  await write(other, '有，给您留着')
  // The clerk has left the conversation, so the answer has to show in her list of messages.
  await clerk.goBack()
  await seen(clerk).getByText('有，给您留着').waitFor()
})
