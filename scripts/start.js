/*
 * Builds the app with Vite, then starts the local server.
 */
import { run } from './install.js'

run('npx vite build --logLevel warn')
run('npx tsx server/main.ts')
