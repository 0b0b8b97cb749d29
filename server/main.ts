import { createServer, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import './features'
import { addressOf, reply, type Context } from './wiring/answer'
import { devPage } from './wiring/dev'
import { receiveFile, sendFile } from './wiring/files'
import { everybody, SEED_PASSWORD } from './wiring/people'
import { sendSite } from './wiring/sites'
import { connectSocket } from './wiring/sockets'
import { appFiles } from './wiring/static'

const port = Number(process.env.PORT ?? 8080)
const host = process.env.HOST || '127.0.0.1'

const sendJson = (response: ServerResponse, status: number, body: unknown, headers = {}) =>
  response.writeHead(status, { 'Content-Type': 'application/json;charset=UTF-8', ...headers }).end(JSON.stringify(body))

const server = createServer(async (request, response) => {
  const url = addressOf(request)
  const path = url.pathname
  try {
    if (path.startsWith('/files/')) return void sendFile(path, response)
    if (request.method === 'GET' && sendSite(url, response)) return
    if (path === '/dev') return void (await devPage(request, response))
    const context: Context = { headers: {} }
    const answered = path.endsWith('/common/file/upload') ? await receiveFile(request) : await reply(request, path, context)
    if (answered) return void sendJson(response, 200, answered, context.headers)
    await serveApp(request, response)
  } catch (error) {
    console.error(path, error)
    if (!response.headersSent) response.writeHead(500)
    response.end()
  }
})

const serveApp = await appFiles(server, process.argv.includes('--dev'))
connectSocket(server)

server.on('error', ({ message }) => {
  console.error(`${message}\nPORT chooses another port.`)
  process.exit(1)
})
server.listen(port, host, () => {
  const address = `http://localhost:${(server.address() as AddressInfo).port}`
  console.log(`\n澄禾健康  ${address}    短信验证码等：${address}/dev\n`)
  for (const { mobilePhone, userName, roles } of everybody()) console.log(`  ${mobilePhone}  ${userName}  ${roles.map(({ name }) => name).join('、')}`)
  console.log(`\n  密码均为 ${SEED_PASSWORD}\n`)
})
