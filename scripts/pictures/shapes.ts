import { icons as tabler } from '@iconify-json/tabler'

// The colours and shapes that all pictures share. Every function gives a piece of SVG.

export interface Picture {
  width: number
  height: number
  /** What is drawn; several drawings are the frames of an animation. */
  drawing: string | string[]
  /** Whether an animation goes on and on instead of playing once. */
  forever?: boolean
}
/** Pictures by their address under public/static/. */
export type Pictures = Record<string, Picture>

export const GREEN = '#3ba864'
export const TEXT = '#333333'
export const ACCENT = '#e96a3e'
export const GREY = '#a3aab0'
export const MINT = '#e6f5ec'

export const picture = (width: number, height: number, ...shapes: (string | string[])[]): Picture => ({
  width,
  height,
  drawing: shapes.flat().join(''),
})
export const animation = (width: number, height: number, frames: string[], forever = false): Picture => ({ width, height, drawing: frames, forever })

const channels = (colour: string) => [1, 3, 5].map(at => parseInt(colour.slice(at, at + 2), 16))
/** A colour between two others. */
export const mix = (from: string, to: string, share: number) =>
  '#' +
  channels(from)
    .map((value, i) =>
      Math.round(value + (channels(to)[i] - value) * share)
        .toString(16)
        .padStart(2, '0'),
    )
    .join('')
export const lighter = (colour: string, share = 0.3) => mix(colour, '#ffffff', share)
export const darker = (colour: string, share = 0.15) => mix(colour, '#10302a', share)

/** A fill that runs from one colour at the top left to another at the bottom right; `gradients` defines it. */
export const blend = (from: string, to: string) => `url(#blend-${from.slice(1)}-${to.slice(1)})`
/** The fill of a lit surface. */
export const lit = (colour: string) => blend(lighter(colour, 0.22), colour)

const gradients = (drawing: string) =>
  [...new Set(drawing.match(/blend-[0-9a-f]{6}-[0-9a-f]{6}/g))]
    .map(id => {
      const [, from, to] = id.split('-')
      return `<linearGradient id="${id}" x2=".6" y2="1"><stop stop-color="#${from}"/><stop offset="1" stop-color="#${to}"/></linearGradient>`
    })
    .join('')

export const document = (width: number, height: number, drawing: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}"><defs>${gradients(drawing)}</defs>${drawing}</svg>`

export const box = (x: number, y: number, width: number, height: number, fill: string, radius = 0, more = '') =>
  `<rect x="${x}" y="${y}" width="${width}" height="${height}" rx="${radius}" fill="${fill}" ${more}/>`
export const disc = (x: number, y: number, radius: number, fill: string, more = '') =>
  `<circle cx="${x}" cy="${y}" r="${radius}" fill="${fill}" ${more}/>`
export const oval = (x: number, y: number, rx: number, ry: number, fill: string, more = '') =>
  `<ellipse cx="${x}" cy="${y}" rx="${rx}" ry="${ry}" fill="${fill}" ${more}/>`
export const shape = (d: string, fill: string, more = '') => `<path d="${d}" fill="${fill}" ${more}/>`
export const line = (d: string, colour: string, width: number, more = '') =>
  `<path d="${d}" fill="none" stroke="${colour}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round" ${more}/>`
export const ring = (x: number, y: number, radius: number, colour: string, width: number) =>
  `<circle cx="${x}" cy="${y}" r="${radius}" fill="none" stroke="${colour}" stroke-width="${width}"/>`

export const move = (x: number, y: number, drawing: string | string[], scale = 1, turn = 0) =>
  `<g transform="translate(${x} ${y}) scale(${scale}) rotate(${turn})">${[drawing].flat().join('')}</g>`
export const faint = (opacity: number, ...shapes: string[]) => `<g opacity="${opacity}">${shapes.join('')}</g>`
export const raised = (drawing: string, colour = '#1d4a35', depth = 6) => {
  const [red, green, blue] = channels(colour)
  return `<g style="filter: drop-shadow(0 ${depth}px ${depth * 1.4}px rgb(${red} ${green} ${blue} / 22%))">${drawing}</g>`
}

/** Shows of a drawing what lies inside a rectangle with rounded corners. */
export const within = (width: number, height: number, radius: number, ...shapes: string[]) => {
  const id = `within-${width}-${height}-${radius}`.replaceAll('.', '_')
  return `<clipPath id="${id}">${box(0, 0, width, height, '#000000', radius)}</clipPath><g clip-path="url(#${id})">${shapes.join('')}</g>`
}

export const words = (x: number, y: number, text: string, size: number, colour = TEXT, { weight = 500, anchor = 'middle', spacing = 0 } = {}) =>
  `<text x="${x}" y="${y}" fill="${colour}" font-family="Noto Sans CJK SC" font-size="${size}" font-weight="${weight}" text-anchor="${anchor}" letter-spacing="${spacing}">${text}</text>`

/** An icon of the set that the app's own icons come from, centred on a point. */
export function icon(name: string, x: number, y: number, size: number, colour: string, stroke = 2) {
  const drawing = tabler.icons[name] ?? tabler.icons[tabler.aliases?.[name]?.parent ?? '']
  if (!drawing) throw new Error(`No icon "${name}"`)
  const body = drawing.body.replace('stroke-width="2"', `stroke-width="${stroke}"`)
  return `<g transform="translate(${x - size / 2} ${y - size / 2}) scale(${size / 24})" color="${colour}">${body}</g>`
}

/** A coloured tile with rounded corners and a white icon. */
export const tile = (size: number, colour: string, name: string) =>
  within(size, size, size * 0.3, box(0, 0, size, size, lit(colour)), faint(0.13, disc(size * 0.82, size * 0.12, size * 0.42, '#ffffff'))) +
  icon(name, size / 2, size / 2, size * 0.56, '#ffffff', 1.8)
/** A coloured disc with a white icon. */
export const badge = (size: number, colour: string, name: string, share = 0.56) =>
  disc(size / 2, size / 2, size / 2 - 1, lit(colour)) + icon(name, size / 2, size / 2, size * share, '#ffffff', 2.2)

/** The house's mark: a sprout, in a square of 100. */
export const sprout = (colour: string) =>
  shape('M50 70 C31 70 20 59 19 40 C38 40 50 51 50 70 Z', colour) +
  shape('M50 58 C50 36 62 23 83 22 C84 44 71 58 50 58 Z', colour) +
  line('M50 84 V56', colour, 7)
