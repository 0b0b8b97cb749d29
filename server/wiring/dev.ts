import type { IncomingMessage, ServerResponse } from 'node:http'
import { readBody } from './answer'
import { escape } from './sites'

// The page for what happens outside of the app: codes that arrive by SMS, parcels that leave, partners that answer.

interface Section {
  title: string
  /** Rows of text, each with the moves that it offers, or a file to try something with. */
  rows: () => { text: string; file?: string; moves?: Record<string, () => unknown> }[]
}

const sections: Section[] = []
export const devSection = (title: string, rows: Section['rows']) => void sections.push({ title, rows })

const page = () => `<!doctype html><html lang="zh-CN"><meta charset="utf-8"><meta name="viewport" content="width=device-width">
<title>应用之外</title><style>body{font:16px/1.6 system-ui;max-width:720px;margin:2em auto;padding:0 1em;color:#333}
h2{font-size:1.1em;margin-top:2em}li{margin:.4em 0}form{display:inline}button{margin-left:.6em}</style>
<h1>应用之外</h1>${sections
  .map(({ title, rows }, section) => {
    const items = rows().map(({ text, file, moves = {} }) => {
      const buttons = Object.keys(moves).map(
        move =>
          `<form method="post" action="/dev"><input type="hidden" name="move" value="${escape(JSON.stringify([section, text, move]))}"><button>${escape(move)}</button></form>`,
      )
      return `<li>${escape(text)}${file ? ` <a href="${escape(file)}" download>下载</a>` : ''}${buttons.join('')}</li>`
    })
    return `<h2>${escape(title)}</h2><ul>${items.join('') || '<li>暂无</li>'}</ul>`
  })
  .join('')}</html>`

const headers = { 'Content-Type': 'text/html;charset=UTF-8', 'Cache-Control': 'no-store', 'X-Frame-Options': 'DENY' }

/** Makes the moves of its own page, and no others. */
export async function devPage(request: IncomingMessage, response: ServerResponse) {
  if (request.method !== 'POST') return response.writeHead(200, headers).end(page())
  if (request.headers.origin?.replace(/^https?:\/\//, '') !== request.headers.host) return response.writeHead(403).end()
  const [section, text, move] = JSON.parse(new URLSearchParams((await readBody(request)).toString()).get('move') ?? '[]')
  // Rows come and go; the one that was tapped is known by its text.
  const moves = sections[section]?.rows().find(row => row.text === text)?.moves ?? {}
  if (Object.hasOwn(moves, move)) await moves[move]()
  return response.writeHead(303, { Location: '/dev' }).end()
}
