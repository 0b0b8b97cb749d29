/*
 * Presses buttons of the running app several times within a fraction of a second and checks that
 * later taps do no harm on whatever has come under the finger. The helpers measure a button first
 * and then tap its coordinates, so a tap lands there even when the button has moved or gone. One
 * helper spaces real taps 120 ms apart; another gives a tap a time of its own, counted from the
 * first drawing of a button, and needs the note-taking to have begun before. The last tests follow
 * the back key and a notice past a half-written page.
 */
import { setTimeout as pause } from 'node:timers/promises'
import type { Locator, Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { submitRequireOrderByPatient, type NewWish } from '@/features/shop/api'
import { getRequireInfo, response, updateUserReserveOrder } from '@/features/wishes/api'
import { orderOf } from '@/features/wishes/records'
import { answer, arrivesAt, ask, backAt, openPage, phoneOf, seen, tap, useApp } from './app'

useApp()

/** Quick taps of an unsteady finger, whatever the first one does. */
async function tapInRow(page: Page, target: Locator, times = 2) {
  // A trial click waits until the button is visible, still, enabled and uncovered, but doesn't
  // press it. Without that the box measured next could belong to a page that is still sliding in.
  await target.click({ trial: true })
  // Measured once, before the first tap. The later taps reuse this place on purpose and don't look
  // for the button again.
  const { x, y, width, height } = (await target.boundingBox())!
  const taps = Array.from({ length: times }, async (_, index) => {
    // The taps are timed from a common start and don't wait for one another's effect: two start at
    // 0 and 120 ms, four at 0, 120, 240 and 360 ms.
    await pause(index * 120)
    // Odd taps land 8 px further right and 5 px higher, so the points alternate between the centre
    // and (+8, -5), as an unsteady finger would.
    await page.touchscreen.tap(x + width / 2 + 8 * (index % 2), y + height / 2 - 5 * (index % 2))
  })
  await Promise.all(taps)
}

test('the second of two taps meets neither the next row, nor the page below, nor the next one', async () => {
  const page = await phoneOf('patient')
  const wishes = seen(page).locator('[role=tabpanel]:not([inert]) article.card')
  // Two wishes go in first, so that when the first card is withdrawn another one can move up under
  // the second tap.
  for (const wish of ['眼药水', '护肝片']) {
    await openPage(page, 'pages/online-shop/patient/demand/photo')
    await seen(page).getByLabel('联系电话').fill('13800000001')
    await seen(page).getByLabel('需求描述').fill(wish)
    await tap(page, '发送给药师')
    await arrivesAt(page, '赵明华')
  }
  await openPage(page, 'pages/online-shop/patient/demand/index')
  await wishes.first().waitFor()
  const before = await wishes.count()
  await tapInRow(page, wishes.first().getByRole('button', { name: '取消愿望单' }))
  // Had the second tap withdrawn the next wish too, the count would come to rest at before - 2.
  await expect.poll(() => wishes.count()).toBe(before - 1)
  // The poll above ends as soon as the number fits. A second withdrawal could still be on its way,
  // so the count is taken again after half a second.
  await page.waitForTimeout(500)
  expect(await wishes.count()).toBe(before - 1)

  await openPage(page, 'pages/online-shop/address/index')
  // The form opens while the second tap is still to come, so that tap falls on the form or on the
  // page sliding away.
  await tapInRow(page, seen(page).getByRole('button', { name: '添加收货地址' }))
  await arrivesAt(page, '编辑收货地址')
  await seen(page).getByLabel('姓名').fill('欧阳娜娜')
  await seen(page).getByLabel('手机号').fill('13912341234')
  await seen(page).getByLabel('详细地址').fill('建国门内大街18号')
  await seen(page).getByRole('button', { name: '所在区域' }).click()
  await page.getByText('确认', { exact: true }).click()
  // Here the page below is the risk: saving returns to the list of addresses, where a second tap
  // could open something. The title is therefore read again after the pause.
  await tapInRow(page, seen(page).getByRole('button', { name: '保存' }))
  await seen(page).getByText('建国门内大街18号').waitFor()
  await page.waitForTimeout(500)
  await arrivesAt(page, '地址管理')

  await openPage(page, 'pages/patientIM/newDoctor/beforeDiagnosis?id=52001')
  // The last of these four taps comes 360 ms after the first, when the next page may already be
  // there and its choices lie under the finger.
  await tapInRow(page, seen(page).getByRole('button', { name: '立即问诊' }), 4)
  await page.waitForTimeout(500)
  await arrivesAt(page, '为谁咨询')
})

test('each tap of a row counts for what the first one met: a tab that slides away, a number that grows', async () => {
  const page = await phoneOf('shop')
  await openPage(page, 'pages/remotePresc/doctor')
  await seen(page).getByText('在线视频问诊').click()
  // With each tab at least 42% wide, three of them need 126% of the strip. It has to scroll, and
  // choosing a tab can move it from under the finger.
  await page.addStyleTag({ content: '.strip button { min-width: 42% !important }' })
  const tab = seen(page).getByRole('tab', { name: '皮肤过敏' })
  // Kept to prove that the tab really moved. Unless it slid more than 100 px to the left, the
  // later taps would have hit the same tab and the test would show nothing.
  const former = (await tab.boundingBox())!.x
  await tapInRow(page, tab, 3)
  await expect.poll(async () => (await tab.boundingBox())!.x).toBeLessThan(former - 100)
  await page.waitForTimeout(500)
  expect(await tab.getAttribute('aria-selected')).toBe('true')

  const patient = await phoneOf('patient')
  await openPage(patient, 'pages/drug-remind/add')
  await seen(patient).getByRole('radio', { name: '专业计划' }).click()
  await seen(patient).getByText('用药周期').click()
  await seen(patient).getByRole('switch', { name: '无限期' }).click()
  // These repeated taps are meant, unlike those above: the number goes from 1 to 11, so none of
  // the ten may be swallowed as an accident.
  await tapInRow(patient, seen(patient).getByRole('button', { name: '增加持续时间' }), 10)
  await expect.poll(() => seen(patient).getByRole('spinbutton', { name: '持续时间' }).inputValue()).toBe('11')
})

/** Taps with a finger that came down so many ms after a button was first drawn, however late a busy machine hands it over. */
async function tapAfter(page: Page, name: string, time: number) {
  // Filled by noteButtons, which must have run in this same document beforehand. The times are in
  // milliseconds since the epoch.
  const drawn = await page.evaluate(() => (window as unknown as { drawn: Record<string, number> }).drawn)
  const { x, y, width, height } = (await seen(page).getByRole('button', { name }).boundingBox())!
  // The protocol is used directly because touchscreen.tap accepts no time for its events.
  const finger = await page.context().newCDPSession(page)
  // The protocol counts in seconds, the notes in milliseconds: a button drawn at 5000 and a time
  // of 150 give 5.15.
  const timestamp = (drawn[name] + time) / 1000
  await finger.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [{ x: x + width / 2, y: y + height / 2 }], timestamp })
  // The finger leaves 10 ms later by the event's own clock, however long the two calls take to
  // arrive.
  await finger.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [], timestamp: timestamp + 0.01 })
}
/** Notes when each button is first drawn. */
const noteButtons = (page: Page) =>
  page.evaluate(() => {
    const drawn: Record<string, number> = ((window as unknown as { drawn: object }).drawn = {})
    const look = (time: number) => {
      // The first time stays, since ??= doesn't overwrite it. The text is the key, so buttons with
      // equal text share one entry. A frame's time counts from the start of the document; adding
      // timeOrigin makes it a time since the epoch.
      for (const { textContent } of document.querySelectorAll('button')) drawn[textContent!] ??= performance.timeOrigin + time
      requestAnimationFrame(look)
    }
    requestAnimationFrame(look)
  })

test('what can’t be taken back takes no tap that was on its way to another button, and comes in no other’s place', async () => {
  const [customer, pharmacist] = [await phoneOf('patient'), await phoneOf('pharmacist')]
  const wish = { contactPhone: '13800000001', reqDesc: '血糖试纸', dtlList: [], fileList: [], cloudUserId: '1001' }
  const id = await ask(customer, submitRequireOrderByPatient, wish as unknown as NewWish)
  const resMst = {
    ...{
      cloudUserId: '1001',
      deliveryType: 'SELF_RAISE',
      shopId: 's3',
      payMethod: 'OFFLINE_PAYMENT',
      receiveUserName: '王秀兰',
      receivePhone: '13800000001',
      postage: 0,
      payable: 12.6,
    },
    dtlList: [{ dimDrugId: 'g33', drugNum: 1, sellPrice: '12.60', shopId: 's3' }],
  }
  // The answer gives the wish an order that is paid outside the app, so the pharmacist is the one
  // who will confirm the payment.
  await ask(pharmacist, response, { id, responseState: 'COMMON_SALE', resMst } as never)
  await openPage(pharmacist, `pages/online-shop/doctor/demand/detail?id=${id}`)
  const [talk, paid] = ['联系TA', '用户已支付'].map(name => seen(pharmacist).getByRole('button', { name }))
  await talk.click({ trial: true })
  const before = (await talk.boundingBox())!
  // This has to begin before the customer confirms the order, because that makes the payment
  // button appear and its first frame must be caught.
  await noteButtons(pharmacist)

  // The order has an id of its own, different from that of the wish, and is read from the wish's
  // details.
  await ask(customer, updateUserReserveOrder, { id: orderOf(await ask(customer, getRequireInfo, { id }))!.id })
  await paid.waitFor()
  // The new button must not push the old one away, or a finger already coming down on the old one
  // would meet something else.
  expect(await talk.boundingBox()).toEqual(before)
  const { y, height } = (await paid.boundingBox())!
  // The bottom edge of the new button may touch the top edge of the old one but not pass it, so
  // the two don't overlap.
  expect(y + height).toBeLessThanOrEqual(before.y)

  await paid.click({ trial: true })
  // The button has been drawn for 150 ms by the tap's clock, too short for anyone to have aimed at
  // it. The tap must have no effect.
  await tapAfter(pharmacist, '用户已支付', 150)
  await pharmacist.waitForTimeout(500)
  // A payment date would mean that the early tap was accepted. The customer's view is asked, as
  // the pharmacist's screen might lag behind.
  expect(orderOf(await ask(customer, getRequireInfo, { id }))).not.toHaveProperty('payOrderDate')
  // The same button takes an ordinary click now, which shows that it was waiting and not dead.
  await paid.click()
  await pharmacist.getByText('操作成功').waitFor()
})

test('the mark before a group offers what can be done with it', async () => {
  const page = await phoneOf('doctor')
  await openPage(page, 'pages/doctorIM/me/patient/group/manage')
  await seen(page)
    .getByRole('button', { name: /^编辑或删除/ })
    .first()
    .click()
  // The opening button also starts with 编辑. The lookahead leaves out 编辑或删除 and keeps the one that
  // renames.
  const rename = seen(page)
    .getByRole('button', { name: /^编辑(?!或)/ })
    .first()
  // Polled because the button slides in: its left edge must come to lie left of 331 px before it
  // is clicked.
  await expect.poll(async () => (await rename.boundingBox())!.x).toBeLessThan(375 - 44)
  await rename.click()
  await page.getByRole('dialog', { name: '修改名称' }).waitFor()
})

test('the back key closes the question whether to leave a page, and never leads further', async () => {
  const page = await phoneOf('shop')
  await openPage(page, 'pages/stocking/add')
  await seen(page).getByLabel('备注').fill('饭后')
  const question = page.getByRole('alertdialog', { name: '离开页面' })
  // Going round twice shows that closing the question puts the history back as it was. A lost or
  // surplus entry would show in the second round.
  for (let times = 0; times < 2; times++) {
    await page.goBack()
    await question.waitFor()
    await page.goBack()
    await expect.poll(() => question.count()).toBe(0)
    await backAt(page, 1)
  }
  expect(await seen(page).getByLabel('备注').inputValue()).toBe('饭后')
  await page.goBack()
  await answer(page, '放弃')
  await arrivesAt(page, '首页')
})

test('a notice that leads to the tabs takes nothing from who is writing', async () => {
  const page = await phoneOf('patient')
  await openPage(page, 'pages/me/components/feedBack')
  await seen(page).getByRole('textbox').fill('字再大一点')
  // Staying comes first, because giving up closes the page whose text is at stake. The second
  // notice needs that text still unsaved for the question to come again.
  for (const stays of [true, false]) {
    await openPage(page, 'pages/doctorIM/pushMessage')
    await answer(page, stays ? '继续编辑' : '放弃')
    await arrivesAt(page, stays ? '意见反馈' : '消息')
  }
  await backAt(page, 0)
})
