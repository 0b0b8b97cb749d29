import { useNews } from '@/components/useNews'
import { useQuestions } from '@/platform/ownQuestions'
import { usePage } from '@/platform/page'
import { getPickingDetail } from './api'
import { isCancelled, isNew } from './records'

/** Whoever registers what the patient of an order gets learns at once that nobody wants it any more, or that a colleague was faster. */
export function useSettledNews(id: string, isRegistering = () => false) {
  const { alert } = useQuestions()
  const page = usePage()
  useNews('CMD_STOCKING', async () => {
    const order = await getPickingDetail({ id })
    if (isNew(order) || isRegistering()) return
    const { cancelRemarks = '', orderDealName = '同事' } = order
    await (isCancelled(order) ? alert(cancelRemarks, { title: '备货单已取消' }) : alert(`${orderDealName}已登记配送订单`, { title: '备货单已确认' }))
    await page.backTo('/pages/stocking/detail')
  })
}
