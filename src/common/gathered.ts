import { pause } from '@/platform/pause'

/** Runs once for all calls that come together, and never twice at a time. */
export function gathered(run: () => unknown, time = 200) {
  let waiting = false
  let running: unknown
  return async () => {
    if (waiting) return
    waiting = true
    await Promise.allSettled([pause(time), running])
    waiting = false
    running = run()
  }
}
