import type { IncomingMessage, OutgoingHttpHeaders, ServerResponse } from 'node:http'

/** Sends a file, or the part of it that is asked for: half of the phones play sound and video only from a server that gives parts. */
export function sendParts({ headers }: IncomingMessage, response: ServerResponse, content: Buffer, about: OutgoingHttpHeaders) {
  const { length } = content
  const [, from, to] = (!headers['if-range'] && headers.range?.match(/^bytes=(\d*)-(\d*)$/)) || []
  if (!from && !to) return response.writeHead(200, { ...about, 'Accept-Ranges': 'bytes' }).end(content)
  const start = from ? Number(from) : Math.max(0, length - Number(to))
  const end = from && to ? Math.min(Number(to), length - 1) : length - 1
  if (start > end) return response.writeHead(416, { 'Content-Range': `bytes */${length}` }).end()
  return response.writeHead(206, { ...about, 'Accept-Ranges': 'bytes', 'Content-Range': `bytes ${start}-${end}/${length}` }).end(content.subarray(start, end + 1))
}
