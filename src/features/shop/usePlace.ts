import { getLocation } from '@/common/location'
import { pause } from '@/platform/pause'
import type { Seen } from './api'

const PATIENCE = 1000

/**
 * Answers where the phone is, as the servers want it, for what lies near. Nobody waits longer than a second: the user may
 * still think about the permission. When it is given after that, `late` asks for everything again.
 */
export function usePlace(late: () => unknown): () => Promise<Seen> {
  let place: Seen = {}
  let waited = false
  const located = getLocation().then(
    ({ latitude, longitude }) => {
      place = { latitude: String(latitude), longitude: String(longitude) }
      if (waited) late()
    },
    () => {},
  )
  const soon = Promise.race([located, pause(PATIENCE)]).then(() => void (waited = true))
  return async () => {
    await soon
    return place
  }
}
