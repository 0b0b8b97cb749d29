/*
 * Puts the app's start under strain: files that get lost, no network at all, a server with another
 * version, a session that has ended and a phone that drops hidden pages. Playwright routes make
 * single requests fail, while changingServer stands between browser and app server and gives each
 * version its own file names. What somebody has written is followed through the reloads, and must
 * come back to its writer or be offered for copying, but never reach somebody else.
 */
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { accounts, allowErrors, answer, arrivesAt, expectErrors, openPage, openPhone, phoneOf, seen, signIn, tap, useApp } from './app'
import { untilKept } from './run'

// The app's first seconds on a bad network, and what it does when the server has moved on.

useApp()

/** A server whose app changes: each version has files of its own, and none of another's. */
async function changingServer(page: Page) {
  // Address and build are read from the open page, so the app must have been loaded from the real
  // server before this is called.
  const { hostname, origin } = new URL(page.url())
  const build = (await page.locator('html').getAttribute('data-version')) ?? ''
  let version = '6.012'
  // Marks each file name with the version that is being served: "index-AbCd1234.js" turns into
  // "index-AbCd1234~6.012~.js". The version number and the build in the text change as well, so
  // that the app takes the answer for another version.
  const rewritten = (text: string) =>
    text
      .replace(/(-[\w-]{8})(\.(js|css|mjs|wasm))/g, `$1~${version}~$2`)
      .replaceAll('6.012', version)
      .replaceAll(build, `${build}-${version}`)
  const server = createServer(async (request, response) => {
    // Takes the mark out again, because the real server doesn't know it:
    // "/assets/index-AbCd1234~6.012~.js" gives the path "/assets/index-AbCd1234.js" and the mark
    // "6.012". An address without a mark stays whole and leaves the mark undefined.
    const [, name, mark, end = ''] = request.url!.match(/([^~]+)(?:~(.+)~(.*))?/)!
    const path = name + end
    const body = request.method === 'POST' ? Buffer.concat(await request.toArray()) : undefined
    const reply = await fetch(origin.replace(hostname, '127.0.0.1') + path, { method: request.method, body })
    const type = reply.headers.get('Content-Type') ?? ''
    // A file under /assets/ exists only under the mark of the present version. Any other mark, or
    // none, gets a 404.
    const gone = path.startsWith('/assets/') && mark !== version
    response.writeHead(gone ? 404 : reply.status, { 'Content-Type': type })
    // Only text is rewritten. Pictures, sounds and wasm pass as bytes, since decoding them as text
    // would spoil them.
    response.end(/html|css|javascript|json/.test(type) ? rewritten(await reply.text()) : Buffer.from(await reply.arrayBuffer()))
  })
  // Port 0 lets the system choose a free port, which is known only once the server listens.
  await new Promise<void>(resolve => server.listen(0, resolve))
  return {
    address: `http://${hostname}:${(server.address() as AddressInfo).port}/`,
    // The handler reads the variable at each request, so the change holds from the next one on,
    // without a restart.
    serve: (other: string) => void (version = other),
    stop: () => server.close(),
  }
}

test('a phone that loses its network while the app starts has everything once it is back', async () => {
  const page = await phoneOf('doctor')
  // The document and the app itself arrive; what is loaded next doesn't.
  const lost = /\/assets\/(?!index-.*js)/
  await page.route(lost, route => route.abort())
  // Starts to wait before the reload; a socket that opened earlier than that would be missed.
  const chat = page.waitForEvent('websocket', socket => socket.url().includes('/im?'))
  await page.reload({ waitUntil: 'commit' })
  // That no page appears can't be waited for, so the app gets a fixed time in which it could
  // wrongly show one.
  await page.waitForTimeout(2500)
  expect(await page.locator('.page').count()).toBe(0)
  await page.unroute(lost)
  const functions = seen(page).getByRole('navigation', { name: '功能' })
  // Its own styles, and those of all pages.
  await expect.poll(() => functions.evaluate(nav => [getComputedStyle(nav).display, getComputedStyle(nav).backgroundColor])).toEqual(['grid', 'rgb(255, 255, 255)'])
  await page.waitForFunction(() => document.querySelector('#icon-fanhui3x'))
  await chat
  await expectErrors(/ERR_FAILED/)
})

test('an app whose every file gets lost once starts, and opens the next page above a half-written one', async () => {
  const page = await openPhone('unlucky', { path: 'pages/user/login' })
  const asked = new Set<string>()
  // The first request for each address is aborted and noted, and a repeated one goes through. So
  // every file has to be asked for twice.
  await page.route(/\/assets\//, route => (asked.has(route.request().url()) ? route.continue() : (asked.add(route.request().url()), route.abort())))
  await page.reload({ waitUntil: 'commit' })
  await seen(page).getByPlaceholder('手机号').fill('138')
  await tap(page, '注册')
  await arrivesAt(page, '注册')
  await page.goBack()
  await expect.poll(() => seen(page).getByPlaceholder('手机号').inputValue()).toBe('138')
  // Proves that the route has caught the app's files; otherwise the test would pass on a network
  // without losses.
  expect(asked.size).toBeGreaterThan(5)
  await page.close()
  await expectErrors(/ERR_FAILED/)
})

test("the app starts without a network, opens pages for the first time, and says what it can't load", async () => {
  const page = await phoneOf('patient', { worker: true })
  // The network may go only after the files have been kept, or the offline start below would fail
  // by chance.
  await untilKept(page)
  // What the server is asked for doesn't pass through the worker: it can be changed on the way.
  const asked = new Promise<void>(resolve => void page.route(/queryPageInfo/, route => (resolve(), route.continue())))
  await page.reload()
  await asked
  await page.context().setOffline(true)
  await openPage(page, 'pages/me/about')
  await seen(page).getByText('版本号').waitFor()
  // Now the document itself has to come without the network, too, not just a page within the
  // running app.
  await page.reload()
  await seen(page).getByText('版本号').waitFor()
  await openPage(page, 'pages/online-shop/address/index')
  await seen(page).getByRole('button', { name: '重新加载' }).waitFor()
  // The app's own pictures and sounds are there, too.
  await expect
    .poll(() =>
      seen(page)
        .locator('img')
        .evaluateAll((pictures: HTMLImageElement[]) => pictures.map(({ naturalWidth }) => naturalWidth > 0)),
    )
    .toEqual([true])
  // Both ends of a byte range count, so 0-99 is 100 bytes. A worker that ignored the range and
  // answered with the whole file would give another size.
  const sound = await page.evaluate(async () => (await fetch('/static/audio/reminder.mp3', { headers: { Range: 'bytes=0-99' } })).blob().then(({ size }) => size))
  expect(sound).toBe(100)
  await page.close()
  await expectErrors(/ERR_INTERNET_DISCONNECTED/)
})

test('a phone takes a new version as a whole at its next start, also one that is older', async () => {
  const page = await openPhone('follower', { worker: true })
  const server = await changingServer(page)
  const shows = (version: string) => seen(page).getByText(`版本号：${version}`).waitFor()
  await page.goto(server.address)
  await untilKept(page)
  // The reload still starts with the kept 6.012 and fetches 6.013 meanwhile; only the reload after
  // that shows it.
  server.serve('6.013')
  await page.reload()
  await untilKept(page)
  // The open page goes on as it is, though the server has none of its files any more.
  await openPage(page, 'pages/me/about')
  await shows('6.012')
  await page.reload()
  await shows('6.013')
  // Back to the lower number: the app must take whatever differs from its own version, not just
  // what is higher.
  server.serve('6.012')
  await page.reload()
  await untilKept(page)
  await shows('6.013')
  await page.reload()
  await shows('6.012')
  await page.close()
  server.stop()
})

test('an app whose files are gone renews itself, and asks first where something is written; its pages survive', async () => {
  const page = await phoneOf('patient')
  await openPage(page, 'pages/online-shop/address/add')
  await arrivesAt(page, '编辑收货地址')
  let gone = true
  // What the app still loads by itself must come: it would renew itself before the tap.
  await page.route(/\/assets\/regions-.*\.js/, route => (gone ? route.fulfill({ status: 404 }) : route.continue()))
  await page.route(/localhost:\d+\/$/, async route => {
    // When the app itself fetches its address, it gets a text unlike its own document and can tell
    // that the server has moved on. Only a real navigation passes, and it brings the missing file
    // back.
    if (route.request().resourceType() !== 'document') return route.fulfill({ body: 'another version' })
    gone = false
    // A network takes longer than the browser needs to follow the dialog that was closed.
    await new Promise(resolve => setTimeout(resolve, 500))
    return route.continue()
  })
  const name = seen(page).getByPlaceholder('请输入姓名')
  const region = seen(page).getByText('请选择区域')
  await name.fill('王秀兰')
  await region.click()
  await page.getByRole('alertdialog').waitFor()
  await answer(page, '先不打开')
  expect(await name.inputValue()).toBe('王秀兰')
  // With a name in the field the app has to ask before it reopens; with an empty one it must do so
  // unasked.
  for (const written of ['王秀兰', '']) {
    gone = true
    // A property of window disappears with its document, so its absence later on proves that the
    // app has really been loaded anew.
    await page.evaluate(() => Object.assign(window, { former: true }))
    await name.fill(written)
    await region.click()
    if (written) await answer(page, '重新打开')
    await page.waitForFunction(() => !('former' in window))
    await arrivesAt(page, '编辑收货地址')
  }
  await region.click()
  await page.getByText('北京市').first().waitFor()
  await expectErrors(/404/)
})

test('who is no longer signed in at the server comes back to the open page after the log-in, and nobody else does', async () => {
  const page = await phoneOf('patient')
  await openPage(page, 'pages/me/components/feedBack')
  await arrivesAt(page, '意见反馈')
  const logInAs = async (mobilePhone: string) => {
    await seen(page).getByRole('textbox').first().fill('按钮太小')
    await page.context().clearCookies()
    // A request of the app's own may find the session ended before this one.
    await seen(page)
      .getByRole('button', { name: '提交' })
      .evaluateAll(([button]) => (button as HTMLElement)?.click())
    await seen(page).getByPlaceholder('手机号').fill(mobilePhone)
    await seen(page).getByPlaceholder('密码').fill('123456')
    await seen(page).getByRole('checkbox', { name: '同意用户协议和隐私政策' }).click()
    await tap(page, '登录')
    await page.getByText('登录成功').waitFor()
  }
  // The chat may just connect.
  allowErrors(/WebSocket.*Authentication/)
  await logInAs(accounts.patient)
  await arrivesAt(page, '意见反馈')
  await logInAs(accounts.newcomer)
  await arrivesAt(page, '首页')
})

/** A phone that needs room says no more than that the app is hidden. */
const hide = (page: Page) =>
  page.evaluate(() => {
    Object.defineProperty(document, 'visibilityState', { value: 'hidden' })
    document.dispatchEvent(new Event('visibilitychange'))
    window.addEventListener('pagehide', event => event.stopImmediatePropagation(), true)
  })

/** The next start finds what another version has kept. */
const update = (page: Page, pattern: RegExp, former: string) =>
  page.addInitScript(
    ([source, text]) => {
      // The script runs at every load of the page, but each pattern may change the storage only
      // once; otherwise it would also alter what the app has written since. The mark outlives
      // reloads within the tab.
      if (sessionStorage[source]) return
      for (const place of [sessionStorage, localStorage]) for (const [name, kept] of Object.entries(place)) place[name] = kept.replace(new RegExp(source, 'g'), text)
      sessionStorage[source] = 'done'
    },
    [pattern.source, former],
  )

test('what is written outlives a phone that drops a hidden page, and is shown by a version that keeps it in another shape', async () => {
  const page = await phoneOf('patient')
  await openPage(page, 'pages/message/index')
  await seen(page).locator('.conversation-row', { hasText: '陈志远' }).click()
  await seen(page).getByLabel('消息', { exact: true }).fill('请问还要服药吗')
  await openPage(page, 'pages/me/components/feedBack')
  const field = seen(page).getByLabel('您的宝贵意见')
  await field.fill('字太小了')
  await hide(page)
  await page.reload()
  await expect.poll(() => field.inputValue()).toBe('字太小了')

  const question = page.getByRole('alertdialog', { name: '未提交的内容' })
  // Also where nobody has thought of it when a field got another name.
  await update(page, /"content":/, '"opinion":')
  await page.reload()
  await question.getByText('字太小了').waitFor()
  // Going back closes the question but doesn't throw the text away: the next start asks about it
  // again.
  await page.goBack()
  await expect.poll(() => field.inputValue()).toBe('')
  // The pattern has one group, so "$10" means that group followed by a 0: "shapes":57 becomes
  // "shapes":0. The optional backslashes also match where the JSON is nested in a string.
  await update(page, /("shapes\\*":)\d+/, '$10')
  for (const part of ['字太小了', '请问还要服药吗']) {
    await page.reload()
    await question.getByText(part).waitFor()
  }
  const copy = question.getByRole('button', { name: '复制' })
  await copy.click()
  // Without permission for the clipboard the copy fails, and the text has to stay for another try.
  await page.getByText('复制失败').waitFor()
  await page.context().grantPermissions(['clipboard-write'])
  await copy.click()
  // Looks through both storages, since a text that was copied successfully may remain in neither.
  const isKept = () => page.evaluate(() => JSON.stringify({ ...localStorage, ...sessionStorage }).includes('字太小了'))
  await expect.poll(isKept).toBe(false)
  await page.reload()
  await arrivesAt(page, '消息')
  expect(await question.count()).toBe(0)
})

test('what somebody wrote before they had signed in is shown to nobody who does', async () => {
  const page = await openPhone('passer-by')
  await openPage(page, 'pages/user/register')
  await seen(page).getByPlaceholder('请输入姓名').fill('周小燕')
  await hide(page)
  await update(page, /("shapes\\*":)\d+/, '$10')
  await page.reload()
  // The text must first be seen in the storage; without that, its absence after the sign-in would
  // prove nothing.
  await expect.poll(() => page.evaluate(() => localStorage['waiting-former'])).toContain('周小燕')
  await signIn(page, accounts.patient)
  expect(await page.evaluate(() => JSON.stringify({ ...localStorage, ...sessionStorage }))).not.toContain('周小燕')
})
