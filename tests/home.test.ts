/*
 * Drives the home screen in a real browser for several kinds of account, from its modules to the
 * pages they lead to. A test gets its page from phoneOf or openPhone, finds modules by accessible
 * name through section, and moves on by clicks or by the raw touches of drag. Where a failure or
 * an odd answer matters, a page.route handler goes in before the step that sends the request,
 * because a handler catches nothing that was sent earlier. Each test keeps its page in a local
 * constant, so no variable here carries state from one test to the next.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { accounts, arrivesAt, backAt, expectErrors, fetchHere, openPage, openPhone, phoneOf, seen, signIn, tap, useApp } from './app'

useApp()

/**
 * With exact, '服务' can't also match a region whose longer name merely contains it; two matches
 * would make a strict locator throw. The locator looks the region up afresh at each use, so it
 * outlives a re-render.
 */
const section = (page: Page, name: string) => seen(page).getByRole('region', { name, exact: true })

type Point = [x: number, y: number]

/** Moves a finger over the screen, as the phone reports it. */
async function drag(page: Page, from: Point, to: Point) {
  // Playwright's own touchscreen can tap but not move, so the gesture goes through the DevTools
  // protocol. That ties these tests to Chromium.
  const devtools = await page.context().newCDPSession(page)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', way?: number) => {
    // way is the share of the road covered: from [180, 200] to [180, 400], 0.3 gives (180, 260).
    // Without it the list is empty, as the protocol demands for touchEnd.
    const touchPoints = way === undefined ? [] : [{ x: from[0] + (to[0] - from[0]) * way, y: from[1] + (to[1] - from[1]) * way }]
    return devtools.send('Input.dispatchTouchEvent', { type, touchPoints })
  }
  await touch('touchStart', 0)
  // Ten equal moves, the last with way = 1 and so exactly on the target. A drag of 200 px advances
  // 20 px at a time, which a gesture handler sees as movement and not as a jump.
  for (let step = 1; step <= 10; step++) await touch('touchMove', step / 10)
  await touch('touchEnd')
  await devtools.detach()
}

test('a patient finds every module of the home, and each leads somewhere', async () => {
  const page = await phoneOf('patient')
  const titles = ['服务', '我的医生', '在线咨询', '专家推荐', '便捷购药', '热销药品', '推荐药房', '名医直播', '热门资讯']
  // evaluateAll below doesn't wait but takes what is on the page at that moment, so each module
  // must have appeared before the list is read.
  for (const title of titles) await section(page, title).waitFor()
  expect(
    await seen(page)
      .locator('.section-card, .app-list')
      .evaluateAll(cards => cards.map(card => card.getAttribute('aria-label'))),
  ).toEqual(titles)
  await seen(page).getByAltText('慢病用药，省心到家').first().waitFor()

  await section(page, '服务').getByRole('button', { name: '预约订单' }).click()
  await arrivesAt(page, '预约订单')
  await page.goBack()

  // Whoever consults a doctor already goes on there.
  await section(page, '我的医生').getByRole('button', { name: '去咨询' }).first().click()
  await seen(page).getByRole('log').getByText('这个药饭前吃还是饭后吃').waitFor()
  await page.goBack()

  const articles = section(page, '热门资讯')
  await articles.scrollIntoViewIfNeeded()
  await articles.getByText('每天快走30分钟').waitFor()
  await articles.getByRole('tab', { name: '直播' }).click()
  await articles.getByText('1286人观看').waitFor()
  // Exactly one pane's width means that the second pane fills the view: 375 for panes 375 wide. It
  // is polled because the scrolling may still be under way.
  await expect.poll(() => articles.locator('.panes').evaluate(panes => panes.scrollLeft === panes.clientWidth)).toBe(true)
  await articles.getByText('失眠门诊').click()
  await arrivesAt(page, '名医直播')
  await page.goBack()

  await section(page, '推荐药房').getByRole('button', { name: '拨打澄禾大药房（人民路店）的电话' }).click()
  await page.getByText('拨打电话：0510-80000001').waitFor()
})

test.each(['shop', 'seller', 'doctor', 'assistant', 'clerk', 'pharmacist'] as const)('every tool on the home of %s opens a page that can be read', async account => {
  const page = await phoneOf(account)
  // The online shop's poster comes and goes by itself.
  await page.evaluate(() => void (localStorage.myAds_ = JSON.stringify(JSON.stringify({ storageTime: '9999-12-31' }))))
  const tools = seen(page).getByRole('navigation', { name: '功能' }).getByRole('button')
  // Doctors find those that the server adds below the app's own.
  await tools.getByText('患者管理').waitFor()
  // all() doesn't wait either, hence the wait for a known tool before it. Its locators go by
  // position, so they stay usable after each return as long as the tools keep their order.
  for (const tool of await tools.all()) {
    const name = await tool.innerText()
    await tool.click()
    // The home is at position 0, which counts as false, so this holds until the tool has really
    // opened a page.
    await page.waitForFunction(() => history.state?.position)
    await page.waitForLoadState('networkidle')
    // The last alternative catches a page that is blank. The tool's name is passed along so that a
    // failure says which one it was.
    expect(await seen(page).innerText(), name).not.toMatch(/失败|不存在|无权|没有权限|^\s*$/)
    // A tool may lead more than one page deep. From position 2 the loop goes back to 1 and then to
    // 0, confirming each step before the next; otherwise the following tool would be looked for on
    // the wrong page.
    for (let depth = await page.evaluate(() => history.state.position as number); depth; depth--) {
      await page.goBack()
      await backAt(page, depth - 1)
    }
  }
})

test('the first tap on what has been scrolled below the finger counts', async () => {
  const page = await phoneOf('patient')
  const drugs = section(page, '热销药品').getByRole('button', { name: '¥' })
  await drugs.first().waitFor()
  for (const drug of await drugs.all()) {
    // click() scrolls the drug into view and taps at once. If the app swallowed that tap, no
    // product page would open and the next line would fail.
    await drug.click()
    await arrivesAt(page, '商品详情')
    await page.goBack()
    await backAt(page, 0)
    // The home stands still again.
    await page.waitForTimeout(500)
  }
})

test('the search box and the scanner lead on, and ask for the log-in first', async () => {
  const page = await openPhone('scanning')
  await seen(page).getByText('账号密码登录').waitFor()
  await page.goBack()
  await seen(page).getByRole('button', { name: '扫一扫' }).click()
  await seen(page).getByText('账号密码登录').waitFor()
  await signIn(page, '13800000002')
  await section(page, '专家推荐').waitFor()
  // count() doesn't wait, so absence is checked only after another module has shown up. Asked
  // earlier, it would be 0 on any half-loaded home.
  expect(await section(page, '我的医生').count()).toBe(0)

  await seen(page).getByRole('button', { name: '搜药品名称、拼音码' }).click()
  await arrivesAt(page, '在线找药')
  await page.goBack()

  const scan = async (text: string) => {
    await seen(page).getByRole('button', { name: '扫一扫' }).click()
    await seen(page).getByPlaceholder('手动输入码上的内容').fill(text)
    await seen(page).getByRole('button', { name: '确定' }).click()
  }
  // The order counts: the first two entries are the same code, which leads to the choice of a
  // patient the first time and to the doctor the second time.
  const opens: [text: string, heading: string][] = [
    ['http://weixin.qq.com/q/doctor/2002', '选择就诊人'],
    ['http://weixin.qq.com/q/doctor/2002', '林晓雯'],
    ['http://weixin.qq.com/q/service/52001-1', '服务详情'],
    ['https://chain.example/MVRX/mobile/remotePresc/pages/vitanest-share.html?path=vitanest://com.vzk.vitanest/pages/normal/charity/index', '慈善援助'],
  ]
  for (const [text, heading] of opens) {
    await scan(text)
    await arrivesAt(page, heading)
    await page.goBack()
    await seen(page).getByRole('button', { name: '扫一扫' }).waitFor()
  }
  for (const text of ['http://weixin.qq.com/q/doctor/nobody', '6901234567892']) {
    await scan(text)
    await page.getByText('二维码不对').waitFor()
    // Both wrong codes give the same message. If the first were still on the screen, it would
    // satisfy the wait meant for the second.
    await page.getByText('二维码不对').waitFor({ state: 'hidden' })
  }
})

test('a user without a name is asked for it before a doctor is bound, and a failure keeps nothing of it', async () => {
  const page = await openPhone('nameless')
  // The real answer is passed on with nothing but the name emptied. The handler must be there
  // before the log-in, or the app could already have read the name.
  await page.route(/getUserInfoById/, async route => {
    const { data, ...reply } = await (await fetchHere(route)).json()
    await route.fulfill({ json: { ...reply, data: { ...data, userName: '' } } })
  })
  await signIn(page, accounts.patient)
  // The handler reads this at each request: the first binding is refused with resultCode 5, the
  // second goes through.
  let works = false
  const names: string[] = []
  await page.route(/addUserDoctorBind/, async route => {
    names.push(route.request().postDataJSON().param.userName)
    await route.fulfill({ json: works ? { resultCode: 0, data: 'ok' } : { resultCode: 5, resultMessage: 'down' } })
  })
  for (const name of ['王秀蓝', '王秀兰']) {
    await seen(page).getByRole('button', { name: '扫一扫' }).click()
    await seen(page).getByPlaceholder('手动输入码上的内容').fill('http://weixin.qq.com/q/doctor/2005')
    await seen(page).getByRole('button', { name: '确定' }).click()
    // A tap beside the question leaves it open.
    await page.locator('.custom-popup').click({ position: { x: 5, y: 5 } })
    await page.getByPlaceholder('请输入姓名').fill(name)
    await page.getByRole('button', { name: '确认' }).click()
    if (!works) await page.getByText('绑定出错了，请联系管理员').waitFor()
    // Set only after the error message has been seen, so the switch can't reach the first request
    // while it is still on its way.
    works = true
  }
  await arrivesAt(page, '选择就诊人')
  // Two different names in this order show that the second scan asked again and didn't send the
  // refused name once more.
  expect(names).toEqual(['王秀蓝', '王秀兰'])
})

test('a dead module holds up nobody, and a pull-down brings fresh data', async () => {
  const page = await openPhone('dead')
  // This handler neither answers nor aborts, so the request stays open for good. The next one
  // fails at once, which covers the other way for a module to be dead.
  await page.route(/module\/NORMAL_HOME_PAGE\/HOT_MEDICAL_SERVICE/, () => {})
  await page.route(/module\/NORMAL_HOME_PAGE\/HOT_DRUG/, route => route.fulfill({ json: { resultCode: 500, resultMessage: '服务器出错了' } }))
  await signIn(page, '13800000002')
  await section(page, '推荐药房').getByText('澄江市人民路128号').waitFor()
  await section(page, '热销药品').waitFor()

  // The viewKey is a known one, but title and data address are new: the title proves that the
  // layout was read again, the shop found below that the data was too.
  const fresh = { viewKey: 'MY_STORE', moduleName: '新开药房', dataApiUrl: '/Vitanest/api/app/module/NORMAL_HOME_PAGE/MY_STORE?pageNo=2&pageSize=2' }
  await page.route(/queryPageModuleInfo/, route => route.fulfill({ json: { resultCode: 0, data: [fresh] } }))
  await drag(page, [180, 200], [180, 400])
  await section(page, '新开药房').getByText('澄江市中山东路301号').waitFor()
  expect(await seen(page).locator('.section-card').count()).toBe(1)
})

test('a lost layout hides no orders and whitens no page, and a dead module is asked for again', async () => {
  const page = await phoneOf('newcomer')
  await page.route(/queryPageInfo|module\/NORMAL_CENTER\/NORMAL_CENTER_TOOLS/, route => route.abort())
  await openPage(page, 'pages/vip/index')
  await tap(page, '重新加载')
  // unroute needs the same pattern as the route above to find the handler that it removes.
  await page.unroute(/queryPageInfo|module\/NORMAL_CENTER\/NORMAL_CENTER_TOOLS/)
  // With times: 1 the tools fail once more and the retry reaches the server. The layout is
  // answered by now, so a single module is broken and not the whole page.
  await page.route(/module\/NORMAL_CENTER\/NORMAL_CENTER_TOOLS/, route => route.abort(), { times: 1 })
  await tap(page, '重新加载')
  await seen(page).getByRole('button', { name: '药品订单' }).waitFor()
  await tap(page, '请求失败，点此重试')
  await expect.poll(() => seen(page).getByRole('button', { name: '请求失败，点此重试' }).count()).toBe(0)
  await expectErrors(/ERR_FAILED/)
})

test('titles of doctors are words, also when the dictionary could not be had at the start', async () => {
  const page = await phoneOf('newcomer')
  let works = false
  // Dictionary requests fail until the layout is first asked for, which sets works. Titles can
  // then become words only if the app asks for the dictionary again.
  await page.route(/queryDictList/, route => (works ? route.continue() : route.fulfill({ json: { resultCode: 500 } })))
  await page.route(/queryPageModuleInfo/, route => {
    works = true
    return route.continue()
  })
  // phoneOf has already loaded the app once, before these handlers existed. They outlast the
  // reload, so this start meets them.
  await page.reload()
  await section(page, '专家推荐').getByText('副主任医师').first().waitFor()
})

test('a swipe to the side stays on the page', async () => {
  const page = await phoneOf('newcomer')
  await section(page, '服务').waitFor()
  await drag(page, [60, 200], [320, 210])
  // The module is there already, so the wait below would pass at once. Half a second gives an
  // unwanted change of page the time to happen.
  await page.waitForTimeout(500)
  await section(page, '服务').waitFor()
})

test('a swipe turns to the next pane, and nothing that the browser brings into sight does', async () => {
  const page = await phoneOf('doctor')
  await tap(page, /咨询订单/)
  const [panes, chosen] = [seen(page).locator('.panes'), seen(page).getByRole('tab', { selected: true })]
  const isFirst = async () => (await chosen.innerText()).startsWith('待接诊')
  // A script scrolls here, as the browser does when it brings something into sight. The app has to
  // take the panes back to 0 and keep the first tab.
  await panes.evaluate(area => area.scrollTo(area.clientWidth, 0))
  await expect.poll(() => panes.evaluate(area => area.scrollLeft)).toBe(0)
  expect(await isFirst()).toBe(true)
  await drag(page, [320, 400], [40, 400])
  await expect.poll(isFirst).toBe(false)
})

test('shop staff and sales representatives find their work', async () => {
  const shop = await phoneOf('shop')
  await section(shop, '订单配送')
    .getByRole('button', { name: /^待发货 ?二甲双胍片/ })
    .waitFor()
  await section(shop, '库存管理').getByText('当前库存').first().waitFor()
  await section(shop, '备货订单').getByText('钱福生').waitFor()
  await seen(shop).getByRole('navigation', { name: '功能' }).getByRole('button', { name: '转单' }).click()
  await arrivesAt(shop, '配送转单')

  const seller = await phoneOf('seller')
  await section(seller, '销售管理').getByText('¥4198.40').waitFor()
  // As the sales figures have arrived, a count of 0 means that the module is absent and not just
  // late.
  expect(await section(seller, '订单配送').count()).toBe(0)
  expect(await section(seller, '在线找药').count()).toBe(0)
})

test('every pharmacy is listed once, page by page', async () => {
  const page = await phoneOf('newcomer')
  await openPage(page, 'pages/main/components/store/all')
  await seen(page).getByText('澄禾大药房（西市店）').waitFor()
  // Reaching the bottom makes the list fetch its next page. A page fetched twice, or one left out,
  // would change the count of 12 below.
  await seen(page)
    .locator('.page-body')
    .evaluate(body => body.scrollTo(0, body.scrollHeight))
  await seen(page).getByText('没有更多了').waitFor()
  expect(await seen(page).locator('.shop-card').count()).toBe(12)
})
