import { spawn } from 'node:child_process'
import { existsSync } from 'node:fs'
import { createServer, type AddressInfo } from 'node:net'
import { setTimeout as pause } from 'node:timers/promises'
import { onTestFinished } from 'vitest'

// Drives the browser engine of iPhones, in the build that Debian has of it. It speaks WebDriver and draws on a screen in memory.

const DRIVER = '/usr/bin/WebKitWebDriver'
const SCREEN = '/usr/bin/Xvfb'
export const hasWebKit = existsSync(DRIVER) && existsSync(SCREEN)

/** Finds what has this name and can be tapped or filled, in the newest dialog or on the page that is seen, once all stands still. */
const byName = `const [name] = arguments
  if (document.getAnimations().length) return
  const places = document.querySelectorAll('[role$=dialog], .page:not(.covered)')
  const controls = [...places].flatMap(place => [...place.querySelectorAll('button, input, textarea, [role=checkbox]')])
  return controls.findLast(control => [control.ariaLabel, control.placeholder, control.innerText?.trim()].includes(name) && control.checkVisibility() && !control.disabled)`

const freePort = () =>
  new Promise<number>(resolve => {
    const probe = createServer().listen(0, '127.0.0.1', () => {
      const { port } = probe.address() as AddressInfo
      probe.close(() => resolve(port))
    })
  })

/** A phone of that kind for one test, which shows the address. Each step is tried until it can be done. */
export async function openWebKit(address: string) {
  const start = (program: string, values: string[], env = {}) => {
    const child = spawn(program, values, { env: { ...process.env, ...env }, stdio: ['ignore', 'pipe', 'ignore'] })
    onTestFinished(() => void child.kill())
    return child
  }
  const display = await new Promise<string>(resolve => start(SCREEN, ['-displayfd', '1', '-nolisten', 'tcp']).stdout!.once('data', number => resolve(`:${String(number).trim()}`)))
  const port = await freePort()
  start(DRIVER, [`--port=${port}`], { DISPLAY: display })

  async function ask<T>(path: string, body?: object, method = body ? 'POST' : 'GET') {
    const reply = await fetch(`http://127.0.0.1:${port}/session${path}`, { method, body: body && JSON.stringify(body) })
    const { value } = (await reply.json()) as { value: T & { message?: string } }
    if (!reply.ok) throw new Error(value.message)
    return value
  }

  async function patiently<T>(step: () => Promise<T>) {
    for (const end = Date.now() + 30_000; ; await pause(100)) {
      try {
        return await step()
      } catch (error) {
        if (Date.now() > end) throw error
      }
    }
  }

  const options = { args: ['--automation', '--full-screen'] }
  const { sessionId } = await patiently(() => ask<{ sessionId: string }>('', { capabilities: { alwaysMatch: { 'webkitgtk:browserOptions': options } } }))
  const at = `/${sessionId}`
  const run = <T>(script: string, ...args: unknown[]) => ask<T>(`${at}/execute/sync`, { script, args })
  const find = async (name: string) => {
    const found = await run<Record<string, string> | null>(byName, name)
    if (!found) throw new Error(`Nothing is called ${name}`)
    return found
  }
  const element = async (name: string, act: string, value: object) => ask(`${at}/element/${Object.values(await find(name))[0]}/${act}`, value)
  onTestFinished(() => ask(at, undefined, 'DELETE'))
  await ask(`${at}/window/rect`, { x: 0, y: 0, width: 375, height: 667 })
  await ask(`${at}/url`, { url: address })

  return {
    run,
    /** The browser's own step back, as by a swipe. */
    back: () => ask(`${at}/back`, {}),
    tap: (name: string) => patiently(() => element(name, 'click', {})),
    fill: (name: string, text: string) => patiently(() => element(name, 'value', { text })),
    /** A quick row of taps, which waits for nothing in between. */
    tapInRow: (name: string, times: number) =>
      patiently(async () => {
        const tapped = ['pointerDown', 'pause', 'pointerUp', 'pause'].map((type, step) => ({ type, button: 0, duration: 40 * step }))
        const actions = [{ type: 'pointerMove', origin: await find(name), x: 0, y: 0 }, ...Array(times).fill(tapped).flat()]
        await ask(`${at}/actions`, { actions: [{ type: 'pointer', id: 'finger', parameters: { pointerType: 'touch' }, actions }] })
      }),
    /** Runs a script in the web page that the app shows. */
    inFrame: (script: string) =>
      patiently(async () => {
        await ask(`${at}/frame`, { id: await run('return document.querySelector("iframe")') })
        await run(script).finally(() => ask(`${at}/frame`, { id: null }))
      }),
  }
}
