import type { BrowserContext, Page } from 'playwright-core'
import { feedDrug } from '../server/engines/catalogue'
import { drugs } from '../server/tables/drugs'
import { accounts, launchBrowser, openPage, seen, signIn, startServer, untilKept } from '../tests/run'

// Measures what users feel: how soon a home stands on a cheap phone with a poor network, how much is loaded before it can
// be used, how fast a page opens, and whether pages that were closed leave anything behind.

const KB = 1000

/** What is measured, the most that it may be, and in which unit. */
type Figure = [name: string, limit: number, unit: string]
const figures: { figure: string; measured: string; limit: string; kept: boolean }[] = []

const median = (values: number[]) => values.toSorted((one, other) => one - other)[values.length >> 1]

/** Takes some figures in one run. Other programs only ever make it slower: where one is over its limit, the medians of three runs count. */
async function measure(wanted: Figure[], run: () => Promise<number[]>) {
  const runs = [await run()]
  if (wanted.some(([, limit], place) => runs[0][place] > limit)) runs.push(await run(), await run())
  for (const [place, [figure, limit, unit]] of wanted.entries()) {
    const value = median(runs.map(values => values[place]))
    figures.push({ figure, measured: `${value.toFixed(2)} ${unit}`, limit: `${limit} ${unit}`, kept: value <= limit })
  }
}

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
  /** When something last arrived, was drawn or moved. */
  last: number
}

type Entry = PerformanceEntry & { value: number; hadRecentInput: boolean; initiatorType: string }

/** Notes when the largest part of the first screen was drawn, and how much of it moved afterwards. */
function watchSeconds() {
  const seconds: Seconds = { largest: 0, shift: 0, last: 0 }
  Object.assign(window, { seconds })
  const observer = new PerformanceObserver(list => {
    for (const { entryType, name, startTime, value, hadRecentInput, initiatorType } of list.getEntries() as Entry[]) {
      // The phone fetches the rest of the app for a while yet.
      if (initiatorType === 'fetch' && /\/(assets|static|hybrid)\//.test(name)) continue
      seconds.last = performance.now()
      if (entryType === 'largest-contentful-paint') seconds.largest = startTime
      if (entryType === 'layout-shift' && !hadRecentInput) seconds.shift += value
    }
  })
  for (const type of ['largest-contentful-paint', 'layout-shift', 'resource']) observer.observe({ type, buffered: true })
}

/** What was noted, once the page stands still. */
async function secondsOf(page: Page) {
  await page.waitForFunction(() => performance.now() - (window as unknown as { seconds: Seconds }).seconds.last > 1500)
  return page.evaluate(() => (window as unknown as { seconds: Seconds }).seconds)
}

const SHOP = 'pages/online-shop/patient/main'

/** The shop's home, once the advert of the day has been seen. */
async function openShop(page: Page) {
  await openPage(page, SHOP)
  await page.getByText('后关闭').waitFor()
  await page.getByText('后关闭').waitFor({ state: 'hidden' })
}

/** Opens the app on the slow phone, until it stands still. */
async function startOn(context: BrowserContext, address: string) {
  const page = await context.newPage()
  await makeSlow(page)
  await page.addInitScript(watchSeconds)
  await page.goto(home + (address && `#/${address}`))
  await seen(page).waitFor()
  return { page, ...(await secondsOf(page)) }
}

/** What moves on a page after a log-in, when the phone has kept nothing yet that would hold its place. */
const measureFirstOpening = (name: string, mobilePhone: string, address = '') =>
  measure([[`${name}: what moved when it was first opened`, 0.05, '']], async () => {
    const page = await (await browser.newContext(phone)).newPage()
    await makeSlow(page)
    await page.addInitScript(watchSeconds)
    await page.goto(home)
    await signIn(page, mobilePhone)
    if (address) await openPage(page, address)
    const { shift } = await secondsOf(page)
    await page.context().close()
    return [shift]
  })

/** From the tap on a tab until its page is drawn. */
const timeToTab = (page: Page) =>
  page.evaluate(async () => {
    const began = performance.now()
    document.querySelectorAll<HTMLElement>('.tab-bar button')[2].click()
    while (document.querySelectorAll('.roots .page').length < 2) await new Promise(requestAnimationFrame)
    document.body.getBoundingClientRect()
    return performance.now() - began
  })

/** The app is opened again by somebody who used it before, or by a stranger: first with nothing of it on the phone, then with all of it. */
async function measureFirstSeconds(name: string, mobilePhone?: string, address = '') {
  const used = await browser.newContext(phone)
  const first = await used.newPage()
  await first.goto(home)
  if (mobilePhone) await signIn(first, mobilePhone)
  if (address === SHOP) await openShop(first)
  await first.waitForLoadState('networkidle')
  const storageState = await used.storageState()
  const hasTabs = mobilePhone && !address
  const wanted: Figure[] = [
    [`${name}: largest part of the first screen`, 2, 's'],
    [`${name}: what moved after it was drawn`, 0.05, ''],
  ]
  await measure(hasTabs ? [...wanted, [`${name}: another tab`, 300, 'ms']] : wanted, async () => {
    const again = await browser.newContext({ ...phone, storageState })
    const { page, largest, shift } = await startOn(again, address)
    const taken = [largest / 1000, shift, ...(hasTabs ? [await timeToTab(page)] : [])]
    await again.close()
    return taken
  })
  await untilKept(first)
  await first.close()
  await measure([[`${name}: largest part at the next start`, 0.8, 's']], async () => {
    const { page, largest } = await startOn(used, address)
    await page.close()
    return [largest / 1000]
  })
  await used.close()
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
const measureFeed = () =>
  measure([['Shop: longest frame while 200 cards scroll', 50, 'ms']], async () => {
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
    const longest = await page.evaluate(scrollThrough, { card: 'drug-tile', wanted: 200 })
    await page.close()
    return [longest]
  })

/** From the tap on the tab until the first of a doctor's 1300 patients are there, and how they scroll. */
const measureContacts = () =>
  measure(
    [
      ["A doctor's 1300 patients after the tap", 1, 's'],
      ['Patients: longest frame while 200 rows scroll', 50, 'ms'],
    ],
    async () => {
      const page = await phoneOf('doctor')
      await page.waitForLoadState('networkidle')
      await makeSlow(page)
      const opening = await page.evaluate(async () => {
        const began = performance.now()
        document.querySelectorAll<HTMLElement>('.tab-bar button')[1].click()
        while (!document.querySelector('.contact-row')) await new Promise(requestAnimationFrame)
        document.body.getBoundingClientRect()
        return performance.now() - began
      })
      await page.waitForLoadState('networkidle')
      const longest = await page.evaluate(scrollThrough, { card: 'contact-row', wanted: 200 })
      await page.context().close()
      return [opening / 1000, longest]
    },
  )

/** What has arrived when the home is built. More may be on its way for later. */
const measureStart = () =>
  measure(
    [
      ['Scripts before home can be used', 90, 'KB'],
      ['Styles before home can be used', 35, 'KB'],
    ],
    async () => {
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
      if (process.argv.includes('--files')) console.table(files.sort((one, other) => other.size - one.size))
      await page.close()
      return ['.js', '.css'].map(kind => files.filter(({ name }) => name.endsWith(kind)).reduce((total, { size }) => total + size, 0))
    },
  )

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
  await page.emulateMedia({ reducedMotion: 'reduce' })
  await page.goto(home)
  await seen(page).getByRole('button').first().waitFor()
  const devtools = await context.newCDPSession(page)
  const visits = async (count: number) => {
    const times: number[] = []
    while (times.length < count) times.push(await visit(page))
    return median(times)
  }
  const heapAfterVisits = async () => {
    await visits(100)
    await devtools.send('HeapProfiler.collectGarbage')
    return (await devtools.send('Runtime.getHeapUsage')).usedSize / KB
  }
  await visit(page)
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: 4 })
  await measure([['Opening a page, processor four times slower', 100, 'ms']], async () => [await visits(9)])
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: 1 })
  await heapAfterVisits()
  await measure([['Heap kept by 100 closed pages', 250, 'KB']], async () => {
    const before = await heapAfterVisits()
    return [(await heapAfterVisits()) - before]
  })
  await page.close()
}

/** Pages that nobody has opened before, on a phone that has just lost its network. */
async function measureWithoutNetwork() {
  const page = await phoneOf('patient')
  await untilKept(page)
  await page.context().setOffline(true)
  const devtools = await page.context().newCDPSession(page)
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: 4 })
  const paths = ['pages/me/about', 'pages/online-shop/address/add', 'pages/me/components/feedBack']
  await measure([['Opening a page for the first time, without a network', 300, 'ms']], async () => [await timeToOpen(page, paths.pop()!)])
  await page.context().close()
}

/** From a tap in a list until the drug's name, price and picture stand on its own page, which nobody has opened before. */
const measureDrug = () =>
  measure([["A drug's page after the tap", 1.5, 's']], async () => {
    const again = await browser.newContext({ ...phone, storageState: await context.storageState() })
    const page = await again.newPage()
    await makeSlow(page)
    await page.goto(`${home}#/pages/online-shop/personalCenter/collection/index`)
    await seen(page).locator('.drug-row img.loaded').first().waitFor({ timeout: 60_000 })
    await page.waitForLoadState('networkidle')
    const took = await page.evaluate(async () => {
      const began = performance.now()
      document.querySelector<HTMLElement>('.drug-row .leads-on')!.click()
      while (!['h1 + p', '.price-item', '.van-swipe img.loaded'].every(part => document.querySelector(`.page.transparent ${part}`))) await new Promise(requestAnimationFrame)
      document.body.getBoundingClientRect()
      return performance.now() - began
    })
    await again.close()
    return [took / 1000]
  })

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
  const texts = ['早上好', '饭前吃还是饭后吃？', '谢谢医生']
  await measure(
    [
      ['A message in a chat, until the doctor reads it', 0.5, 's'],
      ['What the doctor loads with it', 5, 'KB'],
    ],
    async () => {
      const text = texts.pop()!
      bytes = 0
      await seen(patient).getByRole('textbox', { name: '消息' }).fill(text)
      const began = Date.now()
      await seen(patient).getByRole('button', { name: '发送', exact: true }).click()
      await seen(doctor).getByRole('log').getByText(text).last().waitFor()
      const took = Date.now() - began
      await doctor.waitForTimeout(2000)
      return [took / 1000, bytes / KB]
    },
  )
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
  await measure([['Back to a list of 300 orders, until those in sight are renewed', 1, 's']], async () => {
    await openPage(page, 'pages/me/set')
    const back = seen(page).and(page.getByLabel('个人资料')).getByRole('button', { name: '返回' })
    await back.waitFor()
    const renewed = page.waitForResponse(/reserve-order-mst\/list/)
    const began = Date.now()
    await back.click()
    await (await renewed).finished()
    await page.evaluate(() => new Promise(requestAnimationFrame))
    return [(Date.now() - began) / 1000]
  })
  await page.context().close()
}

try {
  const page = await context.newPage()
  await page.goto(home)
  await signIn(page, accounts.patient)
  await openShop(page)
  await page.close()
  const roles = ['patient', 'doctor', 'shop', 'seller'] as const
  // What moves doesn't hang on the time that it takes.
  await Promise.all([...roles.map(name => measureFirstOpening(name, accounts[name])), measureFirstOpening('Online shop', accounts.patient, SHOP)])
  await measureFirstSeconds('Stranger')
  for (const name of roles) await measureFirstSeconds(name, accounts[name])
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
