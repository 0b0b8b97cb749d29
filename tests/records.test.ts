/*
 * Follows medical records and orders between a doctor's phone and a patient's, and checks that no
 * text or picture gets lost on the way. One side writes while the other is watched, often on a
 * page that was open before. Where a number matters it is taken first and compared afterwards,
 * since the accounts may already have cards and notices. The helpers act on the page in view, so a
 * test has to wait for the page it expects before it uses them.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { addOrEditUserPatientHr, getOrderInfo, queryPatientIhospOrderNotFinish, saveOrderSvcDiagnosis, type CaseRecordForm } from '@/features/consultations/api'
import { getMessageGroupCnt } from '@/features/messages/api'
import { answer, arrivesAt, ask, expectErrors, openPage, phoneOf, pickPictures, seen, tap, useApp } from './app'

useApp()

const SAMPLES = ['public/static/imgs/file/sample-1.png', 'public/static/imgs/file/sample-2.png', 'public/static/imgs/empty.png']

/**
 * Covered pages stay in the document, and a row on one of them mustn't be matched.
 */
const conversation = (page: Page, name: string) => page.locator('.page:not(.covered) .conversation-row', { hasText: name })
/**
 * The heading has to match exactly, or 病历 would also find the cards 上传病历 and 就诊人病历.
 */
const cards = (page: Page, title: string) =>
  seen(page)
    .getByRole('log')
    .locator('.card-frame', { has: page.getByRole('heading', { name: title, exact: true }) })
/**
 * The chat may hold older cards with the same title, so the last one is opened.
 */
const openCard = (page: Page, title: string) => cards(page, title).last().getByRole('button').last().click()
const mark = (page: Page, role: 'radio' | 'checkbox', name: string) => seen(page).getByRole(role, { name, exact: true }).click()
const finish = (page: Page) => tap(page, /^完成/)

/** A doctor and a patient in their chat. */
async function consultation() {
  const [doctor, patient] = [await phoneOf('doctor'), await phoneOf('patient')]
  await conversation(doctor, '王秀兰').click()
  await patient.getByRole('button', { name: '消息' }).click()
  await conversation(patient, '陈志远').click()
  // The tests count cards right after this, and count() doesn't wait: without the log it would
  // give 0.
  await seen(patient).getByRole('log').waitFor()
  return { doctor, patient }
}

test('what a doctor writes down and orders stands in the patient’s chat at once, and can be read', async () => {
  const { doctor, patient } = await consultation()
  const checks = await cards(patient, '检查').count()

  await tap(doctor, '检查')
  await arrivesAt(doctor, '开检查')
  // The form has to find its consultation again after a reload, without the chat from which it was
  // opened.
  await doctor.reload()
  await seen(doctor).getByText('项目：').click()
  await mark(doctor, 'radio', 'CT')
  await finish(doctor)
  await arrivesAt(doctor, '选择部位')
  await finish(doctor)
  await doctor.getByText('请先选择检查部位').waitFor()
  await mark(doctor, 'radio', '胸部')
  await finish(doctor)
  await arrivesAt(doctor, '选择方法')
  await mark(doctor, 'radio', '平扫')
  // The page is left by going back, not by 完成, yet the method marked on it has to count, as the
  // next line looks for it.
  await doctor.goBack()
  for (const text of ['CT', '胸部', '平扫']) await seen(doctor).getByText(text, { exact: true }).waitFor()
  await seen(doctor).getByLabel('备注').fill('请带上以往的片子')
  await seen(doctor).getByRole('button', { name: '完成', exact: true }).dblclick()
  // The double click may add one card only: with 2 before, 3 are expected.
  await expect.poll(() => cards(patient, '检查').count()).toBe(checks + 1)
  await cards(patient, '检查')
    .getByText(/CT（.*备注：请带上以往的片子/)
    .waitFor()

  await tap(doctor, '检验')
  await tap(doctor, /请添加/)
  await mark(doctor, 'checkbox', '血常规')
  // Marking 血常规 marks the single tests in it as well, so this click takes one out again and three
  // remain in the summary below.
  await mark(doctor, 'checkbox', '血小板计数')
  await finish(doctor)
  await seen(doctor).getByText('血常规: 白细胞计数,红细胞计数,血红蛋白').waitFor()
  // The first 完成 closed the choice of tests; this one hands in the order.
  await finish(doctor)
  await cards(patient, '检验').getByText('血常规').waitFor()

  await tap(doctor, '病历')
  await finish(doctor)
  await doctor.getByText('请填写诊断').waitFor()
  await seen(doctor).getByLabel('诊断').fill('2型糖尿病')
  await seen(doctor).getByLabel('注意事项').fill('每周测三次空腹血糖')
  await finish(doctor)
  await openCard(patient, '病历')
  await seen(patient).getByText('每周测三次空腹血糖').waitFor()
  // The patient gets the record to read, so there mustn't be a field to write in.
  expect(await seen(patient).getByRole('textbox').count()).toBe(0)
  await patient.goBack()

  await openPage(patient, 'pages/new-message/index')
  await arrivesAt(patient, '消息')
  await seen(patient).getByText('开具了检查单：CT').click()
  await seen(patient).getByText('请带上以往的片子').waitFor()
})

test('what a colleague wrote meanwhile stands beside one’s own words, and nothing is saved over it unseen', async () => {
  const doctor = await phoneOf('doctor')
  const [{ id }] = (await ask(doctor, queryPatientIhospOrderNotFinish, { buyerUserId: '1001', doctorId: '2001', pageNo: 1, pageSize: 1 }))!
  await openPage(doctor, `pages/doctorIM/jiezhen/writingRecords?orderId=${id}`)
  await seen(doctor).getByLabel('诊断').fill('高血压')
  await seen(doctor).getByLabel('注意事项').fill('少盐')
  // The title bar's button is the only one that sends it.
  expect(await seen(doctor).getByRole('button', { name: '提交' }).count()).toBe(0)
  // The same account stands in for the colleague and saves through the API. The open form was
  // loaded before that, which makes the next 完成 a conflict.
  await ask(doctor, saveOrderSvcDiagnosis, { orderMstId: id, diagnosisName: '2型糖尿病', medicalHistory: '青霉素过敏性休克' } as CaseRecordForm)
  await finish(doctor)
  // Instead of saving, the form shows the newer content beside the fields.
  const newer = seen(doctor).getByRole('status').filter({ hasText: '已有更新的内容' })
  await newer.getByText('青霉素过敏性休克').waitFor()
  // The app is started anew before the doctor has read it.
  await doctor.reload()
  await newer.getByText('青霉素过敏性休克').waitFor()
  await seen(doctor).getByLabel('诊断').fill('2型糖尿病，高血压')
  await finish(doctor)
  await doctor.getByText('操作成功').waitFor()
  // Three sources meet here: the diagnosis typed after the newer content was shown, the history
  // that only the colleague wrote, and the note typed before the conflict, which outlived the
  // reload without being typed again.
  expect((await ask(doctor, getOrderInfo, { id })).orderSvcDiagnosisResp).toMatchObject({ diagnosisName: '2型糖尿病，高血压', medicalHistory: '青霉素过敏性休克', note: '少盐' })
})

test('a patient hands in a record that the doctor asked for, and none of its pictures gets lost', async () => {
  const { doctor, patient } = await consultation()
  // Group 1 grows by one when the doctor asks for a record and shrinks again when the patient
  // hands it in: 3, 4, 3.
  const unreadNotices = async () => (await ask(patient, getMessageGroupCnt, { appId: 'NORMAL', roleId: 'NORMAL' }))?.find(({ typeId }) => typeId === '1')?.count
  const before = (await unreadNotices())!
  await tap(doctor, '提醒传病历')
  await expect.poll(unreadNotices).toBe(before + 1)
  // Both queries fail, so the form can't know what is already stored, and 提交 has to stay locked
  // meanwhile.
  await patient.route(/getUserPatientHrById|getOrderInfo/, route => route.abort())
  await openCard(patient, '上传病历')
  await seen(patient).getByText('重新加载').waitFor()
  expect(await seen(patient).getByRole('button', { name: '提交' }).isDisabled()).toBe(true)
  // The route has to go before the retry, or that would be cut off as well.
  await patient.unroute(/getUserPatientHrById|getOrderInfo/)
  await seen(patient).getByText('重新加载').click()

  const images = seen(patient).getByRole('region', { name: '影像学报告' })
  await images.getByRole('button', { name: '上传图片' }).click()
  // Name and type claim a PNG, so only an attempt to read the content can tell that it isn't one.
  await pickPictures(patient, { name: 'a.png', mimeType: 'image/png', buffer: Buffer.from('no picture') })
  await patient.getByText('图片无法读取，请换一张').waitFor()
  let upload = 0
  // Only the second upload is cut off. Of the three samples two arrive, and the failure of one
  // mustn't take the others with it.
  await patient.route('**/common/file/upload', route => (++upload === 2 ? route.abort() : route.continue()))
  await images.getByRole('button', { name: '上传图片' }).click()
  await pickPictures(patient, SAMPLES)
  await patient.getByText('第2张图片上传失败').waitFor()
  await expect.poll(() => images.locator('img').count()).toBe(2)
  await seen(patient).getByLabel('主诉').fill('早上血糖都在8.5左右')
  await tap(patient, '提交')
  await expect.poll(unreadNotices).toBe(before)

  await openCard(doctor, '就诊人病历')
  await seen(doctor).getByText('早上血糖都在8.5左右').waitFor()
  // This counts the pictures of the whole page, not those under 影像学报告 alone, so it can exceed the
  // 2 seen there.
  await expect.poll(() => seen(doctor).locator('.pictures img').count()).toBe(3)
  await tap(doctor, '返回')
  await expectErrors(/net::ERR/)
})

test('a doctor finds the records of the own patients, and writes one for whom is shown', async () => {
  const [doctor, patient] = [await phoneOf('doctor'), await phoneOf('patient')]
  await tap(doctor, '病历管理')
  // The list has loaded to its end, so the record that the patient adds next has to arrive on the
  // open page.
  await seen(doctor).getByText('没有更多了').waitFor()
  const [order] = (await ask(patient, queryPatientIhospOrderNotFinish, { buyerUserId: '1001', doctorId: '2001', pageNo: 1, pageSize: 9 }))!
  await ask(patient, addOrEditUserPatientHr, { orderId: order.id, patientSaid: '今天好多了', recordList: [] })
  await seen(doctor).getByText('今天好多了').waitFor()
  await tap(doctor, '添加')
  await seen(doctor).getByLabel('主诉').fill('复诊')
  await tap(doctor, '提交')
  await doctor.getByText('请选择就诊人与主诉').waitFor()
  await tap(doctor, /添加就诊人/)
  await tap(doctor, /王秀兰/)
  // What was written stands; what the patient said the last time doesn't take its place.
  await seen(doctor).getByText('王秀兰').waitFor()
  expect(await seen(doctor).getByLabel('主诉').inputValue()).toBe('复诊')
  await doctor.goBack()
  // 继续编辑 keeps the page and its text, which is why the second step back meets the same question;
  // 放弃 then leaves without saving.
  await answer(doctor, '继续编辑')
  await doctor.goBack()
  await answer(doctor, '放弃')

  await tap(doctor, /王秀兰/)
  await arrivesAt(doctor, '健康档案')
  await seen(doctor).getByText('没有更多了').waitFor()
  // Opened from the patient's own page, the form needs no choice of a patient, unlike the one
  // before.
  await tap(doctor, '添加')
  await seen(doctor).getByLabel('主诉').fill('复诊，血糖平稳')
  await tap(doctor, '提交')
  await seen(doctor).getByText('主诉：复诊，血糖平稳').waitFor()
  await tap(doctor, '编辑')
  await seen(doctor).getByLabel('主诉').fill('复诊，血糖平稳，继续观察')
  await tap(doctor, '提交')
  // The old text is the beginning of the new one, so only the added words prove that the edit has
  // arrived.
  await seen(doctor).getByText('主诉：复诊，血糖平稳，继续观察').waitFor()
})
