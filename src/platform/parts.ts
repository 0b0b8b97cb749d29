import { fetchFile, LONGEST_SILENCE } from './http'
import { pause } from './pause'

/** What the document asked for before any script ran (`scripts/firstFiles.ts`), and whether it came. */
declare const ahead: Record<string, Promise<boolean> | undefined>

const present = document.querySelectorAll<HTMLElement>('script[src], link[rel=stylesheet]')
const files = new Map([...present].map(element => [element.getAttribute('src') ?? element.getAttribute('href'), Promise.resolve<unknown>(undefined)]))

/** Whether this start came from the phone, where all files lie. */
const isKept = 'kept' in document.documentElement.dataset

/**
 * Imports a part of the app once all of its files have come; the build calls this for every `import()`. Some browsers remember
 * for good that a script couldn't be had for an import. So it is first fetched by itself, and the import finds it on the phone.
 * A part that lies in a file with its importer needs none.
 */
export async function importPart<T>(part: () => Promise<T>, needed: string[] = []): Promise<T> {
  await Promise.all(needed.map(file => comeOnce(`/${file}`)))
  return part()
}

function comeOnce(file: string) {
  const coming = files.get(file) ?? (file.endsWith('.css') ? applyStyles(file) : fetchScript(file))
  files.set(file, coming)
  coming.catch(() => files.delete(file))
  return coming
}

async function fetchScript(file: string) {
  if (isKept) return document.head.append(Object.assign(document.createElement('link'), { rel: 'modulepreload', href: file }))
  if (await Promise.race([ahead[file], pause(LONGEST_SILENCE)])) return
  const reply = await fetchFile(file)
  if (!reply.ok) throw new Error(`${file}: ${reply.status}`)
  await reply.arrayBuffer()
}

/** Styles that got lost are asked for again in their old place, since later ones stand above earlier ones. */
const applyStyles = (file: string) =>
  new Promise((resolve, reject) => {
    const link = Object.assign(document.createElement('link'), { rel: 'stylesheet', crossOrigin: '', href: file, onload: resolve, onerror: reject })
    setTimeout(reject, LONGEST_SILENCE)
    const lost = document.querySelector(`link[rel=stylesheet][href="${file}"]`)
    if (lost) lost.replaceWith(link)
    else document.head.append(link)
  })
