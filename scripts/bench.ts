import { gzipSync } from 'node:zlib'
import type { CDPSession, Page } from 'playwright-core'
import { launchBrowser, startServer } from '../tests/run'

// Measures what users feel: how much is loaded before the home page can be used, how fast a page opens, and whether
// pages that were closed leave anything behind.

const KB = 1000
const figures: { figure: string; measured: string; limit: string; kept: boolean }[] = []
const note = (figure: string, value: number, limit: number, unit: string) =>
  figures.push({ figure, measured: `${value.toFixed(1)} ${unit}`, limit: `${limit} ${unit}`, kept: value <= limit })

const { port, stop } = await startServer()
const browser = await launchBrowser()
const page = await (await browser.newContext({ viewport: { width: 375, height: 667 } })).newPage()
const devtools = await page.context().newCDPSession(page)

const loaded = { script: 0, stylesheet: 0 }
page.on('response', async response => {
  const type = response.request().resourceType()
  if (type === 'script' || type === 'stylesheet') loaded[type] += gzipSync(await response.body()).length / KB
})
await page.goto(`http://localhost:${port}/`)
await page.locator('.page:not(.covered)').waitFor()
await page.waitForLoadState('networkidle')
note('Scripts before home can be used', loaded.script, 90, 'KB')
note('Styles before home can be used', loaded.stylesheet, 35, 'KB')

const PATH = 'pages/me/components/role'

/** Opens a page by its address and goes back; answers the milliseconds until it is drawn. */
async function visit(target: Page, path: string) {
  const took = await target.evaluate(async address => {
    const began = performance.now()
    const before = document.querySelectorAll('.page').length
    location.hash = address
    while (document.querySelectorAll('.page').length === before) await new Promise(requestAnimationFrame)
    document.body.getBoundingClientRect()
    return performance.now() - began
  }, `#/${path}`)
  await target.goBack()
  await target.waitForFunction(() => document.querySelectorAll('.page').length === 1)
  return took
}

const heap = async (session: CDPSession) => {
  await session.send('HeapProfiler.collectGarbage')
  return ((await session.send('Runtime.getHeapUsage')).usedSize as number) / KB
}

await visit(page, PATH)
await devtools.send('Emulation.setCPUThrottlingRate', { rate: 4 })
const times: number[] = []
for (let round = 0; round < 9; round++) times.push(await visit(page, PATH))
note('Opening a page, processor four times slower', times.sort((one, other) => one - other)[4], 100, 'ms')
await devtools.send('Emulation.setCPUThrottlingRate', { rate: 1 })

for (let round = 0; round < 20; round++) await visit(page, PATH)
const before = await heap(devtools)
for (let round = 0; round < 200; round++) await visit(page, PATH)
note('Heap kept by 200 closed pages', (await heap(devtools)) - before, 500, 'KB')

console.table(figures)
await browser.close()
stop()
process.exitCode = figures.every(({ kept }) => kept) ? 0 : 1
