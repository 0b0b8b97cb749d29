/*
 * Drives browser phones through password log-ins, SMS codes, registration and the return after a
 * session has ended. The tests act on the page that is seen and read the outcome from its texts,
 * the number of open pages, the browser's storage or the server's answers. A session ends here
 * either because the cookies of the browser context are cleared or because another phone changes
 * the password. What follows then depends on who signs in next: the same user finds open pages and
 * half-written forms again, while somebody else must start from the home page.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { modifyLoginPwd, modifyUserInfo } from '@/features/account/api'
import { getSmsCheckCode, scences } from '@/features/signin/api'
import { duties, getUserOnlineStatus } from '@/store/diagnoseDoctor'
import { accounts, allowErrors, answer, arrivesAt, ask, expectErrors, logIn, openPage, openPhone, phoneOf, pickPictures, seen, signIn, smsCode, tap, useApp } from './app'

useApp()

test('every account lands on the tab bar of its role and stays signed in after a reload', async () => {
  const bars = { patient: '首页 消息 我的', seller: '首页 消息 我的', shop: '首页 消息 我的', doctor: '首页 通讯录 我的', pharmacist: '首页 通讯录 我的' }
  for (const [account, bar] of Object.entries(bars) as [keyof typeof accounts, string][]) {
    const page = await phoneOf(account)
    // The first run of digits is cut from each label, so a tab that reads "消息3" because of a count
    // still compares as "消息".
    const shown = async () => (await page.locator('.tab-bar button').allTextContents()).map(text => text.replace(/\d+/, '').trim()).join(' ')
    await expect.poll(shown).toBe(bar)
    await page.reload()
    await expect.poll(shown).toBe(bar)
    // The stored value is JSON within JSON: the first parse yields a string, the second the
    // object.
    expect(await page.evaluate(() => JSON.parse(JSON.parse(localStorage.appLoginInfo)).mobilePhone)).toBe(accounts[account])
    await page.context().close()
  }
})

test('what is changed of a user on one phone is known on the others once they are looked at', async () => {
  const [page, other] = [await openPhone('changing'), await openPhone('knowing')]
  for (const phone of [page, other]) await signIn(phone, accounts.newcomer)
  await other.locator('.tab-bar').getByRole('button', { name: '我的' }).click()
  // The match has to be exact, since the changed name "李建国甲" contains the old one.
  await seen(other).getByText('李建国', { exact: true }).waitFor()
  await ask(page, modifyUserInfo, { userName: '李建国甲' })
  // A page that a test drives isn't really hidden and shown again, so the event is sent by hand.
  // Without it nothing here would tell the second phone to look for changes.
  await other.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
  await seen(other).getByText('李建国甲').waitFor()
  // The open profile, too.
  await openPage(other, 'pages/me/edit')
  await seen(other).getByText('李建国甲').waitFor()
  await ask(page, modifyUserInfo, { userName: '李建国乙' })
  await other.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
  await seen(other).getByText('李建国乙').waitFor()
})

test('the log-in names the first thing that is missing', async () => {
  const page = await openPhone('checks', { path: 'pages/user/login' })
  // The steps build on each other: each change mends just what the step before complained of, so
  // the next message can only come from the next check. The first step changes nothing and meets
  // the empty form. 12800000001 has eleven digits and is refused all the same, so length alone
  // doesn't make a number correct.
  const steps: [string, () => unknown][] = [
    ['请输入手机号', () => {}],
    ['请输入正确的手机号', () => page.getByPlaceholder('手机号').fill('12800000001')],
    ['请先阅读并勾选用户协议和隐私政策', () => page.getByPlaceholder('手机号').fill('13800000001')],
    ['请输入密码', () => page.getByRole('checkbox').click()],
    ['账号或密码错误', () => page.getByPlaceholder('密码').fill('wrong')],
  ]
  for (const [text, change] of steps) {
    await change()
    await page.getByRole('button', { name: '登录', exact: true }).click()
    await page.getByText(text).waitFor()
  }
})

test('a code signs in, registers, and resets a password', async () => {
  const page = await openPhone('codes', { path: 'pages/user/login' })
  const homes: string[] = []
  // Listens before the log-in, because a request that was sent earlier than the listener would be
  // missing from the count below.
  page.on('request', request => /queryPageModuleInfo/.test(request.url()) && homes.push(request.postData() ?? ''))
  await page.getByRole('button', { name: '使用验证码登录' }).click()
  // Types the number as an address book may hold it: 13800000001 would become "+86 138 0000 0001".
  // The field has to cope with the prefix and the spaces.
  await page.getByPlaceholder('手机号').fill(`+86 ${accounts.patient.replace(/(...)(....)/, '$1 $2 ')}`)
  await page.getByRole('button', { name: '获取验证码' }).click()
  // The countdown may already have ticked once before the text is looked at, so both 60 and 59 are
  // right.
  await page.getByText(/^(60|59)秒后重新获取$/).waitFor()
  const code = await smsCode(accounts.patient)
  // The whole message goes into the field, as if pasted. Neither the 5 of "5分钟" nor the 78 typed
  // afterwards may stay: the field must end up with the bare code.
  await page.getByPlaceholder('验证码').fill(`验证码${code}，5分钟内有效`)
  await page.getByPlaceholder('验证码').pressSequentially('78')
  expect(await page.getByPlaceholder('验证码').inputValue()).toBe(code)
  await page.getByRole('checkbox').click()
  // Enter has to send the form just as the button would; no button is clicked here.
  await page.getByPlaceholder('验证码').press('Enter')
  await page.getByText('登录成功').waitFor()
  await seen(page).getByRole('button', { name: '在线购药' }).first().waitFor()
  // One log-in loads the home's modules once. A second request would mean that the home was built
  // twice on the way.
  expect(homes).toHaveLength(1)

  const phone = '16600000001'
  await openPage(page, 'pages/user/register')
  // The name holds characters that mean something in HTML. It is compared at the end of the test,
  // where it must come back neither escaped nor cut.
  await seen(page).getByPlaceholder('请输入姓名').fill('张三 & <b>李四</b>')
  await seen(page).getByPlaceholder('请输入11位手机号').fill(phone)
  await seen(page).getByRole('checkbox').click()
  await seen(page).getByRole('button', { name: '继续' }).click()
  await seen(page).getByText('短信验证码已发送至').waitFor()
  await seen(page)
    .getByPlaceholder('验证码')
    .fill(await smsCode(phone))
  await seen(page).getByPlaceholder('登录密码').fill('abc')
  await seen(page).getByRole('button', { name: '注册' }).click()
  await page.getByText('注册成功').waitFor()

  await seen(page).getByRole('button', { name: '找回密码' }).click()
  await seen(page).getByPlaceholder('请输入11位手机号').fill(phone)
  await seen(page).getByRole('button', { name: '下一步' }).click()
  await seen(page).getByText('完成操作').waitFor()
  // Goes back from the second step and forward again, to show that the first step can be repeated
  // with the same number. The code is read only after that, so that it is the one that counts by
  // then.
  await page.goBack()
  await seen(page).getByRole('button', { name: '下一步' }).click()
  await seen(page).getByText('完成操作').waitFor()
  await seen(page)
    .getByPlaceholder('验证码')
    .fill(await smsCode(phone))
  await seen(page).getByPlaceholder('登录密码').fill('xyz')
  await seen(page).getByRole('button', { name: '确定' }).click()
  await page.getByText('操作成功').waitFor()
  await seen(page).getByText('账号密码登录').waitFor()

  const other = await openPhone('other')
  // A phone that has never seen this user proves that the new password holds at the server, not
  // just in the state of the first phone.
  await signIn(other, phone, 'xyz')
  expect(await other.evaluate(() => JSON.parse(JSON.parse(localStorage.appUserInfo)).userName)).toBe('张三 & <b>李四</b>')
})

test('nobody waits for a doctor, sits at a desk or changes an account before they have signed in', async () => {
  const page = await openPhone('guest')
  for (const path of ['pages/remotePresc/txVideo/doctor?taskId=1', 'pages/mvrxDoctor/main', 'pages/me/edit']) {
    await openPage(page, path)
    // The log-in lies below it, too.
    await expect.poll(() => page.locator('.page').count()).toBe(2)
    // The page on top must be the log-in and not the one that was asked for; the count alone
    // couldn't tell them apart.
    expect(await seen(page).getAttribute('aria-label')).toBe('登录')
    await page.goBack()
    // After one step back a single page is left, so the refused page wasn't kept underneath. The
    // next path starts from the same state.
    await expect.poll(() => page.locator('.page').count()).toBe(1)
  }
})

test('a page that asked for the log-in opens after it', async () => {
  // The parameter is percent-encoded and stands for /pages/vip/index.
  const page = await openPhone('return', { path: 'pages/user/login?returnUrl=%2Fpages%2Fvip%2Findex' })
  await page.getByPlaceholder('手机号').fill(accounts.patient)
  await page.getByPlaceholder('密码').fill('123456')
  await page.getByRole('checkbox').click()
  await page.getByRole('button', { name: '登录', exact: true }).click()
  await seen(page).getByRole('heading', { name: '澄禾康悦会员中心' }).waitFor()
  // The log-in must have been replaced by the page that asked for it: one step back leads to the
  // home, not to the log-in again.
  await page.goBack()
  await expect.poll(() => page.locator('.page').count()).toBe(1)
  expect(await page.locator('.tab-bar [aria-current]').textContent()).toContain('首页')
})

// Each row names an account, the request that gets lost and a function that this account's home
// must show in the end. The assistant has two rows because either of two requests may be the one
// that fails.
test.each<[keyof typeof accounts, lost: RegExp, own: string]>([
  ['pharmacist', /getDoctorInfoByUserId/, '视频审方'],
  ['assistant', /getDoctorAssistantByUserId/, '我的医生'],
  ['assistant', /getIhospAssistantByUserId/, '我的医生'],
  ['doctor', /getDoctorInfoByUserId/, '视频问诊'],
])('%s: no home guesses who has come while %s has no answer', async (account, lost, own) => {
  const page = await openPhone(`unknown-${own.length}${lost.source.toLowerCase()}`)
  // Blocked before the log-in, so that already the first attempt to learn the role fails.
  await page.route(lost, route => route.abort())
  await logIn(page, accounts[account])
  const functions = seen(page).getByRole('navigation', { name: '功能' })
  const known = functions.getByRole('button', { name: own })
  // The same must hold right after the log-in and after a start with a stored sign-in. Only the
  // first pass reloads; the second leaves the page as it is for the recovery below.
  for (const look of ['log-in', 'reload']) {
    await seen(page).getByRole('button', { name: '重新加载' }).waitFor()
    // No function at all may show, not even those of a likely role. The second argument names the
    // pass in the message of a failure.
    expect(await functions.count(), look).toBe(0)
    if (look === 'log-in') await page.reload()
  }
  await page.unroute(lost)
  // The app asks again by itself, too, and may be faster.
  await Promise.race([seen(page).getByRole('button', { name: '重新加载' }).click(), known.waitFor()])
  await known.waitFor()
  // The video consultation belongs to the doctor alone. For the other rows a count of 1 would mean
  // that the home had taken them for a doctor.
  expect(await functions.getByRole('button', { name: '视频问诊' }).count()).toBe(own === '视频问诊' ? 1 : 0)
  await expectErrors(/ERR_FAILED/)
  if (account !== 'doctor') return
  // The seal is made ready too.
  await known.click()
  await tap(page, '点击上线接诊')
  await tap(page, '点击离线休息')
  await answer(page, '离线休息')
})

test('a lost answer keeps nobody from the chat, and hides no tool without a word', async () => {
  const page = await openPhone('lost')
  // Two losses at once: one stops the chat, the other a tool of the doctor's. They recover in
  // different ways below.
  const lost = /getTencentImSig|getSubApplyListByRole/
  await page.route(lost, route => route.abort())
  await signIn(page, accounts.doctor)
  const failed = page.getByText('登录失败，请点击这里重试...')
  await failed.waitFor()
  await page.unroute(lost)
  // Nobody taps the retry text, so the chat has to connect by itself. That takes as long as its
  // own pause between attempts, hence the longer limit.
  await expect.poll(() => failed.count(), { timeout: 20_000 }).toBe(0)
  // The tools, in contrast, are asked for again by a tap, and only then may the button appear.
  await tap(page, '请求失败，点此重试')
  await seen(page).getByRole('button', { name: '病历管理' }).waitFor()
  await expectErrors(/ERR_FAILED/)
})

test('a lost word about the seal takes no doctor off duty', async () => {
  const page = await phoneOf('doctor')
  await tap(page, /^视频问诊/)
  await tap(page, '点击上线接诊')
  const isOn = seen(page).getByText('在线', { exact: true })
  await isOn.waitFor()
  // Only the request about the seal is lost. The reload makes the app ask for it anew while the
  // server still has the doctor on duty.
  await page.route(/getDoctorSealInfo/, route => route.abort())
  await page.reload()
  const notice = seen(page).getByText('未能获取电子签章信息')
  await notice.waitFor()
  await page.unroute(/getDoctorSealInfo/)
  // The notice has to go without a tap once the request gets through, and the doctor must still be
  // online afterwards.
  await notice.waitFor({ state: 'detached' })
  await isOn.waitFor()
  await tap(page, '点击离线休息')
  await answer(page, '离线休息')
  await expectErrors(/ERR_FAILED/)
})

test('a wrong password ends nothing for whoever is signed in', async () => {
  const page = await phoneOf('doctor')
  const id = await page.evaluate(() => JSON.parse(JSON.parse(localStorage.appLoginInfo)).userId)
  // Puts the doctor on duty at the server directly, with the user id that the phone has stored, so
  // there is a state that a failed log-in could destroy.
  await ask(page, duties.doctor.goOn, { id, appId: 'APP' })
  await logIn(page, accounts.doctor, 'wrong')
  await page.getByText('账号或密码错误').waitFor()
  // Asks the server and not the page: status '1' must have survived the wrong password. Going off
  // duty below then shows that the old session still works.
  expect(await ask(page, getUserOnlineStatus, { id })).toEqual({ onlineStatusDb: '1' })
  await page.goBack()
  await tap(page, /^视频问诊/)
  await tap(page, '点击离线休息')
})

test('a sign-in that ended elsewhere says so, and leads back', async () => {
  // On a slow network the phone reaches for its chat before it has heard of that.
  allowErrors(/HTTP Authentication failed/)
  const [page, stranger] = [await phoneOf('seller'), await openPhone('stranger')]
  await signIn(stranger, accounts.seller)
  await openPage(page, 'pages/me/set')
  // The settings open although the stranger has signed in to the same account by now: a second
  // sign-in alone doesn't end the first.
  await seen(page).getByRole('heading', { name: '个人设置' }).waitFor()
  // The code has to be requested before smsCode can read it, and the change of the password needs
  // it along with the old password.
  await ask(stranger, getSmsCheckCode, { mobilePhone: accounts.seller, scence: scences.password })
  await ask(stranger, modifyLoginPwd, { mobilePhone: accounts.seller, smsCheckCode: await smsCode(accounts.seller), oldLoginPwd: '123456', loginPwd: 'taken' })
  // Nothing is touched on the seller's phone in between, so it must learn of the lost sign-in by
  // itself.
  await seen(page).getByRole('alert').getByText('您在本机的登录已失效').waitFor()
  await seen(page).getByPlaceholder('手机号').fill(accounts.seller)
  await seen(page).getByPlaceholder('密码').fill('taken')
  await seen(page).getByRole('checkbox').click()
  await tap(page, '登录')
  await seen(page).getByRole('heading', { name: '个人设置' }).waitFor()
})

/**
 * Fills the log-in that the app has already opened and doesn't navigate, so the pages that wait
 * for the user stay as they are. It suits only accounts whose password is 123456.
 */
async function logInHere(page: Page, mobilePhone: string) {
  await seen(page).getByPlaceholder('手机号').fill(mobilePhone)
  await seen(page).getByPlaceholder('密码').fill('123456')
  await seen(page).getByRole('checkbox').click()
  await tap(page, '登录')
}

test('whoever signs in again goes on where a sign-in ended, on each page of the road, and nobody else does', async () => {
  const page = await openPhone('road')
  await signIn(page, accounts.patient)
  // The first round shows that the patient finds everything again, the second that the newcomer
  // doesn't. Both leave the same half-written plan with the family page open above it.
  for (const who of [accounts.patient, accounts.newcomer]) {
    await openPage(page, 'pages/drug-remind/index')
    await tap(page, '添加')
    await seen(page).getByLabel('用药剂量').fill('2')
    await tap(page, '添加家人')
    await arrivesAt(page, '选择家人')
    // Without its cookies the browser has no session, but its storage stays. The reload then makes
    // the app notice and show the log-in.
    await page.context().clearCookies()
    await page.reload()
    // Who has forgotten the password still comes back.
    await tap(page, '找回密码')
    await seen(page).getByPlaceholder('请输入11位手机号').waitFor()
    await page.goBack()
    await logInHere(page, who)
    // The newcomer must not get to the list of relatives, so the steps that choose one are left
    // out and the checks below the loop take over.
    if (who === accounts.newcomer) break
    await seen(page).getByText('钱福生').click()
    await arrivesAt(page, '添加用药计划')
    await seen(page).getByText('钱福生').waitFor()
    expect(await seen(page).getByLabel('用药剂量').inputValue()).toBe('2')
    // Throws the plan away and returns to the home, so that the next round doesn't start with the
    // dose of this one.
    await tap(page, '返回')
    await answer(page, '放弃')
    await tap(page, '返回')
  }
  await arrivesAt(page, '首页')
  await openPage(page, 'pages/drug-remind/add')
  expect(await seen(page).getByLabel('用药剂量').inputValue()).toBe('')
})

test('who looks around before they sign in again finds what they asked for last, and below it the pages that they left', async () => {
  const page = await openPhone('around')
  await signIn(page, accounts.patient)
  await openPage(page, 'pages/drug-remind/add')
  await seen(page).getByLabel('用药剂量').fill('2')
  // First another page is asked for than the one that was left, then the very same one. In the
  // first case the form lies one step below, in the second it is on top at once; both times the
  // dose must still be 2.
  for (const [path, title] of [
    ['pages/online-shop/personalCenter/collection/index', '我的收藏'],
    ['pages/drug-remind/add', '添加用药计划'],
  ]) {
    await page.context().clearCookies()
    await page.reload()
    await arrivesAt(page, '登录')
    // Leaves the log-in unused and looks around as a guest. What was left must wait even so until
    // its user has signed in.
    await page.goBack()
    await arrivesAt(page, '首页')
    await openPage(page, path)
    await logInHere(page, accounts.patient)
    await arrivesAt(page, title)
    if (title === '我的收藏') await page.goBack()
    await arrivesAt(page, '添加用药计划')
    expect(await seen(page).getByLabel('用药剂量').inputValue()).toBe('2')
  }
})

test('a form with a picture leads to the log-in where the sign-in has run out, and goes out whole after it', async () => {
  const page = await phoneOf('patient')
  await openPage(page, 'pages/online-shop/patient/demand/photo')
  await seen(page).getByLabel('需求描述').fill('照片上的药')
  await tap(page, '添加图片')
  await pickPictures(page, 'public/static/imgs/empty.png')
  const picture = seen(page).getByRole('button', { name: '查看第1张图片' }).locator('img')
  await picture.waitFor()
  // There is no reload here, so the app finds out only when the form is sent.
  await page.context().clearCookies()
  await tap(page, '发送给药师')
  await logInHere(page, accounts.patient)
  await arrivesAt(page, '愿望登记')
  // An image element exists even if its data is gone; a natural width above 0 shows that the
  // picture itself has survived.
  await expect.poll(() => picture.evaluate((image: HTMLImageElement) => image.naturalWidth)).toBeGreaterThan(0)
  await tap(page, '发送给药师')
  await seen(page).getByText('照片上的药').waitFor()
})

test('where a sign-in ran out, the other tabs go on too once their user is back', async () => {
  const page = await openPhone('both-tabs')
  await signIn(page, accounts.patient)
  // A tab of the same context shares cookies and localStorage with the first one but has a
  // sessionStorage of its own.
  const other = await page.context().newPage()
  await other.goto(page.url())
  await openPage(other, 'pages/drug-remind/add')
  await seen(other).getByLabel('用药剂量').fill('3')
  await page.context().clearCookies()
  // Only the first tab is reloaded. The other one has to hear of the lost sign-in from it or from
  // the server.
  await page.reload()
  for (const tab of [page, other]) await seen(tab).getByText('账号密码登录').waitFor()
  await signIn(page, accounts.patient)
  await arrivesAt(other, '添加用药计划')
  expect(await seen(other).getByLabel('用药剂量').inputValue()).toBe('3')
})

test('where a sign-in ran out and somebody else takes the phone, no tab keeps what the former person was writing', async () => {
  const page = await openPhone('next-person')
  await signIn(page, accounts.patient)
  const other = await page.context().newPage()
  await other.goto(page.url())
  await openPage(other, 'pages/drug-remind/add')
  await seen(other).getByLabel('用药剂量').fill('3')
  await page.context().clearCookies()
  await page.reload()
  for (const tab of [page, other]) await seen(tab).getByText('账号密码登录').waitFor()
  await signIn(page, accounts.newcomer)
  // The other tab isn't touched after the newcomer's sign-in: it has to leave the form by itself.
  await arrivesAt(other, '首页')
  // A tab can't clear the sessionStorage of another, so this one must have removed the former
  // user's data itself.
  expect(await other.evaluate(() => JSON.stringify(sessionStorage))).not.toContain('1001')
})
