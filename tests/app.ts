import type { Browser, FileChooser, Locator, Page, Route } from 'playwright-core'
import { afterAll, afterEach, beforeAll, expect } from 'vitest'
import type { Endpoint } from '@/common/api'
import { accounts, launchBrowser, logIn, openPage, requestFor, seen, signIn, startServer, type Sent, unread } from './run'

// Drives the built app in a real browser, as its users do.

export { accounts, logIn, openPage, seen, signIn, unread }

let browser: Browser
let port: number
const errors: string[] = []
/** Errors that a test provokes on some machines only: a phone that is cut off asks in its own time. */
const allowed = [/ERR_INTERNET_DISCONNECTED/]
export const allowErrors = (pattern: RegExp) => void allowed.push(pattern)

/** Starts a server with fresh records and a browser for the tests of a file, at an hour that they need. With SHOTS set to a folder, a test that fails leaves a picture of each phone there. */
export function useApp(hour?: string) {
  let stop = () => {}

  beforeAll(async () => {
    ;({ port, stop } = await startServer(undefined, hour))
    browser = await launchBrowser()
  })

  afterEach(async ({ task }) => {
    if (!process.env.SHOTS || task.result?.state !== 'fail') return
    const pages = browser.contexts().flatMap(context => context.pages())
    for (const page of pages) await page.screenshot({ path: `${process.env.SHOTS}/${task.name} ${new URL(page.url()).hostname}.png` }).catch(() => {})
  })

  afterAll(async () => {
    await browser?.close()
    stop()
    expect(
      errors.filter(text => !allowed.some(pattern => pattern.test(text))),
      'errors in the pages',
    ).toEqual([])
  })
}

let tapsSeen = false
/**
 * People tap what they see. Playwright finds a button before the frame that shows it is drawn, from which on the app holds it back for a
 * moment where it can't be taken back.
 */
function tapWhatIsDrawn(page: Page) {
  if (tapsSeen) return
  tapsSeen = true
  const locators: Locator = Object.getPrototypeOf(page.locator('body'))
  const { click } = locators
  locators.click = async function (this: Locator, options) {
    await click.call(this, { ...options, trial: true })
    // A page may be left meanwhile.
    await this.page()
      .evaluate(() => new Promise<void>(resolve => requestAnimationFrame(() => setTimeout(resolve))))
      .catch(() => {})
    if (!options?.trial) await click.call(this, options)
  }
}

/** A phone of its own: another name is another storage and another session. */
export async function openPhone(name: string, { path = '', width = 375, height = 667, worker = false } = {}): Promise<Page> {
  const context = await browser.newContext({
    // It fetches the whole app, which few tests need.
    serviceWorkers: worker ? 'allow' : 'block',
    viewport: { width, height },
    hasTouch: true,
    // Pages that slide and shapes that shine take more of the processor than all else.
    reducedMotion: 'reduce',
    permissions: ['camera', 'microphone', 'geolocation'],
    geolocation: { longitude: 116.39, latitude: 39.9 },
  })
  context.setDefaultTimeout(30_000)
  const page = await context.newPage()
  tapWhatIsDrawn(page)
  for (const step of ['goBack', 'reload'] as const) {
    const make = page[step].bind(page)
    page[step] = async options => {
      await page.evaluate(() => (window as unknown as { historyFollowed?: () => Promise<void> }).historyFollowed?.())
      return make(options)
    }
  }
  page.on('pageerror', error => errors.push(`${name}: ${error.stack || error}`))
  page.on('console', message => message.type() === 'error' && errors.push(`${name}: ${message.text()} ${message.location().url}`))
  await page.goto(`http://${name}.localhost:${port}/${path && `#/${path}`}`)
  return page
}

/** Asks the server in the place of the phone, so that a test can change or lose the answer. The page may have given up the request by then. */
export function fetchHere(route: Route) {
  const { abort, fulfill } = route
  route.abort = code => abort.call(route, code).catch(() => {})
  route.fulfill = answer => fulfill.call(route, answer).catch(() => {})
  return route.fetch({
    url: route
      .request()
      .url()
      .replace(/\/\/[^:]+/, '//127.0.0.1'),
  })
}

/** Does the next request to an address, and loses its answer on the way. */
export async function loseAnswer(page: Page, address: RegExp) {
  await page.route(
    address,
    async route => {
      await fetchHere(route)
      await route.abort()
    },
    { times: 1 },
  )
}

/** Does the next request to an address, and holds its answer back until the test lets go. */
export async function holdAnswer(page: Page, address: RegExp) {
  let release = () => {}
  const released = new Promise<void>(resolve => (release = resolve))
  await page.route(
    address,
    async route => {
      const response = await fetchHere(route)
      await released
      await route.fulfill({ response })
    },
    { times: 1 },
  )
  return release
}

/** Forgets errors that a test provoked on purpose. */
export async function expectErrors(pattern: RegExp) {
  const expected = () => errors.filter(text => pattern.test(text))
  // The browser reports them in its own time.
  await expect.poll(() => expected().length).toBeGreaterThan(0)
  for (const error of expected()) errors.splice(errors.indexOf(error), 1)
}

/** Opens a phone and signs in as one of the seeded accounts. */
export async function phoneOf(account: keyof typeof accounts, options?: Parameters<typeof openPhone>[1]) {
  const page = await openPhone(account.toLowerCase(), options)
  await signIn(page, accounts[account])
  return page
}

/** Waits until so many pages and dialogs are left above the tabs, and the browser's history has followed. */
export const backAt = (page: Page, depth: number) => page.waitForFunction(position => history.state?.position === position, depth)

/** Waits until the page of this title is seen. */
export const arrivesAt = (page: Page, title: string) => expect.poll(() => seen(page).getAttribute('aria-label')).toBe(title)

/** Taps the first button of that name on the page that is seen. Who treats somebody has read what is known of them. */
export const tap = (page: Page, name: string | RegExp) => seen(page).filter({ hasNotText: '正在读取患者的健康信息' }).getByRole('button', { name, exact: true }).first().click()

/** Sends a message in the chat that is seen. */
export async function write(page: Page, text: string) {
  await seen(page).getByRole('textbox', { name: '消息' }).fill(text)
  await tap(page, '发送')
}

/** Waits until the chat that is seen says so. */
export const hears = (page: Page, text: string) => seen(page).getByRole('log').getByText(text).last().waitFor()

/** Puts a phone into a pocket, with the app open, and takes it out again. */
export const pocket = (page: Page, state: 'hidden' | 'visible') =>
  page.evaluate(now => {
    Object.defineProperties(document, { hidden: { value: now === 'hidden', configurable: true }, visibilityState: { value: now, configurable: true } })
    document.dispatchEvent(new Event('visibilitychange'))
  }, state)

/** Chooses pictures for the button that was tapped. */
export async function pickPictures(page: Page, pictures: Parameters<FileChooser['setFiles']>[0]) {
  const [chooser] = await Promise.all([page.waitForEvent('filechooser'), page.getByText('从相册选择').click()])
  await chooser.setFiles(pictures)
}

const desks = { doctor: ['pages/mvrxDoctor/main', '点击上线接诊'], pharmacist: ['pages/mvrxPh/main', '点击上线审方'] } as const
/** Opens the desk, and begins the duty there unless it has begun already. */
export async function goOnDuty(page: Page, duty: keyof typeof desks) {
  const [path, name] = desks[duty]
  await openPage(page, path)
  const [goOn, isOn] = [seen(page).getByRole('button', { name }), seen(page).getByText('在线', { exact: true })]
  await goOn.or(isOn).first().waitFor()
  if (await goOn.count()) await goOn.click()
  await isOn.waitFor()
}

/** Waits until the phone shows the other side of its video call. */
export const seesOther = (page: Page) =>
  expect
    .poll(() =>
      page
        .getByRole('img', { name: '对方画面' })
        .locator('video')
        .evaluate((video: HTMLVideoElement) => video.videoWidth),
    )
    .toBeGreaterThan(0)

let station = 0
/** With SHOTS set to a folder, a road leaves a picture of each of its stations there. */
export async function look(page: Page, name: string) {
  if (process.env.SHOTS) await page.screenshot({ path: `${process.env.SHOTS}/${String(++station).padStart(2, '0')}-${name}.png` })
}

/** Answers the question above all pages. */
export const answer = (page: Page, name = '确定') => page.getByRole('alertdialog').getByRole('button', { name }).click()

/** Sends a request in the name of the phone's user, for steps that a test doesn't look at. */
export async function ask<P extends object, R, Told extends Sent<P>>(page: Page, endpoint: Endpoint<P, R>, param: Told): Promise<R> {
  const reply = await page.evaluate(async ([url, options]) => (await fetch(url, options)).json(), requestFor(endpoint, param))
  if (reply.resultCode) throw new Error(reply.resultMessage)
  return reply.data
}

/** What the local server sent by SMS last. */
export async function smsCode(mobilePhone: string) {
  const text = await (await fetch(`http://localhost:${port}/dev`)).text()
  return text.match(new RegExp(`${mobilePhone}[^<]*　(\\d{6})`))?.[1] ?? ''
}

/** Makes a move that happens outside of the app, if any; answers what its list says then. */
export async function outside(move?: string) {
  const page = await browser.newPage()
  await page.goto(`http://localhost:${port}/dev`)
  if (move) await page.getByRole('button', { name: move, exact: true }).first().click()
  const text = await page.locator('body').innerText()
  await page.close()
  return text
}
