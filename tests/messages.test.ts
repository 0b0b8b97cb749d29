/*
 * Runs the app in browser pages that stand for phones and checks how messages, notices and unread
 * counts travel between them. Events come from another phone's screen, from a direct request
 * through ask, or from outside, and the results are awaited on screen, because they arrive over
 * the network. Where listeners or routes must see the first requests, the phone is opened with
 * openPhone and signed in afterwards; elsewhere phoneOf gives one that is ready. The order of
 * steps within a test matters, since later counts build on what earlier steps have read, sent or
 * deleted.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { readSingleMes } from '@/features/messages/api'
import { addLeaveMsg } from '@/store/boardApi'
import { accounts, answer, arrivesAt, ask, expectErrors, fetchHere, openPage, openPhone, outside, phoneOf, seen, signIn, tap, useApp } from './app'

useApp()

/**
 * Waits until the messages page is the uncovered one, so that what a test looks up next isn't
 * searched for too early.
 */
async function openMessages(page: Page) {
  await page.locator('.tab-bar').getByRole('button', { name: '消息' }).click()
  await page.locator('.page:not(.covered)[aria-label="消息"]').waitFor()
}
/**
 * The text may match anywhere in the row, so callers pass a name or words of the latest message.
 * The locator is resolved anew at each use and follows a list that is redrawn.
 */
const conversation = (page: Page, name: string) => seen(page).locator('.conversation-row', { hasText: name })

test('doctors, their assistants and pharmacists find the functions of their work', async () => {
  // Names stand in the order of the screen. The 1 before 咨询订单 is part of that button's own text.
  const functions: Partial<Record<keyof typeof accounts, string>> = {
    doctor: '我的二维码 用药建议 1咨询订单 在线找药 我的直播 消息群发 动态发布 视频问诊 我的文章 病历管理 备货订单 患者管理',
    assistant: '用药建议 1咨询订单 消息群发 动态发布 我的医生 病历管理 备货订单 患者管理',
    pharmacist: '在线找药 愿望单 订单管理 代客下单 视频审方 备货订单 患者管理',
  }
  for (const [account, names] of Object.entries(functions) as [keyof typeof accounts, string][]) {
    const page = await openPhone(account)
    // Who is an assistant may be told late.
    await page.route(/getDoctorAssistantByUserId/, route => setTimeout(() => route.continue(), 1500))
    // Signing in comes after the route, otherwise the question about the assistant could be
    // answered before the delay is in place.
    await signIn(page, accounts[account])
    // White space inside a button is removed first, so the single space of the join separates one
    // button from the next.
    const shown = async () => (await seen(page).getByRole('navigation', { name: '功能' }).getByRole('button').allTextContents()).map(text => text.replace(/\s/g, '')).join(' ')
    // Polled, because the delayed answer may still change which buttons are shown.
    await expect.poll(shown).toBe(names)
    await page.context().close()
  }
})

test('an assistant of several doctors says for whom the advice is', async () => {
  const page = await phoneOf('assistant')
  await seen(page).getByRole('button', { name: '用药建议' }).click()
  await page.getByRole('button', { name: '林晓雯' }).click()
  await arrivesAt(page, '用药建议')
})

test("a patient's message reaches the doctor's home at once, and the search word stays in force", async () => {
  // The doctor's phone is opened without signing in, so that both listeners below are there before
  // its socket and its first requests.
  const [doctor, patient] = await Promise.all([openPhone('doctor'), phoneOf('patient')])
  const frames: string[] = []
  const asked: string[] = []
  // A socket that was opened before this listener would go unnoticed. Payloads can be text or a
  // buffer, hence the String().
  doctor.on('websocket', socket => socket.on('framereceived', ({ payload }) => frames.push(String(payload))))
  doctor.on('request', request => asked.push(request.url()))
  await signIn(doctor, accounts.doctor)
  // The full list has to be there before the search narrows it; otherwise a count of one could
  // come from a list that is still loading.
  await conversation(doctor, '李建国').waitFor()
  await seen(doctor).getByPlaceholder('搜索姓名').fill('王')
  await expect.poll(() => seen(doctor).locator('.conversation-row').count()).toBe(1)
  // Reading the badge waits for it to exist, so this needs a conversation that already has
  // something unread.
  const unread = async () => Number(await conversation(doctor, '王秀兰').locator('.count-badge').textContent())
  const before = await unread()

  await openMessages(patient)
  await conversation(patient, '陈志远').getByRole('button').first().click()
  async function say(text: string) {
    // The name is matched exactly, because the chat also has a button 发送图片 that contains the same
    // word.
    await seen(patient).getByRole('textbox', { name: '消息' }).fill(text)
    await seen(patient).getByRole('button', { name: '发送', exact: true }).click()
  }
  // The markup in the message must arrive as plain text. Drawn as an element, it would leave no
  // "<img src=x" in the row's text to be found below.
  await say('明天可以复诊吗 <img src=x onerror=alert(1)>')

  await conversation(doctor, '明天可以复诊吗 <img src=x').waitFor()
  expect(await unread()).toBe(before + 1)
  // Still one row: the update that brought the message hasn't undone the search. Clearing the word
  // then brings the other conversation back.
  expect(await seen(doctor).locator('.conversation-row').count()).toBe(1)
  await seen(doctor).getByRole('button', { name: '清除' }).click()
  await conversation(doctor, '李建国').waitFor()

  // Below another page the home asks for nothing.
  await openPage(doctor, 'pages/me/set')
  await arrivesAt(doctor, '个人资料')
  // Empties the array in place, since the listener keeps pushing to this same one. Requests made
  // before the home was covered no longer count.
  asked.splice(0)
  await say('早上还是晚上？')
  // The frame proves that the message did reach this phone. Without it, the absence of requests
  // would prove nothing.
  await expect.poll(() => frames.some(frame => frame.includes('早上还是晚上？'))).toBe(true)
  // That something is not asked can't be polled for, so a second is given in which a request would
  // show up.
  await doctor.waitForTimeout(1000)
  expect(asked.filter(url => /\/(getDoctorOrderNum|getConversationList)$/.test(url))).toEqual([])
  await doctor.goBack()
  // Back on top, the home catches up with what it left unasked while covered.
  await conversation(doctor, '早上还是晚上？').waitFor()
})

test('the conversation of an ended order is deleted by its own button alone', async () => {
  const patient = await phoneOf('patient')
  await openMessages(patient)
  const ended = conversation(patient, '林晓雯')
  await ended.getByRole('button').first().click()
  await seen(patient).getByRole('log').getByText('好的，谢谢林医生。').waitFor()
  await patient.goBack()
  // Focus and Enter instead of a tap: the button must also work from the keyboard. The row's first
  // button, used above, opens the conversation instead.
  await ended.getByRole('button', { name: '删除林晓雯' }).focus()
  await patient.keyboard.press('Enter')
  await expect.poll(() => conversation(patient, '林晓雯').count()).toBe(0)
  expect(await conversation(patient, '陈志远').count()).toBe(1)
})

test('a post without cards and a delivery without drugs are shown all the same', async () => {
  // Stands between page and server and turns the named list into null in the raw reply, leaving
  // the rest as it was.
  const withoutLines = (page: Page, address: RegExp, list: string) =>
    page.route(address, async route => {
      const response = await fetchHere(route)
      // The pattern takes the list up to its closing bracket and allows for one level of lists
      // inside: "dtlList":[{"a":[1]}] becomes "dtlList":null. Status and headers come from the
      // real response.
      await route.fulfill({ response, body: (await response.text()).replaceAll(new RegExp(`"${list}":\\[(?:[^\\[\\]]|\\[[^\\]]*\\])*\\]`, 'g'), `"${list}":null`) })
    })
  const patient = await phoneOf('patient')
  await withoutLines(patient, /queryDoctorRemindList/, 'dtlList')
  await openPage(patient, 'pages/new-message/doctorRemind')
  await seen(patient).getByText('家庭血压测量方法').waitFor()

  const shop = await openPhone('shop')
  // Set before signing in, because the orders are awaited right after it, with no other page
  // opened in between.
  await withoutLines(shop, /queryDrugOrderListBySender/, 'orderInfoDtlList')
  await signIn(shop, accounts.shop)
  await seen(shop)
    .getByRole('button', { name: /待发货.*暂无药品明细/ })
    .first()
    .waitFor()
})

test('what is read on one phone is read on the other', async () => {
  // Two phones with one account: the second signs in as the same patient, and is afterwards only
  // looked at, so its changes must reach it by themselves.
  const [page, other] = [await phoneOf('patient'), await openPhone('second')]
  await signIn(other, accounts.patient)
  for (const phone of [page, other]) await openMessages(phone)
  const system = seen(other).getByRole('button', { name: '系统提示' })
  const board = seen(other).getByRole('button', { name: '药事服务' })
  // Something must be unread at first, or the later check for no digit would pass without anything
  // having happened.
  await expect.poll(() => system.innerText()).toMatch(/[1-9]/)
  const dot = board.getByRole('img', { name: '未读' })
  await dot.waitFor()
  await seen(page).getByRole('button', { name: '系统提示' }).click()
  await seen(page).getByRole('button', { name: '全部标记已读' }).click()
  await expect.poll(() => system.innerText()).not.toMatch(/\d/)
  await page.goBack()
  // Opening the board is enough to read it; there is no button for it as there is for the system
  // notices.
  await seen(page).getByRole('button', { name: '药事服务' }).click()
  await dot.waitFor({ state: 'detached' })
})

test('messages are read one by one or all at once', async () => {
  const page = await phoneOf('patient')
  await openMessages(page)
  await seen(page).getByRole('button', { name: '用药提醒' }).click()
  await seen(page).getByText('2条未读消息').waitFor()
  // Two unread cards to begin with. Opening one leaves 1条未读消息, while the list of all shows five,
  // read ones included.
  await expect.poll(() => seen(page).locator('.message-card').count()).toBe(2)

  await seen(page).locator('.message-card').first().click()
  // No cards on the page in front means that the message itself has opened over the list.
  await expect.poll(() => seen(page).locator('.message-card').count()).toBe(0)
  await page.goBack()
  await seen(page).getByText('1条未读消息').waitFor()
  await seen(page).getByRole('button', { name: '查看全部' }).click()
  await expect.poll(() => seen(page).locator('.message-card').count()).toBe(5)

  await openPage(page, 'pages/new-message/index')
  await arrivesAt(page, '消息')
  // Without its number the text matches whatever count is left, and so waits for the loaded page.
  await seen(page).getByText('条未读消息').waitFor()
  await seen(page).getByRole('button', { name: '全部标记已读' }).click()
  await page.getByText('是否全部标记已读').waitFor()
  await page.getByRole('button', { name: '确定' }).click()
  await page.getByText('已标记全部已读').waitFor()
  await seen(page).getByRole('button', { name: '只看未读' }).click()
  // An empty list under the filter for unread ones confirms that the marking took hold for all of
  // them.
  await seen(page).getByText('暂无消息').waitFor()
})

test('a message counts as read once the server has heard it', async () => {
  const seller = await phoneOf('seller')
  await openPage(seller, 'pages/new-message/index')
  // There is no first() here, so the test relies on the seller having a single card; with several,
  // the click would throw.
  const message = seen(seller).locator('.message-card')
  // Aborts one request and then steps aside, so the same tap fails the first time and gets through
  // the second time.
  await seller.route(`**${readSingleMes.address}`, route => route.abort(), { times: 1 })
  await message.click()
  await expectErrors(/ERR_FAILED/)
  // The failed request must leave the dot in place, or the message would look read here and stay
  // unread on the server.
  await message.getByRole('img', { name: '未读' }).waitFor()
  await message.click()
  await seen(seller).getByText('条未读消息').waitFor({ state: 'detached' })
})

test('a lost connection is told until it is back', async () => {
  const page = await phoneOf('pharmacist')
  // Waits for loaded content, so that the connection is cut on a page that was working.
  await seen(page).getByText('试纸明天到货').waitFor()
  await page.context().setOffline(true)
  // Either wording will do, as the notice may change between a lost connection and a new attempt.
  await seen(page)
    .getByRole('button', { name: /请检查网络|连接中/ })
    .waitFor()
  await page.context().setOffline(false)
  await seen(page)
    .getByRole('button', { name: /请检查网络|连接中/ })
    .waitFor({ state: 'detached' })
  await expectErrors(/ERR_INTERNET_DISCONNECTED/)
})

test('who leaves the log-in without signing in gets from the messages back to the home page', async () => {
  const page = await openPhone('nobody')
  await page.getByPlaceholder('手机号').waitFor()
  await page.goBack()
  await page.getByPlaceholder('手机号').waitFor({ state: 'detached' })
  await page.locator('.tab-bar').getByRole('button', { name: '消息' }).click()
  await seen(page).getByPlaceholder('手机号').waitFor()
  // Stepping back to the messages would only ask for the log-in again, so this step has to end on
  // the home tab.
  await page.goBack()
  await expect.poll(() => page.locator('.tab-bar [aria-current]').textContent()).toContain('首页')
  await expect.poll(() => page.getByPlaceholder('手机号').count()).toBe(0)
})

test('who doesn’t see the app finds among the phone’s notices what others write, in chats and on boards', async () => {
  const [customer, pharmacist, doctor] = [await phoneOf('patient'), await phoneOf('pharmacist'), await phoneOf('doctor')]
  // Makes the page believe that it is hidden and may notify, and records the text of notices
  // instead of showing them. All of it lives in the page and would be lost on a reload.
  const hide = (page: Page) =>
    page.evaluate(() => {
      const told: string[] = []
      const Notification = Object.assign(
        class {
          constructor(_: string, { body }: { body: string }) {
            told.push(body)
          }
        },
        { permission: 'granted' },
      )
      Object.assign(window, { told, Notification })
      // An own property of the document shadows the getter that it inherits from its prototype.
      Object.defineProperty(document, 'hidden', { value: true })
    })
  const told = (page: Page) => page.evaluate(() => (window as unknown as { told: string[] }).told)
  // The doctor's page stays visible, since he writes through the screen further down.
  await Promise.all([customer, pharmacist].map(hide))

  // Both directions share these fields; just the sender, the receiver and the text differ.
  const note = { msgType: 'LEAVE_MSG_TYPE_TXT', serviceType: 'DRUGSE', doctorId: '2101' } as const
  await ask(customer, addLeaveMsg, { ...note, fromUserId: '1001', toUserId: '2101', msgJson: '在吗' })
  await expect.poll(() => told(pharmacist)).toEqual(['您有一条新消息'])
  // Checked after the pharmacist has been told, when a notice about one's own message would have
  // had its chance too.
  expect(await told(customer)).toEqual([])
  await ask(pharmacist, addLeaveMsg, { ...note, fromUserId: '2101', toUserId: '1001', msgJson: '在' })
  await expect.poll(() => told(customer)).toEqual(['您有一条新消息'])
  expect(await told(pharmacist)).toHaveLength(1)

  await conversation(doctor, '王秀兰').click()
  await seen(doctor).getByRole('textbox', { name: '消息' }).fill('记得复查')
  await seen(doctor).getByRole('button', { name: '发送', exact: true }).click()
  // The second notice comes from a chat, the first came from a board; both take the same way to
  // the customer.
  await expect.poll(() => told(customer)).toHaveLength(2)
})

test('whoever has unread notices sees it on the way to them, until they are read', async () => {
  const [doctor, assistant] = [await phoneOf('doctor'), await phoneOf('assistant')]
  const tab = (page: Page) => page.locator('.tab-bar').getByRole('button', { name: '我的' })
  // The count stands in an em, and reading it waits until there is one. Where none is expected,
  // the elements are counted instead, as at the end.
  const count = async (page: Page) => Number(await tab(page).locator('em').textContent())
  const before = await count(doctor)
  // One event from outside concerns both: the doctor's count rises by one, and the assistant finds
  // a notice that the role has ended.
  await outside('解除')
  await expect.poll(() => count(doctor)).toBe(before + 1)
  await tab(assistant).click()
  await seen(assistant)
    .getByRole('button', { name: /^消息，\d+条未读$/ })
    .click()
  await seen(assistant)
    .getByRole('button', { name: /您已不再担任/ })
    .getByRole('img', { name: '未读' })
    .waitFor()
  await tap(assistant, '全部标记已读')
  await answer(assistant)
  await assistant.goBack()
  // Once all is read, the button's name has lost its count. Waiting for that lets the tab be
  // checked at once.
  await seen(assistant).getByRole('button', { name: '消息', exact: true }).waitFor()
  expect(await tab(assistant).locator('em').count()).toBe(0)
})
