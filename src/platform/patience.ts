import { onNetworkChange } from './network'
import { pause } from './pause'

const FIRST_PAUSE = 300
const LONGEST_PAUSE = 30_000

/** Waits for a while, or until the network is back. */
export function networkOr(time: number) {
  const back = new Promise<void>(resolve => {
    const stop = onNetworkChange(connected => {
      if (connected) resolve()
    })
    setTimeout(stop, time)
  })
  return Promise.race([back, pause(time)])
}

/** Asks until there is an answer, as long as it is wanted: after pauses that grow, or at once when the network is back. */
export async function untilAnswered<T>(ask: () => Promise<T>, isWanted: () => boolean, tries = Infinity): Promise<T | undefined> {
  for (let [left, wait] = [tries, FIRST_PAUSE]; left && isWanted(); wait = Math.min(wait * 3, LONGEST_PAUSE)) {
    try {
      return await ask()
    } catch (error) {
      console.warn(error)
      if (--left && isWanted()) await networkOr(wait)
    }
  }
  return undefined
}
