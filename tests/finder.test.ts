/*
 * Covers the way from looking for a drug to a submitted wish, and the articles beside it. What the
 * tests do on the screen is compared with what the server holds, by calling the app's own API
 * functions through `ask` as the user of that page. Requests are aborted, held back or robbed of
 * their answer to show that taps aren't lost or counted twice. The tests run in order on one cart:
 * the second one empties it, and the third counts on that.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { addRequire, addWished, getRequireDtl, queryOrderCartList, queryRequireList } from '@/features/finder/api'
import { answer, arrivesAt, ask, expectErrors, holdAnswer, loseAnswer, openPage, openPhone, outside, phoneOf, pickPictures, seen, tap, useApp } from './app'

useApp()

const whole = { id: '', pageNo: 1, pageSize: 100 }
/**
 * Gives the cart as the server has it, from drug name to number. A drug that isn't in it reads as
 * undefined, which is how the removal is checked further down.
 */
const cartOf = async (page: Page) => Object.fromEntries((await ask(page, queryOrderCartList, whole)).dataList!.map(({ drugName, drugNum }) => [drugName, drugNum]))
const requirementsOf = async (page: Page) => (await ask(page, queryRequireList, whole)).dataList!
/**
 * Held in memory, so the upload needs no file on the disk.
 */
const photo = {
  name: 'box.png',
  mimeType: 'image/png',
  buffer: Buffer.from('iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==', 'base64'),
}

test('the number that a user leaves a drug at is the one that is wished for', async () => {
  const page = await phoneOf('patient')
  // A lost answer is no empty cart.
  await page.route(/queryOrderCartList/, route => route.abort(), { times: 1 })
  await openPage(page, 'pages/online-medicine/index')
  await seen(page).getByRole('button', { name: '去提交' }).waitFor()
  await expectErrors(/ERR_FAILED/)
  await seen(page).getByRole('textbox').fill('益生菌')
  await page.keyboard.press('Enter')
  const more = seen(page).getByRole('button', { name: '增加益生菌冻干粉的数量' })
  await more.waitFor()
  const before = (await cartOf(page))['益生菌冻干粉']
  // With the first answer held back, all three taps fall into the time of an open request. The
  // server must still end at the number before plus 3, neither plus 1 nor an older one that
  // arrives late.
  const release = await holdAnswer(page, /editOrderCart/)
  for (let taps = 0; taps < 3; taps++) await more.click()
  release()
  await expect.poll(async () => (await cartOf(page))['益生菌冻干粉']).toBe(before + 3)

  // What the server doesn't take isn't shown either.
  await page.route(/editOrderCart/, route => route.abort(), { times: 1 })
  await more.click()
  // The tap may show one more for a moment, but its request was aborted, so the field has to
  // return to the last number the server took.
  await expect.poll(() => seen(page).getByRole('spinbutton', { name: '益生菌冻干粉的数量' }).inputValue()).toBe(String(before + 3))
  await expectErrors(/ERR_FAILED/)
  const count = seen(page).getByRole('spinbutton', { name: '益生菌冻干粉的数量' })
  await count.fill('0')
  // Filling leaves the focus in the field. Only now has the user left the drug at zero, and zero
  // takes it out of the cart.
  await count.blur()
  await expect.poll(async () => (await cartOf(page))['益生菌冻干粉']).toBeUndefined()

  // One that has only just come is taken out like the others.
  const isDone = await holdAnswer(page, /editOrderCart/)
  await more.click()
  await tap(page, /已添加/)
  const tick = seen(page).getByRole('checkbox', { name: '选择益生菌冻干粉' })
  await tick.click()
  await tap(page, '删除')
  await answer(page, '删除')
  isDone()
  await page.getByText('删除成功').waitFor()
  expect(await cartOf(page)).not.toHaveProperty('益生菌冻干粉')
  await page.goBack()
  await arrivesAt(page, '在线找药')
  // An empty box is the beginning again, with what was looked for.
  await seen(page).getByRole('textbox').fill('')
  await seen(page).getByRole('region', { name: '历史搜索' }).getByRole('button', { name: '益生菌' }).waitFor()
})

test('a cart of more than ten drugs goes to a pharmacy once, with a picture and the receiver as typed, and is answered', async () => {
  const page = await phoneOf('patient')
  // What can't be had yet is no empty list.
  await page.route(/queryOrderCartList/, route => route.abort(), { times: 1 })
  await openPage(page, 'pages/online-medicine/demand/index')
  await tap(page, '重新加载')
  await expectErrors(/ERR_FAILED/)
  await seen(page).getByRole('checkbox', { name: '全选' }).click()
  const cart = await cartOf(page)
  const size = Object.keys(cart).length
  // Guards the case itself: with ten drugs or fewer, the test would no longer show that a longer
  // cart is submitted whole.
  expect(size).toBeGreaterThan(10)
  await tap(page, `提交（${size}）`)
  await arrivesAt(page, '加入愿望单')
  await tap(page, '提交')
  await page.getByText('请先选择自提门店').waitFor()

  await seen(page).getByLabel('联系人姓名').fill('李奶奶')
  await seen(page).getByText('自提门店').click()
  await tap(page, /滨江店/)
  await arrivesAt(page, '加入愿望单')
  // The choice of a shop leads to another page, and what was typed before has to survive the way
  // there and back.
  expect(await seen(page).getByLabel('联系人姓名').inputValue()).toBe('李奶奶')
  await tap(page, '添加图片')
  await pickPictures(page, photo)
  await seen(page).getByRole('button', { name: '查看第1张图片' }).waitFor()

  const before = (await requirementsOf(page)).length
  // The server does its work here and only the answer goes missing, as the count below shows: it
  // rises by one although the app sees a failure.
  await loseAnswer(page, /addRequire/)
  await tap(page, '提交')
  await expect.poll(async () => (await requirementsOf(page)).length).toBe(before + 1)
  // The second tap has to wait until the button is free again, or it would do nothing.
  await expect.poll(() => seen(page).getByRole('button', { name: '提交', exact: true }).isEnabled()).toBe(true)
  await expectErrors(/ERR_FAILED/)
  await tap(page, '提交')
  await arrivesAt(page, '愿望清单')
  await seen(page).getByText('愿望清单是空的').first().waitFor()
  const [newest, ...others] = await requirementsOf(page)
  // The repeated submission has led to the list without making a second wish: the newest one and
  // as many others as there were before.
  expect(others.length).toBe(before)
  const { mainInfo, drugList, fileList } = await ask(page, getRequireDtl, { id: newest.id })
  expect(mainInfo).toMatchObject({ receiveUserName: '李奶奶', shopName: '澄禾大药房（滨江店）' })
  // Compared with the cart as it was before submitting, since by now it is empty.
  expect(Object.fromEntries(drugList!.map(({ drugName, drugNum }) => [drugName, drugNum]))).toEqual(cart)
  expect(fileList).toHaveLength(1)

  await seen(page).getByRole('tab', { name: '已提交' }).click()
  await tap(page, /李奶奶/)
  await arrivesAt(page, '愿望详情')
  await seen(page).getByText('等待响应').waitFor()
  // The response comes from outside the app while the page stays open, and the page has to show it
  // without a reload.
  await outside('药房响应')
  await seen(page).getByText('已响应').waitFor()

  const stranger = await phoneOf('newcomer')
  await expect(ask(stranger, getRequireDtl, { id: newest.id })).rejects.toThrow('愿望不存在')
})

test('a drug’s page adds to the cart, and by mail a wish goes to the user’s address', async () => {
  const page = await phoneOf('patient')
  await ask(page, addWished, { cloudUserId: '', drugId: 'g16', drugNum: 2 })
  await openPage(page, 'pages/online-medicine/drug/detail?id=g16')
  await tap(page, '加入愿望单')
  const sheet = page.getByRole('dialog', { name: '加入愿望单' })
  await sheet.getByRole('button', { name: '加入愿望单' }).dblclick()
  await page.getByText('加入成功').waitFor()
  // Two from the call above and one from the double click, whose second click must not count. The
  // whole cart is compared, so nothing else may be in it.
  expect(await cartOf(page)).toEqual({ 布洛芬缓释胶囊: 3 })
  await tap(page, '加入愿望单')
  await sheet.getByRole('button', { name: '立即提交' }).click()
  await arrivesAt(page, '加入愿望单')
  await seen(page).getByRole('radio', { name: '送货邮寄' }).click()
  // The address has to be there before the wish is submitted.
  await seen(page).getByText('人民路128号3幢502室').waitFor()
  await tap(page, '提交')
  await arrivesAt(page, '药品详情')
  expect((await requirementsOf(page))[0]).toMatchObject({ deliveryType: 'DELIVERY_MAIL', receiveUserName: '王秀兰' })
  expect(await cartOf(page), 'what was collected before').toEqual({ 布洛芬缓释胶囊: 3 })

  // Neither drugs nor pictures, and a description of one blank: nothing that says what is wished
  // for. It is sent directly to the API, so the refusal doesn't depend on checks in the form.
  const nothing = { cloudUserId: '', dataBelong: 'ZTQ', sourceFrom: 'APP', reqFromRole: 'NORMAL', reqDesc: ' ', receiveUserName: '王', receivePhone: '13800000001' } as const
  await expect(ask(page, addRequire, { ...nothing, imgIds: [], dtls: [], deliveryType: 'SELF_RAISE', addressAddFlag: '0', shopId: 's1' })).rejects.toThrow('请简述您的需求')
})

test('articles are looked for by category, and only a reader who is signed in likes them', async () => {
  const guest = await openPhone('guest', { path: 'pages/normal/article/index' })
  await seen(guest).getByRole('textbox').fill('养生')
  await guest.keyboard.press('Enter')
  // Panels of the other tabs stay in the document as inert, and their articles must not be
  // counted.
  await expect.poll(() => seen(guest).locator('[role=tabpanel]:not([inert]) .article-item').count()).toBe(1)
  await tap(guest, /养生/)
  await arrivesAt(guest, '资讯详情')
  await tap(guest, /点赞/)
  await guest.getByText('请先登录').waitFor()
  // Its picture may be on its way still.
  const isThere = await holdAnswer(guest, /getThumbnail/)
  await tap(guest, '分享')
  await guest.getByRole('dialog').getByRole('button', { name: '取消' }).click()
  isThere()

  const page = await phoneOf('patient')
  await openPage(page, 'pages/normal/article/index')
  await seen(page).getByRole('tab', { name: '慢病管理' }).click()
  await tap(page, /长处方/)
  await arrivesAt(page, '资讯详情')
  const like = seen(page).getByRole('button', { name: /点赞/ })
  const number = Number(await like.innerText())
  await like.click()
  await expect.poll(() => like.innerText()).toBe(String(number + 1))
  // The site learns nothing of its reader.
  expect(await seen(page).locator('iframe').getAttribute('src')).not.toMatch(/1001|1380/)
})
