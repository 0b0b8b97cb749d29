import type { Page } from 'playwright-core'
import { test } from 'vitest'
import { saveDiagDrugOrder } from '@/features/advice/api'
import { addIhospSvcOrder, type ServiceOrder } from '@/features/consultations/api'
import { payOrder } from '@/features/payments/api'
import { addDoctorPatientRel, addOrEditUserPatient } from '@/features/persons/api'
import { submitRequireOrderByPatient, type NewWish } from '@/features/shop/api'
import { response, type PreparedOrder } from '@/features/wishes/api'
import { addLeaveMsg } from '@/store/boardApi'
import { arrivesAt, ask, look, openPage, phoneOf, seen, tap, useApp } from './app'

// Whose side somebody is on follows from the board, the order or the advice, in whichever role they use the app.

useApp()

const hears = (page: Page, words: string) => seen(page).getByRole('log').getByText(words).last().waitFor()
async function says(page: Page, words: string) {
  await seen(page).getByRole('textbox', { name: '消息' }).fill(words)
  await tap(page, '发送')
}

test('a doctor who asks a pharmacist as a customer reads the answer among her messages, and asks on', async () => {
  const [doctor, pharmacist] = await Promise.all([phoneOf('doctorWithoutSeal'), phoneOf('pharmacist')])
  await ask(doctor, addLeaveMsg, { fromUserId: '2002', toUserId: '2101', doctorId: '2101', msgType: 'LEAVE_MSG_TYPE_TXT', msgJson: '家母的药还有吗' })
  await tap(pharmacist, /药事服务/)
  await tap(pharmacist, /林晓雯.*家母的药还有吗/)
  await says(pharmacist, '有，给您留着')
  await tap(doctor, /患者留言/)
  await tap(doctor, /赵明华.*有，给您留着/)
  await hears(doctor, '有，给您留着')
  await says(doctor, '今晚来取')
  await hears(pharmacist, '今晚来取')
  await look(doctor, 'doctor as customer')
  await seen(doctor).getByRole('toolbar').getByRole('button', { name: '在线找药' }).waitFor()
})

test('a pharmacist who wishes for something herself pays for it from her colleague’s card', async () => {
  const [buyer, pharmacist] = await Promise.all([phoneOf('colleague'), phoneOf('pharmacist')])
  const id = await ask(buyer, submitRequireOrderByPatient, {
    contactPhone: '13800000022',
    reqDesc: '血糖试纸',
    fileList: [],
    dtlList: [{ drugId: 'g46', drugNum: 1 }],
  } as unknown as NewWish)
  const receiver = { receiveUserName: '钱雅文', receivePhone: '13800000022', deliveryType: 'SELF_RAISE', shopId: 's1', payMethod: 'ONLINE_PAYMENT', payable: 88, postage: 0 }
  const resMst = { ...receiver, dtlList: [{ dimDrugId: 'g46', drugNum: 1, sellPrice: '88', shopId: 's1' }] }
  await ask(pharmacist, response, { id, responseState: 'COMMON_SALE', resMst: resMst as unknown as PreparedOrder & { dtlList: [] } })
  await tap(buyer, /药事服务/)
  await tap(buyer, /赵明华/)
  await tap(buyer, /查看预约/)
  await arrivesAt(buyer, '订单详情')
  await look(buyer, 'pharmacist as buyer')
  await seen(buyer).getByRole('button', { name: /支付/ }).waitFor()
})

test('a clerk who was advised drugs books them without changing her role', async () => {
  const [shop, doctor] = await Promise.all([phoneOf('shop'), phoneOf('doctor')])
  const person = await ask(shop, addOrEditUserPatient, { userName: '刘小宝', sex: '1', contactPhone: '13800000031', age: '9' } as never)
  await ask(shop, addDoctorPatientRel, { addType: 'SCAN_ADD', doctorId: '2001', ihospUserPatientId: String(person) })
  const line = { drugId: 'g01', drugNum: 1, drugMethod: '口服', dosage: 1, dosageUnit: '片', frequency: '每日一次' }
  await ask(doctor, saveDiagDrugOrder, { doctorId: '2001', ihospUserPatientId: String(person), diagnosisName: '糖尿病', dtList: [line] } as never)
  await openPage(shop, 'pages/patientIM/drugRemind/index')
  await tap(shop, '用药建议')
  await look(shop, 'clerk advice')
  await tap(shop, '预约药品')
  await arrivesAt(shop, '填写预约单')
})

test('a doctor who uses the app as a patient hears that somebody waits for her, and takes them on from there', async () => {
  const [doctor, patient] = await Promise.all([phoneOf('doctorAndPatient'), phoneOf('newcomer')])
  await openPage(doctor, 'pages/me/set')
  await tap(doctor, '切换用户身份')
  await tap(doctor, '患者')
  await doctor.locator('.tab-bar').getByRole('button', { name: '消息' }).waitFor()
  const person = await ask(patient, addOrEditUserPatient, { userName: '李建国', sex: '1', contactPhone: '13800000002', age: '41' } as never)
  const order = { doctorSrvId: 'svc-2010-1', userPatientId: String(person), patientSaid: '全身起皮疹', recordList: [] }
  const { payMstId } = await ask(patient, addIhospSvcOrder, order as unknown as ServiceOrder)
  const { prepayid, appPaySign: sign } = await ask(patient, payOrder, { id: payMstId! })
  await patient.evaluate(body => fetch('/weixin/pay', { method: 'POST', body }), JSON.stringify({ prepayid, sign }))
  await doctor.locator('.tab-bar').getByRole('button', { name: '消息' }).click()
  await tap(doctor, /系统提示/)
  await seen(doctor)
    .getByText(/李建国购买了/)
    .waitFor()
  await look(doctor, 'off work')
  await tap(doctor, /李建国购买了/)
  await tap(doctor, '立即接诊')
  for (const tool of ['病历', '结束问诊']) await seen(doctor).getByRole('button', { name: tool, exact: true }).waitFor()
  await look(doctor, 'at work')
})
