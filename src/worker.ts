// Starts the app from the phone. Its files lie in the store that `src/platform/phoneFiles.ts` fills: each script and style under a
// name that no other version uses, and the document of the newest version that is there as a whole.

declare const self: ServiceWorkerGlobalScope

interface InstallEvent extends ExtendableEvent {
  addRoutes?: (rules: { condition: object; source: string | { cacheName: string } }[]) => Promise<void>
}

/** What belongs to the app itself. All else, such as requests and the pictures of records, is between the page and its server. */
const isOwn = ({ method, mode, url }: Request) => {
  const { origin, pathname } = new URL(url)
  return origin === self.origin && method === 'GET' && (pathname === '/' ? mode === 'navigate' : /^\/(assets|static(?!\/seed)|hybrid)\//.test(pathname))
}

const at = (...pathnames: string[]) => ({ or: pathnames.map(pathname => ({ urlPattern: new URLPattern({ pathname }) })) })

/** A browser that takes rules needs this worker neither for the document nor for what goes to the server. */
self.addEventListener('install', event =>
  (event as InstallEvent).addRoutes?.([
    { condition: { urlPattern: new URLPattern({ pathname: '/' }), requestMode: 'navigate' }, source: { cacheName: 'app' } },
    { condition: { or: [{ not: at('/assets/*', '/static/*', '/hybrid/*') }, at('/static/seed/*')] }, source: 'network' },
  ]),
)

self.addEventListener('activate', event => event.waitUntil(self.clients.claim()))

self.addEventListener('fetch', event => {
  const { request } = event
  if (isOwn(request)) event.respondWith(answer(request))
})

async function answer(request: Request) {
  const kept = await caches.match(request.mode === 'navigate' ? new URL(request.url).pathname : request, { cacheName: 'app', ignoreVary: true })
  if (kept) return partOf(kept, request.headers.get('Range'))
  while (request.destination === 'script') {
    try {
      return await fetch(request)
    } catch {
      // Some browsers never ask again for a script that couldn't be had.
      await new Promise(resolve => setTimeout(resolve, 1000))
    }
  }
  return fetch(request)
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

self.addEventListener('notificationclick', event => {
  event.notification.close()
  event.waitUntil(toFront(event.notification.data ?? ''))
})

/** Brings the app to the front, and to the page that a notice was about. */
async function toFront(tapped: string) {
  const [page] = await self.clients.matchAll({ type: 'window', includeUncontrolled: true })
  if (!page) return self.clients.openWindow(`/#${tapped}`)
  page.postMessage({ tapped })
  return page.focus()
}
