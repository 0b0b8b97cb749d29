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

const find = names => names.map(name => spawnSync('which', [name], { encoding: 'utf8' }).stdout?.trim()).find(Boolean)

const browsers = ['chromium-headless-shell', 'chromium', 'chromium-browser', 'google-chrome', '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome']

let listed = false

/** Has Debian's packages installed, where there are such. */
function install(packages) {
  const apt = `${process.getuid?.() === 0 ? '' : 'sudo '}apt-get -qq`
  const quietly = command => execSync(command, { stdio: ['inherit', 'ignore', 'inherit'] })
  console.log(`Installing ${packages}`)
  try {
    if (!listed) quietly(`${apt} update`)
    listed = true
    quietly(`${apt} install -y --no-install-recommends ${packages}`)
  } catch {
    console.log(`Couldn't install ${packages}`)
  }
}

/** The tests' browser: CHROMIUM, or Debian's without windows, which needs the least, or another one on the path. */
export function browser() {
  if (process.env.CHROMIUM) return process.env.CHROMIUM
  if (!find([browsers[0]])) install(`${browsers[0]} fonts-noto-cjk`)
  if (!find(browsers)) install('chromium fonts-noto-cjk')
  return find(browsers) ?? ''
}

/** The engine of iPhones, for the one test that drives it. */
export function webKit() {
  if (find(['WebKitWebDriver']) && find(['Xvfb'])) return
  install('webkit2gtk-driver xvfb')
  if (!find(['WebKitWebDriver'])) console.log('The test in WebKit is skipped.')
}
