/*
 * Sets up the browsers, then runs type check, lint, build and tests in order.
 */
import { browser, run, webKit } from './install.js'

process.env.CHROMIUM = browser()
webKit()
for (const check of ['npx vue-tsc --noEmit', 'npm run lint --silent', 'npx vite build --logLevel warn', 'npx vitest run']) {
  console.log(`\n> ${check}`)
  run(check)
}
