import { onUserBack, usePage } from '@/platform/page'

/** The consultation centre, or the call of another patient who still waits, talks, or was just seen. */
const ends = /^pages\/remotePresc\/(doctor$|eva$|\w*video\/)/i

/** From a consultation of the partner hospital every way back leads to the consultation centre, or to the tabs where none is open; past no call. */
export function useWayToCentre() {
  const page = usePage()
  async function leave() {
    const between = page.below.findIndex(({ path }) => ends.test(path))
    await page.close(between < 0 ? Infinity : between)
  }
  onUserBack(() => {
    void leave()
    return false
  })
  return leave
}
