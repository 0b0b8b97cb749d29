/*
 * Follows the roads into and out of the app: scanned codes, deep links, framed web pages, update
 * packages and shared addresses. outside stands for the world around the phone; a test uses it to
 * get a code, read how a log-in ended or offer a package. Web content is reached through web,
 * which looks into the iframe of the visible page, and leaveWeb has to finish before the next
 * service is opened. Calls handed to the phone are read back by lastCall from a list that the page
 * keeps.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { shareDrugRemindUrl, shareDrugUrl, shareUrl } from '@/common/settings'
import { accounts, arrivesAt, backAt, fetchHere, openPage, openPhone, outside, phoneOf, seen, useApp } from './app'

useApp()

const service = (page: Page, name: string) => page.getByRole('button', { name }).first()
/**
 * Reads the list once without waiting, so a test first waits for the dialog that goes with the
 * call.
 */
const lastCall = (page: Page) => page.evaluate(() => (window as unknown as { outsideCalls: unknown[] }).outsideCalls.at(-1))
const web = (page: Page) => seen(page).frameLocator('iframe')

/** Goes back, and waits until the web page has slid off the screen. */
async function leaveWeb(page: Page) {
  await page.goBack()
  // While the old frame is still sliding away it remains in the document and could get in the way
  // of the next step.
  await page.locator('iframe').waitFor({ state: 'detached' })
}

async function scan(page: Page, text: string) {
  await page.getByRole('button', { name: '扫一扫' }).click()
  await page.getByLabel('手动输入码上的内容').fill(text)
  await page.getByRole('button', { name: '确定' }).click()
}

test("a shop's code signs it in once, and only when the user agrees", async () => {
  // Cuts the address out of the surrounding text: the unbroken run of characters around
  // /pages/thirdLogin. Each call asks for a code anew, since a used one is refused.
  const newCode = async () => (await outside('澄禾大药房（人民路店）')).match(/\S+\/pages\/thirdLogin\S+/)![0]
  const code = await newCode()
  const page = await phoneOf('patient')
  await scan(page, code)
  await page.getByText('确认扫码登录').waitFor()
  await page.getByRole('button', { name: '登录', exact: true }).click()
  await service(page, '在线购药').waitFor()
  expect(await outside('澄禾大药房（滨江店）')).toContain('已登录（王秀兰）')

  await scan(page, code)
  const refusal = page.getByRole('alertdialog', { name: '错误' })
  await refusal.getByText('二维码已被使用，请重新生成二维码').waitFor()
  await refusal.getByRole('button', { name: '确定' }).click()
  await service(page, '在线购药').waitFor()

  // openPhone gets the part after the app's name, so '…com.vzk.vitanest/pages/thirdLogin?…'
  // becomes 'pages/thirdLogin?…'.
  const stranger = await openPhone('stranger', { path: (await newCode()).split('com.vzk.vitanest/')[1] })
  await signInHere(stranger)
  await stranger.getByRole('button', { name: '取消' }).click()
  // Polled, because the refusal first has to travel from the phone to the place where the shop
  // sees it.
  await expect.poll(() => outside('澄禾大药房（滨江店）')).toContain('已拒绝（李建国）')
})

/** Signs in on the log-in page to which the app led. */
async function signInHere(page: Page) {
  await page.getByPlaceholder('手机号').fill(accounts.newcomer)
  await page.getByPlaceholder('密码').fill('123456')
  await page.getByRole('checkbox').click()
  await page.getByRole('button', { name: '登录', exact: true }).click()
}

test('each kind of service entry leads where it says', async () => {
  const page = await phoneOf('patient')
  await service(page, '名医讲堂').click()
  await web(page).getByText('糖尿病饮食误区大盘点').click()
  await web(page).getByText('主食要定量').waitFor()
  await leaveWeb(page)
  await service(page, '药师咨询').click()
  await web(page).getByText('忘了吃药怎么办？').waitFor()
  await leaveWeb(page)

  await service(page, '药事热线').click()
  await page.getByRole('dialog', { name: '药事热线' }).getByText('400-000-0002').click()
  await page.getByRole('button', { name: '知道了' }).click()
  expect(await lastCall(page)).toEqual({ kind: 'dial', detail: { number: '400-000-0002' } })

  const mall = page.getByRole('button', { name: '更多热销药品' })
  await mall.click()
  await page.getByText('打开微信小程序').waitFor()
  await page.getByRole('button', { name: '知道了' }).click()
  expect(await lastCall(page)).toMatchObject({ kind: 'miniProgram', detail: { path: '/pages/tabBar/index/index' } })
  // Changes the table in the running page, so the same button now meets a phone without the other
  // app. No reload may come between, as it would build the page's window anew.
  await page.evaluate(() => Object.assign((window as unknown as { installedApps: object }).installedApps, { weixin: false }))
  await mall.click()
  await page.getByText('该服务由微信小程序提供，请先安装微信').waitFor()
})

test('a link to the own pharmacist opens the board after the log-in, or that of whoever stands in', async () => {
  const link = 'pages/middle/index?type=linkPhIM'
  const customer = await phoneOf('patient')
  await openPage(customer, link)
  await customer.getByRole('region', { name: '赵明华' }).waitFor()
  await customer.goBack()
  // The link goes through pages/middle/index. A single page left after one step back shows that
  // this stopover doesn't stay beneath the board.
  await expect.poll(() => customer.locator('.page').count()).toBe(1)

  const newcomer = await openPhone('deeplink', { path: link })
  await signInHere(newcomer)
  await newcomer.getByRole('region', { name: '赵明华' }).waitFor()
  await newcomer.goBack()
  await expect.poll(() => newcomer.locator('.page').count()).toBe(1)

  // Keeps the real answer but empties data, which makes this a user without a pharmacist of their
  // own.
  await newcomer.route(/getUserBingDoctor/, async route => route.fulfill({ json: { ...(await (await fetchHere(route)).json()), data: null } }))
  await openPage(newcomer, link)
  await newcomer.getByText('您还没有专属药师').waitFor()
  await expect.poll(() => newcomer.locator('.page').count()).toBe(1)
})

test('a web page stays in its frame, and its own history keeps nobody in', async () => {
  const page = await phoneOf('patient')
  // Encoding keeps an address with its own ? or & together as one parameter.
  const show = (address: string) => openPage(page, `pages/web-view/index?linkUrl=${encodeURIComponent(address)}`)
  await show('/mobile/privacy.html')
  await web(page).getByRole('heading', { name: '隐私政策' }).waitFor()

  const [inside] = page.mainFrame().childFrames()
  // Tries three things from inside the frame: its own storage, the app's document and the app's
  // storage. Those that don't throw are counted, so 0 means that the browser refused each of them.
  const reached = await inside.evaluate(
    () =>
      [() => localStorage.length, () => parent.document.title, () => parent.localStorage.length].filter(reach => {
        try {
          reach()
          return true
        } catch {
          return false
        }
      }).length,
  )
  expect(reached).toBe(0)

  // This message comes from the app's own window, the next from the frame, and just the frame's
  // may be shown. Being sent first, it would have had its turn by the time the other appears.
  await page.evaluate(() => postMessage('from elsewhere', '*'))
  await inside.evaluate(() => parent.postMessage({ says: 'hello' }, '*'))
  await page.getByText('{"says":"hello"}').waitFor()
  expect(await page.getByText('from elsewhere').count()).toBe(0)
  await page.getByRole('button', { name: '确定' }).click()
  await backAt(page, 1)

  // A change of address inside a frame adds to the history of the whole tab. A plain step back
  // would merely return to the first document, yet the button has to leave the page.
  await inside.evaluate(() => (location.href = '/mobile/agreement.html'))
  await web(page).getByRole('heading', { name: '用户协议' }).waitFor()
  await seen(page).getByRole('button', { name: '返回' }).click()
  await backAt(page, 0)
  await show('javascript:alert(1)')
  await page.getByText('网页地址无效').waitFor()
  await page.goBack()
  await backAt(page, 0)
  // The same server under its loopback address and port. To the browser another host name is
  // another origin, so the app must show it as a foreign page.
  const elsewhere = `127.0.0.1:${new URL(page.url()).port}`
  await openPage(page, `pages/web-view/newweb?linkUrl=${encodeURIComponent(`http://${elsewhere}/mobile/privacy.html`)}`)
  await page.getByRole('heading', { name: `外部网页 ${elsewhere}` }).waitFor()
  await seen(page).getByRole('button', { name: '返回' }).click()
  await expect.poll(() => page.locator('.page').count()).toBe(1)
  // Nor does an address put one in the place of the chain's own documents.
  await openPage(page, `pages/me/components/agreement?src=${encodeURIComponent(`http://${elsewhere}/mobile/privacy.html`)}`)
  await web(page).getByRole('heading', { name: '用户协议' }).waitFor()
})

test('an update package is installed only with the right signature', async () => {
  const page = await phoneOf('newcomer', { worker: true })
  await outside('被篡改的资源包')
  await page.reload()
  await page.getByText('更新资源失败！').waitFor()

  // The package holds what runs already: nobody is disturbed for it.
  await outside('资源包')
  // Counts page starts from here on. The first reload makes it 1. The later one makes it 2, and
  // the restart by the app itself makes it 3.
  let starts = 0
  page.on('domcontentloaded', () => starts++)
  // The phone fetches the page twice: once to keep it, and once it has installed all, to see whether it is another one.
  const isInstalled = () => page.evaluate(() => !!sessionStorage.getItem('installedPackage')).catch(() => false)
  // The path alone isn't enough: the reload asks for '/' too, but as a document, and the fetch
  // that keeps the page comes before the mark is set. The wait ends at the fetch made after the
  // installation.
  const looked = page.waitForResponse(response => new URL(response.url()).pathname === '/' && response.request().resourceType() === 'fetch' && isInstalled())
  await page.reload()
  await looked
  await service(page, '在线购药').waitFor()
  expect(starts).toBe(1)

  // Runs at each later start and marks the document, so the running page differs from the package
  // and the app has a reason to restart.
  await page.addInitScript(() => addEventListener('DOMContentLoaded', () => (document.documentElement.dataset.version = 'former')))
  // Without this mark in the session the app installs the package once more at its next start.
  await page.evaluate(() => sessionStorage.removeItem('installedPackage'))
  await Promise.all([page.reload(), page.getByText('应用资源更新完成！马上重启系统').waitFor()])
  await expect.poll(() => starts).toBe(3)
  await service(page, '在线购药').waitFor()
  await page.waitForLoadState('networkidle')
  // Asked once the network is quiet: after its own restart the app must not begin another update,
  // or it would restart over and over.
  expect(await page.getByText(/更新资源/).count()).toBe(0)

  // Nobody is kept waiting where the line goes silent.
  await page.route(/\/files\.json$/, () => {})
  await page.evaluate(() => sessionStorage.removeItem('installedPackage'))
  await page.reload()
  await page.getByText('安装资源文件...').waitFor()
  // Tapped while the installation still hangs on an unanswered request, so the notice must not
  // block the page beneath.
  await page.getByRole('navigation').getByRole('button', { name: '我的' }).click()
  await arrivesAt(page, '我的')
  await outside('暂无新版本')
})

test('what the app shares leads back into it', async () => {
  const page = await openPhone('reader')
  const addresses = [shareUrl, shareDrugRemindUrl, shareDrugUrl]
  // The requests are made inside the page. Promise.all keeps their order, so place picks the
  // address that belongs to each text.
  const shown = await page.evaluate(shared => Promise.all(shared.map(async address => (await fetch(address)).text())), addresses)
  for (const [place, text] of shown.entries()) expect(text, addresses[place]).toContain('在应用中打开')
})
