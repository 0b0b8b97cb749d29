import { renewal } from '@/common/renewal'
import { isUnanswered, messageOf, RequestError } from '@/common/request'
import { appVersion } from '@/common/settings'
import { $storage } from '@/common/storage'
import { systemInfo } from '@/platform/device'
import { useQuestions } from '@/platform/ownQuestions'
import { useUser } from '@/store/user'
import { ALREADY_TALKING, ALREADY_WAITING, shopCancelInterrogation, type NewTask } from './api'
import { useAwaited } from './awaited'
import type { TaskDraft } from './records'

/** What every request of the shop side tells of the patient, the shop and the phone. */
export function requestHead({ shopId, patient }: TaskDraft) {
  const { userId } = useUser()
  return {
    patientId: patient?.id ?? '',
    patientName: patient?.userName ?? '',
    patientPhone: patient?.mobilePhone ?? '',
    patientUserId: userId,
    shopId,
    terminalType: 'APP' as const,
    shopUserId: userId,
    terminalId: String($storage.get('terminalId') ?? ''),
    version: appVersion,
    equipmentModel: systemInfo().model,
  }
}

/** Where the user has gone on before the call's page opened, nobody shall accept a patient who doesn't wait. Answers whether it is open. */
export async function orTakeBack(taskId: string, opening: Promise<unknown>) {
  const isOpen = !!(await opening)
  const takeBack = renewal(
    () => shopCancelInterrogation({ id: taskId, userId: taskId }),
    () => true,
  )
  if (!isOpen) await takeBack()
  return isOpen
}

const questions: Record<string, string> = {
  [ALREADY_WAITING]: '其它终端已经在问诊排队中, 是否继续?',
  [ALREADY_TALKING]: '其它终端已经在问诊咨询中, 是否继续?',
}

/**
 * How a page sends its request for a consultation, or a review. When this user already has one, the older is closed only on their word,
 * given for that one. Answers the new task's id, or nothing when they would rather keep the older.
 */
export function useCreateTask(what: '问诊' | '审方' = '问诊') {
  const { confirmEnd } = useQuestions()
  /** What was sent on their word and got no answer: the same once more tells what became of it. */
  let unanswered: string | undefined

  /** `subject` tells one request from another where a page has several. */
  return async function createTask(send: (clearFlag: NewTask['clearFlag']) => Promise<string>, subject = '', isAgreed = unanswered === subject): Promise<string | undefined> {
    unanswered = undefined
    try {
      return await send(isAgreed ? '1' : '0')
    } catch (error) {
      if (isUnanswered(error)) {
        if (isAgreed) unanswered = subject
        useAwaited().knowNothing()
      }
      const question = !isAgreed && error instanceof RequestError && questions[error.code ?? '']
      if (!question) throw error
      if (!(await confirmEnd(messageOf(error), question, `改用本次${what}`, { cancelText: '保留原问诊' }))) return undefined
      return createTask(send, subject, true)
    }
  }
}
