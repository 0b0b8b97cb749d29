/*
 * Takes prescriptions from a shop's request to the pharmacist's approval, once through a video
 * consultation and once through a written one by an outside hospital. Shop, doctor and pharmacist
 * have separate phones; steps that aren't under test are sent with ask, the others are done on the
 * screen. On the way answers get lost, connections break and old data are shown, and the desks
 * must still end up with what the server holds. Faked routes are taken away or limited to one use
 * before the real step follows.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { applyInquiry, getPrescRep, txAddDoctorPrescApp, type NewTask } from '@/features/counter/api'
import { doctorSubmitPresc, getFileSubmitFromDoctor, getPharmacistTaskIdForId, getPrescInfo, pharmacistSubmitForDoctorReduce, submitAuditPresc } from '@/features/desk/api'
import { duties } from '@/store/diagnoseDoctor'
import { accounts, answer, ask, backAt, expectErrors, fetchHere, openPage, outside, phoneOf, seen, tap, useApp } from './app'
import { readPdf } from './readPdf'

useApp()

/**
 * The first test sends this as it is. The second leaves out the doctor and the flag and names its
 * drugs anew.
 */
const request: NewTask = {
  clearFlag: '1',
  doctorId: '2001',
  patientId: 'cp1',
  patientName: '张桂芳',
  patientPhone: accounts.shop,
  patientIdcard: '110105195503122348',
  patientUserId: '3001',
  patientSaid: '口渴',
  diagnosisName: '',
  shopId: 's1',
  shopUserId: '3001',
  terminalType: 'APP',
  version: '6.012',
  patientCertificateType: '100001',
  wantDrugList: [{ drugId: 'g01', drugNum: 2, packageUnit: '盒' }],
}

/**
 * Opens a desk and goes on duty with the button named by goOn. It returns when the desk shows that
 * it is online, which must come before a patient is sent there.
 */
async function openDesk(page: Page, path: string, goOn: string) {
  await openPage(page, path)
  await expect.poll(() => page.getByText('初始化中').count()).toBe(0)
  await tap(page, goOn)
  await seen(page).getByText('在线', { exact: true }).waitFor()
}

/**
 * Fills in the usage of one drug, which then reads 用法 : 饭后口服，一次1片，每日两次. Each choice is made in a
 * dialog named after its row. The amount is matched exactly, because the row for its unit begins
 * with the same word.
 */
async function setUsage(page: Page, drug: string) {
  await seen(page).locator('.drug-card', { hasText: drug }).getByText('用法 :').click()
  const choices = { 用法: '饭后口服', 频次: '每日两次', 用量单位: '片' }
  for (const [row, choice] of Object.entries(choices)) {
    await seen(page).getByText(row, { exact: true }).click()
    await page.getByRole('dialog', { name: row }).getByRole('button', { name: choice, exact: true }).click()
  }
  await seen(page).getByLabel('用量', { exact: true }).fill('1')
  await tap(page, '完成')
}

/** The server gets the sealed prescription; the phone gets this answer. */
const answerSubmission = (doctor: Page, reply: { status?: number; json?: unknown }) =>
  doctor.route(`**${doctorSubmitPresc.address}`, async route => {
    // This request is sent by the test and not by the browser, so the phone's own host name is
    // replaced by the loopback address. The server's real answer is dropped.
    await route.fetch({
      url: route
        .request()
        .url()
        .replace(/doctor\.localhost/, '127.0.0.1'),
    })
    await route.fulfill(reply)
  })

test('a prescription is drafted, left and taken up, sealed, refused, mended and passed', async () => {
  const [shop, doctor, pharmacist] = [await phoneOf('shop'), await phoneOf('doctor'), await phoneOf('pharmacist')]
  await openDesk(doctor, 'pages/mvrxDoctor/main', '点击上线接诊')
  const taskId = await ask(shop, txAddDoctorPrescApp, request)
  await tap(doctor, '开始问诊')
  await doctor.getByRole('button', { name: '开方' }).click()

  // Submitting checks in this order: first the diagnosis, then the usage of the drugs.
  await tap(doctor, '提交处方')
  await doctor.getByText('请先填写诊断信息').waitFor()
  await seen(doctor).getByLabel('诊断信息').fill('2型糖尿病')
  await tap(doctor, '提交处方')
  await doctor.getByText('药品用法用量未填写').waitFor()

  // Where a finger comes down beside a small button, the browser says what it meant. In any case it meant something.
  await seen(doctor).getByText('规格').first().tap()
  await expect.poll(() => seen(doctor).getAttribute('aria-label')).toMatch(/药品说明书|选择药品/)
  await doctor.goBack()
  await seen(doctor).getByText('添加药品').click()
  await seen(doctor).getByPlaceholder('请输入').fill('氨氯地平')
  await tap(doctor, '搜索')
  await seen(doctor).locator('.drug-card', { hasText: '氨氯地平' }).getByRole('button', { name: '增加氨氯地平片数量' }).click()
  await seen(doctor).getByText('已选药品 1 种').waitFor()
  await setUsage(doctor, '氨氯地平')
  // Taken out and put back, it is taken as was written last.
  for (const [way, kinds] of [
    ['减少', 0],
    ['增加', 1],
  ]) {
    await seen(doctor)
      .getByRole('button', { name: `${way}氨氯地平片数量` })
      .click()
    await seen(doctor).getByText(`已选药品 ${kinds} 种`).waitFor()
  }
  await tap(doctor, '完成')
  // This drug came with the shop's request, so the doctor didn't have to add it.
  await setUsage(doctor, '二甲双胍片')

  // Call and draft are still there after the page was left, and after a reload.
  await backAt(doctor, 2)
  await doctor.goBack()
  await tap(doctor, '继续问诊')
  await doctor.getByRole('region', { name: '视频问诊' }).waitFor()
  await doctor.waitForURL(/mvrxDoctor\/presc/)
  await doctor.reload()
  await doctor.getByRole('button', { name: '开方' }).click()
  expect(await seen(doctor).getByLabel('诊断信息').inputValue()).toBe('2型糖尿病')
  // Two matches, one for each drug. The one that was taken out and put back has therefore kept its
  // usage.
  expect(await seen(doctor).getByText('用法 : 饭后口服，一次1片，每日两次').count()).toBe(2)
  await tap(doctor, '同步处方')
  await doctor.getByText('处方已同步').waitFor()

  // The server takes the prescription, but its answer gets lost.
  await answerSubmission(doctor, { status: 504 })
  await tap(doctor, '提交处方')
  await answer(doctor, '签章并提交')
  const submit = seen(doctor).locator('footer button').last()
  // The phone was told 504, yet it must find out that the prescription has arrived. The button
  // then stays locked against a second one.
  await expect.poll(() => submit.textContent()).toBe('等待药师审方')
  expect(await submit.isDisabled()).toBe(true)
  // Otherwise the later submissions would get the 504 as well.
  await doctor.unrouteAll()
  await expectErrors(/504/)

  await ask(pharmacist, duties.pharmacist.goOn, { id: '2101', appId: 'APP' })
  await ask(pharmacist, getPharmacistTaskIdForId, { id: taskId })
  // Kept from before the doctor mends it, to be shown to the pharmacist again further down.
  const former = await ask(pharmacist, getPrescInfo, { id: taskId })
  const prescId = former.id
  // The refusal comes while the doctor has no connection.
  await doctor.context().setOffline(true)
  await ask(pharmacist, pharmacistSubmitForDoctorReduce, { taskId, prescId, pharmacistAuthStatus: 0, pharmacistAuthRemarks: '剂量过大' })
  // The desk may ask for its queue just then.
  await doctor.evaluate(() => fetch('/').catch(() => undefined))
  await doctor.context().setOffline(false)
  await expectErrors(/ERR_INTERNET_DISCONNECTED/)
  await seen(doctor).getByText('药师审核未通过：剂量过大').waitFor()
  // The desk tells of it too.
  await doctor.goBack()
  await seen(doctor).getByText('药师审核未通过：剂量过大').waitFor()
  await tap(doctor, '修改处方')
  // A refusal leaves the button usable.
  await doctor.route(`**${doctorSubmitPresc.address}`, route => route.fulfill({ json: { resultCode: 7, resultMessage: '服务器繁忙' } }))
  // Unlike the lost answer before, this refusal is given without passing the request on, so the
  // server has nothing new yet.
  await tap(doctor, '重新提交')
  await answer(doctor, '签章并提交')
  await doctor.getByText('提交处方失败,服务器繁忙').waitFor()
  // The same locator serves before and after the page was left, since it looks the button up anew
  // each time.
  await expect.poll(() => submit.isEnabled()).toBe(true)
  await doctor.unrouteAll()
  await tap(doctor, '重新提交')
  await answer(doctor, '签章并提交')
  await expect.poll(() => submit.textContent()).toBe('等待药师审方')

  // Her phone still shows what she has refused: nobody passes what they haven't read.
  await pharmacist.route(`**${getPrescInfo.address}`, route => route.fulfill({ json: { resultCode: 0, data: former } }), { times: 1 })
  await openPage(pharmacist, 'pages/mvrxPh/main')
  await tap(pharmacist, '开始审方')
  await seen(pharmacist).getByText('1.二甲双胍片').waitFor()
  // The old record was served once. This approval is turned down, and the page then has the
  // current prescription, which the later approval passes.
  await tap(pharmacist, '审核通过并签名')
  await pharmacist.getByText('医生已重新提交处方，请重新审方').waitFor()
  // A refusal without a reason isn't accepted, and cancelling it leaves the task open for the
  // approval.
  await tap(pharmacist, '审核不通过')
  await pharmacist.getByRole('dialog').getByRole('button', { name: '确定' }).click()
  await pharmacist.getByText('请输入不通过原因').waitFor()
  await pharmacist.getByRole('dialog').getByRole('button', { name: '取消' }).click()
  await tap(pharmacist, '审核通过并签名')
  await doctor.getByText('视频即将关闭').waitFor()
  await seen(pharmacist).getByText('今日审方数').waitFor()

  // The sealed file comes as base64 text and is read as a PDF, so the checks concern the document
  // itself and not the screen.
  const { text, pictures, seals } = await readPdf(Buffer.from(await ask(pharmacist, getFileSubmitFromDoctor, { id: prescId }), 'base64'))
  for (const part of ['张桂芳', '2型糖尿病', '二甲双胍片', '氨氯地平片', '饭后口服，一次1片，每日两次']) expect(text).toContain(part)
  // Two pictures, and the seals in the order of signing: the doctor, then the pharmacist. Of each
  // signer the part before the first space is compared.
  expect([pictures, seals.map(([, signer]) => signer.split(' ')[0])]).toEqual([2, ['陈志远', '赵明华']])
})

test('a prescription from a written consultation is refused, written anew, and passed', async () => {
  const [shop, pharmacist] = [await phoneOf('shop'), await phoneOf('pharmacist')]
  await ask(pharmacist, duties.pharmacist.goOn, { id: '2101', appId: 'APP' })
  await openPage(pharmacist, 'pages/mvrxPh/main')
  const { clearFlag: _, doctorId: _doctor, wantDrugList: _drugs, ...inquiry } = request
  const answered = await ask(shop, applyInquiry, {
    ...inquiry,
    diagnosisName: '2型糖尿病',
    liverStatus: '转氨酶偏高',
    wantDrugList: [{ drugId: 'g01', drugName: '二甲双胍片', drugNum: 2 }],
  })
  await outside('合作医院接诊')

  // One round of review: the hospital writes a prescription, the pharmacist opens it, and the
  // liver finding from the shop's request must be shown. It runs twice, first for the refusal and
  // then for the approval.
  const review = async () => {
    await outside('合作医院开方')
    await tap(pharmacist, '开始审方')
    await seen(pharmacist).getByText('转氨酶偏高', { exact: true }).waitFor()
  }
  await review()
  await tap(pharmacist, '审核不通过')
  // Typed without clicking into a field first, so the dialog must have put the focus there itself.
  await pharmacist.keyboard.type('剂量过大')
  await pharmacist.getByRole('dialog').getByRole('button', { name: '确定' }).click()
  await seen(pharmacist).getByText('暂无数据').waitFor()
  await review()
  // The server takes the verdict, but its answer gets lost.
  await pharmacist.route(`**${submitAuditPresc.address}`, async route => {
    // The verdict is passed on before the phone's request is broken off. The page must still
    // report success, and its queue must be empty.
    await fetchHere(route)
    await route.abort()
  })
  await tap(pharmacist, '审核通过并签名')
  await pharmacist.getByText('提交成功').waitFor()
  await seen(pharmacist).getByText('暂无数据').waitFor()
  await expectErrors(/ERR_FAILED/)
  // Asked from the shop's side, to see that the approval is stored and not merely shown to the
  // pharmacist.
  expect(await ask(shop, getPrescRep, { id: answered!.mvrxCommunicationId })).toMatchObject({ pharmacistAuthStatus: '1' })
})
