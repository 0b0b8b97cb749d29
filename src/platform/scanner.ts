import { load } from './load'
import { openForResult } from './page'

export interface Scanned {
  text: string
  /** "qr_code", "ean_13", ...; empty for a text that was typed. */
  type: string
}

/** Scans a code with the camera; where there is none, a picture or a typed text serves. Nothing when the user gives up. */
export async function scanCode({ album = true, barOnly = false } = {}) {
  const permissions = await load(() => import('./permissions'))
  return (await permissions?.requestPermission('CAMERA')) ? openForResult('/phone/scanner', { album, barOnly }) : undefined
}
