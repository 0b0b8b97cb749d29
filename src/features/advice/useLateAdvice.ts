import { watch } from 'vue'
import { endAttempts } from '@/common/once'
import { isRefused } from '@/common/request'
import { useQuestions } from '@/platform/ownQuestions'
import { useDraft } from '@/platform/page'
import { untilAnswered } from '@/platform/patience'
import { nameOf, termsOf, type AdviceDrugLine } from './records'
import type { AdviceWords } from './writing'

/** What a patient was advised, by a doctor or in the doctor's name. */
interface Given {
  id: string
  diagnosisName: string
  drugs: AdviceDrugLine[]
}

const textOf = ({ diagnosisName, drugs }: Given) => `${diagnosisName}：${drugs.map(drug => `${nameOf(drug)}×${drug.drugNum}`).join('、')}`

interface Options {
  /** Whose advice `given` reads; the patient may be chosen later. */
  patient: () => string | undefined
  given: (patient: string) => Promise<Given[]>
  draft?: typeof useDraft
}

/**
 * Tells whoever writes an advice what the patient has been advised since: doctor and assistant may have the same form open, and
 * the patient would take the drugs twice.
 */
export function useLateAdvice(words: () => AdviceWords, { patient, given, draft = useDraft }: Options) {
  const { alert, confirm } = useQuestions()
  /** By patient, what was there when the writing began. */
  const known = draft<Record<string, string[]>>('known', {})
  /** What went out without an answer. */
  const tried = draft('tried', '')

  const learn = (id: string, all: Given[]) => void (known.value[id] = all.map(advice => advice.id))
  async function begin(id?: string) {
    const isWriting = words().diagnosisName || words().drugs.length
    if (!id || (known.value[id] && isWriting)) return
    const all = await untilAnswered(
      () => given(id),
      () => patient() === id,
      3,
    )
    if (all) learn(id, all)
  }
  watch(patient, begin, { immediate: true })

  const isSame = ({ drugs }: Given) => termsOf(drugs) === termsOf(words().drugs)

  async function isWanted(late: Given[]) {
    if (late.some(isSame)) {
      await alert('您填写期间，您或同事已为该患者开具相同的用药建议，无需重复提交', { title: '提示' })
      return false
    }
    const question = `您填写期间，您或同事已为该患者开具用药建议（${late.map(textOf).join('；')}）。仍要提交吗？`
    return confirm(question, { title: '提示', confirmText: '仍要提交', cancelText: '返回修改' })
  }

  return {
    /** Sends it, unless the writer would rather not, or it is there already since an answer got lost. Answers whether it is out. */
    async give<Content extends object>(content: Content, send: (content: Content) => Promise<unknown>) {
      const [id = '', text] = [patient(), JSON.stringify(content)]
      const before = known.value[id]
      const all = before ? await given(id) : []
      const late = all.filter(advice => !before.includes(advice.id))
      if (tried.value === text && late.some(isSame)) {
        endAttempts('advice', 'consultations')
      } else {
        if (late.length) {
          learn(id, all)
          if (!(await isWanted(late))) return false
        }
        tried.value = text
        await send(content).catch(error => {
          if (isRefused(error)) tried.value = ''
          throw error
        })
      }
      // What comes next begins anew.
      tried.value = ''
      known.value = {}
      return true
    },
    begin: () => begin(patient()),
  }
}
