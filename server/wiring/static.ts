/*
 * Answers requests for the app's own files, through Vite's middleware or from `dist`. `appFiles`
 * picks the handler once, when it is called. The one for `dist` turns the address into a path,
 * answers 404 unless that is an existing file of a listed type, and sends it gzipped or through
 * `sendParts`.
 */
import { existsSync, readFileSync, statSync } from 'node:fs'
import type { IncomingMessage, Server, ServerResponse } from 'node:http'
import { extname, join, normalize } from 'node:path'
import { gzipSync } from 'node:zlib'
import { addressOf } from './answer'
import { sendParts } from './parts'

/**
 * A file whose extension is missing here is answered with 404, so a new kind of file needs an
 * entry.
 */
const types: Record<string, string> = {
  '.html': 'text/html;charset=UTF-8',
  '.js': 'text/javascript',
  '.mjs': 'text/javascript',
  '.css': 'text/css',
  '.json': 'application/json',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.gif': 'image/gif',
  '.mp3': 'audio/mpeg',
  '.mp4': 'video/mp4',
  '.wasm': 'application/wasm',
  '.ttf': 'font/ttf',
}

type Serve = (request: IncomingMessage, response: ServerResponse) => unknown

/** Serves the built app, or in development the sources through Vite. */
export async function appFiles(server: Server, development: boolean): Promise<Serve> {
  if (!development) return serveBuild
  const { createServer } = await import('vite')
  const vite = await createServer({ server: { middlewareMode: true, hmr: { server } }, appType: 'spa' })
  return (request, response) => vite.middlewares(request, response)
}

const zipped = new Map<string, Buffer>()

const DAY = 86_400

/** How long a phone may use a file without asking: one that carries its version for good, a picture under a fixed address for a day. */
function keptFor(path: string) {
  if (path.startsWith('/assets/')) return `public, max-age=${365 * DAY}, immutable`
  return path.startsWith('/static/') ? `public, max-age=${DAY}, stale-while-revalidate=${30 * DAY}` : 'no-cache'
}

function serveBuild(request: IncomingMessage, response: ServerResponse) {
  // Decoding comes before normalizing, so that an encoded slash counts too: `/a/..%2Fb.js` becomes
  // `/b.js`.
  const path = normalize(decodeURIComponent(addressOf(request).pathname))
  const file = join('dist', path === '/' ? 'index.html' : path)
  const type = types[extname(file)]
  // `statSync` throws on a missing path, so `existsSync` has to come first.
  if (!file.startsWith('dist/') || !type || !existsSync(file) || !statSync(file).isFile()) return response.writeHead(404).end()
  const lasting = path.startsWith('/assets/')
  const headers: Record<string, string> = { 'Content-Type': type, 'Cache-Control': keptFor(path) }
  const zip = /^(text|application)|svg/.test(type) && request.headers['accept-encoding']?.includes('gzip')
  if (!zip) return sendParts(request, response, readFileSync(file), headers)
  const content = zipped.get(file) ?? gzipSync(readFileSync(file))
  // Names under /assets/ carry their version, so their zipped bytes can be kept while the process
  // runs. Others, such as index.html, are read and zipped anew each time, and show a new build at
  // once.
  if (lasting) zipped.set(file, content)
  return response.writeHead(200, { ...headers, 'Content-Encoding': 'gzip' }).end(content)
}
