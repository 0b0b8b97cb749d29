import type { IncomingMessage } from 'node:http'
import { isInAddress, type Endpoint } from '@/common/api'
import { signatureOf, type ApiEnvelope } from '@/common/envelope'
import type { CountedPage, MallPage, PageResult } from '@/common/records'
import { personOf, type Person } from '../tables/people'
import { record, type Fields, type Read, type Reader } from './fields'
import { once } from './once'
import { isMissing, NO_ROUTE, plainly } from './plain'
import { checkFiles } from './readers'
import { refuse, Refusal } from './refusal'
import { Session } from './sessions'

export { forbid, gone, refuse } from './refusal'

/** The endpoint's result, or nothing where that is null. */
type Given<Result> = Result | ([Result] extends [null] ? void : never)

/**
 * Readers for fields that the endpoint has, and for no others. Any text may be read as such, or as the number that it holds; a
 * record may be read in part.
 */
type FieldsOf<Param> = { [Name in FieldOf<Param>]?: Reader<Wide<ValueOf<Param, Name>> | undefined> }
type Wide<Value> = Value extends string
  ? string | number
  : Value extends (infer Item)[]
    ? Wide<Item>[]
    : Value extends object
      ? { [Name in keyof Value]?: Wide<Value[Name]> }
      : Value

/**
 * What a handler tells beside the fields that its endpoint has, four levels deep: a record's fields that only the server may know have
 * to be taken off. Functions between the record and its handler leave their answer's type to the compiler, or it learns nothing of them.
 */
type Surplus<Told, Result, Depth extends 0[] = []> = Depth['length'] extends 4
  ? never
  : Told extends readonly (infer Item)[]
    ? Surplus<Item, ItemOf<Result>, [...Depth, 0]>
    : Told extends object
      ? [Extract<Result, object>] extends [never]
        ? never
        : { [Name in keyof Told & string]-?: Name extends FieldOf<Result> ? Surplus<Told[Name], ValueOf<Result, Name>, [...Depth, 0]> : Name }[keyof Told & string]
      : never
type ItemOf<Result> = Result extends readonly (infer Item)[] ? Item : never
type FieldOf<Result> = Result extends object ? keyof Result : never
type ValueOf<Result, Name> = Result extends object ? (Name extends keyof Result ? Result[Name] : never) : never
/** The compiler names what is too much. */
type Declared<Told, Result> = [Surplus<Awaited<Told>, Result>] extends [never] ? unknown : { isNotDeclared: Surplus<Awaited<Told>, Result> }

type Answered<Result> = Given<Result> | Promise<Given<Result>>
type Handle<Param, Told, Caller> = (param: Param, caller: Caller, session: Session) => Told

interface Answering<Caller> {
  <Param, Result, Told extends Answered<Result>>(endpoint: Endpoint<Param, Result>, handle: Handle<object, Told, Caller> & Declared<Told, Result>): void
  <Param, Result, F extends FieldsOf<Param>, Told extends Answered<Result>>(
    endpoint: Endpoint<Param, Result>,
    fields: F & Record<Exclude<keyof F, FieldOf<Param>>, never>,
    handle: Handle<Read<F>, Told, Caller> & Declared<Told, Result>,
  ): void
}

interface Answer {
  read: Reader<unknown>
  handle: Handle<unknown, unknown, Person | undefined>
  open: boolean
  /** What a request asks with stands in its address, or some of it. */
  inAddress: boolean
  signed: boolean
  subject?: string
  success: number
}

const answers = new Map<string, Answer>()
/** Answers to addresses that name some of their parameters. */
const patterns: { pattern: RegExp; answer: Answer }[] = []

function answering<Caller>(open: boolean) {
  const register = ({ method, address, via, subject }: Endpoint<never, unknown>, ...given: [Answer['handle']] | [Fields, Answer['handle']]) => {
    const [fields, handle] = given.length === 2 ? given : [{}, ...given]
    const answer = {
      read: record(fields),
      handle,
      open,
      inAddress: isInAddress(method) || address.includes('=:'),
      signed: method !== 'GET',
      subject,
      success: via === '$mkbsRequest' ? 1 : 0,
    }
    const asked = `${method} ${address.split('?')[0]}`
    if (asked.includes('/:')) patterns.push({ pattern: new RegExp(`^${asked.replace(/\/:(\w+)/g, '/(?<$1>[^/]+)')}$`), answer })
    else answers.set(asked, answer)
  }
  return register as unknown as Answering<Caller>
}

/**
 * Answers an endpoint for the person who signed in; nobody else gets this far. The handler sees those fields of the request
 * that it names, each as its reader takes it.
 */
export const answer = answering<Person>(false)
/** Answers an endpoint for everybody, signed in or not. */
export const answerAnyone = answering<Person | undefined>(true)

export const MAX_BODY = 2_000_000
/** Whoever isn't signed in has little to say, and can't fill the server with more. */
const STRANGERS_BODY = 20_000

/** The address that a request names. Whatever stands there counts as a path, so that it can always be read. */
export const addressOf = ({ url = '' }: IncomingMessage) => new URL(`http://local/${url.replace(/^\//, '')}`)

export async function readBody(request: IncomingMessage, longest = MAX_BODY) {
  const isStranger = !callerOf(request)
  const limit = isStranger ? STRANGERS_BODY : longest
  const chunks: Buffer[] = []
  let size = 0
  for await (const chunk of request) {
    size += chunk.length
    if (size > limit) return isStranger ? refuse('请先登录', 401) : refuse('请求过大')
    chunks.push(chunk)
  }
  return Buffer.concat(chunks)
}

async function readEnvelope(request: IncomingMessage): Promise<ApiEnvelope> {
  const body = await readBody(request)
  let envelope: ApiEnvelope
  try {
    envelope = JSON.parse(body.toString())
  } catch {
    return refuse('请求格式错误')
  }
  return envelope?.param && signatureOf(envelope) === envelope.sign ? envelope : refuse('签名错误')
}

function decoded(named: Record<string, string>) {
  try {
    return Object.fromEntries(Object.entries(named).map(([name, value]) => [name, decodeURIComponent(value)]))
  } catch {
    return refuse('请求格式错误')
  }
}

/** What a request asks with, once its signature fits. */
async function readParam(request: IncomingMessage, { signed, inAddress }: Answer, named: Record<string, string>) {
  const param = signed ? (await readEnvelope(request)).param : {}
  return inAddress ? { ...Object.fromEntries(addressOf(request).searchParams), ...decoded(named), ...param } : param
}

function find(asked: string) {
  const answer = answers.get(asked)
  if (answer) return { answer, named: {} }
  for (const { pattern, answer } of patterns) {
    const match = asked.match(pattern)
    if (match) return { answer, named: { ...match.groups } }
  }
  return undefined
}

/** Who signed in on the phone that asks. */
export function callerOf(request: IncomingMessage, session = new Session(request)) {
  const person = personOf(session.userId)
  return person?.isClosed ? undefined : person
}

export interface Reply {
  /** Who asked; nobody for a stranger. */
  asker?: string
  body: unknown
  cookie?: string
}

/** Answers a request to the servers; nothing when no feature knows the address. */
export async function reply(request: IncomingMessage, path: string): Promise<Reply | undefined> {
  if (isMissing(path)) return { body: NO_ROUTE }
  const found = find(`${request.method} ${path}`)
  if (!found) return undefined
  const { answer, named } = found
  let cookie: string | undefined
  const session = new Session(request)
  const asker = callerOf(request, session)?.id
  const body = await result(async () => {
    const param = plainly(`${request.method} ${path}`, await readParam(request, answer, named))
    // Whoever has to sign in first hears of that: their files are theirs again then.
    if (asker || answer.open) checkFiles(param, asker)
    const step = async () => {
      const caller = callerOf(request, session)
      if (!caller && !answer.open) refuse('请先登录', 401)
      return { data: await answer.handle(answer.read(param), caller, session), cookie: session.cookie }
    }
    // What only reads may be done again, whatever key it carries.
    const { subject } = answer
    const done = await (subject ? once({ address: path, subject, userId: session.userId, phone: session.phone }, param as object, step) : step())
    cookie = done.cookie
    return plainly(path, done.data)
  }, answer.success)
  return { asker, body, cookie }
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

interface Asked {
  pageNo?: number
  pageSize?: number
  current?: number
  size?: number
}

/** Cuts one page out of a list, and only then makes its rows. Page size 0 asks for the whole list. */
export function pageOf<T, Row = T>(
  found: T[],
  { pageNo, current = pageNo, pageSize, size = pageSize }: Asked,
  rowOf?: (record: T, place: number) => Row,
): Required<PageResult<Row>> {
  const currentPage = current || 1
  const length = (size ?? 10) || found.length || 1
  const start = (currentPage - 1) * length
  const records = found.slice(start, start + length)
  const dataList = (rowOf ? records.map((record, index) => rowOf(record, start + index)) : records) as Row[]
  return { dataList, currentPage, maxPage: Math.ceil(found.length / length), totalCount: found.length }
}

/** The same for those who count under another name. */
export function countedPageOf<T, Row = T>(...list: Parameters<typeof pageOf<T, Row>>): Required<CountedPage<Row>> {
  const { totalCount: totalResults, ...page } = pageOf(...list)
  return { ...page, totalResults }
}

/** The same as the mall sends it. */
export function mallPageOf<T, Row = T>(...list: Parameters<typeof pageOf<T, Row>>): Required<MallPage<Row>> {
  const { dataList: records, currentPage: current, totalCount: total } = pageOf(...list)
  return { records, current, total }
}
