/*
 * Walks through the shop side of the app in a browser: the buttons a product page offers, a page
 * whose server fails, pharmacies by distance, a recommendation in a chat, and the edit of personal
 * data. The tests tap what a user would see by its name, so wordings, prices and shop names are
 * part of what they check. Where an answer can arrive late, they wait for an element or poll.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { arrivesAt, fetchHere, openPage, openPhone, phoneOf, seen, tap, useApp } from './app'

useApp()

const drugPage = (id: string) => `pages/online-shop/patient/product/detail?id=${id}`
const ways = (page: Page) => seen(page).locator('.bottom-bar button').allInnerTexts()

test('a drug offers what fits how it is sold', async () => {
  const page = await openPhone('visitor')
  // Each row is an id, the price text and then the buttons from left to right. The rest element
  // takes as many as there are, so g41 is checked for two buttons and g43 for four.
  for (const [id, price, ...buttons] of [
    ['g15', '¥16.80', '药师', '电话', '立即购买'],
    ['g01', '¥32.80', '药师', '电话', '立即预约'],
    ['g41', '¥478.00参考价', '电话', '咨询药师'],
    // Being restocked.
    ['g43', '', '药师', '电话', '愿望单', '提交愿望单'],
    ['g42', '¥268.00参考价', '药师', '电话', '愿望单', '提交愿望单'],
    // Without a price.
    ['g45', '', '药师', '电话', '愿望单', '提交愿望单'],
  ] as const) {
    await openPage(page, drugPage(id))
    // Blanks and line breaks go, as a price may be spread over several elements. Price and buttons
    // are read anew on every poll, because they needn't appear together.
    const offered = async () => [(await seen(page).locator('.price-item').allInnerTexts()).join('').replace(/\s/g, ''), ...(await ways(page))]
    await expect.poll(offered, { message: id }).toEqual([price, ...buttons])
  }
})

test('a drug stands at once as its list knew it, and asks again where the server was silent', async () => {
  const page = await phoneOf('patient')
  await openPage(page, 'pages/online-shop/personalCenter/collection/index')
  const name = seen(page).getByRole('button', { name: /二甲双胍片/ })
  await name.waitFor()
  // The route reads this at each request, so setting it to true later turns the same handler from
  // refusals to real answers.
  let answers = false
  await page.route('**/api/dim/drug/info/**', async route =>
    answers ? fetchHere(route).then(response => route.fulfill({ response })) : route.fulfill({ json: { resultCode: 1, resultMessage: '系统繁忙' } }),
  )
  await name.click()
  await arrivesAt(page, '商品详情')
  await seen(page)
    .getByRole('heading', { name: /二甲双胍片/ })
    .waitFor()
  // The detail request has been refused up to here, so this price can't come from its answer.
  expect(await seen(page).locator('.price-item').innerText()).toContain('32')
  answers = true
  await tap(page, '重新加载')
  await seen(page).getByRole('button', { name: '立即预约' }).waitFor()
})

test('a distance keeps the words of a search, and without a position the pharmacies still come', async () => {
  const page = await openPhone('wanderer')
  await openPage(page, 'pages/online-shop/shop/nearShop')
  await seen(page).getByText('917m').waitFor()
  await seen(page).getByRole('textbox').fill('大道')
  await page.keyboard.press('Enter')
  const shops = () => seen(page).locator('.shop-card .headline').allInnerTexts()
  await expect.poll(shops).toEqual(['澄禾大药房（滨江店）', '澄禾大药房（新城店）'])
  await tap(page, '距离：附近')
  await page.getByText('10km').click()
  await seen(page).getByRole('button', { name: '距离：10km' }).waitFor()
  await expect.poll(shops).toHaveLength(2)

  // Takes the position away from the whole context, so the page opened next has to do without it.
  await page.context().clearPermissions()
  await openPage(page, 'pages/online-shop/shop/callBuyDrug')
  await seen(page).getByText('0510-80000001').waitFor()
})

test('a pharmacist recommends a pharmacy, and both are back on their board afterwards', async () => {
  const [pharmacist, customer] = [await phoneOf('pharmacist'), await phoneOf('patient')]
  await openPage(customer, drugPage('g15'))
  await seen(customer).getByRole('button', { name: '立即购买' }).waitFor()
  await tap(customer, '药师')
  await arrivesAt(customer, '赵明华')
  await seen(pharmacist).getByRole('button', { name: '药事服务' }).click()
  await seen(pharmacist)
    .getByRole('button', { name: /王秀兰/ })
    .click()
  await tap(pharmacist, '推荐门店')
  await arrivesAt(pharmacist, '选择门店')
  await seen(pharmacist).getByRole('textbox').fill('新城')
  await pharmacist.keyboard.press('Enter')
  await expect.poll(() => seen(pharmacist).locator('.shop-card').count()).toBe(1)
  await seen(pharmacist)
    .getByRole('button', { name: /新城店/ })
    .click()
  await arrivesAt(pharmacist, '王秀兰')
  await seen(customer).getByText('澄江市新城大道520号').waitFor()
  // The chat may hold cards of earlier recommendations, and the newest is the last.
  await seen(customer).getByText('查看门店').last().click()
  await arrivesAt(customer, '门店详情')
  await seen(customer).getByText('经营药品2433种').waitFor()
  await customer.goBack()
  await arrivesAt(customer, '赵明华')
})

test('a customer keeps the own data from within the shop', async () => {
  const page = await phoneOf('newcomer')
  await openPage(page, 'pages/online-shop/personalCenter/index')
  await tap(page, '个人信息')
  await tap(page, '身份证')
  // The first number has 13 where the month of birth stands. The second is taken despite its
  // blanks and small x, and is shown below as five digits, nine stars and 002X.
  for (const [typed, answer] of [
    ['110101196813120020', '请输入正确的身份证号'],
    ['110101 19680412 002x', '修改成功'],
  ]) {
    await seen(page).getByPlaceholder('请输入').fill(typed)
    await tap(page, '完成')
    await page.getByText(answer).waitFor()
  }
  await seen(page).getByText('11010*********002X').waitFor()

  await page.route('**/modifyUserInfo', route => route.fulfill({ json: { resultCode: 1, resultMessage: '系统繁忙' } }), { times: 1 })
  await seen(page).getByRole('radio', { name: '女' }).click()
  await page.getByText('系统繁忙').waitFor()
  // Read once without polling, which is why the message is awaited first.
  expect(await seen(page).getByRole('radio', { name: '男' }).getAttribute('aria-checked')).toBe('true')
})
