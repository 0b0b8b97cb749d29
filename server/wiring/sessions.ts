import { createHmac, randomBytes, timingSafeEqual } from 'node:crypto'
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import type { IncomingMessage } from 'node:http'
import { personOf } from './people'

// The acting person of a request. A signed cookie outlives a restart of the server.

const FOLDER = process.env.DATA ?? '.data'
const SECRET = `${FOLDER}/session-secret`
mkdirSync(FOLDER, { recursive: true })
if (!existsSync(SECRET)) writeFileSync(SECRET, randomBytes(32).toString('hex'), { mode: 0o600 })
const secret = readFileSync(SECRET)

const sign = (userId: string) => createHmac('sha256', secret).update(`${userId} ${personOf(userId)?.passwordChanges ?? 0}`).digest('hex')

const cookie = (value: string, seconds: number) => `session=${value}; Path=/; HttpOnly; SameSite=Lax; Max-Age=${seconds}`

export const openSession = (userId: string) => ({ 'Set-Cookie': cookie(`${userId}.${sign(userId)}`, 30 * 86_400) })
/** The last requests of a log-out, such as a doctor's going off duty, still arrive in the person's name. */
export const endSession = (userId: string) => ({ 'Set-Cookie': cookie(`${userId}.${sign(userId)}`, 5) })

export function signedInUser(request: Pick<IncomingMessage, 'headers'>) {
  const [, userId, signature] = request.headers.cookie?.match(/(?:^|; )session=([^.;]+)\.(\w+)/) ?? []
  if (!userId) return undefined
  const expected = sign(userId)
  return signature.length === expected.length && timingSafeEqual(Buffer.from(signature), Buffer.from(expected)) ? userId : undefined
}
