import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { queryPatientIhospOrderNotFinish } from '@/features/consultations/api'
import { applyInquiry, getCommunicationById, txAddDoctorPrescApp, type NewTask } from '@/features/counter/api'
import { getFileSubmitFromDoctor, getPrescInfo } from '@/features/desk/api'
import { addOrEditUserPatient, getUserPatientInfo } from '@/features/persons/api'
import { addDoctorPrescByPrescId } from '@/features/prescRecords/api'
import { makeUpOrderPrescription, queryOrderListOfUser } from '@/features/shopOrders/api'
import { accounts, answer, arrivesAt, ask, openPage, outside, phoneOf, seen, tap, useApp } from './app'
import { readPdf } from './readPdf'

// Whoever orders, advises, prescribes or passes a drug for somebody reads what they can't bear, whoever was told of it.

useApp()

/** With SHOTS set to a folder, the road leaves a picture of each of its stations there. */
let station = 0
const look = async (page: Page, name: string) => {
  if (process.env.SHOTS) await page.screenshot({ path: `${process.env.SHOTS}/${String(++station).padStart(2, '0')}-${name}.png` })
}

const AMOXICILLIN = 'g25'
/** The shop has written down another telephone than hers, and hasn't asked her anything. */
const request = {
  clearFlag: '1',
  doctorId: '2001',
  patientId: 'cp1001',
  patientName: '王秀兰',
  patientPhone: accounts.shop,
  patientIdcard: '11010119680412002X',
  patientUserId: '3001',
  patientSaid: '咽痛',
  diagnosisName: '急性咽炎',
  shopId: 's1',
  shopUserId: '3001',
  terminalType: 'APP',
  version: '6.012',
  patientCertificateType: '100001',
  wantDrugList: [{ drugId: AMOXICILLIN, drugNum: 1, packageUnit: '盒' }],
} satisfies NewTask

test('amoxicillin for a patient who can’t bear it meets her allergy on every road', async () => {
  const [shop, doctor, pharmacist, patient] = [await phoneOf('shop'), await phoneOf('doctor'), await phoneOf('pharmacist'), await phoneOf('patient')]
  const reads = (page: Page, words: string | RegExp) => seen(page).getByText(words).first().waitFor()
  /** Reads in the list of all that is known of her. */
  const knows = (page: Page, ...facts: string[]) =>
    expect
      .poll(async () => (await seen(page).getByRole('region', { name: '已知健康信息' }).last().locator('.allergic dd span').allInnerTexts()).toSorted())
      .toEqual(facts.toSorted())

  await openPage(doctor, 'pages/mvrxDoctor/main')
  await tap(doctor, '点击上线接诊')
  await openPage(pharmacist, 'pages/mvrxPh/main')
  await tap(pharmacist, '点击上线审方')

  const taskId = await ask(shop, txAddDoctorPrescApp, request)
  await tap(doctor, '开始问诊')
  await doctor.getByRole('button', { name: '开方' }).click()
  await knows(doctor, '青霉素过敏')
  // Nobody's words stand in the doctor's field but what the shop was told.
  const allergy = seen(doctor).getByPlaceholder('填写过敏史')
  expect(await allergy.inputValue()).toBe('')
  // She tells more while the doctor writes.
  const tell = async (patientAllergy: string) => ask(patient, addOrEditUserPatient, { ...(await ask(patient, getUserPatientInfo, { id: 'up1' })), patientAllergy })
  await tell('青霉素过敏性休克')
  await knows(doctor, '青霉素过敏性休克')
  await allergy.fill('头孢过敏')
  await look(doctor, 'task')
  await seen(doctor).locator('.drug-card').getByText(/用法/).click()
  for (const [row, choice] of Object.entries({ 用法: '饭后口服', 频次: '每日两次', 用量单位: '片' })) {
    await seen(doctor).getByText(row, { exact: true }).click()
    await doctor.getByRole('dialog', { name: row }).getByRole('button', { name: choice, exact: true }).click()
  }
  await seen(doctor).getByLabel('用量', { exact: true }).fill('1')
  await tap(doctor, '完成')
  await tap(doctor, '提交处方')
  await answer(doctor, '签章并提交')
  await tap(pharmacist, '开始审方')
  await knows(pharmacist, '青霉素过敏性休克', '头孢过敏')
  await look(pharmacist, 'review')
  const { id: prescId } = await ask(pharmacist, getPrescInfo, { id: taskId })
  const { text } = await readPdf(Buffer.from(await ask(pharmacist, getFileSubmitFromDoctor, { id: prescId }), 'base64'))
  expect(text).toContain('过敏史：头孢过敏')
  await tap(pharmacist, '审核通过并签名')
  await reads(pharmacist, '今日审方数')

  // The next visit begins with what the shop was told, and with nobody else's words.
  const again = await ask(shop, addDoctorPrescByPrescId, { clearFlag: '1', prescId, patientUserId: '3001', terminalId: '', version: '' })
  expect(await ask(shop, getCommunicationById, { id: again })).toMatchObject({ patientAllergy: '' })
  await tap(doctor, '开始问诊')
  await knows(doctor, '青霉素过敏性休克', '头孢过敏')

  // A prescription on paper.
  await openPage(shop, 'pages/remotePresc/ph')
  await tap(shop, '问药师：赵明华')
  await tap(shop, '添加')
  await seen(shop).getByPlaceholder('姓名').fill('王秀兰')
  await seen(shop).getByPlaceholder('手机号').fill(request.patientPhone)
  await seen(shop).getByPlaceholder('身份证号').fill(request.patientIdcard)
  await tap(shop, '下一步')
  await seen(shop).getByText('王秀兰').click()
  const chooser = shop.waitForEvent('filechooser')
  await tap(shop, '拍摄处方')
  await shop.getByText('从相册选择').click()
  await (await chooser).setFiles('public/static/seed/article-01.png')
  await seen(shop).getByAltText('处方照片').waitFor()
  await tap(shop, '下一步')
  await tap(pharmacist, '开始审方')
  await knows(pharmacist, '青霉素过敏性休克', '头孢过敏')
  await look(pharmacist, 'paper')
  await tap(pharmacist, '审核通过并签名')
  await reads(pharmacist, '今日审方数')

  // A written inquiry at the partner hospital.
  const { mvrxCommunicationId: inquiry } = (await ask(shop, applyInquiry, { ...request, wantDrugList: [{ drugId: 'g01', drugNum: 1 }] } as never))!
  await openPage(shop, `pages/remotePresc/divuduChat/index?id=${inquiry}`)
  await arrivesAt(shop, '图文问诊')
  await look(shop, 'inquiry')
  expect(await outside()).toMatch(/王秀兰 → 合作医院　.*过敏史：青霉素过敏性休克，过敏史：头孢过敏/)

  // The doctor's advice, in a consultation and without one.
  const [{ id: orderId }] = (await ask(doctor, queryPatientIhospOrderNotFinish, { buyerUserId: '1001', doctorId: '2001', pageNo: 1, pageSize: 1 }))!
  await openPage(doctor, `pages/doctorIM/jiezhen/drugRedmind?orderId=${orderId}`)
  await arrivesAt(doctor, '用药建议')
  // Also what she tells now, beside what the other doctor wrote; and the former word again.
  for (const told of ['磺胺过敏', '青霉素过敏']) {
    await tell(told)
    await knows(doctor, told, '头孢过敏')
  }
  await look(doctor, 'advice')
  // She herself reads her own words alone.
  await patient.getByRole('button', { name: '消息' }).click()
  await seen(patient).locator('.conversation-row', { hasText: '陈志远' }).click()
  await reads(patient, /^过敏史：青霉素过敏$/)
  // She has asked there for the same drugs again, which the doctor may confirm without opening a page.
  await openPage(doctor, 'pages/tabbar/doctor')
  await seen(doctor).getByText('王秀兰').first().click()
  await arrivesAt(doctor, '王秀兰')
  const renewal = seen(doctor).locator('.card-frame', { hasText: '申请续方' }).last()
  await expect.poll(() => renewal.locator('.allergic dd').innerText()).toMatch(/头孢过敏\s*青霉素过敏/)
  await look(doctor, 'renewal')
  await openPage(doctor, 'pages/doctorIM/drugRedmind/prescribeDrugs?doctorId=2001')
  await arrivesAt(doctor, '开药')
  await seen(doctor).getByText('就诊人').click()
  await seen(doctor).getByText('王秀兰').first().click()
  await knows(doctor, '青霉素过敏', '头孢过敏')
  await look(doctor, 'prescribe')

  // Drugs to be kept ready.
  await openPage(doctor, 'pages/stocking/add')
  await arrivesAt(doctor, '添加备货通知')
  await tap(doctor, /添加患者/)
  await tap(doctor, /^王秀兰/)
  await knows(doctor, '青霉素过敏', '头孢过敏')
  await look(doctor, 'stocking')

  // Bought in the online shop.
  const bought = (await ask(patient, queryOrderListOfUser, { current: 1, size: 50, dealState: 'WAIT_SHIP' })).records!.find(({ otcFlag }) => otcFlag)!
  const user = { username: '王秀兰', idCard: request.patientIdcard, contactPhone: accounts.patient, diagnosis: '急性咽炎', cloudImgAttachmentROList: [] }
  await ask(patient, makeUpOrderPrescription, { reserveOrderId: bought.id, ...user } as never)
  await openPage(pharmacist, `pages/online-shop/doctor/demand/prescription?orderId=${bought.id}`)
  await arrivesAt(pharmacist, '用药信息')
  await knows(pharmacist, '青霉素过敏', '头孢过敏')
  await look(pharmacist, 'bought')
})
