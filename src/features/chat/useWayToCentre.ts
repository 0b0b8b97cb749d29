import { onUserBack, usePage } from '@/platform/page'

/** From a consultation of the partner hospital every way back leads to the consultation centre, or to the tabs where none is open. */
export function useWayToCentre() {
  const page = usePage()
  const leave = async () => void ((await page.backTo('/pages/remotePresc/doctor')) || (await page.close(Infinity)))
  onUserBack(() => {
    void leave()
    return false
  })
  return leave
}
