import { showOpenOrder } from '@/components/showOpenOrder'
import { useSubmit, type Check } from '@/components/useSubmit'
import { replaceByChat } from '@/platform/chat'
import { usePage } from '@/platform/page'
import { submitBuyDrugService } from './api'

/** Asks a doctor for drugs. The chat where the doctor decides takes the page's place. */
export function useDrugRequest(checks?: () => Check[]) {
  const page = usePage()
  return useSubmit(
    async (asked: Parameters<typeof submitBuyDrugService>[0]) => {
      const opened = await submitBuyDrugService(asked).catch(showOpenOrder)
      if (opened) await replaceByChat(page, { userId: opened.groupId, userRole: 'NORMAL' })
    },
    { checks, busyText: '加载中' },
  )
}
