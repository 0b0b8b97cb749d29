import { pause } from './pause'

// What a slow phone would draw in one long go comes in pieces, between which it hears taps.

let last: Promise<unknown> = Promise.resolve()

/** A message comes as soon as the browser has seen to the user; a timer would wait some ms longer. */
const nextTask = () =>
  new Promise(resolve => {
    const { port1, port2 } = new MessageChannel()
    port1.onmessage = resolve
    port2.postMessage('')
  })

let waiting = 0

/** Waits until it is the turn of another piece. They come in the order in which they were asked for. */
export function nextPiece() {
  waiting++
  return (last = last.then(nextTask).finally(() => waiting--))
}

/** Waits until all pieces are there, or enough of them. */
export async function piecesDrawn(enough: () => boolean) {
  while (waiting && !enough()) await nextTask()
}

/** Waits until no piece has come for a moment: what nobody sees doesn't hold them up. */
export async function untilDrawn() {
  do await pause(50)
  while (waiting)
}
