/*
 * Starts the HTTP server and leads each request to whoever answers it. Features and seeds are
 * loaded for their effects, seeding is closed, then the app's files and the sockets are attached,
 * and listening comes last. serve tries stored files, sites and the dev page before the JSON
 * answers, and what nobody answers goes to the app.
 */
import { readFileSync } from 'node:fs'
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { setTimeout as pause } from 'node:timers/promises'
import { gzipSync } from 'node:zlib'
import './features'
import './seeds'
import { SEED_PASSWORD } from './seeds/people'
import { endSeeding } from './tables/ids'
import { addressOf, reply } from './wiring/answer'
import { devPage } from './wiring/dev'
import { receiveFile, sendFile } from './wiring/files'
import { guarded } from './wiring/guard'
import { tellOfFiles } from './wiring/readers'
import { answerOutside } from './wiring/outside'
import { sendSite } from './wiring/sites'
import { connectSocket } from './wiring/sockets'
import { appFiles } from './wiring/static'

// Has to finish before endSeeding, hence the await. Any value that is not empty switches it on,
// even 0.
if (process.env.BUSY_YEAR) await import('./seeds/busyYear')
endSeeding()

/**
 * PORT=0 lets the system pick a free port; the start message therefore reads the real one from the
 * server.
 */
const port = Number(process.env.PORT ?? 8080)
const host = process.env.HOST || '127.0.0.1'

/** On a poor network answers are late by up to so many ms. */
const latest = Number(process.env.LATE ?? 0)

/** From this size on an answer travels compressed, as long as the phone takes it. */
const LARGE = 1000

function sendJson(request: IncomingMessage, response: ServerResponse, text: string) {
  // The length counts characters, not bytes: 900 Chinese characters go out plain although they are
  // about 2700 bytes.
  const zip = text.length > LARGE && request.headers['accept-encoding']?.includes('gzip')
  response
    .writeHead(200, { 'Content-Type': 'application/json;charset=UTF-8', Date: new Date().toUTCString(), ...(zip && { 'Content-Encoding': 'gzip' }) })
    .end(zip ? gzipSync(text) : text)
}

async function serve(request: IncomingMessage, response: ServerResponse) {
  const url = addressOf(request)
  const path = url.pathname
  if (path.startsWith('/files/')) return void sendFile(path, request, response)
  if (request.method === 'GET' && sendSite(url, request, response)) return
  if (path === '/dev') return void (await devPage(request, response))
  // An upload goes to receiveFile alone. For other paths reply is asked only if answerOutside
  // returns null or undefined.
  const answered = path.endsWith('/common/file/upload') ? await receiveFile(request) : ((await answerOutside(request, path)) ?? (await reply(request, path)))
  if (!answered) return void (await serveApp(request, response))
  if (answered.cookie) response.setHeader('Set-Cookie', answered.cookie)
  const text = JSON.stringify(answered.body)
  // Who has just signed in asked as a stranger.
  if (!answered.cookie) tellOfFiles(text, answered.asker)
  // With LATE=400 each JSON answer waits between 0 and just under 400 ms. Files, sites and app
  // pages are not delayed.
  if (latest) await pause(Math.random() * latest)
  sendJson(request, response, text)
}

const server = createServer((request, response) => {
  // Once headers are out the status can no longer change, so the connection is cut instead.
  const giveUp = () => (response.headersSent ? response.destroy() : response.writeHead(500).end())
  void guarded(() => serve(request, response), giveUp)
})

/**
 * serve uses this constant, so it must be set before listen lets the first request in.
 */
const serveApp = await appFiles(server, process.argv.includes('--dev'))
connectSocket(server)

// A port already in use is reported here, as an event and not as an exception from listen.
server.on('error', ({ message }) => {
  console.error(`${message}\nPORT chooses another port.`)
  process.exit(1)
})
/** As the README tells them. */
const accounts = readFileSync('README.md', 'utf8').match(/^\| 1.*$/gm) ?? []

server.listen(port, host, () => {
  const address = `http://localhost:${(server.address() as AddressInfo).port}`
  console.log(`\n澄禾健康  ${address}    短信验证码等：${address}/dev\n\n${accounts.join('\n')}\n\n密码均为 ${SEED_PASSWORD}\n`)
})
