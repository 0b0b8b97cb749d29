/** How the two cards of a stack look while the front one is dragged. Lengths are in rpx. */
export interface StackLook {
  front: { opacity: number }
  waiting: { opacity: number; scale: number; top: number; zIndex: number }
}

/** From here on a release brings the waiting card to the front. */
export const SWAP = 12
const DEAD = 2
const FAINT = 0.8
const SMALL = 0.92
export const HEIGHT = 312
const TOP = 280
const FAR = HEIGHT + 40

export const firstLook: StackLook = { front: { opacity: 1 }, waiting: { opacity: FAINT, scale: 0.95, top: 290, zIndex: 9 } }
export const atRest: StackLook = { front: { opacity: 1 }, waiting: { opacity: FAINT, scale: SMALL, top: TOP, zIndex: 9 } }

const part = (from: number, to: number, way: number) => Math.trunc((from + (to - from) * way) * 10_000) / 10_000

/** `offset` is how far the front card was dragged, downwards above 0; only then the waiting one makes way. */
export function lookAt(offset: number, { waiting: { top } }: StackLook = atRest): StackLook {
  const distance = Math.abs(offset)
  const way = distance >= SWAP ? 1 : distance <= DEAD ? 0 : distance / SWAP
  const back = distance >= SWAP ? 0 : distance <= DEAD ? 1 : (SWAP - distance) / SWAP
  return {
    front: { opacity: part(FAINT, 1, back) },
    waiting: { opacity: part(FAINT, 1, way), scale: part(SMALL, 1, way), top: offset > 0 ? part(TOP, FAR, way) : top, zIndex: way === 1 ? 99 : 9 },
  }
}
