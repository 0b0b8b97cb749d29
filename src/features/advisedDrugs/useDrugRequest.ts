import { showOpenOrder } from '@/features/consultations/showOpenOrder'
import { useSubmit, type Check } from '@/components/useSubmit'
import { replaceByChat } from '@/platform/chat'
import { usePage } from '@/platform/page'
import { useTxIm } from '@/store/txIm'
import { submitBuyDrugService } from './api'

type Asked = Omit<Parameters<typeof submitBuyDrugService>[0], 'enterpriseId'>

/** Asks a doctor for drugs. The chat where the doctor decides takes the page's place. */
export function useDrugRequest(checks?: () => Check[]) {
  const page = usePage()
  return useSubmit(
    async (asked: Asked) => {
      const opened = await submitBuyDrugService({ ...asked, enterpriseId: useTxIm().enterpriseId }).catch(showOpenOrder)
      if (opened) await replaceByChat(page, { userId: opened.groupId, userRole: 'NORMAL' })
    },
    { checks, busyText: '加载中' },
  )
}
