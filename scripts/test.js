import { browser, run } from './install.js'

process.env.CHROMIUM = browser()
for (const check of ['npx vue-tsc --noEmit', 'npx eslint . --max-warnings 0', 'npx vite build --logLevel warn', 'npx vitest run']) {
  console.log(`\n> ${check}`)
  run(check)
}
