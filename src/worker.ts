// Keeps the app on the phone, so that it starts and opens every page without a network. Each file is kept under an address that
// tells its content: those of two versions lie side by side, an open page goes on with its own, and the next start takes the newest.

declare const self: ServiceWorkerGlobalScope

/** Written in by the build: its version, and the files that the app is made of, each with the address that tells its content. */
declare const build: { version: string; document: string; files: string[] }

const KEPT = 'app'
/** So many files are fetched at a time; the page needs the other connections. */
const LANES = 3

const addresses = new Map([build.document, ...build.files].map(file => [file.split('?')[0], file]))

self.addEventListener('fetch', event => {
  const { request } = event
  const { origin, pathname } = new URL(request.url)
  // Who asks past every store means the server.
  if (origin !== self.origin || request.method !== 'GET' || request.cache === 'no-store') return
  // The files of a former version are still asked for by its open pages.
  const file = addresses.get(pathname) ?? (pathname.startsWith('/assets/') ? pathname : undefined)
  if (file) event.respondWith(answer(request, file))
})

async function answer(request: Request, file: string) {
  const kept = await caches.open(KEPT)
  const found = await kept.match(file, { ignoreVary: true })
  if (found) return partOf(found, request.headers.get('Range'))
  try {
    return await fetch(request)
  } catch (error) {
    const former = await kept.match(request, { ignoreVary: true, ignoreSearch: true })
    if (former) return former
    throw error
  }
}

/** Sound is asked for in parts. */
async function partOf(whole: Response, range: string | null) {
  const [, from, to] = range?.match(/^bytes=(\d+)-(\d*)$/) ?? []
  if (!from) return whole
  const content = await whole.blob()
  const end = Math.min(Number(to || Infinity), content.size - 1)
  return new Response(content.slice(Number(from), end + 1, content.type), {
    status: 206,
    headers: { 'Content-Range': `bytes ${from}-${end}/${content.size}` },
  })
}

self.addEventListener('install', event => event.waitUntil(complete().then(() => self.skipWaiting())))

/** A page of this version has started. */
self.addEventListener('message', event => event.data === build.version && event.waitUntil(dropFormer().then(complete)))

/**
 * Fetches what is missing, and goes on where a former attempt was interrupted. The document comes last: only a whole version
 * starts from here. A lost network ends the attempt; a phone without room goes on with what it has.
 */
async function complete() {
  const kept = await caches.open(KEPT)
  const known = new Set((await kept.keys()).map(({ url }) => url.slice(self.origin.length)))
  const missing = build.files.filter(file => !known.has(file))
  const keep = async (file: string) => {
    const reply = await fetch(file, { priority: 'low' })
    if (reply.status >= 500) throw new Error(`${file}: ${reply.status}`)
    if (!reply.ok || reply.redirected) return false
    // While a server changes its version, it may still have the other document.
    if (file === build.document && !(await reply.clone().text()).includes(build.version)) return false
    await kept.put(file, reply)
    return true
  }
  let whole = true
  const lane = async () => {
    for (let file = missing.shift(); file; file = missing.shift()) whole = (await keep(file)) && whole
  }
  try {
    await Promise.all(Array.from({ length: LANES }, lane))
    if (whole && !known.has(build.document)) await keep(build.document)
  } catch (error) {
    if ((error as Error).name !== 'QuotaExceededError') throw error
  }
}

/** Makes room once no page of a former version is open. */
async function dropFormer() {
  if ((await self.clients.matchAll({ includeUncontrolled: true })).length > 1) return
  const kept = await caches.open(KEPT)
  const current = new Set(addresses.values())
  for (const request of await kept.keys()) if (!current.has(request.url.slice(self.origin.length))) await kept.delete(request)
}

self.addEventListener('notificationclick', event => {
  event.notification.close()
  event.waitUntil(toFront(event.notification.tag))
})

/** Brings the app to the front, which knows what the notice was about. */
async function toFront(tapped: string) {
  const [page] = await self.clients.matchAll({ type: 'window', includeUncontrolled: true })
  if (!page) return self.clients.openWindow('/')
  page.postMessage({ tapped })
  return page.focus()
}
