import { showOpenOrder } from '@/components/showOpenOrder'
import { replaceByChat } from '@/platform/chat'
import { usePage } from '@/platform/page'
import { submitBuyDrugService } from './api'

export type DrugRequest = Parameters<typeof submitBuyDrugService>[0]

/** Asks a doctor for drugs. The chat where the doctor decides takes the page's place. */
export function useDrugRequest() {
  const page = usePage()
  return async (asked: DrugRequest) => {
    const opened = await submitBuyDrugService(asked).catch(error => showOpenOrder(page, error))
    if (opened) await replaceByChat(page, { userId: opened.groupId, userRole: 'NORMAL', memberList: [{ doctorId: asked.doctorId }] })
  }
}
