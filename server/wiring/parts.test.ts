/*
 * Puts `sendParts` behind a real HTTP server and asks it with `fetch`, so status, body and headers
 * are checked as a client gets them. The ten bytes of the file are their own positions, which
 * makes each part easy to verify.
 */
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { expect, test } from 'vitest'
import { sendParts } from './parts'

test('a file is sent whole, or the part of it that is asked for', async () => {
  const server = createServer((request, response) => void sendParts(request, response, Buffer.from('0123456789'), { 'Content-Type': 'audio/mpeg' }))
  await new Promise<void>(resolve => server.listen(0, '127.0.0.1', resolve))
  const ask = async (range: string, more = {}) => {
    const reply = await fetch(`http://127.0.0.1:${(server.address() as AddressInfo).port}`, { headers: { range, ...more } })
    return [reply.status, await reply.text(), reply.headers.get('content-range')]
  }
  // An end beyond the file is cut to 9, and -3 starts at 10 - 3 = 7. A start of 10 lies past the
  // last byte, hence 416. Several ranges or another unit don't match the pattern and get
  // everything.
  const cases: [string, unknown[]][] = [
    ['bytes=0-1', [206, '01', 'bytes 0-1/10']],
    ['bytes=4-', [206, '456789', 'bytes 4-9/10']],
    ['bytes=8-99', [206, '89', 'bytes 8-9/10']],
    ['bytes=-3', [206, '789', 'bytes 7-9/10']],
    ['bytes=10-', [416, '', 'bytes */10']],
    ['bytes=0-1,4-5', [200, '0123456789', null]],
    ['pages=1-2', [200, '0123456789', null]],
  ]
  for (const [range, reply] of cases) expect(await ask(range), range).toEqual(reply)
  // Whoever has a part of a former file gets the whole new one.
  expect(await ask('bytes=4-', { 'if-range': '"former"' })).toEqual([200, '0123456789', null])
  server.close()
})
