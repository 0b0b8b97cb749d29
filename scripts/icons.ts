import { readFileSync } from 'node:fs'
import { icons as tabler } from '@iconify-json/tabler'
import type { Plugin } from 'vite'

/** One picture file with every icon of the table: the pages show a part of it and carry no drawings themselves. */
function sprite() {
  const table: Record<string, string> = JSON.parse(readFileSync('src/platform/icons.json', 'utf8'))
  const symbols = Object.entries(table).map(([glyph, name]) => {
    const icon = tabler.icons[name] ?? tabler.icons[tabler.aliases?.[name]?.parent ?? '']
    if (!icon) throw new Error(`No icon "${name}" for the glyph "${glyph}"`)
    return `<symbol id="icon-${glyph}" viewBox="0 0 24 24">${icon.body}</symbol>`
  })
  return `<svg xmlns="http://www.w3.org/2000/svg" style="display:none">${symbols.join('')}</svg>`
}

export const iconSprite = (): Plugin => ({
  name: 'icon-sprite',
  configureServer(server) {
    server.middlewares.use('/static/icons.svg', (_, response) => {
      response.setHeader('Content-Type', 'image/svg+xml')
      response.end(sprite())
    })
  },
  generateBundle() {
    this.emitFile({ type: 'asset', fileName: 'static/icons.svg', source: sprite() })
  },
})
