import { ref, watch } from 'vue'
import { patientOf } from '@/common/health'
import { newest } from '@/common/newest'
import { renewal } from '@/common/renewal'
import { existing, messageOf } from '@/common/request'
import { $simpleToast } from '@/common/ui'
import { useKnownHealth } from '@/components/useKnownHealth'
import { useSubmit } from '@/components/useSubmit'
import { getPrescRep } from '@/features/counter/api'
import type { RemoteConsultTask } from '@/features/counter/records'
import { isDone, type StoredPresc, verdictOf } from '@/features/prescription/records'
import { usePage } from '@/platform/page'
import { pause } from '@/platform/pause'
import type { SealPlace } from '@/platform/seal/records'
import { UserError } from '@/platform/userError'
import { useDiagnoseDoctor } from '@/store/diagnoseDoctor'
import { sealPdf } from '@/store/seal'
import { getPharmacistTaskIdForId, getPhCommunicationById, getPrescInfo, type ReviewBody } from './api'
import { useDesk } from './taskPage'
import { useCallers } from './useCallers'

interface Options {
  /** The task as the pharmacist's own address answers it; one with a video room is read where the shop reads it. */
  fetchTask?: typeof getPhCommunicationById
  /** The prescription's PDF as base64 text. */
  fetchPdf: (prescId: string) => Promise<string>
  submit: (body: ReviewBody) => Promise<unknown>
  place: () => SealPlace
  /** What follows a rejection that the server has taken; the way back to the desk unless given. */
  onRejected?: () => unknown
}

const BEFORE_DESK = 1000

/** A pharmacist's verdict on one prescription: passed with the pharmacist's own seal, or refused for a reason. */
export function usePharmacistReview(taskId: string, { fetchTask = getPhCommunicationById, fetchPdf, submit, place, onRejected }: Options) {
  const page = usePage()
  const { readForDesk, returnToDesk } = useDesk('pharmacist')
  async function leave() {
    await pause(BEFORE_DESK)
    await returnToDesk()
  }

  const task = ref<RemoteConsultTask>()
  const presc = ref<StoredPresc>()
  const known = useKnownHealth(() => task.value && patientOf(task.value))
  const asksReason = ref(false)

  /** Her refusal of the prescription as it is, for servers that tell it to the shop alone. */
  let refusal: Pick<StoredPresc, 'pharmacistAuthStatus' | 'pharmacistAuthRemarks'> | undefined
  const storedVerdict = () => getPrescRep({ id: taskId }).catch(() => refusal)

  const ask = newest()
  async function readRecords() {
    const isNews = ask()
    const [taskRecord, prescRecord, stored] = await readForDesk(Promise.all([fetchTask({ id: taskId }), getPrescInfo({ id: taskId }), storedVerdict()]))
    if (!isNews()) return
    task.value = taskRecord
    presc.value = { pharmacistAuthStatus: '', pharmacistAuthRemarks: '', ...existing(prescRecord), ...stored }
    if (verdictOf(presc.value)) asksReason.value = false
  }
  const readOn = renewal(readRecords, () => !page.closed)

  let isAsked = false
  const reading = useSubmit(async () => {
    while (isAsked) {
      isAsked = false
      await readRecords()
    }
  })
  /** What changes while it is read is read once more, and what stands there may not be true any more where nobody answered. */
  async function readNews() {
    isAsked = true
    const isRead = await reading()
    if (!isRead && presc.value) void readOn()
    return isRead
  }
  const read = Object.assign(readNews, { busy: reading.busy })

  /** A mended prescription comes back by itself. */
  function resume() {
    refusal = undefined
    return read()
  }
  const desk = useDiagnoseDoctor()
  /** It is in her hands once she has seen it. A talk with a shop begins at the desk alone. */
  useCallers(taskId, () => {
    if (!task.value || task.value.requestType === 'PHARMACIST' || !desk.calls.some(({ id }) => id === taskId)) return
    desk.take(task.value)
    getPharmacistTaskIdForId({ id: taskId }).catch(() => read())
  })

  let isSending = false
  /** The server may have taken a verdict although its answer was lost: then it is done. */
  async function send(body: ReviewBody) {
    isSending = true
    try {
      await submit(body)
    } catch (error) {
      const isTaken = (stored?: Parameters<typeof verdictOf>[0]) => verdictOf(stored) === verdictOf(body)
      if (isTaken(await storedVerdict())) return
      await read()
      if (!isTaken(presc.value)) throw error
    } finally {
      isSending = false
    }
  }

  let isFinished = false
  async function finish() {
    if (isFinished) return
    isFinished = true
    $simpleToast('提交成功')
    await leave()
  }
  /** Whoever sent it without an answer hears of it later. */
  watch(task, now => !isSending && now && isDone(now.connectState) && verdictOf(presc.value) && finish())

  const reviewed = () => ({ taskId, prescId: presc.value!.id, prescCode: presc.value!.prescCode })

  const pass = useSubmit(async () => {
    const verdict = { ...reviewed(), pharmacistAuthStatus: '1', ...(await known.read()) } as const
    const pdf = await fetchPdf(verdict.prescId)
    if (!pdf) throw new UserError('生成处方文件失败')
    const base64 = await sealPdf(pdf, place())
    await send({ ...verdict, dataList: [{ base64, fileType: 'PHARMACIST_SUBMIT_PRESC' }] })
    await finish()
  })

  async function reject(pharmacistAuthRemarks: string) {
    await send({ ...reviewed(), pharmacistAuthStatus: 0, pharmacistAuthRemarks }).catch(error => {
      throw new UserError(`提交失败:${messageOf(error)}`)
    })
    refusal = { pharmacistAuthStatus: '0', pharmacistAuthRemarks }
    asksReason.value = false
    await (onRejected ?? leave)()
  }

  return { task, known, presc, read, resume, pass, asksReason, reject }
}
