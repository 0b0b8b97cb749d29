import { expect, test } from 'vitest'
import { expectErrors, openPhone, phoneOf, seen, useApp } from './app'

useApp()

const title = (page: Awaited<ReturnType<typeof openPhone>>) => seen(page).getByRole('heading', { level: 1 }).textContent()

test('a covered page keeps its state, and each back step leaves one page', async () => {
  const page = await phoneOf('shop')
  await page.evaluate(() => (location.hash = '#/pages/remotePresc/doctor'))
  await seen(page).getByText('在线视频问诊').click()
  await seen(page).getByRole('tab', { name: '感冒发热' }).click()
  await seen(page).getByText('郭振宇').dblclick()
  await expect.poll(() => title(page)).toBe('远程问诊-医生详情')
  await page.goBack()
  await expect.poll(() => title(page)).toBe('视频问诊-医生列表')
  expect(await seen(page).getByRole('tab', { name: '感冒发热' }).getAttribute('aria-selected')).toBe('true')
  await seen(page).getByRole('button', { name: '返回' }).click()
  await expect.poll(() => title(page)).toBe('远程问诊中心')
  await seen(page).getByRole('button', { name: '更多' }).click()
  await page.getByRole('dialog').waitFor()
  await page.goBack()
  await expect.poll(() => page.getByRole('dialog').count()).toBe(0)
  expect(await title(page)).toBe('远程问诊中心')
  await page.reload()
  await expect.poll(() => title(page)).toBe('远程问诊中心')
  expect(page.url()).not.toContain('?')
})

test('an address of no page opens nothing, and a page that can’t be loaded says so', async () => {
  const page = await openPhone('dead')
  await seen(page).getByPlaceholder('手机号').waitFor()
  await page.evaluate(() => (location.hash = '#/pages/nowhere'))
  await page.waitForTimeout(300)
  expect(await page.locator('.page').count()).toBe(2)

  await page.context().setOffline(true)
  await page.evaluate(() => (location.hash = '#/pages/user/findPassword'))
  await page.getByText('页面打开失败，请检查网络后重试').waitFor()
  await page.context().setOffline(false)
  expectErrors(/ERR_INTERNET_DISCONNECTED|Failed to fetch|WebSocket/)
  await page.evaluate(() => (location.hash = '#/pages/user/register'))
  await seen(page).getByPlaceholder('请输入姓名').waitFor()
})
