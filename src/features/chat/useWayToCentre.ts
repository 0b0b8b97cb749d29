import { onUserBack, usePage } from '@/platform/page'

const RECORDS = 'pages/remotePresc/presc/recordPresc'

/**
 * From a consultation of the partner hospital every way back leads to the consultation centre, or to the tabs where none is open. Who
 * has opened it among the records was busy with something else below them, such as a call, and comes back to that.
 */
export function useWayToCentre() {
  const page = usePage()
  async function leave() {
    const below = page.below.findIndex(({ path }) => path !== RECORDS)
    if (below > 0) await page.close(below)
    else if (!(await page.backTo('/pages/remotePresc/doctor'))) await page.close(Infinity)
  }
  onUserBack(() => {
    void leave()
    return false
  })
  return leave
}
