import { readFileSync } from 'node:fs'
import { icons as tabler } from '@iconify-json/tabler'
import type { Plugin } from 'vite'

function drawing(name: string) {
  const icon = tabler.icons[name] ?? tabler.icons[tabler.aliases?.[name]?.parent ?? '']
  if (!icon) throw new Error(`There is no icon "${name}"`)
  return icon.body
}

/** One picture with every icon of the table: the pages show a part of it and carry no drawings themselves. */
function sprite() {
  const table: Record<string, string> = JSON.parse(readFileSync('src/platform/icons.json', 'utf8'))
  const symbols = Object.entries(table).map(([glyph, name]) => `<symbol id="icon-${glyph}" viewBox="0 0 24 24">${drawing(name)}</symbol>`)
  return `<svg xmlns="http://www.w3.org/2000/svg" style="display:none">${symbols.join('')}</svg>`
}

const ID = 'virtual:icons'

/** Gives the picture as text to whoever imports "virtual:icons". */
export const iconSprite = (): Plugin => ({
  name: 'icon-sprite',
  resolveId: id => (id === ID ? `\0${ID}` : undefined),
  load: id => (id === `\0${ID}` ? `export default ${JSON.stringify(sprite())}` : undefined),
})

/** The marks that Vant's controls show by themselves, and those that a template gives them: the icon, and how much blank it has around it. */
const marks: Record<string, [icon: string, blank: number]> = {
  arrow: ['chevron-right', 3],
  cross: ['x', 3],
  success: ['check', 1],
  clear: ['circle-x-filled', 2],
  'warning-o': ['alert-circle', 2],
  'info-o': ['info-circle', 2],
  'clock-o': ['clock', 2],
  photo: ['photo', 2],
  'photo-fail': ['photo-off', 2],
}

const markStyles = () => `
  .van-icon { position: relative; display: inline-block; font-size: inherit; line-height: 1 }
  .van-icon::before { content: ''; display: block; width: 1em; height: 100%; min-height: 1em; margin: auto; background: currentColor; mask: var(--mark) center / contain no-repeat }
  ${Object.entries(marks)
    .map(([mark, [icon, blank]]) => {
      const size = 24 - 2 * blank
      const picture = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="${blank} ${blank} ${size} ${size}">${drawing(icon)}</svg>`
      return `.van-icon-${mark} { --mark: url("data:image/svg+xml,${encodeURIComponent(picture)}") }`
    })
    .join('\n')}`

/** Vant brings a font of 29 KB for its marks; the app's own icons draw them. */
export const vantMarks = (): Plugin => ({
  name: 'vant-marks',
  enforce: 'pre',
  load: id => (id.endsWith('/vant/es/icon/index.css') ? markStyles() : undefined),
})
