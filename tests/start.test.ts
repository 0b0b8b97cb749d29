import { expect, test } from 'vitest'
import { accounts, arrivesAt, expectErrors, openPage, phoneOf, seen, tap, useApp } from './app'

// The app's first seconds on a bad network, and what it does when the server has moved on.

useApp()

test('a phone that loses its network while the app starts has everything once it is back', async () => {
  const page = await phoneOf('doctor')
  // The document and the app itself arrive; what is loaded next doesn't.
  const lost = /\/assets\/(?!index-.*js)/
  await page.route(lost, route => route.abort())
  const chat = page.waitForEvent('websocket', socket => socket.url().endsWith('/im'))
  await page.reload({ waitUntil: 'commit' })
  await page.waitForTimeout(2500)
  expect(await page.locator('.page').count()).toBe(0)
  await page.unroute(lost)
  const functions = seen(page).getByRole('navigation', { name: '功能' })
  // Its own styles, and those of all pages.
  await expect.poll(() => functions.evaluate(nav => [getComputedStyle(nav).display, getComputedStyle(nav).backgroundColor])).toEqual(['grid', 'rgb(255, 255, 255)'])
  await page.waitForFunction(() => document.querySelector('#icon-fanhui3x'))
  await chat
  expectErrors(/ERR_FAILED/)
})

test('an app whose files are gone renews itself, and its pages survive', async () => {
  const page = await phoneOf('patient')
  await openPage(page, 'pages/me/set')
  await arrivesAt(page, '个人资料')
  await page.evaluate(() => Object.assign(window, { former: true }))
  await page.route(/\/assets\/.*\.js/, route => route.fulfill({ status: 404 }))
  await page.route(/localhost:\d+\/$/, async route => {
    if (route.request().resourceType() === 'document') return route.continue()
    await page.unroute(/\/assets\/.*\.js/)
    await route.fulfill({ body: '<script type="module" src="/assets/index-newer.js"></script>' })
  })
  await tap(page, /意见反馈/)
  await page.waitForFunction(() => !('former' in window))
  await arrivesAt(page, '个人资料')
  await tap(page, /意见反馈/)
  await arrivesAt(page, '意见反馈')
  expectErrors(/404/)
})

test('who is no longer signed in at the server comes back to the open page after the log-in, and nobody else does', async () => {
  const page = await phoneOf('patient')
  await openPage(page, 'pages/me/components/feedBack')
  await arrivesAt(page, '意见反馈')
  const logInAs = async (mobilePhone: string) => {
    await page.context().clearCookies()
    await seen(page).getByRole('textbox').first().fill('按钮太小')
    await tap(page, '提交')
    await seen(page).getByPlaceholder('手机号').fill(mobilePhone)
    await seen(page).getByPlaceholder('密码').fill('123456')
    await seen(page).getByRole('checkbox', { name: '同意用户协议和隐私政策' }).click()
    await tap(page, '登录')
    await page.getByText('登录成功').waitFor()
  }
  await logInAs(accounts.patient)
  await arrivesAt(page, '意见反馈')
  await logInAs(accounts.newcomer)
  await arrivesAt(page, '首页')
})
