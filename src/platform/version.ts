import { historyFollowed } from './history'
import { fetchFile } from './http'

/** What the build wrote into the document; nothing while the sources are worked on. */
export const version = () => document.documentElement.dataset.version ?? ''

/** Whether the server has another version than this one by now, whose files may be gone. */
export async function isReplaced() {
  const served = await fetchFile('/', { cache: 'no-store' }).then(
    reply => (reply.ok ? reply.text() : ''),
    () => '',
  )
  return !!served && !served.includes(version())
}

/** Loads the app again. A step of the browser's history would end that as soon as it has begun, such as the one after a dialog. */
export async function reload() {
  await historyFollowed()
  location.reload()
}

/** Starts the app again in place, with the server's files. Its open pages survive that, but not what is written in them. */
export async function startAnew() {
  await window.caches?.delete('app')
  await reload()
  await new Promise(() => {})
}

/** Whether something stands in a field that would be lost. */
export const isHalfWritten = () => [...document.querySelectorAll<HTMLInputElement>(':read-write')].some(({ value }) => value)
