import { randomUUID } from 'node:crypto'
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import type { IncomingMessage, ServerResponse } from 'node:http'
import type { UploadedFile } from '@/common/records'
import { callerOf, readBody, refuse, result, type Reply } from './answer'
import { suited, text } from './fields'
import { sendParts } from './parts'
import { beginReaders, FOLDER, isEverybodys, mayRead } from './readers'

// The one file server of all platforms. It names each file itself and shows only kinds that a page can't be made of.

const MAX_FILE = 30_000_000
const kinds: Record<string, string> = {
  'image/jpeg': 'jpg',
  'image/png': 'png',
  'image/gif': 'gif',
  'image/webp': 'webp',
  'application/pdf': 'pdf',
  'text/csv': 'csv',
}

mkdirSync(FOLDER, { recursive: true })

export function keepFile(content: Uint8Array, type: string): UploadedFile {
  const extension = Object.hasOwn(kinds, type) ? kinds[type] : refuse('不支持的文件类型')
  const attachId = randomUUID()
  writeFileSync(`${FOLDER}/${attachId}.${extension}`, content)
  beginReaders(attachId)
  return { realAccessUrl: `/files/${attachId}.${extension}`, attachId }
}

/** The path of a file of this server; an address elsewhere would be fetched by whoever reads it. */
export const filePath = suited(text, path => /^\/files\/[\w-]+\.\w+$/.test(path), '文件地址有误')
/** Some of them, with commas between. */
export const filePaths = (most: number) => suited(text, paths => !paths || paths.split(',').every((path, place) => place < most && filePath(path)), '文件数量过多')
/** The same, or one of the app's own pictures. */
export const picture = suited(text, path => !path || /^\/(files|static)(\/[\w-]+)+\.\w+$/.test(path), '图片地址有误')

/** The path of an uploaded file by its id. */
export const storedPath = (attachId: string) => {
  const extension = /^[\w-]+$/.test(attachId) && Object.values(kinds).find(kind => existsSync(`${FOLDER}/${attachId}.${kind}`))
  return extension ? `/files/${attachId}.${extension}` : refuse('图片不存在，请重新上传')
}

/** Where a kept file lies on this machine. */
export const storedFile = (url: string) => `${FOLDER}/${url.split('/').at(-1)}`

/** How large a kept picture is, in pixels; nothing for kinds that tell it elsewhere. */
export function sizeOf(url: string): { imgWidth?: number; imgHeight?: number } {
  const content = readFileSync(storedFile(url))
  if (url.endsWith('.png') && content.length > 24) return { imgWidth: content.readUInt32BE(16), imgHeight: content.readUInt32BE(20) }
  // A JPEG is a row of segments, each with its length; those from C0 on begin the picture, but for three others.
  for (let at = 2; url.endsWith('.jpg') && at + 9 < content.length && content[at] === 0xff; at += 2 + content.readUInt16BE(at + 2)) {
    const kind = content[at + 1]
    if (kind >= 0xc0 && kind <= 0xcf && ![0xc4, 0xc8, 0xcc].includes(kind)) return { imgWidth: content.readUInt16BE(at + 7), imgHeight: content.readUInt16BE(at + 5) }
  }
  return {}
}

export const receiveFile = async (request: IncomingMessage): Promise<Reply> => ({ asker: callerOf(request)?.id, body: await result(() => store(request)) })

/** The app sends a file with two or three texts beside it. */
const MOST_PARTS = 20

/** To take a large form of another kind apart, or one of many parts, would keep all others waiting. */
async function readForm(request: IncomingMessage) {
  const [, boundary] = request.headers['content-type']?.match(/^multipart\/form-data;.*\bboundary="?([\w'()+,./:=?-]+)/i) ?? []
  if (!boundary) return refuse('请求格式错误')
  const body = await readBody(request, MAX_FILE)
  let parts = 0
  for (let at = body.indexOf(boundary); at >= 0; at = body.indexOf(boundary, at + boundary.length)) if (++parts > MOST_PARTS) refuse('请求格式错误')
  const type = `multipart/form-data; boundary="${boundary}"`
  return new Response(new Uint8Array(body), { headers: { 'Content-Type': type } }).formData().catch(() => refuse('请求格式错误'))
}

async function store(request: IncomingMessage) {
  if (!callerOf(request)) return refuse('请先登录', 401)
  const form = await readForm(request)
  const file = form.get('file')
  if (!(file instanceof File)) return refuse('没有收到文件')
  return keepFile(new Uint8Array(await file.arrayBuffer()), file.type)
}

export function sendFile(path: string, request: IncomingMessage, response: ServerResponse) {
  const [, id, extension] = path.match(/^\/files\/([\w-]+)\.(\w+)$/) ?? []
  const type = Object.keys(kinds).find(kind => kinds[kind] === extension)
  const file = `${FOLDER}/${id}.${extension}`
  if (!type || !mayRead(id, callerOf(request)?.id) || !existsSync(file)) return void response.writeHead(404).end()
  // The next person on the phone is another reader: the browser asks each time, and is told that nothing has changed.
  const caching = { 'Cache-Control': isEverybodys(id) ? 'public, max-age=31536000, immutable' : 'private, no-cache', ETag: `"${id}"` }
  if (request.headers['if-none-match'] === caching.ETag) return void response.writeHead(304, caching).end()
  sendParts(request, response, readFileSync(file), { 'Content-Type': type, ...caching, 'X-Content-Type-Options': 'nosniff' })
}
