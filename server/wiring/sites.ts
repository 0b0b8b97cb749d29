import type { IncomingMessage, ServerResponse } from 'node:http'
import type { Person } from '../tables/people'
import { callerOf } from './answer'

// Plain web pages in place of the sites that the app shows or shares: partners, documents, landing pages.

interface Site {
  title: string
  /** The page's content as markup; what comes from outside goes through `escape`. */
  body: string
}

/** A page, a picture as SVG, or a file to download. */
type Content = Site | { picture: string } | Buffer

/** What lies at an address, for whoever asks; nothing where that is none of theirs. */
type Show = (url: URL, caller?: Person) => Content | undefined

const sites = new Map<string, Show>()

/** Serves something at an address. */
export const site = (path: string, show: Show) => void sites.set(path, show)

export const escape = (text: string) => text.replace(/[&<>"']/g, character => `&#${character.charCodeAt(0)};`)

const page = ({ title, body }: Site) => `<!doctype html><html lang="zh-CN"><meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1"><title>${escape(title)}</title>
<style>body{max-width:720px;margin:0 auto;padding:20px 18px 48px;color:#333;font:16px/1.75 system-ui,"PingFang SC","Noto Sans CJK SC",sans-serif}
h1{font-size:21px}h2{margin-top:1.8em;font-size:17px}p,li{color:#444}ul,ol{padding-left:1.4em}.card{padding:18px;border-radius:12px;background:#f3f7f4}
.button{display:block;margin:24px 0;padding:12px;border-radius:8px;background:#3ba864;color:#fff;text-align:center;text-decoration:none}</style>
<h1>${escape(title)}</h1>${body}</html>`

/** Answers whether something lies at this address. */
export function sendSite(url: URL, request: IncomingMessage, response: ServerResponse) {
  const found = sites.get(url.pathname)?.(url, callerOf(request))
  if (!found) return false
  const [type, content] = 'body' in found ? ['text/html;charset=UTF-8', page(found)] : 'picture' in found ? ['image/svg+xml', found.picture] : ['application/octet-stream', found]
  response.writeHead(200, { 'Content-Type': type, 'Cache-Control': 'no-store', 'X-Content-Type-Options': 'nosniff' }).end(content)
  return true
}
