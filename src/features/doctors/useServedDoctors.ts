import { watch } from 'vue'
import { rowsOf } from '@/common/records'
import { messageOf } from '@/common/request'
import { $simpleToast } from '@/common/ui'
import { useNews } from '@/components/useNews'
import { loading } from '@/platform/notices'
import { useQuestions } from '@/platform/ownQuestions'
import { usePage } from '@/platform/page'
import { useUser } from '@/store/user'
import { getIhospDoctorListByAssId } from './api'
import type { ConsultDoctor } from './records'

/** All whom the signed-in assistant serves. */
export const servedDoctors = async () => rowsOf(await getIhospDoctorListByAssId({ id: useUser().assistant.id ?? '', pageNo: 1, pageSize: 0 }))

/** Reads again what rests on whom the signed-in assistant serves: after a start that is known late, and a doctor may dismiss them at any time. */
export function onServedChange(reload: () => unknown) {
  const user = useUser()
  watch(
    () => user.assistant.id,
    id => id && reload(),
  )
  useNews('CMD_CONSULTATIONS', () => user.isAssistant && reload())
}

/** Asks for which of their doctors the signed-in assistant acts. Who serves none is told that this isn't allowed. */
export function useDoctorChoice(refusal = '您没有权限开用药建议') {
  const { actionSheet } = useQuestions()
  const page = usePage()

  async function load() {
    const done = loading()
    try {
      const doctors = await servedDoctors()
      if (!doctors.length) $simpleToast(refusal)
      return doctors
    } catch (error) {
      $simpleToast(messageOf(error))
      return []
    } finally {
      done()
    }
  }

  /** The only doctor, or the one chosen from the list. */
  return async function chooseDoctor(): Promise<ConsultDoctor | undefined> {
    const doctors = await load()
    if (!page.visible) return undefined
    if (doctors.length < 2) return doctors[0]
    return actionSheet(doctors, undefined, { textOf: ({ doctorName }) => doctorName })
  }
}
