import { onDeadLine } from './network'
import { NO_ANSWER, UserError } from './userError'

export interface HttpRequest {
  method?: string
  /** Sent as JSON, or as it is when it is a form. */
  body?: unknown
  timeout?: number
  /** It changes nothing, however often it is sent. */
  onlyReads?: boolean
}

export interface HttpReply {
  status: number
  /** The parsed JSON, or the text when it is none. */
  body: unknown
  /** When it was written, by the server's clock. */
  date?: string | null
}

const DEFAULT_TIMEOUT = 60_000

const noReply = () => {
  throw new UserError(NO_ANSWER)
}

async function ask(url: string, { method = 'POST', body }: HttpRequest, signal: AbortSignal): Promise<HttpReply> {
  const isForm = body instanceof FormData
  const reply = await fetch(url, {
    method,
    // The next person on the phone finds nothing of it.
    cache: 'no-store',
    headers: isForm ? undefined : { 'Content-Type': 'application/json;charset=UTF-8' },
    body: body === undefined || isForm ? body : typeof body === 'string' ? body : JSON.stringify(body),
    signal,
  })
  const text = await reply.text()
  const about = { status: reply.status, date: reply.headers.get('Date') }
  try {
    return { ...about, body: JSON.parse(text) }
  } catch {
    return { ...about, body: text }
  }
}

/** So long after one connection was found dead the browser may hold others that are, in ms, and ask over them. */
const DOUBTFUL = 60_000
/** How long an answer may take then: longer with each try, should it only be slow. */
const DOUBT = 5000
let lastDeath = -Infinity
onDeadLine(() => (lastDeath = Date.now()))

/**
 * Sends one request. It rejects only when no reply comes: no network, or the time is over. One that only reads is asked again when
 * its connection seems to have died.
 */
export async function http(url: string, request: HttpRequest = {}): Promise<HttpReply> {
  const { timeout = DEFAULT_TIMEOUT, onlyReads } = request
  const over = AbortSignal.timeout(timeout)
  let patience = DOUBT
  for (;;) {
    const line = new AbortController()
    const giveUp = () => line.abort()
    over.addEventListener('abort', giveUp)
    const isDoubtful = onlyReads && Date.now() - lastDeath < DOUBTFUL
    const timer = isDoubtful ? setTimeout(giveUp, patience) : undefined
    const forget = onlyReads ? onDeadLine(giveUp) : undefined
    try {
      return await ask(url, request, line.signal)
    } catch {
      if (!onlyReads || !line.signal.aborted || over.aborted) noReply()
      if (isDoubtful) patience *= 2
    } finally {
      clearTimeout(timer)
      forget?.()
    }
  }
}

/** Sends a file as the multipart part "file", with text parts beside it. */
export function uploadFile(url: string, file: File, fields: Record<string, string>) {
  const form = new FormData()
  for (const [name, value] of Object.entries(fields)) form.append(name, value)
  form.append('file', file, file.name)
  return http(url, { body: form })
}

/** A line may go silent without a word. */
export const LONGEST_SILENCE = 20_000

/** Asks for a file. It may take as long as it needs, but rejects once nothing has come for a while, and so does its reading. */
export async function fetchFile(url: string, options?: RequestInit): Promise<Response> {
  const line = new AbortController()
  let silence: ReturnType<typeof setTimeout>
  const listen = () => {
    clearTimeout(silence)
    silence = setTimeout(() => line.abort(), LONGEST_SILENCE)
  }
  const follow = async (reader?: ReadableStreamDefaultReader) => {
    while (reader && !(await reader.read()).done) listen()
  }
  listen()
  try {
    const reply = await fetch(url, { ...options, signal: line.signal })
    follow(reply.clone().body?.getReader())
      .catch(() => {})
      .finally(() => clearTimeout(silence))
    return reply
  } catch (error) {
    clearTimeout(silence!)
    throw error
  }
}

/** Fetches a file; rejects unless the server answers 200. */
export async function downloadFile(url: string): Promise<Blob> {
  const reply = await fetchFile(url).catch(noReply)
  if (reply.status !== 200) throw new UserError('下载失败')
  return reply.blob().catch(noReply)
}
