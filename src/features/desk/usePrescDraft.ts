import { computed, ref } from 'vue'
import { type HealthRead, patientOf, prescHealth } from '@/common/health'
import { costOf, sumOf } from '@/common/money'
import { newest } from '@/common/newest'
import { MessageType } from '@/common/push'
import { renewal } from '@/common/renewal'
import { messageOf } from '@/common/request'
import { $simpleToast } from '@/common/ui'
import { useKnownHealth } from '@/components/useKnownHealth'
import { usePush } from '@/components/usePush'
import { passes, useSubmit } from '@/components/useSubmit'
import { endTask, getPrescRep, taskOf } from '@/features/counter/api'
import { type RemoteConsultTask } from '@/features/counter/records'
import { useReviewers } from '@/features/counter/useReviewers'
import { getMvrxDtlById } from '@/features/prescription/api'
import { lineOfShopDrug, putPrescDrug, type DrugRecord } from '@/features/prescription/basket'
import { faultOf, isOver, standingOf, type PrescDrugLine, type PrescRecord, type RemotePresc } from '@/features/prescription/records'
import { useQuestions } from '@/platform/ownQuestions'
import { useChoice, usePage } from '@/platform/page'
import { UserError } from '@/platform/userError'
import { useRecordDraft } from '@/store/drafts'
import { sealPdf } from '@/store/seal'
import { useUser } from '@/store/user'
import { createPdfByPresc } from './api'
import { useCallers } from './useCallers'

/** How far the prescription is, in the words of its button. */
const steps = {
  drafting: '提交处方',
  building: '生成处方文件',
  submitting: '正在提交',
  reviewing: '等待药师审方',
  refused: '重新提交',
}

interface Options {
  /** Hands the sealed prescription in. */
  submit: (presc: RemotePresc & HealthRead) => Promise<unknown>
  /** The prescription is with the pharmacist, for whom this doctor doesn't wait. What was drafted stays, should it be refused. */
  onSubmitted?: () => unknown
  /** The prescription is valid: the consultation is done. */
  onPassed: () => unknown
  /** The consultation ended in another way. */
  onEnded: () => unknown
}

/** What the doctor writes beside the drugs. */
type PrescTexts = Pick<RemotePresc, 'diagnosisName' | 'medicalHistory' | 'patientAllergy' | 'patientSaid'>

/** The sum of all lines; nothing when a price isn't known. */
const totalPrice = (lines: PrescDrugLine[]) => (lines.every(({ price }) => price) ? sumOf(...lines.map(({ price, drugNum }) => costOf(price, drugNum))) : undefined)

/** Tells in which step a request failed. */
const named = <T>(failure: string, request: Promise<T>) =>
  request.catch(error => {
    throw new UserError(failure + messageOf(error), { cause: error })
  })

/** A doctor's prescription for one consultation, from the shop's wishes to the pharmacist's verdict. */
export function usePrescDraft(taskId: string, { submit, onSubmitted, onPassed, onEnded }: Options) {
  const { confirm } = useQuestions()
  const page = usePage()
  const { draft, keep, end } = useRecordDraft(`presc ${taskId}`)
  const drugs = draft<PrescDrugLine[]>('drugs', [])
  const texts = draft<PrescTexts>('texts', { diagnosisName: '' })
  /** The shop's wishes stand in it, or what the doctor made of them. */
  const isBegun = draft('isBegun', false)
  /** The codes of those that the draft has led to. Another one was written on the doctor's other phone. */
  const written = draft<string[]>('written', [])
  const task = ref<RemoteConsultTask>()
  const known = useKnownHealth(() => task.value && patientOf(task.value))
  /** How the prescription stands, once it was handed in. */
  const standing = ref<'drafting' | 'reviewing' | 'refused'>('drafting')
  /** What this phone is about to do with it. */
  const sending = ref<'' | 'building' | 'submitting'>('')
  const step = computed(() => sending.value || standing.value)
  /** Why the pharmacist refused. */
  const refusal = ref('')
  const busy = computed(() => step.value !== 'drafting' && step.value !== 'refused')
  const isReviewing = computed(() => step.value === 'reviewing')
  const isRefused = computed(() => step.value === 'refused')
  const nobodyReviews = useReviewers(() => (isReviewing.value ? task.value?.shopId : undefined))

  useCallers(taskId)

  const ask = newest()

  /** Reads how far the consultation is. What was drafted for it before stays, unless a newer prescription was handed in elsewhere. */
  async function read() {
    const isNews = ask()
    const record = await taskOf(taskId)
    const { prescId } = record
    const [verdict, stored] = prescId ? await Promise.all([getPrescRep({ id: taskId }), readStored(prescId)]) : []
    if (page.closed || !isNews()) return
    task.value = record
    if (sending.value) return
    if (stored?.prescCode && !written.value.includes(stored.prescCode)) takeUp(stored)
    else if (!isBegun.value) begin(record)
    switch (standingOf({ ...record, ...verdict })) {
      case 'passed':
      case 'finished':
        return finish(onPassed)
      case 'rejected':
      case 'ended':
        return finish(onEnded)
      case 'refused':
        return refused(verdict?.pharmacistAuthRemarks)
      case 'reviewing':
        return handedIn()
    }
  }

  const readNews = renewal(
    () => read(),
    () => !page.closed,
  )

  /** A draft that was begun can do without it; the shop's wishes must not take its place. */
  const readStored = (id: string) =>
    getMvrxDtlById({ id }).catch(error => {
      if (isBegun.value) return null
      throw error
    })

  function takeUp({ prescCode = '', diagnosisName, medicalHistory, patientAllergy, patientSaid, dtlList }: PrescRecord) {
    if (isBegun.value) $simpleToast('处方已在您的其他设备上提交，已换成提交的内容')
    isBegun.value = true
    written.value.push(prescCode)
    texts.value = { diagnosisName, medicalHistory, patientAllergy, patientSaid }
    drugs.value = dtlList ?? []
  }

  function begin({ diagnosisName, medicalHistory, patientAllergy, patientSaid, wantDrugList }: RemoteConsultTask) {
    isBegun.value = true
    texts.value = { diagnosisName: diagnosisName ?? '', medicalHistory, patientAllergy, patientSaid }
    wantDrugList?.forEach(drug => put(lineOfShopDrug(drug)))
  }

  const put = (drug: DrugRecord) => putPrescDrug(drugs.value, drug)

  /** What was chosen above comes too late once the consultation has ended, or the doctor's other phone has handed the prescription in. */
  const inTime =
    <T>(change: (chosen: T) => unknown) =>
    (chosen: T) =>
      void (page.closed ? $simpleToast('该问诊已结束') : busy.value || change(chosen))
  const chooseDrugs = useChoice(
    '/pages/mvrxDoctor/drug/pick',
    inTime(chosen => (drugs.value = chosen)),
  )

  let isDone = false
  /** A step of this phone ends the consultation, and leads away from it. */
  const isEnding = ref(false)

  function finish(leave: () => unknown) {
    if (isDone || isEnding.value) return
    isDone = true
    end()
    void leave()
  }

  async function endBy(step: Promise<unknown>) {
    isEnding.value = true
    try {
      await endTask(taskId, step, isOver)
      isDone = true
      end()
    } finally {
      isEnding.value = false
      // What was heard meanwhile counts again.
      if (!isDone) void readNews()
    }
  }

  function handedIn() {
    refusal.value = ''
    sending.value = ''
    standing.value = 'reviewing'
  }

  function refused(reason = '') {
    refusal.value = reason
    standing.value = 'refused'
  }

  usePush(
    {
      [MessageType.doctor_pharmacistFinishAccept]({ flag, reason }) {
        ask.outdate()
        if (String(flag) !== '0') return finish(onPassed)
        refused(reason)
        $simpleToast(refusal.value)
        return readNews()
      },
    },
    { taskId: () => taskId, onRestored: readNews },
  )
  // Any step changes the doctor's list. The other phone may have handed in the prescription, or ended the consultation.
  usePush({ [MessageType.doctor_queueCntChange]: () => busy.value || !task.value || readNews() })

  function prescription(): RemotePresc {
    const { patientId, patientIdcard, patientName, patientPhone, patientSex, shopId, shopUserId, registerRequestId } = task.value!
    const { diagnosisName } = texts.value
    return {
      taskId,
      ...texts.value,
      diagnosisName: diagnosisName || (registerRequestId ? '远程门诊开方' : ''),
      doctorId: useUser().userId,
      patientId,
      patientIdcard,
      patientName,
      patientPhone,
      patientSex,
      shopId,
      shopUserId,
      totalPrice: totalPrice(drugs.value),
      dtlList: drugs.value.map(line => ({ ...line })),
    }
  }

  const submitPresc = useSubmit(async () => {
    if (!task.value || busy.value) return
    await known.read()
    const shown = known.list.data
    const fault = faultOf(prescription(), !!task.value.registerRequestId)
    if (!passes([[fault, fault ?? '']])) return
    if (await confirm('为该患者开具处方，请确认电子签章', { title: '确认开方', about: task.value.patientName, confirmText: '签章并提交', isOver: () => busy.value }))
      await handIn(shown)
  })

  async function handIn(shown: typeof known.list.data) {
    // No answer from before tells of this one.
    ask.outdate()
    try {
      sending.value = 'building'
      const presc = { ...prescription(), ...(await known.read(shown, prescHealth.read(texts.value))) }
      const { base64, prescCode, prescDate } = await named('创建处方PDF失败,', createPdfByPresc(presc))
      const sealed = await sealPdf(base64)
      sending.value = 'submitting'
      written.value.push(prescCode)
      keep('written', written.value)
      await named('提交处方失败,', submit({ ...presc, prescCode, prescDate, dataList: [{ base64: sealed, fileType: 'DOCTOR_SUBMIT_PRESC' }] }))
      handedIn()
      $simpleToast('处方已提交')
      if (onSubmitted) return void (await onSubmitted())
      await named('获取处方信息失败,', read())
      // Without a review it counts at once, also where the server hasn't closed the task yet.
      if (String(task.value?.remoteAuthFlag) === '0') finish(onPassed)
    } catch (error) {
      $simpleToast(messageOf(error))
      if (standing.value === 'reviewing') return
      sending.value = ''
      // It may be in although its answer got lost, or another one from the doctor's other phone.
      await readNews()
      if (!onSubmitted || !busy.value) return
      $simpleToast('处方已提交')
      await onSubmitted()
    }
  }

  return {
    task,
    known,
    texts,
    drugs,
    pickDrugs: inTime(() => chooseDrugs({ shopId: task.value!.shopId, drugs: drugs.value })),
    put: inTime(put),
    busy,
    isEnding,
    endBy,
    isReviewing,
    isRefused,
    nobodyReviews,
    submitLabel: computed(() => steps[step.value]),
    refusal,
    read,
    submitPresc,
  }
}
