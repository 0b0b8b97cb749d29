import { messageOf } from '@/common/request'
import { confirm } from '@/platform/ownQuestions'
import type { OwnPage } from '@/platform/page'

/** Where the server has such an order already, the user may look at it. Any other failure goes on, and so does that of a page that isn't seen any more. */
export async function showOpenOrder(page: OwnPage, error: unknown) {
  const reason = messageOf(error)
  if (!page.visible || !reason.includes('请勿重复提交')) throw error
  if (await confirm(reason, { title: '提示', confirmText: '查看' })) await page.open('/pages/patientIM/presc/index')
}
