import { useNews } from '@/components/useNews'
import { useQuestions } from '@/platform/ownQuestions'
import { usePage } from '@/platform/page'
import { getPickingDetail } from './api'
import { isCancelled } from './records'

/** Whoever prepares the drugs of an order learns at once that nobody wants them any more. */
export function useCancelNews(id: string) {
  const { alert } = useQuestions()
  const page = usePage()
  useNews('CMD_STOCKING', async () => {
    const order = await getPickingDetail({ id })
    if (!isCancelled(order)) return
    await alert(order.cancelRemarks ?? '', { title: '备货单已取消' })
    await page.backTo('/pages/stocking/detail')
  })
}
