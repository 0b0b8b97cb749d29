import { gzipSync } from 'node:zlib'
import type { Page } from 'playwright-core'
import { accounts, launchBrowser, seen, signIn, startServer } from '../tests/run'

// Measures what users feel: how much is loaded before the home page can be used, how fast a page opens, and whether
// pages that were closed leave anything behind.

const KB = 1000
const figures: { figure: string; measured: string; limit: string; kept: boolean }[] = []
const note = (figure: string, value: number, limit: number, unit: string) =>
  figures.push({ figure, measured: `${value.toFixed(1)} ${unit}`, limit: `${limit} ${unit}`, kept: value <= limit })

const { port, stop } = await startServer()
const browser = await launchBrowser()
const context = await browser.newContext({ viewport: { width: 375, height: 667 } })
context.setDefaultTimeout(20_000)
const home = `http://localhost:${port}/`

async function measureStart() {
  const page = await context.newPage()
  const files: Promise<{ type: string; name: string; size: number }>[] = []
  let usable = false
  page.on('requestfinished', async request => {
    const type = request.resourceType()
    if (usable || (type !== 'script' && type !== 'stylesheet')) return
    files.push(request.response().then(async reply => ({ type, name: request.url().split('/').at(-1)!, size: gzipSync(await reply!.body()).length / KB })))
  })
  await page.goto(home)
  await seen(page).getByRole('button').first().waitFor()
  usable = true
  const loaded = await Promise.all(files)
  const sum = (kind: string) => loaded.filter(({ type }) => type === kind).reduce((total, { size }) => total + size, 0)
  if (process.argv.includes('--files')) console.table(loaded.sort((one, other) => other.size - one.size))
  note('Scripts before home can be used', sum('script'), 90, 'KB')
  note('Styles before home can be used', sum('stylesheet'), 35, 'KB')
  await page.close()
}

/** Opens the settings and goes back; answers the milliseconds until they are drawn. */
async function visit(page: Page) {
  const took = await page.evaluate(async () => {
    const began = performance.now()
    location.hash = '#/pages/me/set'
    while (document.querySelectorAll('.page').length < 2) await new Promise(requestAnimationFrame)
    document.body.getBoundingClientRect()
    return performance.now() - began
  })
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
  note('Opening a page, processor four times slower', times.sort((one, other) => one - other)[4], 100, 'ms')
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: 1 })
  for (let round = 0; round < 200; round++) await visit(page)
  const before = await heap()
  for (let round = 0; round < 200; round++) await visit(page)
  note('Heap kept by 200 closed pages', (await heap()) - before, 500, 'KB')
}

try {
  const page = await context.newPage()
  await page.goto(home)
  await signIn(page, accounts.patient)
  await page.close()
  await measureStart()
  await measurePages()
  console.table(figures)
  process.exitCode = figures.every(({ kept }) => kept) ? 0 : 1
} finally {
  await browser.close()
  stop()
}
