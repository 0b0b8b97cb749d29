/*
 * Takes newer functions and a newer style selector away from the browser and checks that the app
 * supplies what it needs itself. It then breaks one function on purpose, to see a list admit its
 * failure and recover, and finally leaves a picture chooser unanswered. What is taken away must be
 * arranged before the page loads, hence the reload after the set-up.
 */
import { expect, test } from 'vitest'
import { arrivesAt, expectErrors, fetchHere, openPage, phoneOf, seen, tap, useApp } from './app'

// Phones that are some years old. Their browsers can't be had any more: this one forgets what they lack.

useApp()

test('an older phone shows its orders, and a list whose rows can’t be drawn says so', async () => {
  const page = await phoneOf('patient')
  // A selector the browser doesn't know makes it drop the rule, just as a browser without :has
  // would.
  await page.route(/\.css$/, async route => {
    const response = await fetchHere(route)
    await route.fulfill({ response, body: (await response.text()).replaceAll(':has(', ':unheard-of(') })
  })
  // Runs before the page's own scripts at the next load. The page is already open here, so nothing
  // changes until the reload.
  await page.addInitScript(() => {
    for (const name of ['findLast', 'findLastIndex', 'toReversed', 'toSorted', 'toSpliced', 'with']) Reflect.deleteProperty(Array.prototype, name)
    for (const [owner, name] of [
      [Object, 'hasOwn'],
      [AbortSignal, 'timeout'],
      [AbortSignal, 'any'],
      [window, 'structuredClone'],
      [window, 'navigation'],
      [Promise, 'withResolvers'],
      [HTMLElement.prototype, 'inert'],
      [Crypto.prototype, 'randomUUID'],
    ] as const)
      Reflect.deleteProperty(owner, name)
  })
  await page.reload()
  // The functions were deleted, so these results come from the app's own replacements: [3,1,2]
  // sorts to [1,2,3], its last value gives way to 4, and the last number below 2 is 1.
  expect(await page.evaluate(() => [[3, 1, 2].toSorted().with(-1, 4), [1, 2].findLast(value => value < 2), Object.hasOwn({ a: 1 }, 'a')])).toEqual([[1, 2, 4], 1, true])

  // The form of a random UUID: the third group begins with 4, the fourth with 8, 9, a or b.
  expect(await page.evaluate(() => crypto.randomUUID())).toMatch(/^[\da-f]{8}-[\da-f]{4}-4[\da-f]{3}-[89ab][\da-f]{3}-[\da-f]{12}$/)

  // The tabs' other panels are in the page as well, marked inert; their cards must not be counted.
  const orders = seen(page).locator('[role=tabpanel]:not([inert]) article.card')
  const list = 'pages/online-shop/patient/order/list'
  await openPage(page, list)
  await orders.first().waitFor()
  const shown = await orders.count()
  await page.goBack()

  await page.evaluate(() => {
    // Keeps the working function, so that mend can put it back later without a reload, which would
    // start the list afresh.
    const { toSorted } = Array.prototype
    Object.assign(window, { mend: () => Object.assign(Array.prototype, { toSorted }) })
    Object.assign(Array.prototype, { toSorted: undefined })
  })
  await openPage(page, list)
  await seen(page)
    .getByRole('button', { name: /部分内容未能显示/ })
    .first()
    .waitFor()
  // A list that failed must not claim to have reached its end.
  expect(await seen(page).getByText('没有更多了').count()).toBe(0)
  await page.evaluate(() => (window as unknown as { mend: () => void }).mend())
  await tap(page, /部分内容未能显示/)
  // After the tap the list shows as many orders as in the undisturbed first visit.
  await expect.poll(() => orders.count()).toBe(shown)
  await orders
    .first()
    .getByRole('button', { name: /订单号|查看/ })
    .first()
    .click()
  await arrivesAt(page, '订单详情')
  await expectErrors(/toSorted/)
})

test('who has chosen no picture may choose again, though an older phone tells nothing of it', async () => {
  const page = await phoneOf('patient')
  await page.getByRole('button', { name: '消息' }).click()
  await page.locator('.page:not(.covered) .conversation-row', { hasText: '陈志远' }).click()
  const choose = async () => {
    // The wait begins before the taps, as the chooser may open during the click.
    const chooser = page.waitForEvent('filechooser')
    await tap(page, '发送图片')
    await page.getByRole('button', { name: '从相册选择' }).click()
    return chooser
  }
  // This chooser gets neither files nor a cancellation. The second one must open nevertheless.
  await choose()
  const pictures = seen(page).getByRole('log').getByRole('button', { name: '查看图片' })
  const before = await pictures.count()
  await (await choose()).setFiles('public/static/imgs/empty.png')
  await expect.poll(() => pictures.count()).toBe(before + 1)
})
