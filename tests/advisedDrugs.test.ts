/*
 * Follows orders for advised drugs after they were issued: delivery, refund, withdrawal by the
 * doctor and pick-up at the shop. Patient and doctor watch the same orders on separate phones,
 * while outside() brings in what others do, such as agreeing to a refund. Pages already open must
 * then change without a reload. The row helper finds an order by a drug name within the tab on
 * show, so tests switch tabs through openTab first.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { answer, arrivesAt, expectErrors, loseAnswer, openPage, outside, phoneOf, seen, tap, useApp } from './app'

useApp()

/** The orders of the tab that is shown, by a drug. */
const row = (page: Page, drug: string) => seen(page).locator('[role=tabpanel]:not([inert]) article.card', { hasText: drug })
/** Its rows take taps once they stand still. */
async function openTab(page: Page, name: string) {
  await seen(page).getByRole('tab', { name }).click()
  // A panel at x = 0 has finished sliding in. Without a box the value is undefined, which isn't 0
  // either, so the poll goes on.
  await expect.poll(async () => (await seen(page).getByRole('tabpanel', { name }).boundingBox())?.x).toBe(0)
}
const stateOf = (page: Page) => seen(page).getByRole('region', { name: '订单状态' })

test('a patient finds the parcels of advised drugs and where they are, and says when they have come', async () => {
  const patient = await phoneOf('patient')
  await tap(patient, /^预约订单/)
  await openTab(patient, '已出库')
  await row(patient, '氨氯地平片').getByRole('button', { name: '查看物流' }).click()
  await seen(patient).getByText('2个包裹已发出').waitFor()
  await seen(patient)
    .locator('article', { hasText: '阿托伐他汀钙片' })
    .getByText(/门店澄禾大药房.*配送,电话：/)
    .waitFor()
  const byCourier = seen(patient).locator('article', { hasText: '氨氯地平片' })
  await byCourier.getByText('【目的地】快件已放入代收点，请及时取件').waitFor()
  await byCourier.getByRole('button', { name: /^运输中/ }).click()
  // Waits for all six entries, since the next line reads the list once without waiting.
  await expect.poll(() => seen(patient).getByRole('listitem').allInnerTexts()).toHaveLength(6)
  // The two top entries are joined into one text. The s flag lets the dot run across line breaks,
  // so the address must come before the collection point.
  expect((await seen(patient).getByRole('listitem').allInnerTexts()).slice(0, 2).join()).toMatch(/收货地址】江苏省无锡市江阴市人民路128号3幢502室.*代收点/s)
  await patient.goBack()
  await patient.goBack()

  await arrivesAt(patient, '预约订单')
  await row(patient, '氨氯地平片').getByRole('button', { name: '预约单号' }).click()
  await arrivesAt(patient, '预约单详情')
  await tap(patient, '确认收货')
  await answer(patient, '确认收货')
  await stateOf(patient).getByText('已完成').waitFor()
  await patient.goBack()
  // Once received, the order leaves 已出库, and nothing else was in that tab.
  await seen(patient).getByText('预约单是空的').waitFor()
})

test('a patient gives up paid drugs for a reason, once, and follows the money', async () => {
  const patient = await phoneOf('patient')
  await openPage(patient, 'pages/patientIM/drugRemind/index')
  await openTab(patient, '备货中')
  await row(patient, '布地奈德').getByRole('button', { name: '取消并退款' }).click()
  await patient.getByRole('radio', { name: '其他原因' }).click()
  await patient.getByRole('button', { name: '确定', exact: true }).click()
  await arrivesAt(patient, '取消预约单')
  await seen(patient).getByText('不可修改，最多¥77.70').waitFor()
  await seen(patient).getByPlaceholder('请填写取消原因').fill('家里还有')
  await loseAnswer(patient, /applyCancelDiagDrugOrder/)
  // The wait for the failure is registered together with the tap so that it isn't missed. The
  // second tap follows only when the first request has failed.
  await Promise.all([patient.waitForEvent('requestfailed'), tap(patient, '提交')])
  await tap(patient, '提交')
  await patient.getByText('提交成功').waitFor()
  await expectErrors(/net::ERR/)
  await row(patient, '布地奈德').getByText('退款中...请耐心等待平台处理').waitFor()

  // An open order follows what becomes of it.
  await row(patient, '布地奈德').getByRole('button', { name: '预约单号' }).click()
  await seen(patient)
    .getByText(/退款金额¥77.70，请耐心等待平台处理/)
    .waitFor()
  // The order page stays open through both steps. The amount remains ¥77.70, and only the end of
  // the sentence changes, from waiting for the platform to whom to call.
  await outside('同意退款')
  await outside('退款到账')
  await seen(patient)
    .getByText(/退款金额¥77.70，如有疑问请致电/)
    .waitFor()
  await stateOf(patient).getByText('原因：其他原因').waitFor()
})

test('a doctor takes back an advice, which the patient then can’t book any more', async () => {
  const [patient, doctor] = [await phoneOf('patient'), await phoneOf('doctor')]
  await openPage(doctor, 'pages/doctorIM/drugRedmind/list')
  await seen(doctor).getByPlaceholder('请输入药品名称').fill('二甲双胍')
  await doctor.keyboard.press('Enter')
  // The other drug's row vanishing shows that the search has taken effect before an order is
  // cancelled.
  await row(doctor, '左甲状腺素').waitFor({ state: 'detached' })
  await row(doctor, '二甲双胍片').getByRole('button', { name: '取消' }).click()
  await answer(doctor, '确定取消')
  await seen(doctor).getByText('暂无数据').waitFor()
  await openTab(doctor, '已取消')
  await row(doctor, '二甲双胍片').waitFor()

  await openPage(patient, 'pages/patientIM/drugRemind/index')
  // This row proves that the list has loaded. Before that, a count of 0 would say nothing about
  // the withdrawn order.
  await row(patient, '瑞舒伐他汀').waitFor()
  expect(await row(patient, '二甲双胍片').count()).toBe(0)
  await openTab(patient, '已取消')
  await row(patient, '二甲双胍片').getByRole('button', { name: '预约单号' }).click()
  await stateOf(patient).getByText('原因：医生取消').waitFor()
})

test('drugs that a shop has taken up read so on each phone, list and page', async () => {
  const [patient, doctor] = [await phoneOf('patient'), await phoneOf('doctor')]
  await openPage(patient, 'pages/patientIM/drugRemind/index')
  await openTab(patient, '备货中')
  await openPage(doctor, 'pages/doctorIM/drugRedmind/list')
  // Both lists must show 待提取 first, or the change to 已提取 would prove nothing.
  for (const page of [patient, doctor]) await row(page, '左甲状腺素').getByText('待提取').waitFor()
  await outside('门店备货')
  for (const page of [patient, doctor]) {
    await row(page, '左甲状腺素').getByText('已提取').waitFor()
    // From here on each phone has the order's own page open, which has to show the same state as
    // the list.
    await row(page, '左甲状腺素').getByRole('button').first().click()
    await seen(page).getByText('已提取').waitFor()
  }
  // Who pays at the shop still has to come in time.
  await stateOf(patient)
    .getByText(/提取了预约单，请在.*内完成取药/)
    .waitFor()

  // What has been handed over can't be given up any more.
  await tap(patient, '取消')
  await arrivesAt(patient, '取消预约单')
  // The sale happens while the form for giving up is open. The app has to say so and return to the
  // order, now 已完成, without a tap.
  await outside('售出')
  await patient.getByText('预约单已完成').waitFor()
  await stateOf(patient).getByText('已完成').waitFor()
})
