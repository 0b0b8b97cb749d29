/*
 * Walks through the sales pages as a representative, and through the stock as shop staff too, in a
 * real browser. A test gets its phones from phoneOf and looks at them through seen, whose locators
 * are resolved anew at each use, so one such as front follows whichever page and card are shown at
 * that moment. Within a test the steps build on each other: a filter, a chosen product or a step
 * back decides what the next line can find. Figures such as ¥3916.80 come from the server's
 * records and change with them.
 */
import { readFile } from 'node:fs/promises'
import { expect, test } from 'vitest'
import { arrivesAt, openPage, phoneOf, seen, tap, useApp } from './app'

useApp()

test('a representative follows a product from its card to the single sales, and reads them in a file', async () => {
  const seller = await phoneOf('seller')
  await seen(seller)
    .getByRole('button', { name: /达格列净片.*昨日销售/ })
    .click()
  await arrivesAt(seller, '销售管理')
  const front = seen(seller).locator('.front')
  await front.getByText('达格列净片').waitFor()
  // The label begins with a month and a day, so the pattern takes any date and the test can run on
  // any day.
  await seen(seller)
    .getByText(/^\d\d-\d\d 销售数量$/)
    .waitFor()
  await seen(seller).getByText('64', { exact: true }).last().waitFor()
  await seen(seller).getByRole('radio', { name: '销售金额' }).click()
  await seen(seller).getByRole('paragraph').getByText('¥3916.80').waitFor()

  await tap(seller, '选产品')
  await seen(seller)
    .getByRole('button', { name: /叶酸片/ })
    .click()
  await front.getByText('叶酸片').waitFor()

  await tap(seller, '查看销售明细')
  await seen(seller).getByText('销售价 ¥12.60').first().waitFor()
  await seen(seller).getByText('全部类型').click()
  // The choices of a filter are sought on the whole page and not within seen, unlike the filter
  // itself. The exact match passes over longer texts that contain 退货.
  await seller.getByText('退货', { exact: true }).click()
  await seen(seller).getByText('暂无数据').waitFor()
  await seen(seller).getByText('昨日', { exact: true }).first().click()
  await seller.getByText('最近30日').click()
  // Yesterday had no returns, the last 30 days have some. Without an exact match 2盒 is found
  // inside 12盒 as well, so this counts rows loosely and only asks for more than two.
  await expect.poll(() => seen(seller).getByText('2盒').count()).toBeGreaterThan(2)
  // Playwright refuses to click when several elements match, so first() is needed as soon as the
  // word stands in more than one place.
  await seen(seller).getByText('退货', { exact: true }).first().click()
  await seller.getByText('全部类型', { exact: true }).click()
  const sales = seen(seller).getByRole('region', { name: '明细' })
  // Each scroll to the end brings ten more: 20, scroll, 30, scroll, 40. The count is awaited
  // before the next scroll, and must be met exactly, so a step that loads too few or too many rows
  // fails.
  for (const shown of [20, 30, 40]) {
    await expect.poll(() => sales.locator('article').count()).toBe(shown)
    await sales.evaluate(list => list.scrollTo(0, list.scrollHeight))
  }
  await seller.goBack()

  await tap(seller, '下载销售明细')
  await tap(seller, '申请')
  await tap(seller, '申请下载')
  // Without a drug the application is refused and the form stays open, so the choice below goes on
  // from the same page.
  await seller.getByText('请先选择药品').waitFor()
  await seen(seller).getByText('销售产品').click()
  await seen(seller)
    .getByRole('checkbox', { name: /二甲双胍片/ })
    .click()
  // The reload falls between the two choices: the first must outlast it, which shows when both
  // names stand in the form, joined by a comma.
  await seller.reload()
  await seen(seller)
    .getByRole('checkbox', { name: /叶酸片/ })
    .click()
  await seller.goBack()
  await seen(seller).getByText('二甲双胍片,叶酸片').waitFor()
  await tap(seller, '申请下载')
  await arrivesAt(seller, '下载明细')
  await seen(seller).getByText('【数据准备完成】').waitFor()
  await tap(seller, '下载')
  await seen(seller).getByRole('columnheader', { name: '金额' }).waitFor()
  // The saved file tells what it holds, and Excel reads its letters by their mark.
  const saved = seller.waitForEvent('download')
  // The wait for the download was begun before this click and is awaited after it; begun later, it
  // could miss a download that starts at once.
  await seller.locator('.title-bar').last().getByRole('button', { name: '保存' }).click()
  const file = await saved
  expect(file.suggestedFilename()).toMatch(/^二甲双胍片,叶酸片 \d{4}-\d\d-\d\d至\d{4}-\d\d-\d\d\.csv$/)
  // These three bytes are the UTF-8 byte order mark. They are spread into a plain array, since
  // toEqual does not take a Buffer for an array.
  expect([...(await readFile(await file.path())).subarray(0, 3)]).toEqual([0xef, 0xbb, 0xbf])
})

test('who comes back to the figures of yesterday on another day reads them anew', async () => {
  const seller = await phoneOf('seller')
  await openPage(seller, 'pages/sales/index')
  await seen(seller)
    .getByText(/^\d\d-\d\d 销售数量$/)
    .waitFor()
  // The waits begin after the figures are shown and before the clock moves. Requests of the first
  // load therefore don't count, and those that the event sets off at once aren't missed.
  const asked = ['querySellerDrugsList', 'getDrugDaysSalesStatistics'].map(name => seller.waitForRequest(new RegExp(name)))
  await seller.evaluate(() => {
    const { now } = Date
    // Moves the clock on by 24 hours for whoever reads Date.now; new Date() without arguments
    // keeps the real time. The page was never hidden, so the event that tells of a return is sent
    // by hand.
    Date.now = () => now() + 86_400_000
    document.dispatchEvent(new Event('visibilitychange'))
  })
  await Promise.all(asked)
})

test('products in a stack are dragged to the front one by one', async () => {
  const seller = await phoneOf('seller')
  await openPage(seller, 'pages/sales/test')
  const front = seen(seller).locator('.front')
  // Waits until the named product is in front before it measures the card, as boundingBox gives
  // null for one that isn't visible. A positive distance drags down, a negative one up, in three
  // moves so that the page sees a movement and not a jump.
  async function drag(name: string, by: number) {
    await front.getByText(name).waitFor()
    const { x, y } = (await front.boundingBox())!
    await seller.mouse.move(x + 100, y + 80)
    await seller.mouse.down()
    await seller.mouse.move(x + 100, y + 80 + by, { steps: 3 })
    await seller.mouse.up()
  }
  await drag('二甲双胍片', 60)
  // The same name is expected in front again, so dragging down by 60 must leave the first product
  // there; only dragging up by 60 brings the next one.
  await drag('二甲双胍片', -60)
  await front.getByText('达格列净片').waitFor()
  await seen(seller).getByRole('radio', { name: '销售金额' }).click()
  await seen(seller).getByRole('paragraph').getByText('¥3916.80').waitFor()
  // Whoever comes back finds the first one again.
  await tap(seller, '查看销售明细')
  await arrivesAt(seller, '销售明细')
  await seller.goBack()
  await front.getByText('二甲双胍片').waitFor()
})

test('shop staff see the stock of their own shop, a representative that of the own products, batch by batch', async () => {
  const [shop, seller] = [await phoneOf('shop'), await phoneOf('seller')]
  for (const phone of [shop, seller]) await phone.evaluate(() => void (location.hash = '#/pages/inventory/index'))
  await seen(shop).getByText('阿卡波糖片').first().waitFor()
  // The length is checked too, because every() is true for an empty list and would pass before any
  // shop is shown.
  await expect
    .poll(() =>
      seen(shop)
        .getByText(/（.+店）/)
        .allInnerTexts(),
    )
    .toSatisfy((names: string[]) => names.length > 0 && names.every(name => name.includes('人民路')))

  await seen(seller).getByPlaceholder('输入药品通用名检索').fill('二甲双胍')
  await seen(seller).getByPlaceholder('输入药品通用名检索').press('Enter')
  await expect
    .poll(() =>
      seen(seller)
        .getByRole('button', { name: /零售价/ })
        .count(),
    )
    .toBe(3)
  await seen(seller)
    .getByRole('button', { name: /滨江店/ })
    .click()
  await arrivesAt(seller, '库存明细')
  // The same shop stands there twice, once for each batch.
  await expect.poll(() => seen(seller).getByRole('heading', { level: 3 }).allInnerTexts()).toEqual(['澄禾大药房（滨江店）', '澄禾大药房（滨江店）'])
})
