/*
 * Follows the persons for whom a patient consults: adding them by photo or by hand, changing and
 * deleting them, and choosing one when a service is bought or a doctor's code was scanned. The
 * tests work the forms as a user does, and the first and the last also read the stored list with
 * personsOf, past what the page shows. Several steps lose or refuse an answer on purpose and then
 * repeat the tap, to see that the repetition does no harm. Steps build on each other within a
 * test, so their order matters.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { queryUserPatientInfoList } from '@/features/persons/api'
import { answer, arrivesAt, ask, expectErrors, loseAnswer, openPage, phoneOf, pickPictures, seen, tap, useApp } from './app'

useApp()

const field = (page: Page, name: string) => seen(page).getByRole('textbox', { name })
const personsOf = async (page: Page) => (await ask(page, queryUserPatientInfoList, { cloudUserId: '', pageNo: 1, pageSize: 0 })).dataList!
/**
 * Gives the first person of that name. If there is none it is undefined in spite of the type, and
 * reading a field of it fails the test.
 */
const named = async (page: Page, name: string) => (await personsOf(page)).find(({ userName }) => userName === name)!

/** Photographs one of the identity cards that the local server can read. */
async function photograph(page: Page, card = 'idcard-01') {
  await tap(page, '上传身份证')
  await pickPictures(page, `public/static/seed/${card}.png`)
}

test('a person is added by a photo, changed without losing anything, deleted, and found again', async () => {
  const page = await phoneOf('patient')
  await seen(page).getByRole('button', { name: '就诊人' }).first().click()
  await tap(page, '添加就诊人')
  // This picture can't be read as an identity card. The upload must stay usable afterwards.
  await photograph(page, 'person-01')
  await page.getByText('身份信息读取失败，请重新上传').waitFor()
  await photograph(page)
  // What was read is offered first: declining leaves the form empty, and accepting it the next
  // time fills the fields.
  await answer(page, '取消')
  expect(await field(page, '身份证号').inputValue()).toBe('')
  await photograph(page)
  await answer(page)
  await expect.poll(() => field(page, '姓名').inputValue()).toBe('王德福')
  await field(page, '手机号').fill('13800000009')
  await seen(page).getByText('与就诊人关系').click()
  await page.getByRole('button', { name: '父母' }).click()
  // The first attempt looks failed to the user, who confirms again. The count of 3 persons below
  // fails if the repetition has added another one.
  await loseAnswer(page, /addOrEditUserPatient/)
  await tap(page, '确认')
  await page.getByText('请求失败').waitFor()
  await expectErrors(/ERR_FAILED/)
  await tap(page, '确认')
  await arrivesAt(page, '就诊人管理')
  const added = await named(page, '王德福')
  expect(added).toMatchObject({ idCard: '320102194203080014', sex: '1', patientRelation: 'PATIENT_RELATION_03' })
  expect(added.attachId).toBeTruthy()
  expect(await personsOf(page)).toHaveLength(3)

  await tap(page, '编辑王德福')
  await expect.poll(() => field(page, '身份证号').isDisabled()).toBe(true)
  await field(page, '手机号').fill('16600000009')
  await tap(page, '确认')
  await arrivesAt(page, '就诊人管理')
  // Compares the whole record, so a field that the form loses on saving is noticed. Apart from the
  // phone number, only the version may differ.
  expect(await named(page, '王德福')).toEqual({ ...added, contactPhone: '16600000009', version: '1' })

  await tap(page, '添加就诊人')
  await photograph(page)
  await answer(page)
  await page.getByText('王德福已在您的就诊人中，无需重复添加').waitFor()
  await page.goBack()
  await tap(page, '删除王德福')
  await answer(page, '删除')
  await expect.poll(() => seen(page).getByText('王德福').count()).toBe(0)

  await tap(page, '添加就诊人')
  await field(page, '身份证号').fill('320102194203080014')
  // Clicking the next field moves the focus out of the number, and then the data of the deleted
  // person come back, with the phone number that was saved last.
  await field(page, '姓名').click()
  await expect.poll(() => field(page, '手机号').inputValue()).toBe('16600000009')
  await tap(page, '确认')
  await arrivesAt(page, '就诊人管理')
  // The same id shows that the former record was taken up again rather than a new one made.
  expect((await named(page, '王德福')).id).toBe(added.id)
})

test('who is tapped while a service is bought gets one order, also when its answer is lost', async () => {
  const page = await phoneOf('patient')
  await openPage(page, 'pages/patientIM/IM/patient/list?scene=UNKNOWN&doctorSrvId=svc-2001-4&doctorId=2001')
  await loseAnswer(page, /addIhospSvcOrder/)
  // Two quick taps on one person, first with the answer lost and then without. The second round
  // must lead into the chat.
  await seen(page).getByText('王小明').dblclick()
  await page.getByText('请求失败').waitFor()
  await expectErrors(/ERR_FAILED/)
  await seen(page).getByText('王小明').dblclick()
  await arrivesAt(page, '陈志远')
})

test("who was chosen by a doctor's code is treated in one order, and the payment names them", async () => {
  const page = await phoneOf('patient')
  await openPage(page, 'pages/patientIM/IM/patient/patient?id=52001&cloudUserId=2001')
  await tap(page, '选择王小明')
  await seen(page).getByRole('heading', { name: '为王小明选择服务' }).waitFor()
  await tap(page, /去咨询：图文咨询/)
  await arrivesAt(page, '提交订单')
  await seen(page).getByText('王小明').waitFor()
  // Leaving the unpaid order leads to the chat with the doctor, not back to the choice of a
  // service.
  await page.goBack()
  await arrivesAt(page, '陈志远')
  await page.reload()
  // After the reload nobody is chosen any more, so the next tap on a service asks for whom it is.
  // The match must be exact, since the earlier heading with the name contains these words too.
  await seen(page).getByRole('heading', { name: '选择服务', exact: true }).waitFor()
  await tap(page, /去咨询：图文咨询/)
  await arrivesAt(page, '为谁咨询')
})

test('a person who was saved before the doctor could be told is not saved a second time, and consults at once', async () => {
  const page = await phoneOf('newcomer')
  await openPage(page, 'pages/patientIM/IM/patient/patient?id=52001&cloudUserId=2001')
  await field(page, '姓名').fill('李建国')
  await field(page, '手机号').fill('13800000002')
  await tap(page, '立即登记')
  // Nobody is a man before somebody says so.
  await page.getByText('请选择性别').waitFor()
  await seen(page).getByRole('radio', { name: '男' }).click()
  await tap(page, '立即登记')
  await page.getByText('请选择出生日期').waitFor()
  await seen(page).getByText('出生日期').click()
  // Confirmed without moving the wheels: the date offered gives an age of 5, which is checked here
  // and again in the stored record.
  await page.getByRole('dialog', { name: '出生日期' }).getByRole('button', { name: '确认' }).click()
  await seen(page)
    .getByText(/^\d{4}-\d\d-\d\d　5岁$/)
    .waitFor()
  // Refuses a single time. By then the person is saved, and only telling the doctor fails.
  await page.route(/addDoctorPatientRel/, route => route.fulfill({ json: { resultCode: 5, resultMessage: '医生暂时无法登记' } }), { times: 1 })
  await tap(page, '立即登记')
  await answer(page)
  await page.getByText('医生暂时无法登记').waitFor()
  await field(page, '手机号').fill('13800000003')
  await tap(page, '立即登记')
  await answer(page)
  await arrivesAt(page, '陈志远')
  // One record with the second phone number: the repeated attempt has changed the saved person
  // instead of adding one. An array pattern also fixes the length.
  expect(await personsOf(page)).toMatchObject([{ contactPhone: '13800000003', age: '5', liverFun: '', patientAllergy: '' }])

  await tap(page, '去咨询：血糖解读（24小时）')
  await seen(page).getByPlaceholder('请输入').waitFor()
  // The chat opened at once, and one back step leads to the services again.
  await page.goBack()
  await seen(page).getByText('选择服务').waitFor()
})
