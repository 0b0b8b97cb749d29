import { openForResult } from './stack'

export interface Scanned {
  text: string
  /** "qr_code", "ean_13", ...; empty for a text that was typed. */
  type: string
}

/** Scans a code with the camera; where there is none, a picture or a typed text serves. Nothing when the user gives up. */
export async function scanCode({ album = true, barOnly = false } = {}) {
  const { requestPermission } = await import('./permissions')
  return (await requestPermission('CAMERA')) ? openForResult<Scanned>('phone/scanner', { album, barOnly }) : undefined
}
