import { now } from '@/common/clock'
import { formatDate } from '@/common/dates'
import { onReturn, onShow } from '@/platform/page'

/** Reads yesterday's figures again once that is another day: phones keep pages open for long. */
export function onNextDay(renew: () => unknown) {
  const today = () => formatDate(now(), 'yyyy-MM-dd')
  let readOn = today()
  const look = () => {
    if (readOn === today()) return
    readOn = today()
    renew()
  }
  onShow(look)
  onReturn(look)
}
