import { execSync, spawnSync } from 'node:child_process'
import { existsSync, readFileSync, writeFileSync } from 'node:fs'

export const run = command => execSync(command, { stdio: 'inherit' })

/** Installs the packages where they are missing or older than the lock file. */
const lock = readFileSync('package-lock.json', 'utf8')
const mark = 'node_modules/.installed'
if (!existsSync(mark) || readFileSync(mark, 'utf8') !== lock) {
  run('npm ci --no-audit --no-fund --loglevel=error')
  writeFileSync(mark, lock)
}

const browsers = ['chromium', 'chromium-browser', 'google-chrome', '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome']
const findBrowser = () => process.env.CHROMIUM ?? browsers.map(name => spawnSync('which', [name], { encoding: 'utf8' }).stdout?.trim()).find(Boolean)

/** The tests' browser: CHROMIUM, or the one on the path, or Debian's, installed now. */
export function browser() {
  if (!findBrowser()) {
    const sudo = process.getuid?.() === 0 ? '' : 'sudo '
    run(`${sudo}apt-get update -qq && ${sudo}apt-get install -y -qq chromium fonts-noto-cjk`)
  }
  return findBrowser()
}
