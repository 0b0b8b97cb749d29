import { onShow } from '@/platform/page'
import { useLoad } from './useLoad'

/** What a card tells of, as it stands now: read when its page shows, and again whenever `follow` hears that it has moved. */
export function useStanding<T>(read: () => Promise<T>, follow: (reload: () => unknown) => void) {
  const record = useLoad(read, { report: false, insists: true })
  onShow(record.reload)
  follow(record.reload)
  return record
}
