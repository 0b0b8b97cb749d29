/*
 * Drives a paid consultation in real browser pages, from the patient's application form through
 * payment to the chat with the doctor. One scenario loses answers on the way and still expects a
 * single order; the other lets the time to pay run out, then hides the result of a payment that
 * was made. Both start from apply, which fills in the form and leaves submitting to the caller. A
 * route put on a page stays until it is taken off, so each failure is set up just before the step
 * it should hit, and removed where the same request has to succeed next.
 */
import type { Page, Route } from 'playwright-core'
import { expect, test } from 'vitest'
import { arrivesAt, expectErrors, fetchHere, openPage, outside, phoneOf, pickPictures, seen, tap, useApp } from './app'

useApp()

const report = {
  name: 'report.png',
  mimeType: 'image/png',
  buffer: Buffer.from('iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==', 'base64'),
}

/** The server does what it was asked, but the phone never hears of it. */
const loseAnswer = async (route: Route) => {
  // The request is carried out before the route is aborted. In the reverse order the server would
  // never see it, and a repeat could not show whether one order or two were made.
  await fetchHere(route)
  await route.abort()
}

async function apply(page: Page, doctorSrvId: string, words: string) {
  await openPage(page, `pages/patientIM/IM/apply/index?doctorId=2001&doctorSrvId=${doctorSrvId}`)
  await seen(page).getByText('就诊人').waitFor()
  await seen(page).getByLabel('病情描述').fill(words)
}

/** Pays, or does whatever else the payment app offers. */
async function payBy(page: Page, choice = '支付') {
  // The choice is matched whole, since 支付 as a substring would also fit longer button names that
  // contain it.
  await tap(page, '立即支付')
  await page
    .getByRole('dialog', { name: /微信支付/ })
    .getByRole('button', { name: choice, exact: true })
    .click()
}

test('a patient describes an illness, pays once, and talks with the doctor who takes it on', async () => {
  const patient = await phoneOf('patient')
  const doctor = await phoneOf('doctor')

  await openPage(patient, 'pages/patientIM/IM/apply/detail?id=svc-2001-5')
  await seen(patient).getByText('优惠价¥99.00').waitFor()
  // The words carry tags and an ampersand, so the checks on the request and on the doctor's card
  // below also show that they travel and appear as plain text.
  await apply(patient, 'svc-2001-5', '餐后血糖 <b>11</b> & 口渴')
  await tap(patient, '上传图片')
  await pickPictures(patient, report)
  await seen(patient).getByRole('button', { name: '删除第1张图片' }).waitFor()

  // The first answer is lost, and the user taps twice: it is one order.
  await patient.route('**/addIhospSvcOrder', loseAnswer)
  // The wait begins before the tap and is awaited later; begun after the tap, it could miss the
  // request.
  const order = patient.waitForRequest('**/addIhospSvcOrder')
  await tap(patient, '提交')
  // What ails a patient doesn't take the place of what they can't bear.
  expect((await order).postDataJSON().param).toMatchObject({ patientSaid: '餐后血糖 <b>11</b> & 口渴', patientAllergy: '青霉素过敏' })
  await patient.getByText('请求失败').waitFor()
  // With the route still in place the second attempt would be lost as well.
  await patient.unroute('**/addIhospSvcOrder')
  await seen(patient).getByRole('button', { name: '提交' }).dblclick()

  await seen(patient).getByText('支付倒计时 00:29').waitFor()
  expect(await seen(patient).locator('.bottom-bar').textContent()).toContain('¥99.00')
  await payBy(patient, '取消')
  await seen(patient).getByText('支付失败').waitFor()
  await tap(patient, '去支付')
  await seen(patient).getByText('选择支付方式').waitFor()
  // The reload empties the page's memory, so the payment that follows can't rest on anything held
  // there since the order was made.
  await patient.reload()
  await patient.route('**/weixin/pay', loseAnswer)
  await payBy(patient)
  await seen(patient).getByText('支付成功').waitFor()
  await seen(patient).getByText('实付¥99.00').waitFor()
  await expectErrors(/net::ERR/)

  // The doctor has the card before the patient has the chat.
  await doctor.locator('.conversation-row', { hasText: '王秀兰' }).click()
  await seen(doctor).locator('.card-frame', { hasText: '餐后血糖 <b>11</b> & 口渴' }).locator('img[src*="/files/"]').waitFor()
  await arrivesAt(patient, '陈志远')
  await tap(doctor, '接诊')
  await seen(patient)
    .getByRole('button', { name: /糖尿病全程管理.*进行中/ })
    .waitFor()
  // One lost answer and a double tap lie behind this order, so a second line with the same text
  // would mean a second order.
  expect(await seen(patient).getByText('糖尿病全程管理（30天）　¥99.00（已支付）').count()).toBe(1)

  // The price of a first order is gone.
  await openPage(patient, 'pages/patientIM/IM/apply/detail?id=svc-2001-5')
  await seen(patient).getByText('¥299.00/次').waitFor()
})

test('a payment that ran out or can’t be asked for is told apart from one that was made', async () => {
  const patient = await phoneOf('patient')
  await apply(patient, 'svc-2001-2', '头晕')
  await tap(patient, '提交')
  await seen(patient).getByText('¥129.00').first().waitFor()
  // This comes after the price is shown and before the tap, so that the time runs out while the
  // page is open.
  await outside('时间到')
  await tap(patient, '立即支付')
  await patient.getByRole('alertdialog', { name: '提示' }).getByText('支付时间到期').waitFor()
  await patient.getByRole('button', { name: '确认' }).click()

  await openPage(patient, 'pages/patientIM/newDoctor/service?id=52001&cloudUserId=2001')
  await seen(patient)
    .getByRole('radio', { name: /专家团队/ })
    .click()
  await tap(patient, '去购买')
  await seen(patient).getByText('王小明').dblclick()
  await tap(patient, '立即支付')
  // Just the query for the result fails; the payment itself goes through. The page must therefore
  // say that the result is unknown, and once the route is gone the same payment is found by asking
  // again.
  await patient.route('**/getOrderPayResult', route => route.abort())
  await patient.getByRole('button', { name: '支付', exact: true }).click()
  await seen(patient).getByText('暂时查不到支付结果').waitFor()
  await patient.unroute('**/getOrderPayResult')
  await tap(patient, '重新查询')
  await tap(patient, /去咨询/)
  await arrivesAt(patient, '王小明的代谢病专家团队咨询（3天）（4）')
  await expectErrors(/net::ERR/)
})
