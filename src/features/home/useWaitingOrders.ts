import { computed, watch } from 'vue'
import { useEvent } from '@/common/bus'
import { useLoad } from '@/components/useLoad'
import { whenSeen } from '@/components/whenSeen'
import { getDoctorOrderNum, queryAssistantIhospOrderList } from '@/features/consultations/api'
import { isWaiting } from '@/features/consultations/records'
import { onPullDown, onShow } from '@/platform/page'
import { useUser } from '@/store/user'

/** How many paid consultations wait for the signed-in doctor, or for those whom an assistant serves. */
export function useWaitingOrders() {
  const user = useUser()

  async function ofDoctor() {
    const counts = await getDoctorOrderNum({ doctorId: user.userId })
    const paid = (counts?.orderNumResp ?? []).filter(isWaiting)
    return paid.length === 1 ? Number(paid[0].orderNum) : 0
  }
  const ofAssistant = async () => (await queryAssistantIhospOrderList({ orderStatus: isWaiting.states.join(), pageNo: 1, pageSize: 0 }))?.totalResults ?? 0

  const waiting = useLoad(() => (user.isAssistant ? ofAssistant() : ofDoctor()), { report: false })
  // No number says that nobody waits: it is asked for until somebody knows.
  waiting.put(0)
  onShow(waiting.reload)
  onPullDown(waiting.reload)
  watch(() => user.isAssistant, whenSeen(waiting.reload))
  const hear = whenSeen(waiting.reload)
  useEvent('TIMChat_ChatGlobalMessageEvent', hear)
  useEvent('TIMChat_ChatGlobalCMDMessageEvent', ({ templateType }) => templateType === 'CMD_CONSULTATIONS' && hear())
  return computed(() => waiting.data!)
}
