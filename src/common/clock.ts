// What time it is for the servers. A phone's own clock may be wrong, and may be set while the app runs.

/** By how many ms the servers' clock is ahead of the phone's. */
let ahead = 0

export const now = () => new Date(Date.now() + ahead)

/** What the phone learnt last time holds until the first answer. */
export const recallTime = (known: number) => void (ahead = known)

/**
 * Learns the time from an answer that is asked for now, by the `Date` that came with it. The phone is believed as far as that
 * allows, so that a late answer, which tells little, changes little. Answers what to recall next time, if that has changed.
 */
export function askTime() {
  const asked = Date.now()
  return (answered?: string | null) => {
    const written = Date.parse(answered ?? '')
    const before = ahead
    // Servers name whole seconds.
    if (written) ahead = Math.min(Math.max(ahead, written - Date.now()), written + 1000 - asked)
    return ahead === before ? undefined : ahead
  }
}
