/*
 * Tests the ways to a drug in the shop, by feed, category, word or code, and the search in a
 * doctor's list of orders. The small helpers build on seen, so box and hits mean the search page
 * that is open now, also after a reload or a step back. Most waits poll, since results come from
 * the server; where something must be absent, the test first waits for a sign that the page is
 * ready, because count() answers at once.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { wishOrder } from '@/features/wishes/api'
import { answer, arrivesAt, ask, expectErrors, openPage, phoneOf, seen, tap, useApp } from './app'

useApp()

const ENTRY = 'pages/online-shop/patient/search/index'
const box = (page: Page) => seen(page).getByRole('search').getByRole('textbox')
const hits = (page: Page) => seen(page).locator('.drug-card')

async function search(page: Page, text: string) {
  await box(page).fill(text)
  await tap(page, '搜索')
}

test('the shop shows its advert once a day, and a feed whose tabs begin anew', async () => {
  const page = await phoneOf('patient')
  await tap(page, /^在线购药/)
  await page.getByText('5s 后关闭').waitFor()
  await page.getByText('后关闭').waitFor({ state: 'hidden' })

  // The panels of other tabs stay in the document but are inert. Leaving them out lets the same
  // locator count the tiles of whichever tab is in front.
  const cards = seen(page).locator('[role=tabpanel]:not([inert]) .drug-tile')
  await expect.poll(() => cards.nth(2).getAttribute('class')).toContain('advert')
  await cards.nth(5).getByText('维生素D滴剂').waitFor()
  await seen(page).getByRole('tab', { name: '营养保健' }).click()
  await expect.poll(() => cards.count()).toBe(4)
  await seen(page).getByText('已经到底部').last().waitFor()

  await tap(page, '分类')
  await tap(page, '医疗器械')
  await expect.poll(() => seen(page).getByRole('button', { name: '医疗器械' }).getAttribute('aria-current')).toBe('true')
  await tap(page, '血压计')
  // The list must hold exactly one hit whose text contains the name; a second hit fails as well.
  await expect.poll(() => hits(page).allInnerTexts()).toEqual([expect.stringContaining('电子血压计')])
  await page.goBack()
  await tap(page, '首页')
  await cards.first().waitFor()
  // Nothing can be awaited for an advert that should not come, so it gets half a second to appear
  // after the feed is back.
  await page.waitForTimeout(500)
  expect(await page.getByText('后关闭').count()).toBe(0)
})

test('a search leads from a word to its drugs, or straight to the only one', async () => {
  const page = await phoneOf('patient')
  await tap(page, '搜药品名称、拼音码')
  await seen(page).getByRole('region', { name: '历史搜索' }).getByRole('button', { name: '二甲双胍' }).waitFor()
  await box(page).fill('感冒')
  await seen(page).getByRole('list', { name: '猜您要找' }).getByRole('button', { name: '感冒灵颗粒' }).click()
  await arrivesAt(page, '商品详情')
  await page.goBack()
  // The word had a single drug and led straight to its page; the way back ends at the list with
  // that one hit.
  await expect.poll(() => hits(page).count()).toBe(1)

  await search(page, '片')
  await expect.poll(() => hits(page).count()).toBeGreaterThan(9)
  // The word must outlast a reload, or the list would come back without its hits.
  await page.reload()
  await expect.poll(() => hits(page).count()).toBeGreaterThan(9)
  await seen(page).locator('.footer').scrollIntoViewIfNeeded()
  await seen(page).getByText('--到底了--').waitFor()
  // These signs have a meaning in addresses. They must reach the search as plain text, and find
  // nothing rather than break the request.
  await search(page, '100%/&?#')
  await seen(page).getByText('未找到相关药品信息').waitFor()

  // Without an answer the user may ask again.
  await page.route(/search\/drug\/search/, route => route.abort())
  await search(page, '维生素')
  await seen(page).getByRole('button', { name: '重新加载' }).waitFor()
  // The block has to go before the button is tapped, or the second attempt would be cut off like
  // the first.
  await page.unroute(/search\/drug\/search/)
  await tap(page, '重新加载')
  await hits(page).first().waitFor()
  // The aborted request leaves this error in the browser, so it is named as an expected one.
  await expectErrors(/ERR_FAILED/)

  await tap(page, '清除')
  await tap(page, '清除历史搜索')
  await page.getByText('清除历史记录成功').waitFor()
  await page.goBack()
  await openPage(page, ENTRY)
  // Waits for a part that is shown without any history, so that the count below looks at a
  // finished page.
  await seen(page).getByText('搜索发现').waitFor()
  expect(await seen(page).getByText('历史搜索').count()).toBe(0)
})

test('what a code doesn’t find becomes a wish, which goes out once and reaches the pharmacist', async () => {
  const [page, pharmacist] = [await phoneOf('patient'), await phoneOf('pharmacist')]
  const scan = async (code: string) => {
    await openPage(page, ENTRY)
    await tap(page, '扫码找药')
    const example = page.getByRole('button', { name: '不再提醒' })
    // isVisible answers at once without waiting, so the example is closed if it is there and
    // otherwise passed over.
    if (await example.isVisible()) await example.click()
    await seen(page).getByPlaceholder('手动输入码上的内容').fill(code)
    await tap(page, '确定')
  }
  await scan('6900000000000')
  await tap(page, '提交')
  await page.getByText('请描述您的需求', { exact: true }).waitFor()
  await seen(page).getByRole('textbox', { name: '需求描述' }).fill('进口血糖试条')
  // Whoever empties the box above leads on to the next search, but not away from what is written.
  await box(page).fill('血')
  await box(page).fill('')
  await answer(page, '继续编辑')
  // Two quick clicks stand for an impatient user. The pharmacist's list below must still hold the
  // wish exactly once.
  await seen(page).getByRole('button', { name: '提交' }).dblclick()
  await arrivesAt(page, '愿望单')
  const { dataList = [] } = await ask(pharmacist, wishOrder, { cloudUserId: '', dealUserId: '2101', keyword: '', dealStates: 'NORMAL', pageNo: 1, pageSize: 10 })
  expect(dataList.filter(({ reqDesc }) => reqDesc === '进口血糖试条')).toHaveLength(1)
  await page.goBack()
  await seen(page).getByRole('button', { name: '已提交' }).waitFor()
})

test('an emptied box filters nothing, and the number of those who wait goes by no search', async () => {
  const page = await phoneOf('doctor')
  await tap(page, /咨询订单/)
  // The number is part of the tab's name, with or without a space before it. Waiting for this
  // locator again after the search proves that the number is still 1 while the list is empty.
  const waiting = seen(page).getByRole('tab', { name: /^待接诊\s*1$/ })
  const rows = seen(page).locator('[role=tabpanel]:not([inert]) article')
  await waiting.waitFor()
  await expect.poll(() => rows.count()).toBe(1)
  const sought = seen(page).getByPlaceholder('关键字')

  await sought.fill('王秀兰')
  await sought.press('Enter')
  await seen(page).getByText('暂无数据').waitFor()
  await waiting.waitFor()
  // Emptied by keys and without Enter: the row must come back from the empty box alone.
  await sought.press('Control+a')
  await sought.press('Backspace')
  await expect.poll(() => rows.count()).toBe(1)
})
