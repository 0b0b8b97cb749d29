import { http, type HttpReply } from '@/platform/http'
import { networkType, onNetworkChange } from '@/platform/network'
import { alert, loading } from '@/platform/notices'
import { NO_ANSWER, NoAnswer, UserError } from '@/platform/userError'
import { FORBIDDEN, GONE, isUnknown } from './agreed'
import { isReading, placed, setTransport, type Via } from './api'
import { emit } from './bus'
import { caller, type Caller } from './caller'
import { askTime, recallTime } from './clock'
import { ApiMkbsStr, buildEnvelope, buildPaddedEnvelope, type Param } from './envelope'
import { asRecorded } from './recorded'
import { type PageResult, rowsOf } from './records'
import { baseRoot, signalRoot } from './settings'
import { $storage } from './storage'

declare module './bus' {
  interface AppEvents {
    /** The server no longer knows the user's sign-in. */
    sessionEnded: undefined
  }
}

/** Why a server did not do what it was asked, in words for the user. */
export class RequestError extends UserError {
  constructor(
    message: string,
    /** The server's own code, for the few that a page treats apart. */
    readonly code?: string,
  ) {
    super(message)
  }

  get isSessionEnd() {
    return is(this.code, NOT_SIGNED_IN)
  }

  /** The server was reached and said no: to ask again changes nothing. */
  get isRefusal() {
    return !!this.code && !this.isSessionEnd
  }
}

/** Whether the server refused; with a code, whether for that reason. */
export const isRefused = (error: unknown, code?: string): error is RequestError => error instanceof RequestError && (code ? error.code === code : error.isRefusal)

/** Whether there is no such record for whoever asked, or no more: nobody is to read on what was known of it. */
export const isOutOfReach = (error: unknown) => isRefused(error, GONE) || isRefused(error, FORBIDDEN)

/** The server knows no such record, which is no failure: LoadState says so. */
export class NoRecord extends UserError {}

/** The server has no such address: it is older than the app, or another. See agreed.ts. */
export class UnknownAddress extends RequestError {}

/** Nobody has said anything, not even no: to ask again may bring an answer. */
export const isUnanswered = (error: unknown) => (error instanceof RequestError ? !error.code && !(error instanceof UnknownAddress) : error instanceof NoAnswer)

/** What an address answers that a server may not have; nothing where it hasn't. */
export const ifThere = <T>(answer: Promise<T>): Promise<T | null> =>
  answer.catch(error => {
    if (error instanceof UnknownAddress) return null
    throw error
  })

/** The record of an answer that must hold one. */
export function existing<T>(record: T) {
  if (record === null || record === undefined) throw new NoRecord('暂无数据')
  return record as NonNullable<T>
}

/** What a server or the app itself says to the user. A fault of the program is told to developers alone. */
export function messageOf(error: unknown, other = '出错了') {
  if (error instanceof UserError) return error.message || other
  console.error(error)
  return other
}

interface Reply {
  resultCode?: number | string
  resultMessage?: string
  code?: number | string
  message?: string
  data?: unknown
}

/** What differs between the chain's platforms. */
interface Platform {
  envelope: (param: unknown, userId?: string) => unknown
  succeeded: (reply: Reply, status: number) => boolean
  /** The text for a status other than 200. */
  broken?: (status: number) => string
  onOffline?: () => void
  timeout?: number
}

const NOT_SIGNED_IN = 401

const is = (code: unknown, wanted: number) => String(code) === String(wanted)
const signed = (param: unknown, userId?: string) => buildEnvelope((param ?? {}) as Param, userId)

let warned = false
/** Once for each loss of the network. What the app asks for again by itself would bring it back after each answer. */
function warnOffline() {
  if (networkType() !== 'none' || warned) return
  warned = true
  const warning = new AbortController()
  const forget = onNetworkChange(connected => {
    if (!connected) return
    forget()
    warning.abort()
    warned = false
  })
  void alert('网络连接不稳定，请切换网络', { title: '警告', signal: warning.signal })
}

const failed = () => NO_ANSWER

const platforms = {
  $request: {
    envelope: signed,
    succeeded: ({ resultCode, code }, status) => status === 200 && (is(resultCode, 0) || is(code, 0)),
    broken: status => `请求失败,${status}`,
    onOffline: warnOffline,
  },
  $$request: { envelope: signed, succeeded: ({ resultCode }, status) => status === 200 && is(resultCode, 0), broken: failed },
  $getRequest: { envelope: () => undefined, succeeded: ({ code }, status) => status === 200 && is(code, 0), broken: failed, timeout: 30_000 },
  $mkbsRequest: {
    envelope: param => ApiMkbsStr((param ?? {}) as Param),
    succeeded: ({ resultCode }, status) => status === 200 && is(resultCode, 1),
    broken: status => `请求失败,CODE=${status}`,
  },
  request: { envelope: param => signed(param), succeeded: ({ resultCode }, status) => status === 200 && is(resultCode, 0), broken: failed },
  queryDicts: { envelope: param => signed(param), succeeded: ({ resultCode }) => is(resultCode, 0) },
  fullUrlRequest: {
    envelope: buildPaddedEnvelope,
    succeeded: ({ resultCode }, status) => status === 200 && resultCode === 0,
  },
} satisfies Record<string, Platform>

/** Whichever request of a signed-in user first finds the session ended tells the app. One from before the last log-in tells nothing of this one. */
export function checkSession({ recordId, signIn }: Caller, resultCode: unknown) {
  if (!recordId || !is(resultCode, NOT_SIGNED_IN)) return
  if (signIn === caller().signIn) emit('sessionEnded')
  throw new RequestError('登录已过期，请重新登录', String(NOT_SIGNED_IN))
}

/** The complete address of a catalogue key. */
export const addressOf = (key: string) => (/^https?:/.test(key) ? key : (key.startsWith('/MVRX_SIGNAL/') ? signalRoot : baseRoot) + key)

const CLOCK = 'clock'
recallTime($storage.getData<{ ahead: number }>(CLOCK)?.ahead ?? 0)

async function send<T>(platform: Platform, key: string, param?: unknown, method = 'post', onlyReads = isReading(key)): Promise<T> {
  const asker = caller()
  const envelope = platform.envelope(param, asker.recordId)
  // What a GET asks with stands in its address.
  const bodiless = /^(get|head)$/i.test(method)
  const learnTime = askTime()
  let reply: HttpReply
  try {
    reply = await http(addressOf(key), {
      method: method.toUpperCase(),
      body: bodiless ? undefined : envelope,
      timeout: platform.timeout,
      onlyReads,
    })
  } catch {
    platform.onOffline?.()
    throw new RequestError(NO_ANSWER)
  }
  const body = (typeof reply.body === 'object' && reply.body ? reply.body : {}) as Reply
  if (platform.succeeded(body, reply.status)) {
    // Any other may come from the phone's own store.
    const ahead = bodiless ? undefined : learnTime(reply.date)
    if (ahead !== undefined) $storage.set(CLOCK, { ahead })
    asRecorded(body.data)
    // Some servers leave out what others write as null.
    return (body.data ?? null) as T
  }
  checkSession(asker, body.resultCode)
  const brokenText = reply.status === 200 ? undefined : platform.broken?.(reply.status)
  const text = brokenText ?? (body.resultMessage || body.message || NO_ANSWER)
  const code = String(body.resultCode ?? body.code ?? '')
  if (isUnknown(key, reply.status, code)) throw new UnknownAddress(text)
  throw new RequestError(text, brokenText ? undefined : code)
}

const sender =
  (platform: Platform) =>
  <T = unknown>(address: string, param?: object, method?: string, onlyReads?: boolean) =>
    send<T>(platform, address, param, method, onlyReads)

/** A call in the signed-in user's name. */
export const $request = sender(platforms.$request)
/** The same, where only `resultCode` counts; its error carries the code. */
export const $$request = sender(platforms.$$request)
/** An unsigned GET. */
export const $getRequest = <T = unknown>(address: string) => send<T>(platforms.$getRequest, address, undefined, 'get')
export const $mkbsRequest = sender(platforms.$mkbsRequest)
/** A call in nobody's name: log-in, registration. */
export const request = sender(platforms.request)
export const queryDicts = sender(platforms.queryDicts)
export const get_Thumbnail = queryDicts

/** Makes a request function for addresses under one prefix. */
export const requestFactory =
  (prefix: string) =>
  async <T = unknown>(address: string, param: object = {}, showLoading = false, method = 'post', withTerminalId = false): Promise<T> => {
    const done = showLoading ? loading() : undefined
    const terminal = withTerminalId ? { terminalId: $storage.get('terminalId') } : {}
    try {
      return await send<T>(platforms.fullUrlRequest, prefix + address, { ...param, ...terminal }, method)
    } finally {
      done?.()
    }
  }

export const fullUrlRequest = requestFactory('')

/** Reads the items of a server-laid-out module and keeps them on the phone. */
export async function serverModuleRequest<T>(address: string, param: object, viewKey: string): Promise<T[]> {
  const dataList = rowsOf(await fullUrlRequest<PageResult<T> | null>(address, param))
  $storage.set(`serverModules-${viewKey}`, dataList)
  return dataList
}

const carriers: Record<Via, <T>(address: string, param?: object, method?: string, onlyReads?: boolean) => Promise<T>> = {
  $request,
  $$request,
  $getRequest,
  $mkbsRequest,
  request,
  fullUrlRequest: (address, param = {}, method, onlyReads) => send(platforms.fullUrlRequest, address, param, method, onlyReads),
}

setTransport((endpoint, param) => {
  const call = placed(endpoint, param)
  return carriers[endpoint.via](call.address, call.param as object, endpoint.method, endpoint.onlyReads)
})
