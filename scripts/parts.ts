import type { Plugin } from 'vite'

const HELPER = '\0vite/preload-helper.js'

/** Lets the app itself fetch the files of each `import()`, where Vite would fetch them ahead in a way that can't be repeated. */
export const parts = (): Plugin => {
  let replaced = false
  return {
    name: 'parts',
    apply: 'build',
    enforce: 'pre',
    // Each part names all of its files, also the one that it begins with.
    config: () => ({ build: { modulePreload: { polyfill: false, resolveDependencies: (file, others) => [...new Set([file, ...others])] } } }),
    load(id) {
      if (id !== HELPER) return undefined
      replaced = true
      return `import { importPart } from '/src/platform/parts.ts'
        export const __vitePreload = importPart
        export const __vitePreloadThunk = async (...part) => (await importPart(...part))()`
    },
    buildEnd() {
      if (!replaced) this.error('Vite fetches parts of the app in another way now')
    },
  }
}
