/*
 * Browser tests of pages whose record has gone: deleted while the page stands open, not found at
 * all, or closed to a reader who has lost the right to it. A phone signed in as one role opens the
 * page, waits for the message that takes the place of the content, and then goes back, which shows
 * that the dead page still has a way out.
 */
import { expect, test } from 'vitest'
import { deleteUserSelfDrugNotifySet, queryUserDrugNotifySetList } from '@/features/plans/api'
import { arrivesAt, ask, openPage, outside, phoneOf, seen, tap, useApp } from './app'

useApp()

test('a page says what has been deleted on another phone, and leads back', async () => {
  const page = await phoneOf('patient')
  const [{ id }] = (await ask(page, queryUserDrugNotifySetList, { id: '' }))!
  // Opened first so that there is a known page below the detail page; going back must end on it.
  await openPage(page, 'pages/me/components/feedBack')
  await openPage(page, `pages/drug-remind/detail?id=${id}`)
  await seen(page).getByText('用药方式').waitFor()
  await ask(page, deleteUserSelfDrugNotifySet, { id })
  await seen(page).getByText('用药计划不存在').waitFor()
  expect(await seen(page).getByText('用药方式').count()).toBe(0)
  await tap(page, '返回')
  await arrivesAt(page, '意见反馈')
})

test('a drug that is gone is said to be, and is no page of empty lines', async () => {
  const page = await phoneOf('patient')
  await openPage(page, 'pages/online-shop/patient/product/detail?id=gone')
  await seen(page).getByText('药品不存在').waitFor()
  await expect
    .poll(() =>
      seen(page)
        .getByText(/规格|重新加载/)
        .count(),
    )
    .toBe(0)
  await tap(page, '返回')
  await arrivesAt(page, '首页')
})

test('a dismissed assistant reads neither what is known of a patient nor the chat below, and acts for the doctor no more', async () => {
  const page = await phoneOf('assistant')
  await tap(page, '用药建议')
  // While two doctors can be meant, the assistant is asked which. Cancelling leaves that open, and
  // the last step of the test relies on the question no longer coming.
  const choice = page.getByRole('dialog', { name: '请选择' })
  await choice.getByRole('button', { name: '陈志远' }).waitFor()
  await choice.getByRole('button', { name: '取消' }).click()

  await openPage(page, 'pages/doctorIM/main/index')
  await seen(page)
    .getByRole('tab', { name: /接诊中/ })
    .click()
  await tap(page, '继续服务')
  await tap(page, '用药建议')
  await seen(page).getByText('青霉素过敏').first().waitFor()
  await outside('解除')
  await seen(page).getByText('咨询订单不存在').waitFor()
  // The text of the whole page is searched, so neither her name nor the allergy may remain
  // anywhere beside the message.
  expect(await seen(page).innerText()).not.toMatch(/王秀兰|青霉素/)
  await page.goBack()
  await arrivesAt(page, '咨询订单')
  await page.goBack()
  // There is nobody left to choose from but one.
  await tap(page, '用药建议')
  await arrivesAt(page, '用药建议')
})
