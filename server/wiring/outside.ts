import type { IncomingMessage } from 'node:http'
import { readJson } from '@/platform/socket'
import { readBody, type Reply } from './answer'

// What the phone's other apps tell their own servers, such as that something was paid.

type Receive = (body: unknown) => unknown

const receivers = new Map<string, Receive>()

export const receiveOutside = (path: string, receive: Receive) => void receivers.set(path, receive)

/** The answer to another app; nothing when the address is none of theirs. */
export async function answerOutside(request: IncomingMessage, path: string): Promise<Reply | undefined> {
  const receive = request.method === 'POST' ? receivers.get(path) : undefined
  return receive && { body: receive(readJson(String(await readBody(request)))) }
}
