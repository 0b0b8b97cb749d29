/*
 * Sends a written request to the partner hospital and leads the user on to its chat. An answer
 * with auditFlag "1" leaves the id in waitingFor; from then on a push, or a reading of the record
 * after a reload or a restored connection, opens the chat or ends the waiting. Meanwhile the user
 * may withdraw the request, or leave the page and let it stand. Refusal and withdrawal empty
 * waitingFor, against which late news is checked.
 */
import { MessageType as codes } from '@/common/push'
import { renewal } from '@/common/renewal'
import { usePush } from '@/components/usePush'
import { useSubmit } from '@/components/useSubmit'
import { isClosed, isWaiting } from '@/features/prescription/records'
import { localNotice } from '@/platform/device'
import { useQuestions } from '@/platform/ownQuestions'
import { useDraft, usePage } from '@/platform/page'
import { UserError } from '@/platform/userError'
import { useAwaited } from './awaited'
import { applyInquiry, endTask, getCommunicationById, shopCancelInterrogation } from './api'

const REFUSED = '问诊请求审核不通过'

/**
 * A written consultation, which the partner hospital takes at once or after its review. Its chat takes the place of the page;
 * `onTaken` hears of it before.
 */
export function usePartner(onTaken: () => void) {
  const { actionSheet, alert } = useQuestions()
  const page = usePage()
  /** The request that is being reviewed. */
  const waitingFor = useDraft('waitingFor', '')
  const awaited = useAwaited()

  function openChat(id: string) {
    onTaken()
    return page.replace('/pages/remotePresc/divuduChat/index', { id })
  }

  async function ask(request: Parameters<typeof applyInquiry>[0]) {
    const answer = await applyInquiry(request)
    if (!answer) throw new UserError('系统错误,请联系管理员')
    awaited.know(answer.mvrxCommunicationId, 'waiting')
    if (answer.auditFlag === '1') waitingFor.value = answer.mvrxCommunicationId
    else await openChat(answer.mvrxCommunicationId)
    return answer.mvrxCommunicationId
  }

  async function end(reason: string) {
    // The id is read from waitingFor, so this has to come before the field is emptied.
    awaited.forget(waitingFor.value)
    waitingFor.value = ''
    await alert(reason, { title: '提示' })
    await page.close(1)
  }

  /** The answer may have come while the phone had no connection. */
  const readAnswer = renewal(
    async () => {
      const id = waitingFor.value
      const task = id && (await getCommunicationById({ id }))
      // The waiting may have ended, or be in withdrawal, by the time the record arrives.
      // `withdraw` is declared further down: the reading at setup gets as far as its test only
      // after an await, and without an id it returns at the first condition.
      if (!task || id !== waitingFor.value || withdraw.busy.value) return
      // Its user may have taken it back on another phone.
      if (isClosed(task.connectState)) await end(task.connectState === 'SERVICE_CANCEL' ? REFUSED : '该问诊已取消')
      else if (!isWaiting(task.connectState)) await openChat(id)
    },
    () => !page.closed,
  )

  // A push without an id matches nothing, not even while nothing is awaited. Ids are compared as
  // strings, so 12 and '12' are the same.
  const isAwaited = (id?: string) => !!id && String(id) === String(waitingFor.value)
  usePush(
    {
      [codes.partnerAccepted]({ mvrxCommunicationId: id }) {
        if (!isAwaited(id)) return
        if (document.hidden) void localNotice('医生已接诊，正在等待您')
        return openChat(id!)
      },
      [codes.patient_doctorCancel]: ({ cid }) => isAwaited(cid) && end(REFUSED),
    },
    { onRestored: readAnswer },
  )
  // A reload doesn't end the waiting.
  void readAnswer()

  const withdraw = useSubmit(
    async () => {
      // Held from here on, since a push may empty waitingFor while the withdrawal is on its way.
      const id = waitingFor.value
      await endTask(id, shopCancelInterrogation({ id, userId: id }))
      awaited.forget(id)
      waitingFor.value = ''
      await page.close()
    },
    { busyText: '取消中' },
  )

  async function stopWaiting() {
    // The sheet closes by itself once the request is no longer awaited.
    const choice = await actionSheet(['先离开，稍后在问诊记录中查看', '取消问诊'], '正在等待接诊', { closeText: '继续等待', isOver: () => !waitingFor.value })
    if (choice === '先离开，稍后在问诊记录中查看') await page.close()
    if (choice === '取消问诊') await withdraw()
  }

  return { waitingFor, ask, stopWaiting }
}
