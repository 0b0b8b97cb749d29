import { openForResult } from './stack'

export interface Scanned {
  text: string
  /** "qr_code", "ean_13", ...; empty for a text that was typed. */
  type: string
}

/** Scans a code with the camera; where there is none, a picture or a typed text serves. Nothing when the user gives up. */
export const scanCode = ({ album = true, barOnly = false } = {}) => openForResult<Scanned>('phone/scanner', { album, barOnly })
