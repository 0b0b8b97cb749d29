import { loadPatiently } from './load'

/** Where a glyph's drawing lies, for `<use>`. The names stand in icons.json. */
export const iconAddress = (glyph: string) => `#icon-${glyph}`

/** Brings all drawings into the document once; the pages only point at them. */
export async function loadIcons() {
  const { default: sprite } = await loadPatiently(() => import('virtual:icons'))
  const drawings = new DOMParser().parseFromString(sprite, 'image/svg+xml').documentElement
  document.body.append(document.adoptNode(drawings))
}
