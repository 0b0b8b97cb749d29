import type { Plugin } from 'vite'
import { beginsPart, type FirstPart } from './files.ts'

/** What a start may show first: by the address that it begins at, else by the role that the phone remembers; the last serves strangers. */
const firstScreens: Record<string, FirstPart[]> = {
  '#/pages/online-shop/patient/main': ['pages', 'shop'],
  NORMAL: ['home'],
  SENDER: ['home', 'staff'],
  SELLER: ['home', 'staff'],
  DOCTOR: ['doctor', 'conversations'],
  '': ['signin'],
}

/** The files are only fetched ahead: the part that needs them waits for them, and asks again for those that got lost (`src/platform/parts.ts`). */
const inline = (files: Record<string, string[]>) => `
      const files = ${JSON.stringify(files)}
      let role = ''
      try { role = JSON.parse(JSON.parse(localStorage.appLoginInfo)).defaultRole.id } catch {}
      const put = link => document.head.append(Object.assign(document.createElement('link'), link))
      const ahead = {}
      for (const href of files[location.hash || role] ?? files[role] ?? []) {
        if (href.endsWith('css')) put({ rel: 'preload', as: 'style', crossOrigin: '', href })
        else if ('kept' in document.documentElement.dataset) put({ rel: 'modulepreload', href })
        else ahead[href] = fetch(href).then(async reply => reply.ok && (await reply.arrayBuffer(), put({ rel: 'modulepreload', href }), true)).catch(() => false)
      }
    `

/** Lets the document ask for the files of the first screen at once, before any script has run. */
export const firstFiles = (): Plugin => ({
  name: 'first-files',
  apply: 'build',
  transformIndexHtml: {
    order: 'post',
    handler(_, { bundle = {}, chunk: entry }) {
      const chunks = Object.values(bundle).filter(file => file.type === 'chunk')
      const filesOf = (fileName: string, found = new Set<string>()) => {
        const chunk = chunks.find(file => file.fileName === fileName)
        if (!chunk || found.has(fileName)) return found
        found.add(fileName)
        chunk.imports.forEach(file => filesOf(file, found))
        chunk.viteMetadata?.importedCss.forEach(file => found.add(file))
        return found
      }
      const known = filesOf(entry!.fileName)
      const icons = chunks.find(({ moduleIds }) => moduleIds.some(id => id.endsWith('virtual:icons')))!
      const files = Object.entries(firstScreens).map(([start, parts]) => {
        const needed = new Set<string>()
        for (const part of parts) chunks.filter(({ moduleIds }) => beginsPart(moduleIds, part)).forEach(({ fileName }) => filesOf(fileName, needed))
        filesOf(icons.fileName, needed)
        return [start, [...needed].filter(file => !known.has(file)).map(file => `/${file}`)]
      })
      return [{ tag: 'script', children: inline(Object.fromEntries(files)), injectTo: 'head' }]
    },
  },
})
