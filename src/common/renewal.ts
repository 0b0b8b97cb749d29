import { untilAnswered } from '@/platform/patience'
import { isUnanswered, messageOf } from './request'

/**
 * Reads again what others may have changed, until there is an answer: after pauses that grow, or at once when the network is back.
 * Whatever is asked anew takes the place of what is still asked for, and nobody asks for what isn't wanted any more. Answers what the
 * first try brought; `read` rejects where it learnt nothing, and hears whether it is asked again.
 */
export function renewal<A extends unknown[], T>(read: (isAgain: boolean, ...asked: A) => Promise<T>, isWanted: () => boolean) {
  let latest = 0
  return (...asked: A) => {
    const turn = ++latest
    let tries = 0
    return new Promise<T | undefined>(resolve => {
      async function attempt() {
        const reading = read(tries++ > 0, ...asked)
        resolve(reading.catch(() => undefined))
        await reading.catch(error => {
          if (isUnanswered(error)) throw error
          messageOf(error)
        })
      }
      void untilAnswered(attempt, () => !tries || (turn === latest && isWanted()))
    })
  }
}
