import type { IncomingMessage } from 'node:http'
import type { Endpoint } from '@/common/api'
import { signatureOf, type ApiEnvelope } from '@/common/envelope'
import type { PageResult } from '@/common/records'
import { personOf, type Person } from './people'
import { signedInUser } from './sessions'

/** What a handler throws to refuse a request, in words for the user. */
export class Refusal extends Error {
  constructor(
    message: string,
    readonly code = 1,
  ) {
    super(message)
  }
}

export function refuse(message: string, code?: number): never {
  throw new Refusal(message, code)
}

export interface Context {
  /** Headers to send with the reply, such as the session's cookie. */
  headers: Record<string, string>
}

type Handler = (param: never, caller: Person | undefined, context: Context) => unknown
interface Answer {
  handle: Handler
  open: boolean
  success: number
}

const answers = new Map<string, Answer>()

function register(endpoint: Pick<Endpoint<never, unknown>, 'address' | 'method' | 'via'>, handle: Handler, open: boolean) {
  answers.set(`${endpoint.method} ${endpoint.address}`, { handle, open, success: endpoint.via === '$mkbsRequest' ? 1 : 0 })
}

/** The endpoint's result, or nothing where that is null. */
type Given<R> = R | ([R] extends [null] ? void : never)

/** Answers an endpoint for the person who signed in; nobody else gets this far. */
export const answer = <P, R>(endpoint: Endpoint<P, R>, handle: (param: P, caller: Person, context: Context) => Given<R> | Promise<Given<R>>) =>
  register(endpoint, handle as Handler, false)

/** Answers an endpoint for everybody, signed in or not. */
export const answerAnyone = <P, R>(endpoint: Endpoint<P, R>, handle: (param: P, caller: Person | undefined, context: Context) => Given<R> | Promise<Given<R>>) =>
  register(endpoint, handle as Handler, true)

export const MAX_BODY = 2_000_000

/** The address that a request names. Put together as text, since one that begins with "//" would count as another host. */
export const addressOf = ({ url = '/' }: IncomingMessage) => new URL(`http://local${url}`)

export async function readBody(request: IncomingMessage, limit = MAX_BODY) {
  const chunks: Buffer[] = []
  let size = 0
  for await (const chunk of request) {
    size += chunk.length
    if (size > limit) refuse('请求过大')
    chunks.push(chunk)
  }
  return Buffer.concat(chunks)
}

async function readEnvelope(request: IncomingMessage): Promise<ApiEnvelope> {
  const header = request.headers['x-envelope']
  const text = typeof header === 'string' ? decodeURIComponent(header) : (await readBody(request)).toString()
  let envelope: ApiEnvelope
  try {
    envelope = JSON.parse(text)
  } catch {
    return refuse('请求格式错误')
  }
  if (!envelope?.param || signatureOf(envelope) !== envelope.sign) refuse('签名错误')
  return envelope
}

/** Who signed in on the phone that asks. */
export function callerOf(request: IncomingMessage) {
  const person = personOf(signedInUser(request))
  return person?.isClosed ? undefined : person
}

/** Answers a request to the servers; nothing when no feature knows the address. */
export async function reply(request: IncomingMessage, path: string, context: Context) {
  const found = answers.get(`${request.method} ${path}`)
  if (!found) return undefined
  return result(async () => {
    const { param } = await readEnvelope(request)
    const caller = callerOf(request)
    if (!caller && !found.open) refuse('请先登录', 401)
    return found.handle(param as never, caller, context)
  }, found.success)
}

/** Wraps what a step gives, or why it refused, as the app's platforms do. */
export async function result(step: () => unknown, success = 0) {
  try {
    const data = await step()
    return { resultCode: success, resultMessage: '', code: success, message: '', data: data ?? null }
  } catch (error) {
    if (!(error instanceof Refusal)) console.error(error)
    const { message, code } = error instanceof Refusal ? error : new Refusal('服务器出错了', 500)
    return { resultCode: code, resultMessage: message, code, message, data: null }
  }
}

/** Cuts one page out of a list, in the words of every platform. Page size 0 asks for the whole list. */
export function pageOf<T>(rows: T[], query: { pageNo?: number; pageSize?: number; current?: number; size?: number }): Required<PageResult<T>> {
  const size = Number(query.pageSize ?? query.size ?? 10) || rows.length || 1
  const currentPage = Number(query.pageNo ?? query.current) || 1
  const dataList = rows.slice((currentPage - 1) * size, currentPage * size)
  return {
    dataList,
    records: dataList,
    currentPage,
    maxPage: Math.ceil(rows.length / size),
    totalCount: rows.length,
    totalResults: rows.length,
    total: rows.length,
  }
}
