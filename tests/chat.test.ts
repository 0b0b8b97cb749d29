/*
 * Plays the chats and message boards between patients, doctors, an assistant and a pharmacist, and
 * checks that words arrive once, in order, in the right consultation, and count as unread until
 * they are seen. The tests share accounts, so messages and orders carry over from one to the next,
 * and many checks compare with a count taken just before. Failures are staged by cutting the
 * network, aborting requests, clearing cookies or dropping socket frames, and expectErrors then
 * names the errors that this was bound to cause. Payment and the end of a session's time are
 * brought about with outside().
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { addIhospSvcOrder, beginOrderSvc, cancelOrder, finishOrder, getOrderInfo, type ServiceOrder } from '@/features/consultations/api'
import { getConversationList, getMessageGroupCnt } from '@/features/messages/api'
import { addLeaveMsg, queryLeaveMsgPageList } from '@/store/boardApi'
import {
  accounts,
  answer,
  arrivesAt,
  ask,
  backAt,
  expectErrors,
  fetchHere,
  openPage,
  openPhone,
  outside,
  phoneOf,
  pickPictures,
  pocket,
  seen,
  signIn,
  tap,
  useApp,
  write,
} from './app'

useApp()

/**
 * Kept in memory, so the picture chooser can be served without a file on disk.
 */
const picture = {
  name: 'photo.png',
  mimeType: 'image/png',
  buffer: Buffer.from('iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==', 'base64'),
}

/**
 * Pages further down the stack stay in the document with the class covered. Leaving them out keeps
 * a row from matching twice.
 */
const conversation = (page: Page, name: string) => page.locator('.page:not(.covered) .conversation-row', { hasText: name })
const bubbles = (page: Page) => seen(page).getByRole('log')

async function sendPicture(page: Page) {
  await seen(page).getByRole('button', { name: '发送图片' }).click()
  await pickPictures(page, picture)
}

/** Opens the chat that the phone kept from an earlier run. */
async function reopen(page: Page, userId: string) {
  // The record is turned into JSON twice, once here and once in the page, so storage holds a JSON
  // string that itself contains JSON: for 2001 it is "{\"userId\":\"2001\"}" with the outer
  // quotes. The reload makes the app read it.
  await page.evaluate(record => localStorage.setItem('txChat', JSON.stringify(record)), JSON.stringify({ userId }))
  await page.reload()
  await openPage(page, 'chat/chat')
  // A chat that is over shows the notice in place of the text field, so either of them means that
  // it has loaded.
  await seen(page).getByRole('textbox', { name: '消息' }).or(seen(page).getByText('本次会话已结束')).waitFor()
}

/** Orders a service in the patient's name, for the patient or the son. */
const order = (patient: Page, userPatientId: 'up1' | 'up2', doctorSrvId = 'svc-2001-4') =>
  ask(patient, addIhospSvcOrder, { doctorSrvId, doctorUserId: '2001', userPatientId, patientSaid: '最近总是口渴' } as ServiceOrder)

/** The consultation on which the open chat works. */
const head = (page: Page) => seen(page).locator('.state').first()

async function turnTo(page: Page, name: RegExp) {
  await tap(page, /切换咨询/)
  await page.getByRole('dialog', { name: '切换咨询' }).getByRole('button', { name }).click()
}

test('a patient and a doctor exchange texts and pictures, and their lists keep up', async () => {
  const patient = await phoneOf('patient')
  const doctor = await phoneOf('doctor')
  await patient.getByRole('button', { name: '消息' }).click()
  await conversation(patient, '陈志远').click()
  await bubbles(patient).getByText('这个药饭前吃还是饭后吃').waitFor()

  // The Enter that ends a composed word in WebKit differs from others by its code alone.
  const field = seen(patient).getByRole('textbox', { name: '消息' })
  await field.fill('xue')
  await field.dispatchEvent('keydown', { key: 'Enter', keyCode: 229 })
  // The text must still be in the field: a message sent by this key would have emptied it.
  expect(await field.inputValue()).toBe('xue')

  // The tags and the ampersand have to appear as they were typed. Were they taken for markup, the
  // search for the literal text would find nothing on the other phone.
  await write(patient, '血糖 <b>7.8</b> & 稳定')
  const row = conversation(doctor, '王秀兰')
  await row.getByText('血糖 <b>7.8</b> & 稳定').waitFor()
  // The badge must read exactly 5 with the new text included, which ties this test to what the
  // doctor had left unread before it.
  await row.getByText('5', { exact: true }).waitFor()

  await row.click()
  await bubbles(doctor).getByText('血糖 <b>7.8</b> & 稳定').waitFor()
  await write(doctor, '很好，继续保持')
  await bubbles(patient).getByText('很好，继续保持').waitFor()
  const before = await bubbles(patient).getByRole('button', { name: '查看图片' }).count()
  await sendPicture(doctor)
  await expect.poll(() => bubbles(patient).getByRole('button', { name: '查看图片' }).count()).toBe(before + 1)

  // Who reads further up sees that something came below.
  await seen(patient)
    .locator('.scroller')
    .evaluate(list => list.scrollTo(0, -400))
  await write(doctor, '还有一件事')
  const below = seen(patient).getByRole('button', { name: '1条新消息' })
  await below.waitFor()
  // A width above 80 pixels shows that the label isn't squeezed together. The click then leads
  // down to the message, and the button goes.
  expect((await below.boundingBox())!.width).toBeGreaterThan(80)
  await below.click()
  await below.waitFor({ state: 'detached' })

  // Whoever leaves in the moment in which something comes hasn't read it.
  const talk = async () => (await ask(patient, getConversationList, {})).find(({ showName }) => showName === '陈志远')
  // The server must have the talk as read before the patient leaves, or the old count would mix
  // with the one measured next.
  await expect.poll(async () => (await talk())?.unreadCount).toBe(0)

  // A patient who is elsewhere in the app sees that the doctor has written.
  await patient.goBack()
  // Takes the first number in the tab's label, and 0 where there is none, since a tab without a
  // badge shows just its name.
  const unread = async () => Number((await patient.locator('.tab-bar button', { hasText: '消息' }).innerText()).match(/\d+/)?.[0] ?? 0)
  // What was read in the chat leaves the count a moment later.
  let known = -1
  // The left side is read before the assignment on the right, so this compares the previous
  // reading with the new one. Readings of 3, 2 and 2 give false, false and true. The talk's own
  // badge must be gone as well.
  const isSettled = async () => known === (known = await unread()) && !(await conversation(patient, '陈志远').getByText(/^\d+$/).count())
  // The pause puts 700 ms between two readings, so that equal numbers mean rest and not merely two
  // quick looks.
  await expect.poll(isSettled, { interval: 700 }).toBe(true)
  await patient.getByRole('button', { name: '首页' }).click()
  await write(doctor, '别忘了复查')
  await expect.poll(unread).toBe(known + 1)

  await doctor.goBack()
  await conversation(doctor, '王秀兰').getByText('别忘了复查').waitFor()
  // The doctor's own message shows up in the list, but must not count as unread for its writer.
  expect(await conversation(doctor, '王秀兰').getByText(/^\d$/).count()).toBe(0)
})

test('a doctor takes on a paid consultation, ends it, and talks it over with colleagues', async () => {
  const patient = await phoneOf('newcomer')
  const doctor = await phoneOf('doctor')
  const assistant = await phoneOf('assistant')
  await reopen(patient, '2001')
  await conversation(doctor, '李建国').click()
  // exact is needed because names match in part by default, and 立即接诊 would match too.
  await seen(doctor).getByRole('button', { name: '接诊', exact: true }).click()
  await bubbles(patient).getByText('医生已接诊').waitFor()
  await seen(patient).getByText('进行中').first().waitFor()

  await seen(doctor).getByRole('button', { name: '结束问诊' }).click()
  await doctor.getByRole('button', { name: '结束服务' }).click()
  // The patient does nothing here: the end has to reach the open chat by itself.
  for (const page of [doctor, patient]) await seen(page).getByText('本次会话已结束').waitFor()

  await doctor.goBack()
  await conversation(doctor, '王秀兰').click()
  await seen(doctor).getByRole('button', { name: '发起群聊' }).click()
  await seen(doctor).getByRole('textbox', { name: '群聊名称' }).fill('血糖讨论')
  await seen(doctor).getByRole('checkbox', { name: /周敏/ }).click()
  // The number in the label confirms that one colleague is chosen. It is part of the name, so a
  // second choice would make this button impossible to find.
  await seen(doctor).getByRole('button', { name: '创建群聊（1）' }).click()
  await write(doctor, '请大家看看这位患者')
  await conversation(assistant, '血糖讨论').getByText('请大家看看这位患者').waitFor()
})

test('what was missed or could not be sent arrives when the connection is back', async () => {
  const patient = await phoneOf('patient')
  const doctor = await phoneOf('doctor')
  for (const [page, userId] of [
    [patient, '2001'],
    [doctor, '1001'],
  ] as const)
    await reopen(page, userId)

  await patient.context().setOffline(true)
  await write(doctor, '请明早空腹测一次')
  await write(patient, '刚才在电梯里')
  // The doctor's message has to be out before the next line looks for it at the patient's, or its
  // absence there would prove nothing.
  await bubbles(doctor).getByText('请明早空腹测一次').waitFor()
  expect(await bubbles(patient).getByText('请明早空腹测一次').count()).toBe(0)
  await patient.context().setOffline(false)
  await bubbles(patient).getByText('请明早空腹测一次').waitFor()
  await bubbles(doctor).getByText('刚才在电梯里').waitFor()
  // The bubble that waited and the message that came back from the server must be one and the
  // same, so the writer sees it once.
  expect(await bubbles(patient).getByText('刚才在电梯里').count()).toBe(1)

  await patient.route('**/common/file/upload', route => route.abort())
  const before = await bubbles(doctor).getByRole('button', { name: '查看图片' }).count()
  await sendPicture(patient)
  await bubbles(patient).getByText('上传失败，请检查网络').waitFor()
  await patient.unroute('**/common/file/upload')
  await patient.goBack()
  // The chat has to be gone before it is opened again, so that the failed picture and its 重新发送
  // button come from what was kept and not from the old view.
  await patient.getByRole('textbox', { name: '消息' }).waitFor({ state: 'detached' })
  await openPage(patient, 'chat/chat')
  await bubbles(patient).getByRole('button', { name: '重新发送' }).click()
  await expect.poll(() => bubbles(doctor).getByRole('button', { name: '查看图片' }).count()).toBe(before + 1)
  await expectErrors(/net::ERR/)
})

test('what others write to a phone in a pocket stays unread there until its user is back, also where the talk is open', async () => {
  const [patient, doctor, pharmacist] = [await phoneOf('patient'), await phoneOf('doctor'), await phoneOf('pharmacist')]
  // Another phone of the patient's may have the same chat before her.
  const here = [patient, doctor, pharmacist].map(page => page.context())
  for (const context of patient.context().browser()!.contexts()) if (!here.includes(context)) await context.close()
  // Both counts come from the server, so they tell what is held as read there, whatever the
  // patient's screen shows.
  const unread = {
    chat: async () => (await ask(patient, getConversationList, {}))!.find(({ userID }) => userID === '2001')!.unreadCount,
    board: async () =>
      (await ask(patient, queryLeaveMsgPageList, { cloudUserId: '1001', pageNo: 1, pageSize: 0 })).dataList!.find(board => board.doctorUserId === '2101')!.unReadCnt,
  }
  const note = { fromUserId: '2101', toUserId: '1001', doctorId: '2101', serviceType: 'DRUGSE', msgType: 'LEAVE_MSG_TYPE_TXT', msgJson: '请停用这批药' } as const
  await reopen(doctor, '1001')
  await reopen(patient, '2001')
  // The same course is run for a chat and for a message board. They differ in who writes, through
  // which call, and in how the patient gets there.
  for (const [talk, tell] of [
    ['chat', () => write(doctor, '请立即停药')],
    ['board', () => ask(pharmacist, addLeaveMsg, note)],
  ] as const) {
    if (talk === 'board') {
      await patient.goBack()
      await patient.getByRole('button', { name: '消息' }).click()
      await seen(patient).getByRole('button', { name: '药事服务' }).click()
      await bubbles(patient).getByText('试纸明天到货').waitFor()
    }
    // Starting from 0 makes the 1 below the work of this one message.
    await expect.poll(unread[talk]).toBe(0)
    await pocket(patient, 'hidden')
    await tell()
    await expect.poll(unread[talk]).toBe(1)
    // The phone has heard of it, and lets it be.
    await patient.waitForTimeout(600)
    expect(await unread[talk](), talk).toBe(1)
    // The tap on the phone's notice leads there, too.
    await openPage(patient, `pages/doctorIM/pushMessage?from=${talk === 'chat' ? '2001' : '2101'}`)
    await pocket(patient, 'visible')
    // Waits until the address is #/chat/chat or #/chat/board. With the page visible again, the
    // message may now count as read.
    await patient.waitForFunction(path => location.hash === path, `#/chat/${talk}`)
    await expect.poll(unread[talk]).toBe(0)
    // The chat's text contains 停药 and the board's 停用, so one pattern serves both rounds. The last
    // match is taken because earlier messages may contain these words too.
    await bubbles(patient)
      .getByText(/停药|停用/)
      .last()
      .waitFor()
  }
})

test('a message on its way is sent after a reload, wherever the app opens', async () => {
  const doctor = await phoneOf('doctor')
  await reopen(doctor, '1001')
  const patient = await openPhone('reloading')
  // The handler reads this flag anew for each frame, so setting it to false later opens the way
  // without another route.
  let silent = true
  // This has to come before the log-in, because sockets that are already open aren't routed.
  await patient.routeWebSocket(/\/im\?/, phone => {
    const server = phone.connectToServer()
    // With a handler set, frames from the page go on only if they are sent here. Those that carry
    // a message are swallowed without an error, while frames from the server still reach the page.
    phone.onMessage(frame => {
      if (!silent || !String(frame).includes('"name":"send"')) server.send(frame)
    })
  })
  await signIn(patient, accounts.patient)
  await reopen(patient, '2001')
  const pictures = (page: Page) => bubbles(page).getByRole('button', { name: '查看图片' }).count()
  const before = await pictures(doctor)
  await write(patient, '刚量的血压，132/84')
  await sendPicture(patient)
  // The picture shows at its writer's before it is sent. Both phones hold the same talk, so the
  // doctor's former count plus one is expected here too.
  await expect.poll(() => pictures(patient)).toBe(before + 1)
  await backAt(patient, 1)
  await patient.reload()
  await bubbles(patient).getByText('刚量的血压，132/84').waitFor()
  // The text has survived the reload at its writer's but must not have reached the doctor, or the
  // second half would prove nothing.
  expect(await bubbles(doctor).getByText('刚量的血压，132/84').count()).toBe(0)

  await patient.goBack()
  await backAt(patient, 0)
  // Sending is allowed only once the chat has been left, so the next reload opens the app
  // elsewhere and the waiting messages must go out from there.
  silent = false
  await patient.reload()
  await bubbles(doctor).getByText('刚量的血压，132/84').waitFor()
  await expect.poll(() => pictures(doctor)).toBe(before + 1)
  await reopen(patient, '2001')
  // Exactly one bubble: the kept message gives way to the delivered one.
  await expect.poll(() => bubbles(patient).getByText('刚量的血压，132/84').count()).toBe(1)
})

test('what is written without a network waits in the list, and arrives once and in its order, wherever its writer is by then', async () => {
  const [customer, pharmacist] = [await phoneOf('patient'), await phoneOf('pharmacist')]
  await seen(pharmacist).getByRole('button', { name: '药事服务' }).click()
  await seen(pharmacist)
    .getByRole('button', { name: /王秀兰/ })
    .click()
  await customer.getByRole('button', { name: '消息' }).click()
  const board = seen(customer).getByRole('button', { name: '药事服务' })
  await board.click()
  await bubbles(customer).getByText('试纸明天到货').waitFor()
  // Cut off only after the board has loaded, so that the two texts are the only thing that fails.
  await customer.context().setOffline(true)
  await write(customer, '试纸还有吗')
  await write(customer, '要两盒')
  await expect.poll(() => bubbles(customer).getByRole('button', { name: '点击重发' }).count()).toBe(2)
  await customer.goBack()
  // The list shows the newest waiting text with its mark, though the server knows nothing of it.
  await board.getByText('[未发送] 要两盒').waitFor()
  await answer(customer)
  // The customer is on another tab when the network returns, so the delivery can't depend on an
  // open board.
  await customer.getByRole('button', { name: '我的' }).click()
  await customer.context().setOffline(false)
  await bubbles(pharmacist).getByText('要两盒').waitFor()
  // The later text has already arrived, so both must be there. The anchored pattern picks these
  // two bubbles alone, and comparing the whole list catches a wrong order as well as a doubled
  // message.
  expect(
    await bubbles(pharmacist)
      .getByText(/^(试纸还有吗|要两盒)$/)
      .allInnerTexts(),
  ).toEqual(['试纸还有吗', '要两盒'])
  await customer.locator('.tab-bar').getByRole('button', { name: '消息' }).click()
  await board.getByText('要两盒').waitFor()
  await expect.poll(() => board.innerText()).not.toContain('未发送')
  await expectErrors(/ERR_INTERNET_DISCONNECTED|WebSocket/)
})

test('a question that comes too late stays with its writer, who reads why and asks again in the next consultation', async () => {
  const [patient, doctor] = [await phoneOf('patient'), await phoneOf('doctorWithoutSeal')]
  // The consultation is ordered, paid and then begun by the doctor, in this order, and once more
  // for the second one below.
  const { orderId } = await order(patient, 'up1', 'svc-2002-1')
  await outside('已支付')
  await ask(doctor, beginOrderSvc, { orderId })
  await patient.getByRole('button', { name: '消息' }).click()
  await conversation(patient, '林晓雯').click()
  await seen(patient).getByRole('button', { name: '上传病历' }).waitFor()
  await patient.context().setOffline(true)
  await write(patient, '还要吃多久')
  // The doctor ends the consultation while the question is still held on the offline phone, so it
  // can reach the server only after the end.
  await ask(doctor, finishOrder, { orderMstId: orderId })
  await patient.goBack()
  await conversation(patient, '林晓雯').getByText('[未发送] 还要吃多久').waitFor()
  await patient.context().setOffline(false)
  await conversation(patient, '林晓雯').getByText('已完成').waitFor()
  await conversation(patient, '林晓雯').click()
  // The refused question stays as a bubble, with its reason beside it, and is kept for the next
  // consultation.
  await bubbles(patient).getByText('会话已结束').waitFor()
  const next = await order(patient, 'up1', 'svc-2002-1')
  await outside('已支付')
  await ask(doctor, beginOrderSvc, { orderId: next.orderId })
  // The open chat has to turn to the new consultation first, or 点击重发 would send the question into
  // the one that is over.
  await head(patient).getByText('进行中').waitFor()
  await tap(patient, '点击重发')
  await conversation(doctor, '王秀兰').getByText('还要吃多久').waitFor()
  // Leaves no running consultation of this pair behind for later tests.
  await ask(doctor, finishOrder, { orderMstId: next.orderId })
  await expectErrors(/ERR_INTERNET_DISCONNECTED|WebSocket/)
})

test('a chat whose user is no longer signed in leads to the log-in and back, and so does a picture', async () => {
  const patient = await openPhone('expired')
  await signIn(patient, accounts.patient)
  await patient.getByRole('button', { name: '消息' }).click()
  await conversation(patient, '陈志远').click()
  const field = seen(patient).getByRole('textbox', { name: '消息' })
  await field.waitFor()
  const signInAgain = async () => {
    await seen(patient).getByPlaceholder('手机号').fill(accounts.patient)
    await seen(patient).getByPlaceholder('密码').fill('123456')
    await seen(patient).getByRole('checkbox').click()
    await seen(patient).getByRole('button', { name: '登录', exact: true }).click()
    // The field belongs to the chat, so its return shows that the log-in led back there and not to
    // the start page.
    await field.waitFor()
  }
  const pictures = () => bubbles(patient).getByRole('button', { name: '查看图片' }).count()
  const before = await pictures()
  // Without its cookies the phone is logged out but doesn't know it yet. The upload is what finds
  // out, with the picture already chosen.
  await patient.context().clearCookies()
  await sendPicture(patient)
  await signInAgain()
  // It goes out by itself, and its writer never has to choose it again.
  await expect.poll(() => bubbles(patient).locator('.van-loading, .failed').count()).toBe(0)
  // One more than before: the picture was neither lost at the log-in nor sent twice.
  expect(await pictures()).toBe(before + 1)

  // The second round sends nothing in the chat. The phone loses and regains its network, and the
  // connection that it then makes anew leads to the log-in.
  await patient.context().clearCookies()
  await patient.context().setOffline(true)
  // This request is bound to fail while offline, and the empty catch keeps evaluate from failing
  // along with it.
  await patient.evaluate(() => fetch('/').catch(() => {}))
  await patient.context().setOffline(false)
  await signInAgain()
  await expectErrors(/ERR_INTERNET_DISCONNECTED|WebSocket/)
})

test('a customer leaves messages for the pharmacist and a doctor, and both hear of them at home', async () => {
  const customer = await phoneOf('patient')
  const pharmacist = await phoneOf('pharmacist')
  const tab = customer.locator('.tab-bar button', { hasText: '消息' })
  /** What others have written, beside the notices of the message centre. */
  async function written() {
    const groups = (await ask(customer, getMessageGroupCnt, { appId: 'NORMAL', roleId: 'NORMAL' }))!
    // The tab adds up both kinds, so the notices are taken off: a tab that reads 5 with groups of
    // 2 and 1 leaves 2 written messages.
    return Number((await tab.textContent())?.match(/\d+/)?.[0] ?? 0) - groups.reduce((sum, { count }) => sum + count, 0)
  }
  await expect.poll(written).toBeGreaterThan(0)
  await tab.click()
  // What couldn't be read is no empty board.
  await customer.route(/queryLeaveMsgDtPageList/, route => route.abort())
  await seen(customer).getByRole('button', { name: '药事服务' }).click()
  const retry = bubbles(customer).getByRole('button', { name: '请求失败，点此重试' })
  await retry.waitFor()
  await customer.unroute(/queryLeaveMsgDtPageList/)
  await retry.click()
  await bubbles(customer).getByText('试纸明天到货').waitFor()

  // The server takes the message, but its answer is lost.
  await customer.route('**/addLeaveMsg', async route => {
    await fetchHere(route)
    await route.abort()
  })
  await write(customer, '好的，我下午去取')
  const again = bubbles(customer).getByRole('button', { name: '重新发送' })
  await again.waitFor()
  await customer.unroute('**/addLeaveMsg')
  await again.click()
  await again.waitFor({ state: 'detached' })
  // The server already holds the message when it is sent again, and the customer must still see it
  // once.
  expect(await bubbles(customer).getByText('好的，我下午去取').count()).toBe(1)
  await expectErrors(/net::ERR/)

  await seen(pharmacist).getByRole('button', { name: '药事服务' }).click()
  // The row has to show the newest message beside the name, so matching both also checks the
  // preview.
  await seen(pharmacist)
    .getByRole('button', { name: /王秀兰.*我下午去取/ })
    .click()
  await bubbles(pharmacist).getByText('好的，我下午去取').waitFor()
  await write(pharmacist, '恭候您')
  await bubbles(customer).getByText('恭候您').waitFor()
  await customer.goBack()

  // A doctor of the hospital has written too, and hears of the answer at home.
  const doctor = await phoneOf('doctorWithoutSeal')
  // The pharmacist's messages are read by now, so what remains is the one from the hospital's
  // doctor.
  await expect.poll(written).toBe(1)
  await seen(customer)
    .getByRole('button', { name: /医生留言.*血压控制得怎么样/ })
    .click()
  await seen(customer)
    .getByRole('button', { name: /林晓雯.*血压控制得怎么样/ })
    .click()
  await write(customer, '早上132，晚上128')
  await seen(doctor)
    .getByRole('button', { name: /患者留言.*早上132/ })
    .click()
  await seen(doctor)
    .getByRole('button', { name: /王秀兰.*早上132/ })
    .click()
  await bubbles(doctor).getByText('早上132，晚上128').waitFor()
  // The board was reached through the list of doctors, so it takes two steps back to return to the
  // tab bar.
  await customer.goBack()
  await customer.goBack()
  await expect.poll(written).toBe(0)
})

test('a question takes the drug along that it is about, also to the pharmacist who stands in', async () => {
  const [customer, pharmacist] = [await phoneOf('newcomer'), await phoneOf('pharmacist')]
  await openPage(customer, 'pages/online-shop/patient/product/detail?id=g24')
  await arrivesAt(customer, '商品详情')
  await seen(customer)
    .getByText(/氯雷他定/)
    .first()
    .waitFor()
  await seen(customer).getByRole('button', { name: '药师', exact: true }).click()
  await arrivesAt(customer, '赵明华')
  await write(customer, '这个药饭前吃还是饭后吃？')
  await bubbles(customer).getByText('饭前吃').waitFor()
  // After a reload the drug must already count as sent: no 发送药品 button may offer it again.
  await customer.reload()
  await bubbles(customer).getByText('饭前吃').waitFor()
  expect(await seen(customer).getByRole('button', { name: '发送药品' }).count()).toBe(0)
  await seen(pharmacist).getByRole('button', { name: '药事服务' }).click()
  await seen(pharmacist)
    .getByRole('button', { name: /李建国.*饭前吃/ })
    .click()
  await bubbles(pharmacist).getByText('查看药品').waitFor()
  // The pattern [^]* also runs over line breaks, so it demands the drug somewhere above the
  // question in the pharmacist's view.
  expect(await bubbles(pharmacist).innerText()).toMatch(/氯雷他定[^]*饭前吃/)
})

test("a mother's consultation and her son's stay apart on every phone, whichever was tapped", async () => {
  const patient = await phoneOf('patient')
  const doctor = await phoneOf('doctor')
  const second = await openPhone('second-phone')
  await signIn(second, accounts.doctor)
  // up2 is the son, ordered for from his mother's account. Both consultations therefore share one
  // conversation row under her name.
  const { orderId } = await order(patient, 'up2')
  const statusOf = async (id: string) => (await ask(patient, getOrderInfo, { id })).orderStatus

  await openPage(doctor, 'pages/doctorIM/main/index')
  await seen(doctor).locator('.order-card', { hasText: '王小明' }).getByRole('button', { name: '立即接诊' }).click()
  await head(doctor).getByText('王小明').waitFor()
  await tap(doctor, '病历')
  const diagnosis = seen(doctor).getByPlaceholder('请填写诊断内容')
  await diagnosis.fill('儿童多饮')
  // The diagnosis isn't handed in yet. Leaving the record and opening it again must bring back the
  // draft, and the text begun in the chat is kept as well, which is checked further down.
  await doctor.goBack()
  await seen(doctor).getByRole('textbox', { name: '消息' }).fill('先别停药')
  await tap(doctor, '病历')
  await expect.poll(() => diagnosis.inputValue()).toBe('儿童多饮')

  // The mother speaks meanwhile, and the doctor's other phone turns to her.
  await conversation(second, '王秀兰').click()
  await head(second).getByText('王小明').waitFor()
  await turnTo(second, /王秀兰.*图文咨询/)
  await write(second, '王女士，您自己的血糖怎么样')
  // The choice of consultation is kept on the phone, so a reload must not lead this one back to
  // the son's, on which the doctor's first phone is still working.
  await second.reload()
  await head(second).getByText('王秀兰').waitFor()
  await patient.getByRole('button', { name: '消息' }).click()
  await conversation(patient, '陈志远').click()
  await head(patient).getByText('王秀兰').waitFor()
  await write(patient, '我自己的血糖降下来了')

  // The reload comes while the record is open. Handing it in afterwards must still go to the son's
  // consultation, though his mother's has had the latest words.
  await doctor.reload()
  await diagnosis.fill('儿童多饮待查')
  await tap(doctor, '完成')
  await bubbles(doctor).getByText('医生填写了王小明的病历').waitFor()
  await head(doctor).getByText('王小明').waitFor()
  expect(await seen(doctor).getByRole('textbox', { name: '消息' }).inputValue()).toBe('先别停药')
  // Asked by order id, so this shows that the diagnosis is stored with the son's order and not
  // merely displayed there.
  expect((await ask(patient, getOrderInfo, { id: orderId })).orderSvcDiagnosisResp?.diagnosisName).toBe('儿童多饮待查')

  // What comes too late for the son isn't said in his mother's consultation.
  await turnTo(patient, /王小明/)
  await patient.context().setOffline(true)
  await write(patient, '孩子今天好多了')
  await tap(doctor, '结束问诊')
  await answer(doctor, '结束服务')
  // When the son's consultation ends, the doctor is asked to choose and isn't moved on silently,
  // which could send words meant for one patient to the other.
  await seen(doctor).getByText('请选择要沟通的咨询').waitFor()
  await patient.context().setOffline(false)
  // The mother's consultation is still running in the same chat, but the late message is turned
  // down and not delivered there.
  await bubbles(patient).getByText('会话已结束，请重新发起').waitFor()
  expect(await statusOf(orderId)).toBe('ORDER_FINISH')
  await head(doctor).getByText('王秀兰').waitFor()
  // Whose words they are stands above them, also now.
  await bubbles(doctor).getByText('王小明　血糖解读').first().waitFor()
  await bubbles(doctor).getByText('王秀兰　图文咨询').first().waitFor()
  await tap(doctor, '去沟通')
  await seen(doctor).getByRole('button', { name: '用药建议', exact: true }).waitFor()
  // The text begun for the son, 先别停药, must not come along into his mother's consultation.
  expect(await seen(doctor).getByRole('textbox', { name: '消息' }).inputValue()).toBe('')
  await tap(patient, '去沟通')
  await seen(patient)
    .getByRole('button', { name: /王秀兰.*图文咨询.*进行中/ })
    .waitFor()
  await expectErrors(/ERR_INTERNET_DISCONNECTED|WebSocket/)
})

test('an assistant who takes on a consultation finds all that was said, and hears the patient; one declined beside it ends nothing', async () => {
  const patient = await phoneOf('patient')
  const doctor = await phoneOf('doctor')
  const assistant = await phoneOf('assistant')
  const declined = await order(patient, 'up1')
  const { orderId } = await order(patient, 'up2')
  // The newer order is still waiting when the older one is declined, so the shared row has to go
  // on showing 待接诊.
  await ask(doctor, cancelOrder, { orderMstId: declined.orderId })
  await patient.getByRole('button', { name: '消息' }).click()
  await conversation(patient, '陈志远').getByText('待接诊').waitFor()
  await conversation(patient, '陈志远').click()
  await head(patient).getByText('王小明').waitFor()
  // Written before anyone has taken the consultation on, so whoever does has to be given it from
  // the history.
  await write(patient, '孩子昨晚喝了三杯水')

  await openPage(assistant, 'pages/doctorIM/main/index')
  await seen(assistant).locator('.order-card', { hasText: '王小明' }).getByRole('button', { name: '立即接诊' }).click()
  // This is the complaint that order() sent along, and the line after it looks for what was said
  // before the assistant joined.
  await bubbles(assistant).getByText('最近总是口渴').first().waitFor()
  await bubbles(assistant).getByText('孩子昨晚喝了三杯水').waitFor()
  await bubbles(patient).getByText('医生助理周敏已接诊').waitFor()
  await write(patient, '今天早上也是')
  await bubbles(assistant).getByText('今天早上也是').waitFor()
  await write(assistant, '请先查空腹血糖')
  await bubbles(patient).getByText('请先查空腹血糖').waitFor()

  // A look-up that fails takes nothing from the chat.
  await patient.goBack()
  // This request fails as the chat opens, and the running consultation must still be offered. The
  // server's state is read as well, to show that the failure ended nothing.
  await patient.route('**/getSinglePatientLatestImTemp', route => route.abort())
  await conversation(patient, '陈志远').click()
  await seen(patient)
    .getByRole('button', { name: /王小明.*血糖解读.*进行中/ })
    .waitFor()
  expect((await ask(doctor, getOrderInfo, { id: orderId })).orderStatus).toBe('ORDER_PROCESSING')
  await patient.unroute('**/getSinglePatientLatestImTemp')

  // One that the chat rests on is missed, and asked for again.
  await doctor.route('**/queryPatientIhospOrderNotFinish', route => route.abort())
  await conversation(doctor, '王秀兰').click()
  const retry = seen(doctor).getByRole('button', { name: '咨询状态获取失败，点此重试' })
  await retry.waitFor()
  expect(await seen(doctor).getByRole('button', { name: '用药建议', exact: true }).count()).toBe(0)
  await doctor.unroute('**/queryPatientIhospOrderNotFinish')
  await retry.click()
  await retry.waitFor({ state: 'detached' })
  await head(doctor)
    .getByText(/进行中/)
    .waitFor()
  await expectErrors(/net::ERR/)
})

test('a temporary session opens the chat for both sides until it ends', async () => {
  const doctor = await phoneOf('doctorWithoutSeal')
  const patient = await phoneOf('patient')
  await reopen(doctor, '1001')
  await seen(doctor).getByRole('button', { name: '重新发起会话' }).click()
  await doctor.getByText('临时会话有效时长为30分钟，超过30分钟会话自动关闭').waitFor()
  await doctor.getByRole('button', { name: '确定' }).click()
  // The session lasts 30 minutes and a minute may have turned by the time this is read, so 29 is
  // accepted as well.
  await seen(doctor)
    .getByText(/临时会话剩余 00:(30|29)/)
    .waitFor()

  await patient.getByRole('button', { name: '消息' }).click()
  await conversation(patient, '林晓雯').click()
  await seen(patient)
    .getByText(/临时会话剩余 00:(30|29)/)
    .waitFor()
  await write(patient, '林医生，血压降下来了')
  await bubbles(doctor).getByText('林医生，血压降下来了').waitFor()

  // Brings the session to its end without waiting for the half hour. Both open chats must notice
  // it by themselves.
  await outside('到时结束')
  for (const page of [doctor, patient]) await seen(page).getByText('本次会话已结束').waitFor()
  await seen(patient).getByRole('button', { name: '再次咨询医生' }).click()
  await seen(patient)
    .getByRole('radio', { name: /图文咨询/ })
    .waitFor()

  // The doctor's chat, still open, offers what the patient orders next.
  await order(patient, 'up1', 'svc-2002-1')
  await outside('已支付')
  // The doctor's chat hasn't been reloaded since its session ended, so the button appears only if
  // the chat hears of the paid order while it is open.
  await tap(doctor, '接诊')
  await head(doctor).getByText('进行中').waitFor()
  await write(doctor, '我们继续')
})
