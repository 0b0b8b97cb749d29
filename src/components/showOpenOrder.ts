import { messageOf } from '@/common/request'
import { $navigateTo } from '@/common/ui'
import { confirm } from '@/platform/notices'

/** Where the server has such an order already, the user may look at it. Any other failure goes on. */
export async function showOpenOrder(error: unknown) {
  const reason = messageOf(error)
  if (!reason.includes('请勿重复提交')) throw error
  if (await confirm(reason, { title: '提示', confirmText: '查看' })) await $navigateTo('/pages/patientIM/presc/index')
}
