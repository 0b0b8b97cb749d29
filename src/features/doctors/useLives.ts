import { rowsOf } from '@/common/records'
import { usePagedList } from '@/components/usePagedList'
import { queryLiveBroadcastHistoryListByUser, queryLiveBroadcastListByUser } from '@/features/articles/api'
import type { LiveBroadcast } from '@/features/articles/records'

/** A doctor's broadcasts: those on air and to come, then the past ones page by page. */
export function useLives(doctorId: string) {
  const speaker = { userId: doctorId, sysIds: '' } as const
  return usePagedList<LiveBroadcast>(async query => {
    const past = queryLiveBroadcastHistoryListByUser({ ...speaker, ...query })
    if (query.pageNo > 1) return past
    const [next, over] = await Promise.all([queryLiveBroadcastListByUser({ ...speaker, pageNo: 0, pageSize: 0 }), past])
    return { ...over, dataList: [...rowsOf(next), ...rowsOf(over)] }
  })
}
