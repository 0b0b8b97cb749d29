import { fetchFile } from './http'
import { onNetworkChange } from './network'
import { isHalfWritten, startAnew, version } from './version'

// After the first start all files of the app lie on the phone, and `src/worker.ts` starts it from there. A newer version comes
// beside the one that is there: an open page goes on with its own files, and the next start takes the new ones as a whole.

/** What the server's version is made of. An address after whose name a "?" stands keeps that name while its content changes. */
interface Build {
  version: string
  files: string[]
}

const STORE = 'app'
const LIST = '/files.json'
const HOUR = 3_600_000
/** So many files are fetched at a time; the page needs the other connections. */
const LANES = 3

const nameOf = (file: string) => file.split('?')[0]

/** Keeps one file. False when that can't be; without a network it throws, and a later attempt goes on from here. */
async function keep(kept: Cache, file: string, reply: Response) {
  if (reply.status >= 500) throw new Error(`${file}: ${reply.status}`)
  // Some servers send a page where they have nothing.
  const isPage = !!reply.headers.get('Content-Type')?.startsWith('text/html')
  if (!reply.ok || reply.redirected || isPage !== /(\/|\.html)$/.test(nameOf(file))) return false
  return kept.put(nameOf(file), reply).then(
    () => true,
    error => {
      if (error.name !== 'QuotaExceededError') throw error
      return false
    },
  )
}

/** The document, marked as one whose files are all there. While the server changes its version, it may still have the other one. */
async function keepDocument(kept: Cache, version: string) {
  const reply = await fetchFile('/', { cache: 'no-store' })
  const text = await reply.clone().text()
  return text.includes(version) && keep(kept, '/', new Response(text.replace('<html', '<html data-kept'), reply))
}

/** The list is there as long as all that it names is. */
async function complete(kept: Cache, list: Response, { version, files }: Build) {
  const names = new Set((await kept.keys()).map(({ url }) => new URL(url).pathname))
  const former: Build | undefined = await (await kept.match(LIST))?.json()
  const missing = files.filter(file => !names.has(nameOf(file)) || (file.includes('?') && !former?.files.includes(file)))
  if (former?.version === version && names.has('/') && !missing.length) return
  await kept.delete(LIST)
  let whole = true
  const lane = async () => {
    for (let file = missing.shift(); file && whole; file = missing.shift()) if (!(await keep(kept, file, await fetchFile(file, { priority: 'low' })))) whole = false
  }
  await Promise.all(Array.from({ length: LANES }, lane))
  if (whole && (await keepDocument(kept, version))) await kept.put(LIST, list)
  // A phone that can't hold it starts from the server, and never stays on a former version.
  else await kept.delete('/')
}

const lockOf = (build: string) => `${STORE} ${build}`

/** Makes room once no page of another version is open. */
async function dropFormer(kept: Cache, { version, files }: Build) {
  const { held = [] } = await navigator.locks.query()
  if (held.some(({ name }) => name?.startsWith(lockOf('')) && name !== lockOf(version))) return
  const names = new Set(['/', LIST, ...files.map(nameOf)])
  for (const request of await kept.keys()) if (!names.has(new URL(request.url).pathname)) await kept.delete(request)
}

/** A server that has no such list (an older version, or the sources that are worked on) gives the app itself from now on. */
async function leave(registration: ServiceWorkerRegistration) {
  await registration.unregister()
  await caches.delete(STORE)
  if (!isHalfWritten()) await startAnew()
}

/** Brings the server's version onto the phone. A browser that can't keep it takes it from the server at each start. */
export async function bringNewest() {
  const registration = version() && (await navigator.serviceWorker?.register('/worker.js').catch(() => undefined))
  if (!registration) return
  await navigator.locks.request(STORE, async () => {
    const reply = await fetchFile(LIST, { cache: 'no-store' })
    if (reply.status >= 500) throw new Error(`${LIST}: ${reply.status}`)
    if (reply.status === 404 || !reply.headers.get('Content-Type')?.includes('json')) return leave(registration)
    const build: Build = await reply.clone().json()
    const kept = await caches.open(STORE)
    await complete(kept, reply, build)
    await dropFormer(kept, build)
  })
}

/** Keeps the app on the phone from now on. What an interruption left undone is done when the network or the user is back. */
export function keepApp() {
  let lookedAt = -HOUR
  const look = async () => {
    if (document.hidden || !navigator.onLine || performance.now() - lookedAt < HOUR) return
    lookedAt = performance.now()
    await bringNewest().catch(() => (lookedAt = -HOUR))
  }
  // Tells the other pages which files are in use.
  void navigator.locks?.request(lockOf(version()), { mode: 'shared' }, () => new Promise(() => {}))
  onNetworkChange(look)
  document.addEventListener('visibilitychange', look)
  void look()
}
