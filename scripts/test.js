import { browser, run, webKit } from './install.js'

process.env.CHROMIUM = browser()
webKit()
for (const check of ['npx vue-tsc --noEmit', 'npx eslint . --max-warnings 0', 'npx vite build --logLevel warn', 'npx vitest run']) {
  console.log(`\n> ${check}`)
  run(check)
}
