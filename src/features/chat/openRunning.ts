import { queryPatientIhospOrderNotFinish } from '@/features/consultations/api'
import { subjectOf } from '@/features/consultations/records'
import { openChat } from '@/platform/chat'
import { actionSheet } from '@/platform/ownQuestions'
import { whileHere } from '@/platform/page'
import { orderChat } from '@/store/chats'
import { useUser } from '@/store/user'

/** Leads a patient into the consultation that runs with a doctor, of several into the chosen one; answers whether there is one. */
export async function openRunning(doctorId: string) {
  const isHere = whileHere()
  const running = (await queryPatientIhospOrderNotFinish({ doctorId, buyerUserId: useUser().userId, pageNo: 1, pageSize: 100 })) ?? []
  const chosen = running.length > 1 && isHere() ? await actionSheet(running, '选择咨询', { textOf: subjectOf }) : running[0]
  if (chosen && isHere()) await openChat(orderChat(chosen))
  return !!running.length
}
