import { spawn } from 'node:child_process'
import { existsSync, mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { chromium, type Page } from 'playwright-core'
import type { Rewriting } from '@/common/agreed'
import { placed, type Endpoint } from '@/common/api'
import { formatDate, toDate } from '@/common/dates'
import { buildEnvelope, type Param } from '@/common/envelope'
import type { HealthRead } from '@/common/health'

const begun = new Date()
/** How much later it would have to be, in ms, for the tests to begin at an hour. A server that starts again goes on by the same clock. */
const aheadFor = (hour: string) => toDate(`${formatDate(begun, 'yyyy-MM-dd')} ${hour}`).getTime() - begun.getTime()

/** Starts the local server with fresh records, on a free port; in the folder of another it knows who has signed in there. With an hour, such as "23:50", its clock begins there. */
export async function startServer(folder?: string, hour = process.env.AT) {
  const data = folder ?? mkdtempSync(join(tmpdir(), 'app-'))
  const development = process.env.APP_DEV ? ['--dev'] : []
  const clock = hour ? ['--import', './tests/clock.ts'] : []
  const env = { ...process.env, PORT: '0', DATA: data, AHEAD: hour && String(aheadFor(hour)) }
  const server = spawn(process.execPath, ['--import', 'tsx', ...clock, 'server/main.ts', ...development], { env, stdio: ['ignore', 'pipe', 'inherit'] })
  const port = await new Promise<number>((resolve, reject) => {
    server.stdout.on('data', text => {
      const found = String(text).match(/localhost:(\d+)/)
      if (found) resolve(Number(found[1]))
    })
    server.on('exit', () => reject(new Error('The server ended before it was ready')))
  })
  const stop = () => {
    server.kill()
    if (!folder) rmSync(data, { recursive: true, force: true })
  }
  return { port, data, stop }
}

/** What a request may say: older apps name no version of what they write anew. */
export type Sent<P> = P extends Rewriting ? Omit<P, keyof Rewriting> & Partial<Rewriting> : P

/** Tests order in the place of the app, without having read what it shows. */
export const unread = {} as HealthRead

/** A request as the app sends it: its address, and what `fetch` takes beside it. */
export function requestFor<P extends object, R, Told extends Sent<P>>(
  endpoint: Endpoint<P, R>,
  param: Told,
): [address: string, options: RequestInit & { headers: Record<string, string> }] {
  const { method } = endpoint
  const { address, param: sent } = placed(endpoint, param)
  return [address, { method, headers: {}, body: method === 'GET' ? undefined : JSON.stringify(buildEnvelope(sent as Param)) }]
}

/** The tests' browser, with a camera that shows a moving test picture. One without windows of its own needs the least. */
export const launchBrowser = () =>
  chromium.launch({
    executablePath: process.env.CHROMIUM || ['/usr/bin/chromium-headless-shell', '/usr/bin/chromium'].find(existsSync),
    args: [
      '--use-fake-device-for-media-stream',
      '--use-fake-ui-for-media-stream',
      '--disable-gpu',
      // The address bar's own web page costs as much as the app. The others are Playwright's, whose list this one replaces.
      '--disable-features=WebUIOmniboxAimPopup,PaintHolding,HttpsUpgrades,DestroyProfileOnBrowserClose,AvoidUnnecessaryBeforeUnloadCheckSync',
    ],
  })

/** The seeded accounts; all have the password 123456. */
export const accounts = {
  patient: '13800000001',
  newcomer: '13800000002',
  doctor: '13800000011',
  secondDoctor: '13800000051',
  doctorWithoutSeal: '13800000012',
  doctorAndPatient: '13800000056',
  assistant: '13800000013',
  clerk: '13800000014',
  pharmacist: '13800000021',
  colleague: '13800000022',
  shop: '13800000031',
  manager: '13800000032',
  seller: '13800000041',
}

/** The page that is seen, once all stand still: covered pages stay in the document, and the frame of a leaving one still takes taps. */
export const seen = (page: Page) => page.locator('body:not(:has(.page-enter-active, .page-leave-active)) .page:not(.covered)').last()

/** Asks for the log-in, whatever comes of it. */
export async function logIn(page: Page, mobilePhone: string, password = '123456') {
  await page.evaluate(() => void (location.hash = '#/pages/user/login'))
  await seen(page).getByPlaceholder('手机号').fill(mobilePhone)
  await seen(page).getByPlaceholder('密码').fill(password)
  await seen(page).getByRole('checkbox', { name: '同意用户协议和隐私政策' }).click()
  await seen(page).getByRole('button', { name: '登录', exact: true }).click()
}

export async function signIn(page: Page, mobilePhone: string, password?: string) {
  await logIn(page, mobilePhone, password)
  await page.waitForFunction(() => !location.hash.includes('login'))
}

/** Opens a page by its address, once the browser's history has followed the step that left it before. */
export async function openPage(page: Page, path: string) {
  const hash = `#/${path}`
  await page.waitForFunction(wanted => location.hash !== wanted, hash)
  await page.evaluate(wanted => void (location.hash = wanted), hash)
}

/** Waits until the server's version of the app lies on the phone as a whole. */
export const untilKept = (page: Page) =>
  page.evaluate(async () => {
    const served = await (await fetch('/files.json', { cache: 'no-store' })).text()
    while ((await (await caches.match('/files.json'))?.text()) !== served) await new Promise(resolve => setTimeout(resolve, 100))
  })
