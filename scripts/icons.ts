import { readFileSync } from 'node:fs'
import { icons as tabler } from '@iconify-json/tabler'
import type { Plugin } from 'vite'

/** One picture with every icon of the table: the pages show a part of it and carry no drawings themselves. */
function sprite() {
  const table: Record<string, string> = JSON.parse(readFileSync('src/platform/icons.json', 'utf8'))
  const symbols = Object.entries(table).map(([glyph, name]) => {
    const icon = tabler.icons[name] ?? tabler.icons[tabler.aliases?.[name]?.parent ?? '']
    if (!icon) throw new Error(`No icon "${name}" for the glyph "${glyph}"`)
    return `<symbol id="icon-${glyph}" viewBox="0 0 24 24">${icon.body}</symbol>`
  })
  return `<svg xmlns="http://www.w3.org/2000/svg" style="display:none">${symbols.join('')}</svg>`
}

const ID = 'virtual:icons'

/** Gives the picture as text to whoever imports "virtual:icons". */
export const iconSprite = (): Plugin => ({
  name: 'icon-sprite',
  resolveId: id => (id === ID ? `\0${ID}` : undefined),
  load: id => (id === `\0${ID}` ? `export default ${JSON.stringify(sprite())}` : undefined),
})
