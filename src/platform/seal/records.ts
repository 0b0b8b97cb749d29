export interface Certificate {
  serial: string
  endDate: string
  account: string
  userName: string
  revoked?: boolean
}

/** A page is so wide, whatever its real size, and a seal so large on it. */
export const FRAME_WIDTH = 474
export const SEAL = { width: 100, height: 50 }

/** Where a seal lies: its left edge and the height of its middle, on a page that is 474 wide. */
export interface SealPlace {
  x: number
  y: number
}

/** Beside the names of who signs a prescription. */
export const USUAL_PLACES = { doctor: { x: 70, y: 100 }, pharmacist: { x: 200, y: 100 } } satisfies Record<string, SealPlace>
