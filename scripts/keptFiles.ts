/*
 * On a build, once other plugins have filled the bundle, it hashes the page and a list of files
 * into a version, writes that version into the page and into `files.json`, and emits the compiled
 * `worker.js`.
 */
import { createHash } from 'node:crypto'
import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { minify, transformWithOxc, type Plugin } from 'vite'

/** Pictures of the seeded records belong to the server. */
const foreign = /^static\/seed\//

const digest = (content: string | Uint8Array) => createHash('sha256').update(content).digest('hex').slice(0, 12)

/** Names the build's version in its document, and lists the files that lie on the phone (`src/platform/phoneFiles.ts`). */
export const keptFiles = (): Plugin => ({
  name: 'kept-files',
  apply: 'build',
  generateBundle: {
    order: 'post',
    async handler(_, bundle) {
      const page = bundle['index.html']
      if (page?.type !== 'asset') return this.error('The build has no document')
      // Read before the two files below are emitted, so neither `files.json` nor `worker.js` gets
      // into the list.
      const built = Object.keys(bundle).filter(name => name !== 'index.html')
      // Files from `public` keep their names when their content changes, so a digest in the query
      // tells a new one from an old one.
      const given = readdirSync('public', { recursive: true, withFileTypes: true })
        .filter(entry => entry.isFile())
        .map(({ parentPath, name }) => join(parentPath, name))
        .filter(file => !foreign.test(file.slice('public/'.length)))
        .map(file => `${file.slice('public/'.length)}?${digest(readFileSync(file))}`)
      const files = [...built, ...given].sort().map(file => encodeURI(`/${file}`))
      // Hashed before the attribute goes into the page, so the version doesn't depend on itself.
      // The sorting above keeps it equal whatever order the files were read in.
      const version = digest(page.source + files.join())
      page.source = String(page.source).replace('<html', `<html data-version="${version}"`)
      this.emitFile({ type: 'asset', fileName: 'files.json', source: JSON.stringify({ version, files }) })
      const worker = await transformWithOxc(readFileSync('src/worker.ts', 'utf8'), 'worker.ts')
      this.emitFile({ type: 'asset', fileName: 'worker.js', source: (await minify('worker.js', worker.code)).code })
    },
  },
})
