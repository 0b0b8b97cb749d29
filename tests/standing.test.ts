import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { getPrescRep, txAddDoctorPrescApp, type NewTask } from '@/features/counter/api'
import { createPdfByPresc } from '@/features/desk/api'
import { duties } from '@/store/diagnoseDoctor'
import { accounts, answer, arrivesAt, ask, goOnDuty, holdAnswer, look, openPage, openPhone, phoneOf, seen, signIn, tap, useApp } from './app'

// Whoever looks at a prescription reads the same of it.

useApp()

const request: NewTask = {
  clearFlag: '1',
  doctorId: '2001',
  patientId: 'cp1001',
  patientName: '王秀兰',
  patientPhone: accounts.patient,
  patientUserId: '3001',
  patientSaid: '口渴',
  diagnosisName: '糖尿病',
  patientAllergy: '青霉素',
  shopId: 's1',
  shopUserId: '3001',
  terminalType: 'APP',
  version: '6.012',
  patientCertificateType: '100001',
  wantDrugList: [{ drugId: 'g01', drugNum: 3, packageUnit: '盒' }],
}

async function fillUsage(page: Page) {
  await seen(page).locator('.drug-card').getByText(/用法/).click()
  for (const [row, choice] of Object.entries({ 用法: '饭后口服', 频次: '每日两次', 用量单位: '片' })) {
    await seen(page).getByText(row, { exact: true }).click()
    await page.getByRole('dialog', { name: row }).getByRole('button', { name: choice, exact: true }).click()
  }
  await seen(page).getByLabel('用量', { exact: true }).fill('1')
  await tap(page, '完成')
}

async function submit(page: Page) {
  await tap(page, /提交/)
  await answer(page, '签章并提交')
  await expect.poll(() => seen(page).getByRole('button', { name: '等待药师审方' }).count()).toBe(1)
}

test('a refused prescription reads so on every phone until it is mended and passed', async () => {
  const [shop, doctor, patient] = [await phoneOf('shop'), await phoneOf('doctor'), await phoneOf('patient')]
  await openPage(patient, 'pages/remotePresc/presc/index')
  await goOnDuty(doctor, 'doctor')
  await openPage(shop, 'pages/remotePresc/doctor')
  await arrivesAt(shop, '远程问诊中心')
  const taskId = await ask(shop, txAddDoctorPrescApp, request)
  await openPage(shop, `pages/remotePresc/txVideo/doctor?taskId=${taskId}`)
  const row = (page: Page) => seen(page).locator('.card, .row').filter({ hasText: '王秀兰' }).first()

  await tap(doctor, '开始问诊')
  await doctor.getByRole('button', { name: '开方' }).click()
  await seen(doctor).getByLabel('诊断信息').fill('2型糖尿病')
  await seen(doctor).getByLabel('过敏史').fill('青霉素、磺胺')
  await fillUsage(doctor)
  // Who goes back while it is on its way finds it handed in, and by no other phone.
  const release = await holdAnswer(doctor, new RegExp(createPdfByPresc.address))
  await tap(doctor, '提交处方')
  await answer(doctor, '签章并提交')
  await doctor.getByText('请稍候').waitFor()
  await doctor.goBack()
  await seen(doctor).getByText('今日开方数').waitFor()
  release()
  await tap(doctor, '审核中')
  await seen(doctor).getByRole('button', { name: '等待药师审方' }).waitFor()
  expect(await doctor.getByText('已在您的其他设备上提交').count()).toBe(0)

  // Nobody is there to review it: both are told, and may go on.
  await seen(doctor)
    .getByText(/暂无药师在线/)
    .waitFor()
  await shop.getByText(/暂无药师在线/).waitFor()
  await expect.poll(() => seen(doctor).getByRole('button', { name: '同步处方' }).isDisabled()).toBe(true)
  expect(await seen(doctor).getByLabel('过敏史').isDisabled()).toBe(true)
  await look(doctor, 'doctor-in-review')
  await look(shop, 'shop-in-review')
  await shop.getByRole('button', { name: '挂断' }).last().click()
  await look(shop, 'shop-leaves')
  await shop.getByRole('button', { name: '先挂断，稍后查看结果' }).click()
  await arrivesAt(shop, '远程问诊中心')
  // What is waited for outlives the app's start.
  await shop.reload()
  await arrivesAt(shop, '远程问诊中心')
  await arrivesAt(doctor, '视频接诊')
  await look(doctor, 'desk-in-review')
  // A sealed document looks valid before it is.
  await seen(patient)
    .getByRole('button', { name: /待审核/ })
    .click()
  await seen(patient).getByText('未经药师审核，不可使用').waitFor()
  await patient.goBack()

  const pharmacist = await phoneOf('pharmacist')
  // Some servers tell a verdict to the shop alone.
  await pharmacist.route(`**${getPrescRep.address}`, route => route.fulfill({ json: { resultCode: 1, resultMessage: '您无权查看该任务' } }))
  await ask(pharmacist, duties.pharmacist.goOn, { id: '2101', appId: 'APP' })
  await openPage(pharmacist, 'pages/mvrxPh/main')
  await tap(pharmacist, '开始审方')
  // What a pharmacist has opened stands on the doctor's other phone as before.
  const otherPhone = await openPhone('doctor2')
  await signIn(otherPhone, accounts.doctor)
  await openPage(otherPhone, 'pages/mvrxDoctor/main')
  await seen(otherPhone).getByRole('button', { name: '审核中' }).waitFor()
  await tap(pharmacist, '审核不通过')
  await pharmacist.keyboard.type('剂量过大')
  await pharmacist.getByRole('dialog').getByRole('button', { name: '确定' }).click()
  await pharmacist.getByText('等待医生重新提交').waitFor()
  await look(pharmacist, 'pharmacist-waits')
  // The mended one comes by itself: its verdict stands nowhere else, least of all below a finger that is about to leave.
  const pass = seen(pharmacist).getByRole('button', { name: '审核通过并签名' })
  const place = await pass.boundingBox()
  expect(await pass.isDisabled()).toBe(true)

  // The shop hears of it where it is by then, and finds the consultation again.
  await shop.getByText('王秀兰的处方未通过审核').waitFor()
  await look(shop, 'shop-hears')
  await answer(shop, '查看')
  await row(shop).getByText('不通过，待修改').waitFor()
  await row(shop).getByText('剂量过大').waitFor()
  await look(shop, 'records-refused')
  await row(shop).getByRole('button', { name: '继续问诊' }).click()
  await shop.getByText('处方未通过审核，医生正在修改').waitFor()
  await look(shop, 'shop-back-in-call')
  await shop.getByRole('button', { name: '挂断' }).last().click()
  await shop.getByRole('button', { name: '先挂断，稍后查看结果' }).click()
  await row(shop).getByRole('button').first().click()
  await seen(shop)
    .getByText(/药师未通过该处方，请勿使用.*剂量过大/)
    .waitFor()
  await look(shop, 'detail-refused')
  await seen(patient).getByText('审核不通过').first().waitFor()
  await look(patient, 'patient-refused')

  // The doctor mends it on another phone, where it stands as it was handed in.
  await seen(otherPhone)
    .getByText(/药师审核未通过：剂量过大/)
    .waitFor()
  await look(otherPhone, 'desk-refused')
  await tap(otherPhone, '修改处方')
  await expect.poll(() => seen(otherPhone).getByLabel('过敏史').inputValue()).toBe('青霉素、磺胺')
  expect(await seen(otherPhone).getByLabel('诊断信息').inputValue()).toBe('2型糖尿病')
  await look(otherPhone, 'other-phone')
  await submit(otherPhone)
  await seen(doctor).getByRole('button', { name: '审核中' }).waitFor()
  await pharmacist.getByText('医生已经重新提交,请重新审方').waitFor()
  expect(await pass.boundingBox()).toEqual(place)
  // By then the shop has closed its app. It hears of the verdict when it opens it again.
  const { origin } = new URL(shop.url())
  await shop.close()
  await tap(pharmacist, '审核通过并签名')
  await otherPhone.getByText('视频即将关闭').waitFor()

  await seen(patient).getByText('审核通过').first().waitFor()
  const reopened = await shop.context().newPage()
  await reopened.goto(origin)
  await reopened.getByText('王秀兰的处方已通过审核').waitFor()
  await answer(reopened, '查看')
  await row(reopened).getByText('已完成').waitFor()
  await look(reopened, 'records-passed')
  await row(reopened).getByRole('button').first().click()
  await seen(reopened).getByText('审核通过').waitFor()
  expect(await seen(reopened).getByText('剂量过大').count()).toBe(0)
  await look(reopened, 'detail-passed')
})
