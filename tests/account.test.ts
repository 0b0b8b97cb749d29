/*
 * Drives the app in a browser through what belongs to an account: entries per role, role
 * switching, log-out, password change, cancellation, the user's own record and feedback. The tests
 * act through visible labels and then check the screen, localStorage or the server's answers, so a
 * renamed label or storage key breaks them. Trouble on the network is staged with page.route, a
 * held answer or a replaced window.fetch, and has to be in place before the tap that sends the
 * request. Waits for a request or response are likewise registered before the step that causes it.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { modifyUserInfo } from '@/features/account/api'
import { accounts, answer, arrivesAt, ask, backAt, expectErrors, holdAnswer, openPage, openPhone, phoneOf, seen, signIn, smsCode, useApp } from './app'

useApp()

/**
 * The index counts from zero, so 2 is the third tab.
 */
const tab = (page: Page, index: number) => page.locator('.tab-bar button').nth(index).click()

/**
 * Returns only once the heading stands, so that a caller doesn't look for its button on the page
 * that was there before.
 */
async function openSettings(page: Page) {
  await openPage(page, 'pages/me/set')
  await seen(page).getByRole('heading', { name: '个人设置' }).waitFor()
}

/**
 * Ends when the question is answered, not when the log-out is done. Callers wait themselves for
 * what follows: the log-in form, or the error message if the server refuses.
 */
async function logOut(page: Page) {
  await openSettings(page)
  // By key: the mask of a request that still runs takes the taps.
  await seen(page).getByRole('button', { name: '退出登录' }).press('Enter')
  await answer(page, '退出登录')
}

test('each kind of account finds who it is and its own entries on the third tab', async () => {
  // Each absent text is one that another row expects, such as 我的备货单, which the shop has and the
  // seller lacks. So a renamed label fails in the row that expects it instead of quietly passing
  // in the row that doesn't.
  const tabs: [keyof typeof accounts, texts: string[], absent: string][] = [
    ['shop', ['刘芳', '配送员', '澄禾大药房（人民路店）', '我的备货单', '我的配送单'], '我的产品'],
    ['seller', ['何磊', '厂家', '恒安制药', '我的产品', '销售门店'], '我的备货单'],
    ['doctor', ['陈志远', '内分泌科', '医疗组成员', '常用建议', '我的药品'], '我的医生'],
    ['assistant', ['周敏', '我的医生', '订单管理', '用药建议单'], '医疗组成员'],
    ['pharmacist', ['赵明华', '愿望单'], '常用建议'],
  ]
  for (const [account, texts, absent] of tabs) {
    const page = await phoneOf(account)
    await tab(page, 2)
    for (const text of texts) await seen(page).getByText(text).first().waitFor()
    // count() reads at once without waiting. It has to come after the expected texts, since a page
    // that is still empty would also give 0.
    expect(await seen(page).getByText(absent).count(), account).toBe(0)
    await page.context().close()
  }
})

test('a person with two roles switches between them and stays in the new one', async () => {
  const page = await phoneOf('shop')
  await openSettings(page)
  await seen(page).getByRole('button', { name: '切换用户身份' }).click()
  // The pattern wants the mark of the current role behind 配送员, which proves that the person starts
  // as a courier before 患者 is chosen.
  await seen(page)
    .getByRole('button', { name: /配送员.*当前角色/ })
    .click()
  await seen(page).getByRole('button', { name: '患者' }).click()
  await page.getByText('切换成功').waitFor()
  // The stored value is JSON inside a JSON string, hence two parses. After one, there would still
  // be a string, and its userName would be undefined.
  expect(await page.evaluate(() => JSON.parse(JSON.parse(localStorage.appPatientInfo)).userName)).toBe('刘芳')
  await backAt(page, 0)
  // A reload empties the page's memory, so the member page can only come back if the new role was
  // kept elsewhere.
  await page.reload()
  await tab(page, 2)
  await seen(page).getByRole('heading', { name: '会员中心' }).waitFor()

  // Nobody loses by it what they are writing below.
  await openPage(page, 'pages/drug-remind/add')
  await seen(page).getByLabel('用药剂量').fill('2')
  await openPage(page, 'pages/me/components/role')
  await seen(page).getByRole('button', { name: '配送员' }).click()
  // The dose 2 isn't saved yet, so the switch asks first. 继续编辑 declines it, and the form
  // underneath must still show 2.
  await answer(page, '继续编辑')
  await page.goBack()
  expect(await seen(page).getByLabel('用药剂量').inputValue()).toBe('2')

  // The server keeps the choice for the next log-in.
  const other = await openPhone('other')
  await signIn(other, accounts.shop)
  await tab(other, 2)
  await seen(other).getByRole('heading', { name: '会员中心' }).waitFor()
})

test('a log-out leaves nothing behind for the next one on the phone', async () => {
  const page = await phoneOf('doctor')
  // Read before the log-out to compare afterwards: this id belongs to the phone and must outlast
  // the user's own keys.
  const terminalId = await page.evaluate(() => localStorage.terminalId)
  // The duty that began on this phone ends with it.
  await openPage(page, 'pages/mvrxDoctor/main')
  await seen(page).getByRole('button', { name: '点击上线接诊' }).click()
  await seen(page).getByText('在线', { exact: true }).waitFor()
  await page.goBack()
  await openPage(page, 'pages/me/about')
  await seen(page).getByRole('switch').click()
  // waitForRequest sees only requests that start after the call, so it is set up before the
  // log-out and awaited later.
  const offDuty = page.waitForRequest(/userLineOffByDoctor/)
  // What the phone's notice list still tells: this browser shows none.
  await page.evaluate(() => {
    const notices = ['有处方未通过审核，请到工作台修改']
    // close() takes its text out of the shared array, so the array ends up empty only if the app
    // has closed the notice.
    const getNotifications = async () => notices.map(text => ({ close: () => notices.splice(notices.indexOf(text), 1) }))
    Object.assign(window, { notices })
    // navigator.serviceWorker has only a getter, so a plain assignment wouldn't replace it. This
    // and window.notices live in the current document: a reload before the check below would drop
    // both.
    Object.defineProperty(navigator, 'serviceWorker', { value: { getRegistration: async () => ({ getNotifications }) } })
  })
  await logOut(page)
  await seen(page).getByText('账号密码登录').waitFor()
  // That the request was sent isn't enough. The server has to accept it with resultCode 0; a
  // refusal carries another code, like the 1 in the failed log-out below.
  expect((await (await (await offDuty).response())!.json()).resultCode).toBe(0)

  expect(await page.evaluate(() => (window as unknown as { notices: string[] }).notices)).toEqual([])
  // The pattern looks for parts of key names and minds upper and lower case: appUserInfo,
  // appLoginInfo and appPatientInfo would be caught, while terminalId passes.
  expect(await page.evaluate(() => Object.keys(localStorage).filter(key => /User|Login|Patient|push|tx/.test(key)))).toEqual([])
  expect(await page.evaluate(() => localStorage.terminalId)).toBe(terminalId)
  await expect.poll(() => page.locator('.page').count()).toBe(2)
  await page.goBack()
  // Only white space may stand between the three labels, so a further tab between them would fail
  // the match.
  await expect.poll(() => page.locator('.tab-bar').innerText()).toMatch(/首页\s+消息\s+我的/)
  await tab(page, 2)
  await seen(page).getByText('账号密码登录').waitFor()
  await signIn(page, accounts.newcomer)
  await tab(page, 2)
  await seen(page).getByText('李建国').waitFor()
  expect(await seen(page).getByText('陈志远').count()).toBe(0)
})

test('every tab of the browser hears of a log-out, and one that slept shows the next person nothing of before', async () => {
  const page = await openPhone('tabs')
  await signIn(page, accounts.patient)
  // Tabs of one context share localStorage, but each has its own sessionStorage. The name typed
  // here is a draft that is never submitted.
  const openTab = async () => {
    const tab = await page.context().newPage()
    await tab.goto(page.url())
    await openPage(tab, 'pages/patientIM/IM/patient/info?type=add')
    await seen(tab).getByRole('textbox', { name: '姓名' }).fill('王小刚')
    return tab
  }
  const [awake, asleep] = [await openTab(), await openTab()]
  // On about:blank none of the app's script runs in this tab, so it misses both the log-out and
  // the next log-in. goBack then returns it to the app with another person signed in.
  await asleep.goto('about:blank')
  await logOut(page)
  await seen(awake).getByText('账号密码登录').waitFor()
  await signIn(page, accounts.newcomer)
  await asleep.goBack()
  for (const tab of [awake, asleep]) {
    await seen(tab).getByText('找专家').waitFor()
    // Searching the values of both storages finds the draft under whatever key it is kept.
    expect(await tab.evaluate(() => JSON.stringify({ ...localStorage, ...sessionStorage }))).not.toContain('王小刚')
  }
})

test('an answer that comes after the log-out leaves nothing behind either', async () => {
  const page = await openPhone('late')
  await signIn(page, accounts.patient)
  let release = () => {}
  // The executor runs at once, so release is already the promise's resolver when the route is set.
  // The empty function before it only gives the variable a value from the start.
  const released = new Promise<void>(resolve => (release = resolve))
  await page.route(/editPatientInfo/, async route => {
    await released
    await route.continue()
  })
  await openPage(page, 'pages/me/edit')
  await seen(page).getByRole('button', { name: '姓名' }).click()
  await seen(page).getByPlaceholder('请输入').fill('王秀兰女士')
  await seen(page).getByRole('button', { name: '完成' }).click()
  // The success message comes although editPatientInfo is still held. That is what lets the
  // request stay open across the log-out.
  await page.getByText('修改成功').waitFor()
  await backAt(page, 0)
  await logOut(page)
  await seen(page).getByText('账号密码登录').waitFor()
  const late = page.waitForResponse(/editPatientInfo/)
  release()
  // finished() waits for the whole body, so storage isn't read before the late answer has fully
  // arrived.
  await (await late).finished()
  expect(await page.evaluate(() => Object.keys(localStorage).filter(key => /User|Login|Patient/.test(key)))).toEqual([])
})

test('the notice of a chat message leads through the log-in to the conversations of the role', async () => {
  // One path ends on different tabs, 首页 for the pharmacist and 消息 for the patient. The const
  // assertion keeps the account names literal, so that they can index accounts.
  for (const [account, place] of [
    ['pharmacist', '首页'],
    ['patient', '消息'],
  ] as const) {
    const page = await openPhone(`push-${account}`, { path: 'pages/doctorIM/pushMessage' })
    await seen(page).getByText('账号密码登录').waitFor()
    await signIn(page, accounts[account])
    await expect.poll(() => page.locator('.tab-bar [aria-current]').innerText()).toContain(place)
  }
})

test('a failed log-out keeps the user signed in', async () => {
  const page = await phoneOf('patient')
  // The browser answers by itself with HTTP status 200 and the refusal in the body, so the app
  // must read resultCode and not only the status. The request never reaches the server.
  await page.route(/outlogin/, route => route.fulfill({ json: { resultCode: 1, resultMessage: '系统繁忙' } }))
  await logOut(page)
  await page.getByText('系统繁忙').waitFor()
  await seen(page).getByRole('heading', { name: '个人设置' }).waitFor()
  expect(await page.evaluate(() => !!localStorage.appLoginInfo && !!localStorage.appUserInfo)).toBe(true)
})

test('the push switch stays off', async () => {
  const page = await openPhone('push', { path: 'pages/me/about' })
  const pushSwitch = () => seen(page).getByRole('switch', { name: '定向推送消息' })
  expect(await pushSwitch().getAttribute('aria-checked')).toBe('true')
  await pushSwitch().click()
  // The switch starts as true, so false after the reload must come from a kept setting.
  await page.reload()
  expect(await pushSwitch().getAttribute('aria-checked')).toBe('false')
})

test('a changed password counts from the next log-in on, and takes nothing that was written; a cancelled account is gone', async () => {
  const page = await phoneOf('manager')
  await openPage(page, 'pages/stocking/add')
  await seen(page).getByPlaceholder('请输入送货地址').fill('人民路128号')
  // Resolving '/' keeps only the origin, so the app is opened at its root while the address typed
  // above is still not submitted.
  await page.goto(new URL('/', page.url()).href)
  await openPage(page, 'pages/me/components/findPassword')
  await seen(page).getByPlaceholder('请输入11位手机号').fill(accounts.manager)
  await seen(page).getByRole('button', { name: '下一步' }).click()
  await seen(page).getByPlaceholder('旧密码').fill('wrong')
  await seen(page).getByPlaceholder('登录密码').fill('new-one')
  await seen(page)
    .getByPlaceholder('验证码')
    .fill(await smsCode(accounts.manager))
  await seen(page).getByRole('button', { name: '确定' }).click()
  await page.getByText('旧密码错误').waitFor()
  // Only the old password is typed again. The new one and the code must have stayed in the form,
  // and the code must still count after the refused attempt.
  await seen(page).getByPlaceholder('旧密码').fill('123456')
  await seen(page).getByRole('button', { name: '确定' }).click()
  await seen(page).getByText('账号密码登录').waitFor()
  await signIn(page, accounts.manager, 'new-one')
  // What was written before waits for the same person.
  await openPage(page, 'pages/stocking/add')
  expect(await seen(page).getByPlaceholder('请输入送货地址').inputValue()).toBe('人民路128号')
  await page.goto(new URL('/', page.url()).href)

  await openPage(page, 'pages/me/components/destroyConfirm')
  await seen(page).getByRole('button', { name: '获取验证码' }).click()
  // The countdown is awaited before smsCode is asked, because the same number has already had a
  // code for the password change.
  await seen(page).getByText('秒后重新获取').waitFor()
  await seen(page)
    .getByPlaceholder('验证码')
    .fill(await smsCode(accounts.manager))
  await seen(page).getByRole('button', { name: '确定' }).click()
  await answer(page, '注销账号')
  await page.getByText('注销成功').waitFor()
  // The log-in is typed out because it has to fail. new-one was accepted further up, so the error
  // comes from the cancellation and not from a mistyped password.
  await seen(page).getByPlaceholder('手机号').fill(accounts.manager)
  await seen(page).getByPlaceholder('密码').fill('new-one')
  await seen(page).getByRole('checkbox').click()
  await seen(page).getByRole('button', { name: '登录', exact: true }).click()
  await page.getByText('账号或密码错误').waitFor()
})

test('a customer corrects the own record', async () => {
  const page = await phoneOf('newcomer')
  // Stops after the tap on 完成 without waiting for a result, since callers expect different ones:
  // 12345 is refused, a proper number is saved.
  const edit = async (label: string, value: string) => {
    await openPage(page, 'pages/me/edit')
    await seen(page).getByRole('button', { name: label }).click()
    await seen(page).getByPlaceholder('请输入').fill(value)
    await seen(page).getByRole('button', { name: '完成' }).click()
  }
  await edit('身份证', '12345')
  await page.getByText('请输入正确的身份证号').waitFor()
  // The refused form stays open, so only the number is replaced. It ends in a small x here, and
  // the stored record checked below has the capital X.
  await seen(page).getByPlaceholder('请输入').fill('11010119680412002x')
  await seen(page).getByRole('button', { name: '完成' }).click()
  await page.getByText('修改成功').waitFor()
  await backAt(page, 0)
  // In a form-encoded request an unescaped & would end the value, and only the part before it
  // would arrive.
  await edit('姓名', '李建国 & 子')
  const patient = () => page.evaluate(() => JSON.parse(JSON.parse(localStorage.appPatientInfo)))
  // Both fields are checked together, since saving the name must not undo the number saved before
  // it.
  await expect.poll(patient).toMatchObject({ userName: '李建国 & 子', idCard: '11010119680412002X' })
  await backAt(page, 0)

  // Whoever has gone on stays there when the answer comes.
  await openPage(page, 'pages/me/edit')
  const isAnswered = await holdAnswer(page, /modifyUserInfo/)
  await seen(page).getByRole('radio', { name: '女' }).click()
  await page.goBack()
  await openPage(page, 'pages/drug-remind/add')
  await seen(page).getByLabel('用药剂量').fill('2')
  // Registered before the held answer is let go. Once the record has been fetched again, the dose
  // typed on the new page must still be there.
  const renewed = page.waitForResponse(/getUserInfoById/)
  isAnswered()
  await renewed

  // The plan waits below for the name; the number is corrected on another phone meanwhile, as something else was before.
  await ask(page, modifyUserInfo, { sex: '1' })
  await openPage(page, 'pages/me/edit')
  await expect.poll(() => seen(page).getByRole('radio', { name: '男' }).isChecked()).toBe(true)
  await seen(page).getByRole('button', { name: '姓名' }).click()
  // The number changes while the name field is already open. If saving the name sent the whole
  // record as it was on opening, it would bring back 11010119680412002X.
  await ask(page, modifyUserInfo, { idCard: '320101196005180017' })
  await seen(page).getByPlaceholder('请输入').fill('李建国')
  await seen(page).getByRole('button', { name: '完成' }).click()
  await expect.poll(patient).toMatchObject({ userName: '李建国', idCard: '320101196005180017' })
  await page.goBack()
  await arrivesAt(page, '添加用药计划')
  expect(await seen(page).getByLabel('用药剂量').inputValue()).toBe('2')
})

test('a feedback whose answer was lost arrives once when it is sent again', async () => {
  const page = await phoneOf('newcomer')
  await openPage(page, 'pages/me/components/feedBack')
  await seen(page).getByRole('textbox').fill('字再大一点就好了')
  await page.evaluate(() => {
    const real = window.fetch
    window.fetch = async (...request) => {
      // The real request is finished before the error is thrown, so the server has the feedback
      // although the app reports a failure. Without that, the second tap would be a first
      // delivery.
      const answer = await real(...request)
      // The phone asks for other things meanwhile.
      if (!String(request[0]).includes('addUserFeedBack')) return answer
      // Put back as soon as one answer is lost, so that the second tap gets its own.
      window.fetch = real
      throw new TypeError('The answer is lost')
    }
  })
  const submit = seen(page).getByRole('button', { name: '提交' })
  await submit.click()
  await page.getByText('请求失败').waitFor()
  await submit.click()
  await page.getByText('提交成功').waitFor()
  const outside = await page.evaluate(async () => (await fetch('/dev')).text())
  // With the g flag match returns every occurrence, so a length of 1 means that two requests left
  // one feedback. If there were none it would return null, which fails too.
  expect(outside.match(/字再大一点就好了/g)).toHaveLength(1)
})

test('a number that got lost on the way is asked for until it is known', async () => {
  const page = await phoneOf('patient')
  // Only the first request is aborted. The button's name must begin with digits, so the wait below
  // ends only when the app has asked again and got the number.
  await page.route(/getUserFavorCount/, route => route.abort(), { times: 1 })
  await openPage(page, 'pages/vip/index')
  await seen(page)
    .getByRole('button', { name: /^\d+\s*收藏$/ })
    .waitFor()
  await expectErrors(/ERR_FAILED/)
})
