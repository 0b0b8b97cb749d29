import { spawn } from 'node:child_process'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { chromium } from 'playwright-core'

/** Starts the local server with fresh records, on a free port. */
export async function startServer() {
  const data = mkdtempSync(join(tmpdir(), 'app-'))
  const development = process.env.APP_DEV ? ['--dev'] : []
  const server = spawn('node_modules/.bin/tsx', ['server/main.ts', ...development], { env: { ...process.env, PORT: '0', DATA: data }, stdio: ['ignore', 'pipe', 'inherit'] })
  const port = await new Promise<number>((resolve, reject) => {
    server.stdout.on('data', text => {
      const found = String(text).match(/localhost:(\d+)/)
      if (found) resolve(Number(found[1]))
    })
    server.on('exit', () => reject(new Error('The server ended before it was ready')))
  })
  const stop = () => {
    server.kill()
    rmSync(data, { recursive: true, force: true })
  }
  return { port, stop }
}

/** The tests' browser, with a camera that shows a moving test picture. */
export const launchBrowser = () =>
  chromium.launch({
    executablePath: process.env.CHROMIUM ?? '/usr/bin/chromium',
    args: ['--use-fake-device-for-media-stream', '--use-fake-ui-for-media-stream', '--disable-background-networking', '--disable-component-update'],
  })
