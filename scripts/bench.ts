import type { BrowserContext, Page } from 'playwright-core'
import { feedDrug } from '../server/engines/catalogue'
import { drugs } from '../server/tables/drugs'
import { accounts, launchBrowser, openPage, seen, signIn, startServer, untilKept } from '../tests/run'

// Measures what users feel: how soon a home stands on a cheap phone with a poor network, how much is loaded before it can
// be used, how fast a page opens, and whether pages that were closed leave anything behind.

const KB = 1000
const figures: { figure: string; measured: string; limit: string; kept: boolean }[] = []
const note = (figure: string, value: number, limit: number, unit: string) =>
  figures.push({ figure, measured: `${value.toFixed(2)} ${unit}`, limit: `${limit} ${unit}`, kept: value <= limit })

// Its users have worked with it for a busy year.
process.env.BUSY_YEAR = '1'
const { port, stop } = await startServer()
const browser = await launchBrowser()
const phone = { viewport: { width: 375, height: 667 }, hasTouch: true, deviceScaleFactor: 2 }
// Its pages come from the server each time, as at a first start.
const context = await browser.newContext({ ...phone, serviceWorkers: 'block' })
context.setDefaultTimeout(20_000)
const home = `http://localhost:${port}/`

/** A shop's back room: 150 ms to the server, 1.6 Mbit/s, and a processor four times slower than this one. */
async function makeSlow(page: Page) {
  const devtools = await page.context().newCDPSession(page)
  await devtools.send('Network.enable')
  await devtools.send('Network.emulateNetworkConditions', { offline: false, latency: 150, downloadThroughput: 200_000, uploadThroughput: 90_000 })
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: 4 })
  return devtools
}

interface Seconds {
  largest: number
  shift: number
}

/** Notes when the largest part of the first screen was drawn, and how much of it moved afterwards. */
function watchSeconds() {
  const seconds: Seconds = { largest: 0, shift: 0 }
  Object.assign(window, { seconds })
  new PerformanceObserver(list => list.getEntries().forEach(({ startTime }) => (seconds.largest = startTime))).observe({ type: 'largest-contentful-paint', buffered: true })
  new PerformanceObserver(list => {
    for (const entry of list.getEntries() as (PerformanceEntry & { value: number; hadRecentInput: boolean })[]) if (!entry.hadRecentInput) seconds.shift += entry.value
  }).observe({ type: 'layout-shift', buffered: true })
}

const secondsOf = (page: Page) => page.evaluate(() => (window as unknown as { seconds: Seconds }).seconds)

const median = (values: number[]) => values.sort((one, other) => one - other)[values.length >> 1]

const SHOP = 'pages/online-shop/patient/main'

/** The shop's home, once the advert of the day has been seen. */
async function openShop(page: Page) {
  await openPage(page, SHOP)
  await page.getByText('后关闭').waitFor()
  await page.getByText('后关闭').waitFor({ state: 'hidden' })
}

/** Opens the app on the slow phone; the page stands for a while when this answers. */
async function startOn(context: BrowserContext, address: string) {
  const page = await context.newPage()
  await makeSlow(page)
  await page.addInitScript(watchSeconds)
  await page.goto(home + (address && `#/${address}`))
  await seen(page).waitFor()
  await page.waitForTimeout(3000)
  return { page, ...(await secondsOf(page)) }
}

/** What moves on a page after a log-in, when the phone has kept nothing yet that would hold its place. */
async function measureFirstOpening(name: string, mobilePhone: string, address = '') {
  const shifts: number[] = []
  for (let run = 0; run < 3; run++) {
    const page = await (await browser.newContext(phone)).newPage()
    await makeSlow(page)
    await page.addInitScript(watchSeconds)
    await page.goto(home)
    await signIn(page, mobilePhone)
    if (address) await openPage(page, address)
    await page.waitForTimeout(5000)
    shifts.push((await secondsOf(page)).shift)
    await page.context().close()
  }
  note(`${name}: what moved when it was first opened`, Math.max(...shifts), 0.05, '')
}

/** The app is opened again by somebody who used it before, or by a stranger: first with nothing of it on the phone, then with all of it. */
async function measureFirstSeconds(name: string, mobilePhone?: string, address = '') {
  const used = await browser.newContext(phone)
  const first = await used.newPage()
  await first.goto(home)
  if (mobilePhone) await signIn(first, mobilePhone)
  if (address === SHOP) await openShop(first)
  await first.waitForLoadState('networkidle')
  const storageState = await used.storageState()
  const runs: Seconds[] = []
  const taps: number[] = []
  for (let run = 0; run < 3; run++) {
    const again = await browser.newContext({ ...phone, storageState })
    const { page, ...seconds } = await startOn(again, address)
    runs.push(seconds)
    if (mobilePhone && !address) {
      taps.push(
        await page.evaluate(async () => {
          const began = performance.now()
          document.querySelectorAll<HTMLElement>('.tab-bar button')[2].click()
          while (document.querySelectorAll('.roots .page').length < 2) await new Promise(requestAnimationFrame)
          document.body.getBoundingClientRect()
          return performance.now() - began
        }),
      )
    }
    await again.close()
  }
  await untilKept(first)
  await first.close()
  const kept: number[] = []
  for (let run = 0; run < 3; run++) {
    const { page, largest } = await startOn(used, address)
    kept.push(largest)
    await page.close()
  }
  await used.close()
  note(`${name}: largest part of the first screen`, median(runs.map(({ largest }) => largest)) / 1000, 2, 's')
  note(`${name}: the same at the next start`, median(kept) / 1000, 0.8, 's')
  note(`${name}: what moved after it was drawn`, median(runs.map(({ shift }) => shift)), 0.05, '')
  if (taps.length) note(`${name}: another tab`, median(taps), 300, 'ms')
}

/** Scrolls a page down until it has drawn so many cards, and back, as a thumb does; answers the longest time between two frames, in whole ms. */
async function scrollThrough({ card, wanted }: { card: string; wanted: number }) {
  const body = document.querySelector('.page:not(.covered) .page-body')!
  const cards = body.getElementsByClassName(card)
  let longest = 0
  let last = await new Promise(requestAnimationFrame)
  for (const way of [1, -1]) {
    while (way > 0 ? cards.length < wanted : body.scrollTop > 0) {
      const now = await new Promise<number>(requestAnimationFrame)
      body.scrollTop += way * Math.min(now - last, 50) * 2.5
      longest = Math.max(longest, now - last)
      last = now
    }
  }
  return Math.round(longest)
}

/** The feed grows to 200 cards while it is scrolled. The catalogue is smaller: its drugs come again under other ids. */
async function measureFeed() {
  const runs: number[] = []
  for (let run = 0; run < 3; run++) {
    const page = await context.newPage()
    await page.route(/queryRecommendDrugList/, route => {
      const { pageNo, pageSize } = route.request().postDataJSON().param
      const records = Array.from({ length: pageSize }, (_, place) => ({
        ...feedDrug(drugs[(pageNo * pageSize + place) % drugs.length], { bought: false, liked: false }),
        id: `${pageNo}-${place}`,
      }))
      return route.fulfill({ json: { resultCode: 0, data: { records, current: pageNo, total: 200 } } })
    })
    await page.goto(`${home}#/${SHOP}`)
    await seen(page).locator('.drug-tile').first().waitFor()
    await page.waitForLoadState('networkidle')
    await makeSlow(page)
    runs.push(await page.evaluate(scrollThrough, { card: 'drug-tile', wanted: 200 }))
    await page.close()
  }
  note('Shop: longest frame while 200 cards scroll', median(runs), 50, 'ms')
}

/** From the tap on the tab until the first of a doctor's 1300 patients are there, and how they scroll. */
async function measureContacts() {
  const openings: number[] = []
  const frames: number[] = []
  for (let run = 0; run < 3; run++) {
    const page = await phoneOf('doctor')
    await page.waitForLoadState('networkidle')
    await makeSlow(page)
    openings.push(
      await page.evaluate(async () => {
        const began = performance.now()
        document.querySelectorAll<HTMLElement>('.tab-bar button')[1].click()
        while (!document.querySelector('.contact-row')) await new Promise(requestAnimationFrame)
        document.body.getBoundingClientRect()
        return performance.now() - began
      }),
    )
    await page.waitForLoadState('networkidle')
    frames.push(await page.evaluate(scrollThrough, { card: 'contact-row', wanted: 200 }))
    await page.context().close()
  }
  note("A doctor's 1300 patients after the tap", median(openings) / 1000, 1, 's')
  note('Patients: longest frame while 200 rows scroll', median(frames), 50, 'ms')
}

/** What has arrived when the home is built. More may be on its way for later. */
async function measureStart() {
  const page = await context.newPage()
  await page.addInitScript(() => {
    new MutationObserver((_, observer) => {
      if (!document.querySelector('.page')) return
      observer.disconnect()
      Object.assign(window, { filesOfStart: performance.getEntriesByType('resource') })
    }).observe(document, { childList: true, subtree: true })
  })
  await page.goto(home)
  await seen(page).getByRole('button').first().waitFor()
  const files = await page.evaluate(() => {
    // A script is fetched, and then imported from the phone.
    const once = new Map((window as unknown as { filesOfStart: PerformanceResourceTiming[] }).filesOfStart.map(file => [file.name, file]))
    return [...once.values()].map(({ name, encodedBodySize }) => ({ name: name.split('/').at(-1)!, size: encodedBodySize / 1000 }))
  })
  const sum = (kind: string) => files.filter(({ name }) => name.endsWith(kind)).reduce((total, { size }) => total + size, 0)
  if (process.argv.includes('--files')) console.table(files.sort((one, other) => other.size - one.size))
  note('Scripts before home can be used', sum('.js'), 90, 'KB')
  note('Styles before home can be used', sum('.css'), 35, 'KB')
  await page.close()
}

/** Answers the milliseconds until a page is drawn above the others. */
const timeToOpen = (page: Page, path: string) =>
  page.evaluate(async address => {
    const pages = document.getElementsByClassName('page')
    const before = pages.length
    const began = performance.now()
    location.hash = address
    while (pages.length === before) await new Promise(requestAnimationFrame)
    document.body.getBoundingClientRect()
    return performance.now() - began
  }, `#/${path}`)

/** Opens the settings and goes back. */
async function visit(page: Page) {
  const took = await timeToOpen(page, 'pages/me/set')
  await page.goBack()
  await page.waitForFunction(() => document.querySelectorAll('.page').length === 1)
  return took
}

async function measurePages() {
  const page = await context.newPage()
  await page.goto(home)
  await seen(page).getByRole('button').first().waitFor()
  const devtools = await context.newCDPSession(page)
  const heap = async () => {
    await devtools.send('HeapProfiler.collectGarbage')
    return (await devtools.send('Runtime.getHeapUsage')).usedSize / KB
  }
  await visit(page)
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: 4 })
  const times: number[] = []
  for (let round = 0; round < 9; round++) times.push(await visit(page))
  note('Opening a page, processor four times slower', median(times), 100, 'ms')
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: 1 })
  for (let round = 0; round < 200; round++) await visit(page)
  const before = await heap()
  for (let round = 0; round < 200; round++) await visit(page)
  note('Heap kept by 200 closed pages', (await heap()) - before, 500, 'KB')
}

/** Pages that nobody has opened before, on a phone that has just lost its network. */
async function measureWithoutNetwork() {
  const page = await phoneOf('patient')
  await untilKept(page)
  await page.context().setOffline(true)
  const devtools = await page.context().newCDPSession(page)
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: 4 })
  const times: number[] = []
  for (const path of ['pages/me/about', 'pages/online-shop/address/add', 'pages/me/components/feedBack']) times.push(await timeToOpen(page, path))
  note('Opening a page for the first time, without a network', median(times), 300, 'ms')
  await page.context().close()
}

/** From a tap in a list until the drug's name, price and picture stand on its own page, which nobody has opened before. */
async function measureDrug() {
  const storageState = await context.storageState()
  const runs: number[] = []
  for (let run = 0; run < 3; run++) {
    const again = await browser.newContext({ ...phone, storageState })
    const page = await again.newPage()
    await makeSlow(page)
    await page.goto(`${home}#/pages/online-shop/personalCenter/collection/index`)
    await seen(page).locator('.drug-row img.loaded').first().waitFor({ timeout: 60_000 })
    await page.waitForLoadState('networkidle')
    runs.push(
      await page.evaluate(async () => {
        const began = performance.now()
        document.querySelector<HTMLElement>('.drug-row .leads-on')!.click()
        while (!['h1 + p', '.price-item', '.van-swipe img.loaded'].every(part => document.querySelector(`.page.transparent ${part}`))) await new Promise(requestAnimationFrame)
        document.body.getBoundingClientRect()
        return performance.now() - began
      }),
    )
    await again.close()
  }
  note("A drug's page after the tap", median(runs) / 1000, 1.5, 's')
}

async function phoneOf(account: keyof typeof accounts) {
  const page = await (await browser.newContext(phone)).newPage()
  await page.goto(home)
  await signIn(page, accounts[account])
  return page
}

/** A doctor reads a chat above a home full of conversations, and the patient writes. */
async function measureMessage() {
  const [patient, doctor] = [await phoneOf('patient'), await phoneOf('doctor')]
  await openPage(patient, 'pages/message/index')
  await seen(patient).locator('.conversation-row .row', { hasText: '陈志远' }).click()
  await seen(doctor).locator('.conversation-row .row', { hasText: '王秀兰' }).click()
  await Promise.all([patient, doctor].map(page => seen(page).getByRole('log').waitFor()))
  await doctor.waitForLoadState('networkidle')
  const devtools = await makeSlow(doctor)
  let bytes = 0
  devtools.on('Network.webSocketFrameReceived', ({ response }) => (bytes += response.payloadData.length))
  devtools.on('Network.loadingFinished', ({ encodedDataLength }) => (bytes += encodedDataLength))
  const runs: { took: number; bytes: number }[] = []
  for (const text of ['早上好', '饭前吃还是饭后吃？', '谢谢医生']) {
    bytes = 0
    await seen(patient).getByRole('textbox', { name: '消息' }).fill(text)
    const began = Date.now()
    await seen(patient).getByRole('button', { name: '发送', exact: true }).click()
    await seen(doctor).getByRole('log').getByText(text).last().waitFor()
    const took = Date.now() - began
    await doctor.waitForTimeout(2000)
    runs.push({ took, bytes })
  }
  note('A message in a chat, until the doctor reads it', median(runs.map(({ took }) => took)) / 1000, 0.5, 's')
  note('What the doctor loads with it', median(runs.map(({ bytes }) => bytes)) / KB, 5, 'KB')
  await patient.context().close()
  await doctor.context().close()
}

/** From the step back to a list of 300 rows until those in sight are up to date. */
async function measureWayBack() {
  const page = await phoneOf('patient')
  await openPage(page, 'pages/online-shop/patient/order/list')
  await seen(page)
    .locator('.paged-list')
    .first()
    .evaluate(async list => {
      while (list.children.length < 300) {
        list.lastElementChild!.scrollIntoView()
        await new Promise(requestAnimationFrame)
      }
    })
  await page.waitForLoadState('networkidle')
  await makeSlow(page)
  const runs: number[] = []
  for (let run = 0; run < 3; run++) {
    await openPage(page, 'pages/me/set')
    const back = seen(page).and(page.getByLabel('个人资料')).getByRole('button', { name: '返回' })
    await back.waitFor()
    const renewed = page.waitForResponse(/reserve-order-mst\/list/)
    const began = Date.now()
    await back.click()
    await (await renewed).finished()
    await page.evaluate(() => new Promise(requestAnimationFrame))
    runs.push(Date.now() - began)
    await page.waitForLoadState('networkidle')
  }
  note('Back to a list of 300 orders, until those in sight are renewed', median(runs) / 1000, 1, 's')
  await page.context().close()
}

try {
  const page = await context.newPage()
  await page.goto(home)
  await signIn(page, accounts.patient)
  await openShop(page)
  await page.close()
  await measureFirstSeconds('Stranger')
  for (const name of ['patient', 'doctor', 'shop', 'seller'] as const) {
    await measureFirstOpening(name, accounts[name])
    await measureFirstSeconds(name, accounts[name])
  }
  await measureFirstOpening('Online shop', accounts.patient, SHOP)
  await measureFirstSeconds('Online shop', accounts.patient, SHOP)
  await measureFeed()
  await measureContacts()
  await measureStart()
  await measurePages()
  await measureWithoutNetwork()
  await measureDrug()
  await measureMessage()
  await measureWayBack()
  console.table(figures)
  process.exitCode = figures.every(({ kept }) => kept) ? 0 : 1
} finally {
  await browser.close()
  stop()
}
